/** Recruits: foot soldiers without a shield, slimmer and in cloth that was hardly dyed. */

import { lerp } from '../../../core/motion.ts';
import { linearRgb } from '../../../core/outside.ts';
import { PART } from '../builder.ts';
import { isPlaceholder, SENT_TEAM } from '../skins/looks.ts';
import { infantryGeo } from './foot.ts';
import { UNDYED } from './kinds.ts';
import type { Shaping } from './recipe.ts';

const SLIM = 0.86;

export function* recruitGeo(lod: number, team: number): Shaping {
  const geometry = yield* infantryGeo(lod, 1, team);
  const { position, color, aPart } = geometry.attributes;
  const cloth = linearRgb(UNDYED.c);
  for (let i = 0; i < position!.count; i++) {
    if (aPart!.getX(i) === PART.shield) position!.setXYZ(i, 0, 0.3, 0);
    else position!.setXYZ(i, SLIM * position!.getX(i), position!.getY(i), SLIM * position!.getZ(i));
    // Each instance brings its team's colour, and fades it by itself.
    if (isPlaceholder(color!, i, SENT_TEAM)) continue;
    for (const c of [0, 1, 2]) color!.setComponent(i, c, lerp(color!.getComponent(i, c), cloth[c]!, UNDYED.k));
  }
  return geometry;
}
