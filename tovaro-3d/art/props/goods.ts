/** Goods, and what they are kept in. Each stands on its place. */

import type { Pieces, Vec3 } from '../../core/pieces.ts';
import { BOTH, range } from '../../core/series.ts';
import { cylinder } from '../../core/shapes.ts';
import type { Paint } from '../kit/glow.ts';
import { add, box, cone, cyl, cyl12, HOUSE, sph } from '../kit/prims.ts';

/**
 * A quarter turn about x, which lays an upright cylinder along z.
 */
const LYING = [Math.PI / 2, 0, 0] as const;

/** `s` is its edge. */
export function crate(p: Pieces, [x, y, z]: Vec3, s = 0.5, turn = 0): void {
  // The frame's origin is the crate's middle, half an edge above `y`, so that `turn` spins it
  // about its own axis and it still stands on its place.
  const own = p.frame([x, y + s / 2, z], turn);
  box(own, [0, 0, 0], [s, s, s], HOUSE.teakLight);
  for (const side of BOTH) {
    // Centred at 0.42 and 0.16 high, the boards end at 0.5 of the edge, flush with the box. Their
    // thickness does not grow with `s`: they stand out by 0.015 at any size.
    for (const a of BOTH) box(own, [0, 0.42 * s * a, (s / 2) * side], [s, 0.16 * s, 0.03], HOUSE.teak);
    for (const a of BOTH) box(own, [(s / 2) * side, 0.42 * s * a, 0], [0.03, 0.16 * s, s], HOUSE.teak);
  }
}

/** Tied at its top. */
export function sack(p: Pieces, [x, y, z]: Vec3, s = 1, colour = 0xd8c890): void {
  sph(p, [x, y + 0.2 * s, z], [0.45 * s, 0.42 * s, 0.38 * s], colour);
  // Half a turn about x sets the cone on its point, so that it widens upwards out of the sack.
  cone(p, [x, y + 0.45 * s, z], [0.16 * s, 0.14 * s, 0.16 * s], colour, [Math.PI, 0, 0]);
}

export function barrel(p: Pieces, [x, y, z]: Vec3, s = 1): void {
  cyl12(p, [x, y + 0.3 * s, z], [0.42 * s, 0.6 * s, 0.42 * s], HOUSE.teak);
  for (const h of [0.12, 0.48]) cyl12(p, [x, y + h * s, z], [0.44 * s, 0.05 * s, 0.44 * s], HOUSE.iron);
}

function wicker(p: Pieces, [x, y, z]: Vec3, s: number): void {
  add(p, cylinder(8, 1.3), [x, y + 0.14 * s, z], [0.29 * s, 0.28 * s, 0.29 * s], 0xb8905a);
  cyl(p, [x, y + 0.28 * s, z], [0.4 * s, 0.04 * s, 0.4 * s], 0x9a7448);
}

/** Heaped with something of this colour. */
export function basket(p: Pieces, at: Vec3, filling: Paint, s = 1): void {
  wicker(p, at, s);
  sph(p, [at[0], at[1] + 0.29 * s, at[2]], [0.34 * s, 0.2 * s, 0.34 * s], filling);
}

/** With the morning's fish. */
export function fishBasket(p: Pieces, at: Vec3, s = 1): void {
  wicker(p, at, s);
  for (const side of BOTH) {
    const fish = [at[0] + 0.06 * s * side, at[1] + 0.32 * s, at[2]] as const;
    sph(p, fish, [0.11 * s, 0.08 * s, 0.28 * s], side > 0 ? 0x9ab4c4 : 0xd88a7a, 0.4 * side);
  }
}

/** Up to six logs along z. */
export function logPile(p: Pieces, [x, y, z]: Vec3, yaw: number, n: number, s = 1): void {
  const pile = p.frame([x, y, z], yaw, s);
  for (const k of range(Math.min(6, n))) {
    // Rows of three, two and one: k = 4 is the second log of the middle row, r = 1 and i = 1.
    const [r, i] = k < 3 ? [0, k] : k < 5 ? [1, k - 3] : [2, 0];
    // Each row is centred and so lies over the gaps of the one below: for k = 4, x = 0.26 * (1 -
    // 0.5) = 0.13 and y = 0.34.
    const at = [0.26 * (i - (2 - r) / 2), 0.12 + 0.22 * r, 0] as const;
    cyl(pile, at, [0.24, 1.3, 0.24], [0x8a5a32, 0x7a4e2c, 0x9a6a3e][k % 3]!, LYING);
    // The pale cut end is at +z only. The log ends at 0.65, and the disc reaches 0.656, so that it
    // isn't hidden inside.
    cyl(pile, [at[0], at[1], 0.651], [0.2, 0.01, 0.2], 0xd8b080, LYING);
  }
}
