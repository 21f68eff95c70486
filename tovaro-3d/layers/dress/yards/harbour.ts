/** Where the sea comes to town: the shipyard's builders, the fish market, and the cargo on the dock. */

import { barrel, crate } from '../../../art/props/goods.ts';
import { BOTH, range } from '../../../core/series.ts';
import { YARD } from './colours.ts';
import { type Layout, WAY, type Yard } from './yard.ts';

const BACK = Math.PI;

/** They work on the hull before their hall, and timber waits at its sides. */
export function* shipyard(yard: Yard): Generator<void, void> {
  const { props: p, w, d } = yard;
  for (const side of BOTH) {
    const x = side * (w / 2 + 1.3);
    if (!yard.free(x, 0, 0.8, 1.4)) continue;
    for (const i of range(6))
      p.box([x, 0.08 + 0.16 * i, 0], [1, 0.13, 2.6], i % 2 ? YARD.woodLight : YARD.wood, 0.04 * (i % 3));
  }
  yield;
  yard.one('shipwright', 'hammer', -0.42 * w, d / 2 + 0.7, BACK);
  yard.one('shipwright', 'saw', -0.24 * w, d / 2 + 0.7, BACK);
  yard.walker('porter', [-w / 2 - 1.5, d / 2 + 1.9], [w / 2 + 1.5, d / 2 + 1.9]);
}

const FISH = [0x9ab0c0, 0xd8a050, 0xc8603a] as const;

export const fishMarket: Layout = function* (yard) {
  const { props: p, w, d } = yard;
  for (const i of range(4)) {
    const [x, z] = [(i % 2 ? 1 : -1) * (w / 2 - 0.6 - 0.95 * Math.floor(i / 2)), d / 2 + 0.85];
    if (Math.abs(x) < WAY + 0.4 || !yard.free(x, z, 0.4, 0.4)) continue;
    p.cyl([x, 0.2, z], [0.8, 0.4, 0.8], YARD.straw);
    p.cyl([x, 0.39, z], [0.7, 0.06, 0.7], 0xdcecf2);
    for (const j of range(5)) {
      const at = [x - 0.18 + 0.18 * (j % 3), 0.45, z - 0.12 + 0.24 * Math.floor(j / 3)] as const;
      p.ball(at, [0.38, 0.1, 0.14], FISH[(i + j) % 3]!, 0.5 * j, 0.1);
    }
  }
  yield;
  const x = w / 2 + 1.2;
  if (yard.free(x, 0, 0.6, 1.2)) {
    for (const z of BOTH) p.cyl([x, 0.85, z], [0.09, 1.7, 0.09], YARD.woodDark);
    for (const y of [0.95, 1.65]) p.box([x, y, 0], [0.06, 0.06, 2.2], YARD.woodDark);
    for (const i of range(12)) {
      const [y, z] = [i < 6 ? 1.4 : 0.7, 0.34 * (i % 6) - 0.85];
      p.ball([x, y, z], [0.1, 0.5, 0.2], i % 3 ? 0x8aa0b0 : 0xb8a890);
    }
  }
  // They stand beside their counters.
  yard.one('vendor', 'idle', -0.55 * w, d / 2 - 0.3, 0.3);
  yard.one('vendor', 'idle', 0.4 * w, d / 2 - 0.25, -0.2);
};

/** Around the place where ships are unloaded. */
export const dock: Layout = function* (yard) {
  const { props: p } = yard;
  for (const [x, z] of [
    [1.2, -2.6],
    [3.1, -2.6],
    [1.2, 3.2],
    [3.2, 3.4],
  ] as const) {
    if (!yard.free(x, z, 0.8, 0.45)) continue;
    crate(p.pieces, [x, 0, z], 0.66);
    crate(p.pieces, [x + 0.06, 0.66, z], 0.5, 0.4);
    barrel(p.pieces, [x - 0.65, 0, z + 0.05]);
    yield;
  }
  yard.walker('porter', [-9, 0.2], [8, 1]);
  yard.walker('porter', [-6, 0.3], [7, 0.9], { phase: 9 });
  yard.one('clerk', 'idle', 1.5, 2.2, -1.2);
};
