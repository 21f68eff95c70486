/** A lumber yard: first a clearing with a stump, at last a sawmill that a wheel in the stream drives. */

import type { Pieces } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { sharedShape } from '../../../core/shapes.ts';
import { smoke } from '../../buildings/officials/smoke.ts';
import { add, box, cyl, cyl12 } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { gable } from '../../kit/shapes.ts';
import { logPile } from '../../props/goods.ts';
import { ALONG_X, ALONG_Z, CUT, LOG, sawhorse, stump } from '../outdoor/tools.ts';
import { trees } from '../plants.ts';
import { heaps } from './diggings.ts';
import { hut } from './works.ts';
import { GOLD, STONE, TIMBER, TIMBER_DARK, type Work, type Yard } from './yard.ts';

const TILE = 0xa83e2a;

function planks(p: Pieces, x: number, z: number, layers: number): void {
  for (const i of range(layers)) {
    const across = i % 2 > 0;
    for (const k of range(3)) {
      const off = 0.34 * (k - 1);
      const size = across ? ([0.3, 0.1, 1.1] as const) : ([1.3, 0.1, 0.28] as const);
      box(
        p,
        [x + (across ? off : 0), 0.06 + 0.11 * i, z + (across ? 0 : off)],
        size,
        (i + k) % 2 ? 0xd8b080 : 0xc8a070,
      );
    }
  }
}

/** Open on all sides, with a saw blade in its bench. */
function sawShed(pieces: Pieces, x: number, z: number): void {
  const p = pieces.frame([x, 0, z]);
  for (const sx of BOTH) for (const sz of BOTH) cyl(p, [0.85 * sx, 0.7, 0.6 * sz], [0.1, 1.4, 0.1], TIMBER_DARK);
  roofTier(p.frame([0, 0, 0], Math.PI / 2), [0, 1.38, 0], [1.7, 0.55, 2.2], { colour: 0xc8a050, trim: TIMBER_DARK });
  bench(p);
}

function bench(p: Pieces): void {
  box(p, [0, 0.46, 0], [1.4, 0.1, 0.56], TIMBER);
  for (const sx of BOTH) for (const sz of BOTH) box(p, [0.6 * sx, 0.22, 0.2 * sz], [0.08, 0.44, 0.08], TIMBER_DARK);
  cyl(p, [-0.1, 0.63, 0.12], [0.24, 1.3, 0.24], LOG, ALONG_X);
  cyl12(p, [0.3, 0.56, -0.06], [0.56, 0.03, 0.56], 0xc0c4cc, ALONG_Z);
}

/** A mill whose wheel turns in a race beside it. `s` is its size. */
function sawmill(pieces: Pieces, x: number, z: number, s: number, grand: boolean): void {
  const p = pieces.frame([x, 0, z], 0, s);
  box(p, [0, 0.25, 0], [2.1, 0.5, 1.6], STONE);
  box(p, [0, 1, 0], [1.9, 1, 1.4], grand ? 0xa0703c : 0x9a6a3a);
  for (const sx of [-0.95, -0.3, 0.35, 0.95]) box(p, [sx, 1, 0.71], [0.09, 1, 0.05], TIMBER_DARK);
  box(p, [0, 0.9, 0.705], [0.56, 0.8, 0.03], 0x3a2618);
  const lying = p.frame([0, 0, 0], Math.PI / 2);
  roofTier(lying, [0, 1.48, 0], [2, 0.95, 2.4], {
    colour: TILE,
    trim: grand ? GOLD : TIMBER_DARK,
    hang: grand,
    chofa: grand,
  });
  // The race, and the wheel in it.
  box(p, [1.5, 0.05, 0], [0.66, 0.1, 2.9], STONE);
  box(p, [1.5, 0.08, 0], [0.46, 0.08, 2.92], 0x5aa4b4);
  const wheel = p.frame([1.44, 0.78, 0]);
  for (const side of BOTH) {
    cyl12(wheel, [0.15 * side, 0, 0], [1.36, 0.04, 1.36], TIMBER_DARK, ALONG_X);
    cyl12(wheel, [0.155 * side, 0, 0], [1.08, 0.045, 1.08], 0xa07a4e, ALONG_X);
  }
  cyl(wheel, [-0.2, 0, 0], [0.14, 0.9, 0.14], TIMBER, ALONG_X);
  for (const i of range(10)) {
    const a = (Math.PI / 5) * i;
    box(wheel, [0, 0.66 * Math.sin(a), 0.66 * Math.cos(a)], [0.34, 0.05, 0.26], TIMBER, [-a, 0, 0]);
  }
}

