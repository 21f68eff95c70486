/** A small round pet in a straw hat, and the barrow that it pushes. */

import { box, cone, sphere } from '../../../core/shapes.ts';
import { WHITE } from '../troops/recipe.ts';
import { rod } from '../troops/shapes.ts';
import type { CartBuilder } from './kit.ts';

/**
 * Shared by body and feet, which are built apart and have to match.
 */
const FUR = 0xf2a3b8;

/**
 * The body without its feet: `onTwoFeet` rigs this part without legs and adds the feet as a
 * geometry that steps. Feet added here would stay still.
 */
export function pusher(b: CartBuilder): void {
  b.add(b.ball([12, 9], [5, 4]), 'fur', FUR, [0, 0.33, 0], [0.62, 0.56, 0.58]);
  b.pair(cone(b.hi ? 6 : 3), 'fur', FUR, [0.14, 0.62, 0], [0.13, 0.18, 0.12], [0, 0, -0.2]);
  b.pair(sphere(5, 4), 'fur', 0x1a1210, [0.1, 0.4, 0.285], [0.045, 0.055, 0.03]);
  b.pair(rod(b.hi ? 6 : 4), 'fur', FUR, [0.22, 0.42, 0.18], [0.07, 0.2, 0.07], [1.3, 0, 0]);
  b.add(cone(b.hi ? 10 : 6), 'rattan', 0xc9a46a, [0, 0.7, 0], [0.62, 0.16, 0.62]);
  // The rest is small detail, left out of the low model.
  if (!b.hi) return;
  // The whites end at z = 0.29 and the pupils above at 0.3, so the pupils stay visible.
  b.pair(sphere(6, 4), 'fur', WHITE, [0.1, 0.4, 0.27], [0.08, 0.09, 0.04]);
  b.pair(sphere(5, 4), 'fur', FUR, [0.24, 0.42, 0.28], [0.1, 0.1, 0.12]);
  b.add(rod(10, 0.5, 0.5, true), 'cloth', 0xd83a2a, [0, 0.52, 0], [0.5, 0.06, 0.48]);
}

/**
 * The place has to agree with `FEET` in carts.ts, x = 0.14 and z = 0.08, as the legs' rig is laid
 * around it.
 */
export function feet(b: CartBuilder): void {
  b.pair(b.ball([6, 4], [4, 4]), 'fur', FUR, [0.14, 0.05, 0.08], [0.14, 0.09, 0.2]);
}

export function handCart(b: CartBuilder): void {
  b.add(box(), 'wood', 0xd8b080, [0, 0.42, 0], [0.62, 0.06, 0.8], undefined, 0, 2);
  b.pair(box(), 'wood', WHITE, [0.32, 0.54, 0], [0.05, 0.22, 0.8], [0, 0, -0.15], 2);
  b.add(box(), 'wood', WHITE, [0, 0.54, 0.4], [0.66, 0.22, 0.05], [0.15, 0, 0]);
  b.add(box(), 'wood', WHITE, [0, 0.54, -0.4], [0.66, 0.22, 0.05]);
  // Place and radius repeat `wheel` of this cart in `CARTS`, which sets the hinge; if they
  // differed, the wheel would turn off its centre.
  b.wheels([0, 0.22, 0.52], 0.22, 6);
  // The shafts lie at x = 0.22, like the pusher's arms, and run back past its hands.
  b.pair(box(), 'wood', WHITE, [0.22, 0.42, -0.2], [0.05, 0.05, 1.3], [-0.12, 0, 0]);
  if (!b.hi) return;
  b.pair(box(), 'wood', WHITE, [0.22, 0.2, -0.28], [0.04, 0.4, 0.04]);
  // The fork that holds the wheel.
  b.pair(box(), 'wood', WHITE, [0.13, 0.33, 0.47], [0.04, 0.32, 0.05], [-0.3, 0, 0]);
  b.add(box(), 'wood', WHITE, [0, 0.48, 0.44], [0.48, 0.05, 0.05]);
  b.bar('metal', 0x9a9a9a, [0, 0.22, 0.52], 0.3, 0.04);
}
