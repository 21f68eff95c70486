/** Places in the wild where stone, iron and crystals are dug. What is worked stands at the back, goods lie on the right. */

import type { Pieces } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { box, cyl, cyl12 } from '../../kit/prims.ts';
import { shaded } from '../../kit/tones.ts';
import { tent } from '../../props/camp.ts';
import { basket, crate } from '../../props/goods.ts';
import { cluster } from '../outdoor/crystals.ts';
import { adit, furnace } from '../outdoor/mines.ts';
import { oreCart } from '../outdoor/movers.ts';
import { derrick, dressingYard, scaffold } from '../outdoor/quarry.ts';
import { ALONG_Z, blocks, IRON, oreHeap, pick, rock, rubble, stoneCart } from '../outdoor/tools.ts';
import { hut } from './works.ts';
import { GOLD, TIMBER, TIMBER_DARK, type Work, type Yard } from './yard.ts';

/** Where the heaps of goods lie, in radii: the first comes with the second level of a band, the next with the fourth. */
export const heaps = ({ step, radius: r }: Yard): readonly (readonly [x: number, z: number])[] =>
  [[0.5 * r, 0.16 * r] as const, [0.5 * r, -0.2 * r] as const].slice(0, (step + 1) >> 1);

const LIMESTONE = 0xbcb09a;

/** Rock that is cut into steps, each higher and farther back. */
function steps(p: Pieces, band: number): void {
  const wide = 1.7 + 0.7 * band;
  for (const i of range(band + 1)) {
    const [w, h, z] = [wide - 0.3 * i, 0.6 * (i + 1), -0.55 * i];
    const colour = shaded(LIMESTONE, i % 2 ? 0.92 : 1.02);
    box(p, [0.1 * (i % 2), h / 2, z], [w, h, 0.8], colour);
    for (const k of range(Math.floor(w / 0.7)))
      box(p, [0.7 * (k - w / 1.4) + 0.5, h - 0.28, z + 0.4], [0.025, 0.5, 0.012], 0x857a66);
    for (const side of BOTH)
      rock(p, [side * (w / 2 + 0.15), 0.32 * h, z - 0.15], [1, 0.95 * h, 1.1], shaded(LIMESTONE, 0.84), i + side);
  }
  rock(p, [0, 0.5 * (band + 1), -0.55 * band - 0.6], [wide, 0.9 * (band + 1), 1.3], shaded(LIMESTONE, 0.8), 1);
}

export function* quarry(yard: Yard): Work {
  const { pieces: p, band, radius: r, low } = yard;
  const [x, z] = [-0.18 * r, -0.32 * r];
  steps(p.frame([x, 0, z]), band);
  yield;
  rubble(p, x, z + 1.1, low ? 3 : 8, band);
  pick(p, x + 1, z + 1.1, 0.6);
  basket(p, [x - 0.9, 0, z + 1], 0xb8a888);
  yield;
  if (band > 1) derrick(p.frame([0.42 * r, 0, -0.42 * r], 0.4, 0.75 + 0.08 * band));
  if (band > 2) {
    yield;
    scaffold(p.frame([x - 0.6, 0, z + 0.4]), 2);
    yield;
    // On the trodden ground, not under it.
    dressingYard(p.frame([-0.5 * r, 0.02, 0.16 * r], 0.3), band, low);
  }
  if (band > 3) {
    yield;
    stoneCart(p, -0.3 * r, 0.55 * r, 2.2);
    yield;
    hut(p, [-0.62 * r, -0.25 * r], [1.6, 1.1, 1.1], 0xb8aa90, 0xa83e2a);
  }
  yield;
  for (const [hx, hz] of heaps(yard)) blocks(p, hx, hz, [3, 2, 2]);
}

/** Over a shaft; the wheel lets the baskets down. */
function headframe(pieces: Pieces, x: number, z: number, h: number, colour: number): void {
  const p = pieces.frame([x, 0, z]);
  box(p, [0, 0.08, 0], [1.3, 0.16, 1.3], TIMBER);
  box(p, [0, 0.15, 0], [0.9, 0.05, 0.9], 0x1a1410);
  for (const sx of BOTH)
    for (const sz of BOTH) box(p, [0.36 * sx, h / 2, 0.36 * sz], [0.12, h, 0.12], colour, [-0.1 * sz, 0, 0.1 * sx]);
  for (const y of [0.35, 0.68])
    for (const side of BOTH) {
      const half = 0.36 + 0.1 * h * (0.5 - y);
      box(p, [0, y * h, half * side], [2 * half, 0.09, 0.07], colour);
      box(p, [half * side, y * h, 0], [0.07, 0.09, 2 * half], colour);
    }
  cyl12(p, [0, h + 0.1, 0], [0.95, 0.1, 0.95], TIMBER_DARK, ALONG_Z);
  cyl12(p, [0, h + 0.1, 0], [0.6, 0.13, 0.6], TIMBER, ALONG_Z);
  cyl(p, [0, h + 0.1, 0], [0.16, 0.5, 0.16], IRON, ALONG_Z);
  cyl(p, [0.45, h / 2 + 0.1, 0], [0.03, h, 0.03], 0xc8b08a, [0, 0, 0.02]);
}

