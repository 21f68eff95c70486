/** Rice and fruit farms out in the wild. */

import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { sharedShape } from '../../../core/shapes.ts';
import { box, cyl, cyl12 } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { basket } from '../../props/goods.ts';
import { cropShape } from '../crops/plants.ts';
import { buffalo, scarecrow } from '../outdoor/farm-shapes.ts';
import { ALONG_Z, ladder } from '../outdoor/tools.ts';
import { haystack } from '../outdoor/workplaces.ts';
import { fruitTrees } from '../plants.ts';
import { heaps } from './diggings.ts';
import { hut } from './works.ts';
import { TIMBER, TIMBER_DARK, type Work, type Yard } from './yard.ts';

const THATCH = 0xc8a050;

/** Where the plots lie: up to six, in rows of three. */
const plots = ({ band, radius: r }: Yard): (readonly [x: number, z: number])[] =>
  range(Math.min(6, band + 1)).map((i) => [-0.62 * r + 0.6 + 1.45 * (i % 3), -0.12 * r + 1.25 * Math.floor(i / 3)]);

/** A barn on legs, out of reach of mice. */
function granary(pieces: Pieces, x: number, z: number, size: number): void {
  const p = pieces.frame([x, 0, z], 0, size);
  for (const sx of BOTH) for (const sz of BOTH) cyl(p, [0.55 * sx, 0.35, 0.45 * sz], [0.12, 0.7, 0.12], TIMBER_DARK);
  box(p, [0, 0.7, 0], [1.5, 0.08, 1.25], TIMBER);
  box(p, [0, 1.14, 0], [1.25, 0.8, 1], 0xb8905a);
  for (const y of [0.95, 1.2]) box(p, [0, y, 0], [1.27, 0.03, 1.02], TIMBER_DARK);
  box(p, [0, 1.08, 0.51], [0.36, 0.5, 0.03], 0x4a3018);
  roofTier(p, [0, 1.5, 0], [1.8, 0.75, 1.5], { colour: THATCH, trim: TIMBER_DARK });
  ladder(p, [0, 0, 0.95], 0.85, 0.35);
}

/** Cloths on crossed bamboo, as they turn over the salt pans and paddies. */
function windmill(pieces: Pieces, x: number, z: number, h: number): void {
  const p = pieces.frame([x, 0, z]);
  for (const sx of BOTH)
    for (const sz of BOTH) box(p, [0.3 * sx, h / 2, 0.3 * sz], [0.1, h, 0.1], TIMBER_DARK, [-0.1 * sz, 0, 0.1 * sx]);
  for (const y of [0.3, 0.6]) box(p, [0, y * h, 0], [0.9 - 0.4 * y, 0.07, 0.9 - 0.4 * y], TIMBER);
  cyl(p, [0, h, 0.2], [0.14, 0.9, 0.14], TIMBER, ALONG_Z);
  for (const i of range(6)) {
    const sail = p.frame([0, h, 0.6], [0, 0, (Math.PI / 3) * i + 0.3]);
    cyl(sail, [0, 0.62, 0], [0.04, 1.25, 0.04], 0xc9a46a);
    box(sail, [0.17, 0.78, 0], [0.32, 0.8, 0.02], i % 2 ? 0xf0e8d4 : 0xd8623a, [0, 0.3, 0]);
  }
}

function paddy(p: Pieces, x: number, z: number, ripe: boolean, low: boolean): void {
  box(p, [x, 0.06, z], [1.35, 0.12, 1.15], 0x8a6a3e);
  box(p, [x, 0.1, z], [1.15, 0.06, 0.95], 0x6a9aa4);
  const rice = cropShape('rice', ripe ? 'ripe' : 'growing', false);
  const [nx, nz] = low ? [3, 2] : [4, 3];
  for (const i of range(nx * nz)) {
    const at: Vec3 = [
      x + 1.05 * (((i % nx) + 0.5) / nx - 0.5),
      0.12,
      z + 0.85 * ((Math.floor(i / nx) + 0.5) / nz - 0.5),
    ];
    p.soft().place(rice, 0xffffff, at, 0.62, 2 * i);
  }
}

/** What farms of both kinds build as they grow. */
function farmstead({ pieces: p, band, radius: r }: Yard): void {
  if (band === 1) hut(p, [0.42 * r, -0.45 * r], [0.95, 0.75, 0.8], 0xd0b07a, THATCH);
  else granary(p, 0.48 * r, -0.52 * r, 0.82 + 0.08 * band);
  if (band > 2) windmill(p, -0.5 * r, -0.58 * r, 2.2 + 0.3 * band);
  if (band > 3) hut(p, [0, -0.62 * r], [2.3, 1.4, 1.4], 0xa8482e, 0x8a5a34, 0xf0e4c8);
}

export function* riceFarm(yard: Yard): Work {
  const { pieces: p, band, radius: r, low } = yard;
  for (const [i, [x, z]] of plots(yard).entries()) {
    paddy(p, x, z, band > 3 || i % 2 > 0, low);
    yield;
  }
  farmstead(yard);
  yield;
  const plain = p.soft();
  if (band > 1) plain.place(scarecrow(), 0xffffff, [-0.62 * r, 0, 0.3 * r + 0.4], 0.8, 0.4);
  yield;
  if (band > 2) plain.place(buffalo(), 0xffffff, [-0.38 * r, 0, 0.6 * r], 0.75, 0.5);
  for (const [hx, hz] of heaps(yard)) {
    yield;
    haystack(p.frame([hx, 0, hz]), 0.62);
    for (const i of range(3)) basket(p, [hx + 0.62, 0, hz + 0.4 * (i - 1)], 0xe0c878);
  }
}

const ORCHARD = ['mango', 'banana', 'durian'] as const;
const FRUIT = [0xf2c030, 0xe8902a, 0x7ab83a, 0xd84a3a];

export function* fruitFarm(yard: Yard): Work {
  const { pieces: p, band, step } = yard;
  for (const [i, [x, z]] of plots(yard).entries()) {
    cyl12(p, [x, 0.03, z], [1, 0.06, 1], 0x7a5a38);
    const size = 0.62 + 0.05 * band + 0.02 * step;
    const kind = ORCHARD[i % 3]!;
    const tree = sharedShape(`fruit tree ${kind}`, fruitTrees[kind]);
    p.soft().place(tree, 0xffffff, [x, 0.03, z], i % 3 === 1 ? 1.25 * size : size, 2 * i);
    yield;
  }
  farmstead(yard);
  yield;
  for (const [hx, hz] of heaps(yard))
    for (const i of range(4)) basket(p, [hx + 0.42 * (i % 2), 0, hz + 0.42 * (i >> 1)], FRUIT[i]!);
}
