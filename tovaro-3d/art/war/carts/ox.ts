/** A humped ox with curved horns, and the cart it pulls: a box with raised ends under a canopy of rattan. */

import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { box, cone, ring, sphere } from '../../../core/shapes.ts';
import { WHITE } from '../troops/recipe.ts';
import { hose, rod } from '../troops/shapes.ts';
import { type CartBuilder, halfTube } from './kit.ts';

const COAT = 0xb07a4a;
const DARK = 0x6a4428;
const PALE = 0xe8c8a0;
const HOOF = 0x2a1a10;

/**
 * The points are in the ox's own coordinates, since the hose is added at the origin with scale 1.
 * They run back and down from the rump to y 0.42, where the tuft centred at 0.38 covers the end.
 */
const TAIL: readonly Vec3[] = [
  [0, 0.98, -0.6],
  [0, 0.9, -0.68],
  [0, 0.62, -0.7],
  [0, 0.42, -0.68],
];

/**
 * Both tiers share the body, neck and horns, so the outline holds when the tier changes. The low
 * tier then takes four posts and a plain beam and returns before any of the finer pieces.
 */
export function ox(b: CartBuilder): void {
  b.add(b.ball([10, 7], [5, 3]), 'fur', COAT, [0, 0.82, 0], [0.62, 0.56, 1.2]);
  b.add(b.ball([10, 7], [4, 3]), 'fur', COAT, [0, 0.95, 0.7], [0.34, 0.36, 0.48], [0.3, 0, 0]);
  // `pair` mirrors the turn as well as the place: −0.9 tips the horn at +x outwards, and its twin
  // gets +0.9 and tips towards −x.
  b.pair(cone(b.hi ? 6 : 3), 'ivory', WHITE, [0.2, 1.18, 0.66], [0.06, 0.26, 0.06], [0, 0, -0.9]);
  if (!b.hi) {
    b.posts(DARK, 0.2, 0.36, 0.7, 0.14);
    // Same place, length and thickness as the `bar` of the high tier below; change both together.
    b.add(box(), 'wood', WHITE, [0, 1.12, 0.5], [0.9, 0.06, 0.06]);
    return;
  }
  b.add(sphere(8, 6), 'fur', COAT, [0, 1.08, 0.32], [0.36, 0.3, 0.36]);
  b.add(sphere(8, 6), 'fur', PALE, [0, 0.82, 0.92], [0.26, 0.22, 0.2]);
  b.pair(sphere(6, 4), 'fur', COAT, [0.22, 1.02, 0.6], [0.16, 0.06, 0.1], [0, 0, 0.4]);
  b.pair(sphere(5, 4), 'eye', WHITE, [0.13, 1.02, 0.86], [0.06, 0.06, 0.04]);
  legs(b);
  b.add(hose(TAIL, 0.03, 6, 4), 'fur', DARK, [0, 0, 0], [1, 1, 1]);
  b.add(sphere(5, 4), 'fur', HOOF, [0, 0.38, -0.68], [0.09, 0.14, 0.09]);
  b.add(sphere(6, 4), 'fur', PALE, [0, 0.66, 0.62], [0.2, 0.3, 0.14]);
  b.bar('wood', WHITE, [0, 1.12, 0.5], 0.9, 0.06);
  b.add(sphere(6, 4), 'bronze', WHITE, [0, 0.72, 0.84], [0.1, 0.12, 0.1]);
  b.add(ring(0.1, 10, 3), 'rope', WHITE, [0, 0.82, 0.78], [0.38, 0.38, 0.38], [Math.PI / 2 - 0.3, 0, 0]);
}

/**
 * Front legs stand at z 0.4 and hind legs near −0.4. The pieces overlap on purpose: a front upper
 * leg reaches down to 0.26 and the lower one up to 0.33, with a ball at 0.3 to hide the joint.
 */
function legs(b: CartBuilder): void {
  const [x, z] = [0.2, 0.4];
  b.pair(sphere(7, 5), 'fur', COAT, [0.15, 0.78, z - 0.02], [0.28, 0.46, 0.4], [0.15, 0, 0]);
  b.pair(sphere(7, 5), 'fur', COAT, [0.15, 0.8, 0.04 - z], [0.3, 0.5, 0.46], [-0.15, 0, 0]);
  b.pair(rod(6, 0.5, 0.36), 'fur', COAT, [x, 0.46, z], [0.2, 0.4, 0.21]);
  b.pair(sphere(5, 4), 'fur', COAT, [x, 0.3, z + 0.01], [0.16, 0.16, 0.16]);
  b.pair(rod(6, 0.42, 0.36), 'fur', COAT, [x, 0.17, z + 0.01], [0.13, 0.32, 0.13]);
  b.pair(rod(6, 0.5, 0.34), 'fur', COAT, [x, 0.46, -z - 0.02], [0.21, 0.4, 0.24], [-0.22, 0, 0]);
  b.pair(sphere(5, 4), 'fur', COAT, [x, 0.3, -z - 0.08], [0.16, 0.18, 0.18]);
  b.pair(rod(6, 0.42, 0.36), 'fur', COAT, [x, 0.17, -z - 0.07], [0.13, 0.32, 0.13]);
  // Each foot gets two toes, 0.064 apart and 0.058 wide, so a slit of 0.006 stays between them.
  // Their centre at half their height puts the soles at y 0.
  for (const toe of BOTH)
    for (const at of [z + 0.03, -z - 0.06])
      b.pair(box(), 'leather', HOOF, [x + 0.032 * toe, 0.03, at], [0.058, 0.06, 0.13]);
}

export function oxCart(b: CartBuilder): void {
  // `add` takes one more argument between the turn and the repeat, hence `0, 2` here; `pair` takes
  // the repeat right after the turn.
  b.add(box(), 'wood', 0xd8b080, [0, 0.62, 0], [0.86, 0.08, 1.3], undefined, 0, 2);
  b.pair(box(), 'wood', WHITE, [0.43, 0.78, 0], [0.06, 0.26, 1.3], undefined, 2);
  // The axle height equals the radius, 0.5, so that the rims touch the ground.
  b.wheels([0.52, 0.5, -0.05], 0.5, 8);
  b.pair(box(), 'wood', WHITE, [0.16, 0.74, 1.1], [0.06, 0.06, 1.1], [0.12, 0, 0]);
  if (!b.hi) return;
  for (const z of [-0.5, 0, 0.5]) b.pair(box(), 'wood', 0xa07a4a, [0.43, 0.82, z], [0.08, 0.34, 0.05]);
  // The sign of `end` goes into the turn too, so both boards lean outwards at the top.
  for (const end of BOTH) b.add(box(), 'wood', WHITE, [0, 0.82, 0.66 * end], [0.86, 0.3, 0.06], [0.35 * end, 0, 0]);
  b.bar('wood', WHITE, [0, 0.5, -0.05], 1.1, 0.07);
  b.add(halfTube(), 'rattan', WHITE, [0, 0.82, -0.35], [0.88, 0.5, 0.6], undefined, 0, 2);
  for (const z of [-0.6, -0.1]) b.add(ring(0.03, 10, 3, Math.PI), 'wood', 0x8a5a32, [0, 0.82, z], [0.9, 1, 0.9]);
}
