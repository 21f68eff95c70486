/** A cart horse in its harness, and its cart: a plank box with iron corners. */

import { BOTH } from '../../../core/series.ts';
import { box, cone, ring } from '../../../core/shapes.ts';
import { horseBody } from '../troops/horse.ts';
import { WHITE } from '../troops/recipe.ts';
import { patch, rod } from '../troops/shapes.ts';
import type { CartBuilder } from './kit.ts';

/**
 * Coat, mane and pad, used by both the simple and the full horse.
 */
const COAT = 0x8a5a32;
const DARK = 0x2a1a12;
const PAD = 0x2a6a9a;

/**
 * The low model is put together here from a few coarse shapes and ends early. The other takes the
 * body shared with the troops' horses and lays the harness over it. `CARTS` finds the legs from
 * the finished shape, so their height matters to the gait.
 */
export function horse(b: CartBuilder): void {
  if (!b.hi) {
    // One forward lean for neck, head and mane, so that they stay in line.
    const bent = [0.55, 0, 0] as const;
    b.add(b.ball([5, 3], [5, 3]), 'fur', COAT, [0, 0.9, 0], [0.5, 0.52, 1.1]);
    b.add(rod(3, 0.32, 0.44), 'fur', COAT, [0, 1.2, 0.5], [0.3, 0.6, 0.34], bent);
    b.add(b.ball([4, 3], [4, 3]), 'fur', COAT, [0, 1.45, 0.78], [0.24, 0.26, 0.5], bent);
    b.add(box(), 'fur', DARK, [0, 1.36, 0.44], [0.05, 0.56, 0.14], bent);
    b.add(cone(3), 'fur', DARK, [0, 0.82, -0.62], [0.12, 0.56, 0.12], [-2.7, 0, 0]);
    b.posts(COAT, 0.15, 0.34, 0.8, 0.15);
    b.add(box(), 'cloth', PAD, [0, 1.16, -0.02], [0.54, 0.04, 0.5]);
    return;
  }
  horseBody({ b, hi: false, lv: 1, team: PAD }, COAT, DARK, 0, true);
  b.add(ring(0.07, 12, 4), 'leather', 0x5a3418, [0, 1.3, 0.55], [0.46, 0.5, 0.46], [1.1, 0, 0]);
  b.add(patch(10, 2, 0.06, 0.26), 'cloth', PAD, [0, 1.04, 0], [0.58, 0.66, 0.7]);
  // The traces lie along z, from 0.35 back to -0.75, where they run beside the cart's shafts.
  b.pair(rod(3), 'leather', 0x3a2214, [0.24, 1.02, -0.2], [0.02, 1.1, 0.02], [Math.PI / 2, 0, 0]);
}

export function horseCart(b: CartBuilder): void {
  b.add(box(), 'wood', 0xd8b080, [0, 0.66, 0], [0.9, 0.08, 1.2], undefined, 0, 2);
  b.pair(box(), 'wood', WHITE, [0.45, 0.82, 0], [0.06, 0.26, 1.2], undefined, 2);
  // These numbers repeat `wheel` of the horse cart in `CARTS`, from which the rig takes the
  // hinges. Change both together.
  b.wheels([0.55, 0.45, -0.1], 0.45, 8);
  // The shafts reach from 0.5 to 1.8. With the cart at -0.5 and the horse at 1.05 they end at 1.3,
  // beside its chest.
  b.pair(box(), 'wood', WHITE, [0.26, 0.78, 1.15], [0.05, 0.05, 1.3], [0.08, 0, 0]);
  if (!b.hi) return;
  b.add(box(), 'wood', WHITE, [0, 0.82, -0.6], [0.9, 0.26, 0.06]);
  // Thicker than the planks, 0.09 against 0.06, so the iron wraps around the ends of the sides.
  for (const end of BOTH) b.pair(box(), 'metal', WHITE, [0.45, 0.82, 0.6 * end], [0.09, 0.3, 0.09]);
  b.bar('metal', WHITE, [0, 0.45, -0.1], 1.2, 0.06);
}