export function* ironMine(yard: Yard): Work {
  const { pieces: p, band, radius: r } = yard;
  const [x, z] = [-0.2 * r, -0.38 * r];
  const size = 0.66 + 0.21 * band;
  adit(p.frame([x, 0, z], 0, size));
  yield;
  const [from, to] = [z + 0.6 * size, 0.42 * r];
  for (const i of range(Math.floor((to - from) / 0.32)))
    box(p, [x, 0.05, from + 0.32 * i + 0.1], [0.78, 0.06, 0.13], 0x6a4a2e);
  for (const side of BOTH) box(p, [x + 0.28 * side, 0.1, (from + to) / 2], [0.05, 0.06, to - from], IRON);
  yield;
  oreCart(p.frame([x, 0.12, from + 0.62 * (to - from)]));
  pick(p, x - 0.8, z + 1.2, 2);
  yield;
  if (band > 1) hut(p, [-0.66 * r, 0.12 * r], [1.1, 0.85, 0.9], 0x9a744a, 0xc8a050);
  yield;
  if (band > 2) headframe(p, 0.4 * r, -0.5 * r, band > 3 ? 3.6 : 2.9, band > 3 ? 0x5a5e66 : TIMBER_DARK);
  yield;
  if (band > 3) furnace({ pieces: p, anim: yard.anim, quality: yard.quality }, -0.55 * r, 0.42 * r);
  for (const [i, [hx, hz]] of heaps(yard).entries()) {
    yield;
    oreHeap(p, hx, hz, i ? 0x8a5a3a : 0x6e625a, 9);
    if (band > 2)
      for (const k of range(4))
        box(p, [hx + 0.75, 0.1 + 0.1 * (k >> 1), hz + 0.2 * (k % 2)], [0.4, 0.09, 0.16], 0xa4aab2);
  }
}

export function* crystalWorks(yard: Yard): Work {
  const { pieces: p, band, radius: r, dice, low } = yard;
  const [x, z] = [-0.14 * r, -0.34 * r];
  const reach = 0.42 + 0.38 * band;
  rock(p, [x, 0.16, z], [2.4 * reach, 0.7, 2 * reach], 0x6a6472, 0.4);
  yield;
  const count = 2 + band;
  for (const i of range(count)) {
    const a = (2 * Math.PI * i) / count + 0.5 * dice.unit();
    const size = 0.9 + 0.16 * band + 0.4 * dice.unit();
    cluster(p.frame([x + reach * Math.cos(a), 0.1, z + 0.8 * reach * Math.sin(a)], 3 * i, size), i % 3 !== 2, low);
    yield;
  }
  cluster(p.frame([x, 0.42, z], 1, 1.2 + 0.45 * band), true, low);
  pick(p, x + 1.2, z + reach + 0.4, 1);
  yield;
  if (band > 1) tent(p.frame([-0.66 * r, 0, 0.08 * r]), [1.3, 1.05, 1.4]);
  yield;
  if (band > 2) hut(p, [0.42 * r, -0.55 * r], [1.2, 0.95, 0.9], 0x9a744a, 0x4a72a0);
  if (band > 3) {
    yield;
    // The finest of them stands on a plinth of its own.
    const shrine = p.frame([-0.55 * r, 0, 0.42 * r]);
    cyl12(shrine, [0, 0.18, 0], [1.9, 0.36, 1.9], 0xece4d0);
    cyl12(shrine, [0, 0.5, 0], [1.3, 0.3, 1.3], 0xf2ecdc);
    cyl12(shrine, [0, 0.38, 0], [1.5, 0.06, 1.5], GOLD);
    cluster(shrine.frame([0, 0.6, 0], 0.5, 1.7), false, low);
  }
  for (const [i, [hx, hz]] of heaps(yard).entries()) {
    yield;
    crate(p, [hx, 0, hz], 0.6, 0.2);
    cluster(p.frame([hx, 0.52, hz], i, 0.5), i > 0, low);
    basket(p, [hx + 0.65, 0, hz + 0.2], i ? 0x8ac4ff : 0xb88cff);
  }
}
