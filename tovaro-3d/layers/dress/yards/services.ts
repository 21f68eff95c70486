/** Who serves the town, and what stands before their doors: from the stable to the post office. */

import { BED, cart } from '../../../art/props/carts.ts';
import { sack } from '../../../art/props/goods.ts';
import { hash1 } from '../../../core/random.ts';
import { BOTH, range } from '../../../core/series.ts';
import { YARD } from './colours.ts';
import type { Layout } from './yard.ts';

const BACK = Math.PI;

/** The animals stand at their trough. */
export const stable: Layout = function* (yard) {
  const { props: p, w, d } = yard;
  const trough = -d / 2 + 1.4;
  for (const x of [2.2, 3.7]) yard.beast('horse', x - w / 2, trough + 1.6, BACK);
  yard.beast('elephant', w / 2 - 3, trough + 2, BACK + 0.15);
  for (const [x, h] of [
    [1.1, 0.8],
    [2, 0.6],
  ] as const)
    p.box([x - w / 2, h / 2, d / 2 - 0.6], [0.8, h, 0.8], YARD.straw, 0.2 * x);
  yield;
  yard.one('farmer', 'idle', -0.6, 0.6, 0.6);
};

export const granary: Layout = function* (yard) {
  const { props: p, w, d } = yard;
  const [x, z] = [w / 2 + 1.5, d / 2 - 0.7];
  if (yard.free(x, z, 0.9, 0.9)) {
    const own = p.pieces.frame([x, 0, z - 0.1]);
    cart(own, 1.3, 1.5);
    for (const i of range(4)) sack(own, [0.56 * (i % 2) - 0.28, BED, 0.7 * (i >> 1) - 0.4], 1.2);
    sack(own, [0, BED + 0.36, -0.05], 1.2);
  }
  yield;
  yard.walker('porter', [-w / 2 + 0.5, d / 2 + 1.5], [w / 2 + 1.8, d / 2 + 1.5]);
};

/** A table for two under a parasol, on each side of the door. */
export const teahouse: Layout = function* (yard) {
  const { props: p, w, d } = yard;
  for (const side of BOTH) {
    const [x, z] = [side * (w / 2 - 0.9), d / 2 + 1.3];
    if (!yard.free(x, z, 0.9, 0.9)) continue;
    p.cyl([x, 0.36, z], [1, 0.07, 1], YARD.woodLight);
    p.cyl([x, 0.17, z], [0.16, 0.34, 0.16], YARD.woodDark);
    p.ball([x + 0.2, 0.48, z + 0.1], [0.24, 0.2, 0.24], 0x4a7a6a);
    for (const k of BOTH) p.cyl([x - 0.24 * k, 0.43, z - 0.22 * k], [0.11, 0.09, 0.11], YARD.white);
    p.cyl([x, 1.15, z], [0.07, 2.3, 0.07], YARD.woodDark);
    p.cone([x, 2.25, z], [2.4, 0.55, 2.4], side > 0 ? YARD.red : YARD.gold);
    p.ball([x, 2.55, z], [0.14, 0.14, 0.14], YARD.white);
    for (const k of BOTH) yard.one('plain', 'sit', x + 0.8 * k, z, (-k * Math.PI) / 2);
    yield;
  }
};

export const postOffice: Layout = function* (yard) {
  const { props: p, w, d } = yard;
  for (const i of range(4)) {
    const [x, z] = [0.5 - w / 2 + 0.55 * (i % 2), d / 2 + 0.45 + 0.5 * (i >> 1)];
    if (!yard.free(x, z, 0.3, 0.3)) continue;
    sack(p.pieces, [x, 0, z], 1.25, 0xc8b48a);
    p.cyl([x, 0.51, z], [0.18, 0.07, 0.18], YARD.red);
  }
  yield;
  yard.walker('clerk', [-w / 2 - 1, d / 2 + 1.6], [w / 2 + 1, d / 2 + 1.6]);
};

const HERBS = [0x6a8a3a, 0xc8a04a, 0x8a5a3a] as const;

export const clinic: Layout = function* (yard) {
  const { props: p, w, d } = yard;
  for (const side of BOTH) {
    const x = side * (w / 2 + 1);
    if (!yard.free(x, 0, 0.6, 1.2)) continue;
    for (const z of BOTH) p.cyl([x, 0.55, 0.95 * z], [0.09, 1.1, 0.09], YARD.woodDark);
    for (const y of [0.45, 0.9]) {
      p.box([x, y, 0], [0.95, 0.06, 2.1], YARD.straw);
      for (const i of range(6)) {
        const at = [x - 0.28 + 0.28 * (i % 3), y + 0.05, -0.7 + 0.8 * Math.floor(i / 3) + 0.5 * hash1(i, 9)] as const;
        p.ball(at, [0.26, 0.1, 0.4], HERBS[i % 3]!, 0, 0.2);
      }
    }
    yield;
  }
  yard.one('clerk', 'idle', 2, d / 2 + 0.6, 0.3);
};

/** A class sits in the open air, beside the way to the door. */
export const school: Layout = (yard) => {
  const { w, d } = yard;
  const x = -w / 2 + 1.9;
  for (const i of range(4))
    yard.one('plain', 'sit', x - 0.5 + (i % 2), d / 2 + 1.7 + 0.9 * (i >> 1), BACK, { size: 1.05 });
  yard.one('clerk', 'idle', x, d / 2 + 0.6);
};

export const hall: Layout = (yard) => {
  for (const side of BOTH) yard.one('drill', 'idle', 2.4 * side, yard.d / 2 + 0.5, 0, { size: 1.6 });
};

export const depot: Layout = (yard) => {
  const { w, d } = yard;
  yard.walker('porter', [-w / 2 + 2, d / 2 + 0.8], [w / 2 - 2, d / 2 + 0.8]);
  yard.walker('porter', [-w / 2 + 4, d / 2 + 1.8], [w / 2 - 4, d / 2 + 1.8]);
  yard.one('clerk', 'idle', w / 2 - 1.5, d / 2 + 0.5);
};

/** Behind the fruit beside the steps, on the hall's floor and between two of its columns. */
export const shop: Layout = (yard) => {
  yard.one('vendor', 'idle', -0.26 * yard.w, yard.d / 2 - 1.25, 0, { y: 0.32 });
};
