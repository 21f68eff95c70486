/** What grows in gardens. */

import type { Vec3 } from '../../core/pieces.ts';
import { solid, sphere } from '../../core/shapes.ts';
import type { Place } from '../kit/place.ts';

/** The colours of gardens. */
export const Y = {
  wood: 0x8a5a36,
  woodD: 0x5e3a20,
  woodL: 0xb07a4a,
  bamboo: 0xb8a35a,
  stone: 0xa8a294,
  stoneD: 0x7c766a,
  white: 0xf0ebe0,
  gold: 0xd4a640,
  red: 0xb03a2e,
  leaf: 0x4f8a3a,
  leafD: 0x3c6e2c,
  soil: 0x6a4a30,
  water: 0x4a90b8,
  pink: 0xf08ab0,
  yellow: 0xf2c84a,
} as const;

/** Seen by the hundred, so it has few faces. */
export function flower(place: Place, x: number, y: number, z: number, colour: number, s = 0.1): void {
  place.add(solid(20), [x, y, z], [s, 0.7 * s, s], colour);
  // The heart is yellow, except on petals of exactly `Y.yellow`, where it would vanish and turns
  // brown instead. Any other shade of yellow still gets the yellow heart.
  place.add(solid(8), [x, y + 0.3 * s, z], [0.4 * s, 0.3 * s, 0.4 * s], colour === Y.yellow ? 0xb8602a : Y.yellow);
}

export function leaves(place: Place, p: Vec3, s: Vec3, colour: number): void {
  place.add(sphere(9, 6), p, s, colour);
}

/** A round bush in bloom, half a metre across at size 1. */
export function bush(place: Place, x: number, z: number, s: number, bloom: number): void {
  // The turn comes from `x`, so bushes in a row look different, yet each build gives the same
  // garden. Bushes with equal `x` are turned alike.
  const plant = place.at([x, 0, z], [0, 5 * x, 0], s);
  leaves(plant, [0, 0.18, 0], [0.46, 0.38, 0.4], Y.leafD);
  leaves(plant, [0.12, 0.28, 0.05], [0.32, 0.28, 0.3], Y.leaf);
  leaves(plant, [-0.13, 0.24, 0.08], [0.28, 0.24, 0.28], 0x5f9a46);
  for (let i = 0; i < 7; i++) {
    // Steps of 2.4 radians, about 137.5 degrees, spread the blooms around without lining them up.
    // Heights cycle through 0.34, 0.32 and 0.30, so bloom 4 sits at 0.32.
    const a = 2.4 * i;
    flower(plant, 0.2 * Math.cos(a), 0.34 - 0.02 * (i % 3), 0.17 * Math.sin(a) + 0.04, bloom, 0.08);
  }
}

/** A tree with a round crown, `h` high to its first branches. */
export function tree(place: Place, low: boolean): void {
  place.cyl([0, 0.5, 0], [0.16, 1.0, 0.16], Y.woodD);
  // The leaning upper trunk starts near 0.8, inside the lower one that ends at 1.0, and its top
  // near 1.5 is hidden in the crown, which begins at 1.35. Both overlaps cover the joints.
  place.cyl([0.05, 1.15, 0.02], [0.11, 0.7, 0.11], Y.woodD, [0.05, 0, -0.15]);
  for (const [x, z] of [
    [0.14, 0.06],
    [-0.12, 0.1],
    [-0.02, -0.14],
  ] as const)
    place.cone([x, 0.05, z], [0.14, 0.16, 0.14], Y.woodD);
  place.sph([0, 1.78, 0], [1.0, 0.86, 1.0], Y.leaf);
  // At low quality the four side lobes are left out and the fruits drop from nine to four; trunk,
  // roots and main crown stay.
  if (!low)
    for (const [x, y, z, s, tone] of [
      [-0.24, 1.55, 0.2, 0.58, Y.leafD],
      [0.26, 1.58, -0.14, 0.56, Y.leafD],
      [0.16, 2.0, 0.16, 0.56, 0x5f9a46],
      [-0.18, 1.98, -0.16, 0.52, 0x5f9a46],
    ] as const)
      place.sph([x, y, z], [s, 0.86 * s, s], tone);
  for (let i = 0; i < (low ? 4 : 9); i++) {
    const a = 2.4 * i;
    // Height and distance repeat after five and two fruits, which breaks up the ring without
    // random numbers. Fruit 7 hangs at 1.42 + 0.08 * 2 = 1.58, at 0.47 from the axis.
    const y = 1.42 + 0.08 * (i % 5);
    const out = 0.44 + 0.03 * (i % 2);
    place.sph([out * Math.cos(a), y, out * Math.sin(a)], [0.11, 0.14, 0.11], i % 3 ? Y.yellow : 0xe8862a);
  }
}
