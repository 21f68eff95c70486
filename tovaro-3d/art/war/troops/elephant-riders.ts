/** The soldier in the howdah and the mahout on the neck. */

import { BOTH } from '../../../core/series.ts';
import { box, cone, sphere } from '../../../core/shapes.ts';
import { spear } from './arms.ts';
import { helmet } from './headgear.ts';
import { type Recipe, WHITE } from './recipe.ts';
import { dome, patch, rod } from './shapes.ts';
import { FUR, soldierBody } from './soldier.ts';

/**
 * Works in portions, so a caller can spread the shaping over time. The mark must be taken before
 * the body and the transform applied after the helmet: it shrinks both to 0.72 and lifts them
 * together into the howdah.
 */
export function* elephantRiders(k: Recipe): Generator<void, void> {
  const { b, hi, lv } = k;
  const rider = b.mark();
  // The howdah hides most of the body.
  yield* soldierBody({ ...k, hi: false }, FUR, { cape: lv === 3, riding: true });
  yield;
  helmet(k);
  b.xform(rider, [0, 2.12, -0.15], 0.72);
  // Added after the transform, so its place and length are already in the elephant's own measures.
  spear(k, 0.35, 2.55, 0.2, 2, 0.5);
  if (hi) mahout(k);
}

function mahout({ b, lv }: Recipe): void {
  const [y, z] = [1.8, 0.75];
  b.add(sphere(10, 7), 'fur', 0xf0d8a0, [0, y, z], [0.36, 0.34, 0.34]);
  b.add(rod(10, 0.5, 0.5, true), 'cloth', 0x9a1e14, [0, y - 0.06, z], [0.365, 0.06, 0.345]);
  for (const side of BOTH)
    b.add(patch(5, 4, 0, 1, 1), 'eye', WHITE, [0.06 * side, y + 0.04, z + 0.155], [0.045, 0.05, 0.03]);
  b.add(dome(10, 3), lv === 3 ? 'gold' : 'rattan', WHITE, [0, y + 0.1, z], [0.28, 0.26, 0.28]);
  b.add(cone(10), lv === 3 ? 'gold' : 'rattan', WHITE, [0, y + 0.14, z], [0.36, 0.07, 0.36]);
  b.add(rod(5), 'wood', WHITE, [0.2, y + 0.02, z + 0.12], [0.02, 0.4, 0.02], [0.6, 0, 0]);
  // Sits at the upper end of the leaning rod, so the two have to be moved together.
  b.add(box(), 'metal', WHITE, [0.2, y + 0.18, z + 0.25], [0.02, 0.03, 0.08]);
}
