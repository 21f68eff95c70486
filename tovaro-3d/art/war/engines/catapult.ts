/*
 * Lays out the frame of a siege engine in portions and hands back a plan for the arm that throws.
 * `catapult` puts rails, wheels, legs and load into the body's builder, pausing at each yield, and
 * returns `arm` uncalled; `partGroup` runs it later with a builder of its own. Unless the engine
 * is whole, each put draws from its builder's dice, so adding or moving a piece changes how the
 * later ones fare.
 */
import { BOTH } from '../../../core/series.ts';
import { box, ring, solid } from '../../../core/shapes.ts';
import { patch } from '../troops/shapes.ts';
import { banner, beam, type EngineContext, finial, handles, iron, type Planning, ropeWrap, wheel } from './joinery.ts';
import { lying } from './shapes.ts';

const STONE = 0xc8c0b0;

export function* catapult(c: EngineContext): Planning {
  const { b, hi, lv } = c;
  // `beam` counts its calls and breaks the second one of a damaged engine if it is longer than
  // 0.8. Here that is the second rail; another order would break another timber.
  for (const s of BOTH) beam(c, [0.55 * s, 0.45, 0], [0.16, 0.16, 2.4]);
  for (const z of [-1, 0, 1]) beam(c, [0, 0.45, z], [1.2, 0.12, 0.14]);
  yield;
  // The first wheel is lost when damaged, the first two when broken. With the side in the outer
  // loop, both go from the same side.
  for (const s of BOTH) for (const z of [-0.85, 0.85]) wheel(c, [0.72 * s, 0.42, z], 0.42);
  yield;
  // The legs lean on each other below the axle they carry.
  for (const s of BOTH) {
    beam(c, [0.45 * s, 1.05, 0.1], [0.12, 1.3, 0.12], [-0.25, 0, 0]);
    beam(c, [0.45 * s, 1.05, -0.3], [0.12, 1.3, 0.12], [0.25, 0, 0]);
    if (lv === 3) finial(c, [0.45 * s, 1.76, -0.1]);
  }
  b.put(lying(0, hi ? 10 : 6), iron(c), [0, 1.62, -0.1], [1.05, 0.12, 0.12], { big: true });
  b.put(lying(0, hi ? 12 : 6), 'wood', [0, 0.62, 0.9], [0.94, 0.2, 0.2]);
  ropeWrap(c, [0, 0.62, 0.9], 0.12, hi ? 4 : 2);
  for (const s of BOTH) b.put(box(), 'wood', [0.48 * s, 0.62, 0.9], [0.04, 0.4, 0.06], { r: [0.6 * s, 0, 0] });
  yield;
  for (let i = 0; i < 3; i++)
    b.put(solid(12), 'hide', [0.2 * i - 0.2, 0.62, 0.1], [0.22, 0.22, 0.22], { color: STONE });
  yield;
  if (lv === 3) for (const s of BOTH) b.put(box(), 'carve', [0.64 * s, 0.45, 0], [0.02, 0.16, 1.8], { rep: 4 });
  if (lv > 1) banner(c, [0.55, 0.53, -1.05], lv === 3 ? 1.1 : 1);
  handles(c, -1.45);
  // The pivot is the centre of the axle above, so the two must move together. The negative pitch
  // lifts the +z end: the bowl, 1.7 along the arm, comes to a height of about 2.6.
  return { name: 'arm', pivot: [0, 1.62, -0.1], pitch: -0.55, build: arm };
}

/** The throwing arm: the sling ahead, the weight behind. */
function arm(c: EngineContext): void {
  const { b, hi, lv } = c;
  // The arm's builder counts beams from zero, so this single beam is never the second and stays
  // whole.
  beam(c, [0, 0, 0.5], [0.13, 0.13, 2.4]);
  if (lv > 1) for (const z of [-0.3, 1.2]) b.put(box(), 'metal', [0, 0, z], [0.16, 0.16, 0.08]);
  const bowl = hi ? patch(12, 6, 0.5, 1) : patch(6, 3, 0.5, 1);
  b.put(bowl, lv > 1 ? 'leather' : 'rope', [0, 0.1, 1.7], [0.42, 0.28, 0.42]);
  for (const z of [1.42, 1.5]) b.put(ring(0.11, hi ? 12 : 6, 3), 'rope', [0, 0, z], [0.19, 0.19, 0.19]);
  b.put(box(), 'wood', [0, -0.32, -0.6], [0.55, 0.55, 0.5], { big: true });
  b.put(box(), 'metal', [0, -0.06, -0.6], [0.58, 0.06, 0.53]);
  if (lv > 1) b.put(box(), 'metal', [0, -0.5, -0.6], [0.58, 0.06, 0.53]);
  for (let i = 0; i < (hi ? 4 : 2); i++) {
    // For i = 0 to 3 this gives x -0.14, 0.14, -0.14, 0.14 and z -0.7, -0.7, -0.5, -0.5; far
    // detail stops after the first row.
    const at = [0.28 * (i % 2) - 0.14, 0, 0.2 * Math.floor(i / 2) - 0.7] as const;
    b.put(solid(12), 'hide', at, [0.2, 0.16, 0.2], { color: STONE });
  }
  if (lv < 3) return;
  for (const s of BOTH) b.put(box(), 'carve', [0.285 * s, -0.32, -0.6], [0.01, 0.42, 0.4]);
  for (const x of [-0.28, 0.28])
    for (const z of [-0.85, -0.35]) b.put(box(), 'gold', [x, -0.06, z], [0.08, 0.09, 0.08]);
}
