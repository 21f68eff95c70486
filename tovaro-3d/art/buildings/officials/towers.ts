/** Lighthouse and watchtower. */

import { BOTH, range } from '../../../core/series.ts';
import { glow } from '../../kit/glow.ts';
import { box, cone, cyl, cyl12 } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { type Builder, GOLD, RED, STONE, TEAK, WHITE } from './official.ts';

/**
 * The tower is stacked by hand, each part centred at its own height: the foot ends at 0.6, four
 * drums of 1.5 end at 6.6, and the gallery, the glowing lamp and the red cap follow. Raise one
 * part and all above it must move too. The door is returned at y 0.6, on top of the foot.
 */
export const lighthouse: Builder = ({ pieces: p, w, d }) => {
  const foot = 0.9 * Math.min(w, d);
  cyl12(p, [0, 0.3, 0], [foot, 0.6, foot], STONE);
  for (const [i, across] of [1.7, 1.55, 1.4, 1.25].entries())
    cyl12(p, [0, 1.35 + 1.5 * i, 0], [across, 1.5, across], i % 2 ? RED : WHITE);
  cyl12(p, [0, 6.68, 0], [1.6, 0.16, 1.6], 0x4a4a4a);
  cyl12(p, [0, 7.15, 0], [0.95, 0.8, 0.95], glow(0xffe28a, 1.3));
  cone(p, [0, 7.95, 0], [1.2, 0.8, 1.2], RED);
  return { x: 0, y: 0.6, z: 0.82, w: 0.7, h: 1.2 };
};

export const watchtower: Builder = ({ pieces: p }) => {
  for (const x of BOTH) for (const z of BOTH) cyl(p, [0.7 * x, 3, 0.7 * z], [0.22, 6, 0.22], TEAK);
  for (const y of [2, 4]) box(p, [0, y, 0], [1.8, 0.1, 1.8], TEAK);
  box(p, [0, 6.1, 0], [2.2, 0.15, 2.2], TEAK);
  // One rail board, turned by a quarter for each side and set 1.05 out from the middle.
  for (const i of range(4)) box(p.frame([0, 6.5, 0], (i * Math.PI) / 2), [0, 0, 1.05], [2.2, 0.7, 0.06], TEAK);
  roofTier(p, [0, 7, 0], [2.8, 1.4, 2.8], { colour: RED, trim: GOLD, hang: true, chofa: true });
  return null;
};