function crane(pieces: Pieces, x: number, z: number, h: number): void {
  const p = pieces.frame([x, 0, z], 0.5);
  box(p, [0, 0.1, 0], [0.8, 0.2, 0.8], STONE);
  cyl(p, [0, h / 2, 0], [0.16, h, 0.16], TIMBER_DARK);
  box(p, [0.55, h - 0.05, 0], [1.9, 0.11, 0.11], TIMBER);
  box(p, [0.4, h - 0.45, 0], [0.09, 1, 0.09], TIMBER, [0, 0, -0.8]);
  cyl(p, [1.35, h - 0.55, 0], [0.03, 0.9, 0.03], 0xc8b08a);
  cyl(p, [1.35, h - 1.1, 0], [0.26, 1.3, 0.26], LOG, ALONG_Z);
  for (const side of BOTH) cyl(p, [1.35, h - 1.1, 0.655 * side], [0.22, 0.01, 0.22], CUT, ALONG_Z);
}

/** A low cart with logs, its shafts on the ground. */
function timberCart(pieces: Pieces, x: number, z: number): void {
  const p = pieces.frame([x, 0, z], 1.9);
  box(p, [0, 0.45, 0], [0.7, 0.1, 1.3], TIMBER);
  for (const side of BOTH) {
    for (const at of [-0.42, 0.42]) cyl12(p, [0.42 * side, 0.27, at], [0.54, 0.07, 0.54], TIMBER_DARK, ALONG_X);
    cyl(p, [0.2 * side, 0.26, 1.05], [0.05, 1, 0.05], TIMBER, [1.95, 0, 0]);
  }
  logPile(p, [0, 0.5, 0], 0, 5);
}

export function* lumberYard(yard: Yard): Work {
  const { pieces: p, band, step, radius: r } = yard;
  const [x, z] = [-0.28 * r, -0.36 * r];
  stump(p, 0.3 * r, 0.45 * r);
  if (band === 1) {
    logPile(p, [-0.34 * r, 0, -0.1 * r], 0.3, 3);
    sawhorse(p, 0.1 * r, -0.42 * r, 0.3);
    yield;
    const tree = sharedShape('wild tree', () => trees(false).broad);
    yield;
    for (const a of [1.22, 1.5, 1.78])
      p.soft().place(
        tree,
        0xffffff,
        [(r + 0.55) * Math.cos(Math.PI * a), 0, (r + 0.55) * Math.sin(Math.PI * a)],
        0.95,
        5 * a,
      );
    if (step > 3) {
      // A roof for what has to dry.
      for (const side of BOTH) cyl(p, [-0.4 * r + 0.6 * side, 0.55, -0.5 * r], [0.08, 1.1, 0.08], TIMBER_DARK);
      add(p, gable(), [-0.4 * r, 1.05, -0.5 * r], [1.6, 0.45, 1.1], 0xc8a050);
    }
  } else if (band === 2) {
    sawShed(p, x, z);
    yield;
    if (step > 2) hut(p, [-0.6 * r, 0.34 * r], [0.95, 0.8, 0.8], 0x9a6a3a, 0xc8a050);
  } else {
    const grand = band > 3;
    sawmill(p, x, z, grand ? 1.4 : 1, grand);
    yield;
    if (grand) {
      box(p, [x - 0.9, 2.7, z - 0.7], [0.45, 2.4, 0.45], STONE);
      smoke(yard, [x - 0.9, 4, z - 0.7]);
      planks(p, 0.25 * r, -0.05 * r, 6);
    }
    yield;
    bench(p.frame([-0.5 * r, 0, 0.22 * r], 0.4));
    if (step > 2) crane(p, 0.22 * r, -0.62 * r, grand ? 3.3 : 2.8);
    yield;
    if (grand && step > 0) timberCart(p, -0.34 * r, 0.56 * r);
    yield;
    if (grand && step > 1) hut(p, [0.66 * r, -0.08 * r], [1.4, 1.1, 1.1], 0x9a6a3a, TILE);
  }
  yield;
  for (const [i, [hx, hz]] of heaps(yard).entries())
    if (i && band > 1) planks(p, hx, hz, 5);
    else logPile(p, [hx, 0, hz], 0.2, 6);
}
