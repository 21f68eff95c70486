/** A pond in the wild with a pier, boats, and fish that dry in the sun. */

import type { Pieces } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { disc, plane } from '../../../core/shapes.ts';
import { glow } from '../../kit/glow.ts';
import { add, box, cone, cyl, cyl12, sph } from '../../kit/prims.ts';
import { fishBasket } from '../../props/goods.ts';
import { boatShape } from '../boats.ts';
import { blade } from '../leaves.ts';
import { ALONG_X, rock } from '../outdoor/tools.ts';
import { heaps } from './diggings.ts';
import { hut } from './works.ts';
import { GOLD, STONE, TIMBER, TIMBER_DARK, type Work, type Yard } from './yard.ts';

const WATER = 0x5aa4b4;

function pond({ pieces: p, radius: r, low }: Yard, z: number, wide: number, deep: number): void {
  add(p, disc(low ? 14 : 24, true), [0, 0.04, z], [wide + 0.5, 1, deep + 0.5], 0xc4ac74);
  add(p, disc(low ? 14 : 24, true), [0, 0.055, z], [wide, 1, deep], WATER);
  add(p, disc(12, true), [0.1 * wide, 0.06, z - 0.08 * deep], [0.66 * wide, 1, 0.6 * deep], 0x3f8ca4);
  const count = Math.round(4 * r);
  for (const i of range(count)) {
    const a = (2 * Math.PI * i) / count;
    const [x, away] = [0.5 * (wide + 0.3) * Math.cos(a), z + 0.5 * (deep + 0.3) * Math.sin(a)];
    if (i % 3 === 1 && !low) {
      // Reeds.
      for (const k of range(4))
        p.place(
          blade(),
          k % 2 ? 0x6a9a44 : 0x88ac50,
          [x + 0.08 * k, 0.03, away],
          [0.06, 0.5 + 0.1 * k, 0.06],
          [0.12 * (k - 1.5), 0, 0],
        );
    } else rock(p, [x, 0.06, away], [0.3 + 0.08 * (i % 3), 0.2, 0.28], i % 2 ? 0xa8a090 : 0x90887a, i);
  }
}

function dryingRack(pieces: Pieces, x: number, z: number): void {
  const p = pieces.frame([x, 0, z], 0.2);
  for (const side of BOTH) cyl(p, [0.55 * side, 0.52, 0], [0.06, 1.04, 0.06], TIMBER_DARK);
  for (const y of [0.62, 1]) {
    cyl(p, [0, y, 0], [0.04, 1.2, 0.04], TIMBER, ALONG_X);
    for (const i of range(5)) box(p, [0.2 * (i - 2), y - 0.15, 0], [0.1, 0.24, 0.03], i % 2 ? 0xc0ccd0 : 0x9ab4be);
  }
}

/** Fresh fish under a red awning. */
function fishStall(pieces: Pieces, x: number, z: number): void {
  const p = pieces.frame([x, 0, z], Math.PI / 2);
  box(p, [0, 0.3, 0], [1.4, 0.6, 0.6], 0x9a6a3a);
  box(p, [0, 0.62, 0], [1.5, 0.05, 0.7], 0xd8e4e4);
  for (const i of range(5))
    sph(p, [0.26 * (i - 2), 0.68, 0.1 * (i % 2)], [0.12, 0.08, 0.32], i % 2 ? 0x8ab0c8 : 0xe09a7a);
  for (const sx of BOTH) for (const sz of BOTH) cyl(p, [0.72 * sx, 0.7, 0.4 * sz], [0.05, 1.4, 0.05], TIMBER_DARK);
  for (const i of range(5))
    box(p, [0.34 * (i - 2), 1.42, 0.05], [0.34, 0.04, 1.1], i % 2 ? 0xf0e8d8 : 0xd84a2a, [0.15, 0, 0]);
}

function lighthouse(pieces: Pieces, x: number, z: number): void {
  const p = pieces.frame([x, 0, z]);
  cyl12(p, [0, 0.2, 0], [1.5, 0.4, 1.5], STONE);
  for (const i of range(4))
    cyl12(p, [0, 0.8 + 0.8 * i, 0], [1.04 - 0.09 * i, 0.8, 1.04 - 0.09 * i], i % 2 ? 0xc8442a : 0xf0e8d8);
  cyl12(p, [0, 3.64, 0], [1.15, 0.08, 1.15], TIMBER_DARK);
  cyl12(p, [0, 3.92, 0], [0.5, 0.5, 0.5], glow(0xffe9a0, 1.7));
  for (const i of range(4))
    cyl(p, [0.42 * Math.cos(1.57 * i + 0.8), 3.92, 0.42 * Math.sin(1.57 * i + 0.8)], [0.05, 0.52, 0.05], TIMBER_DARK);
  cone(p, [0, 4.42, 0], [1.2, 0.5, 1.2], GOLD);
}

export function* fishingPost(yard: Yard): Work {
  const { pieces: p, band, radius: r } = yard;
  const [z, wide, deep] = [-0.4 * r, 1.5 * r, 0.95 * r];
  pond(yard, z, wide, deep);
  yield;
  const shore = z + deep / 2 + 0.25;
  const length = 0.62 * deep;
  const pier = p.frame([-0.08 * r, 0, shore]);
  const broad = band > 3 ? 1.1 : 0.8;
  for (const i of range(Math.round(length / 0.3)))
    box(pier, [0, 0.3, -0.3 * i], [broad, 0.06, 0.26], i % 2 ? 0x9a744a : 0x8a6640);
  for (const side of BOTH)
    for (const k of range(3)) cyl(pier, [0.5 * broad * side, 0.24, -k * 0.45 * length], [0.1, 0.62, 0.1], TIMBER_DARK);
  yield;
  const boat = (x: number, away: number, size: number, yaw: number) =>
    p.soft().place(boatShape('boat'), 0xffffff, [x, 0.02, away], size, yaw);
  boat(-0.08 * r + 0.5 * broad + 0.5, z + 0.05 * deep, 0.6 + 0.06 * band, 0.15);
  yield;
  if (band > 2) boat(-0.42 * r, z - 0.05 * deep, 0.7, -0.4);
  if (band > 3) boat(0.44 * r, z - 0.12 * deep, 0.85, 0.9);
  yield;
  if (band > 1) {
    const [w, h, d] = band > 3 ? [1.8, 1.2, 1.2] : [1.1, 0.85, 0.9];
    hut(p, [-0.58 * r, 0.36 * r], [w, h, d], band > 3 ? 0xece4d0 : 0x9a744a, band > 3 ? 0xa83e2a : 0x5a7a9a);
  }
  yield;
  if (band > 2) fishStall(p, 0.3 * r, 0.52 * r);
  yield;
  if (band > 3) lighthouse(p, 0.78 * r, 0.06 * r);
  yield;
  for (const [i, [hx]] of heaps(yard).entries()) dryingRack(p, hx - 0.06 * r, 0.2 * r + 0.55 * i);
  fishBasket(p, [-0.32 * r, 0, shore + 0.4]);
  // A net hangs over the end of the pier.
  add(p, plane(), [0, 0.2, shore - length - 0.02], [0.5, 0.3, 1], 0xc8b890, [0, Math.PI, 0]);
}
