/** What the town meets at under the open sky: the market's gate, notice boards and the festival square. */

import { BOTH, range } from '../../../core/series.ts';
import { flag } from '../../kit/flag.ts';
import { box, cyl } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { type Builder, GOLD, RED, TEAK, WHITE } from './official.ts';
import { sign } from './sign.ts';

const FLAGS = [0xc8302a, 0xe8c040, 0x2a8a5a, 0x2a4a9a, 0xd8507a] as const;

/** The stalls behind it are the town's. */
export const marketGate: Builder = (o) => {
  const p = o.pieces.frame([0, 0, o.d / 2 - 0.5]);
  for (const side of BOTH) {
    box(p, [2.2 * side, 1.6, 0], [0.5, 3.2, 0.5], RED);
    box(p, [2.2 * side, 3.25, 0], [0.62, 0.1, 0.62], GOLD);
  }
  box(p, [0, 3.4, 0], [5.2, 0.4, 0.6], RED);
  roofTier(p, [0, 3.6, 0], [5.6, 1, 1.2], { colour: 0xc88a30, trim: GOLD, hang: true, chofa: true });
  sign(p, [0, 2.9, 0.32], 3, RED);
  for (const [i, colour] of [...FLAGS, 0xe8732a].entries())
    flag(o, (i - 2.5) * 2.2 + (i < 3 ? -2.4 : 2.4), o.d / 2 - 1.6, 3.4, colour);
  return null;
};

export const board: Builder = ({ pieces: p }) => {
  for (const side of BOTH) box(p, [1.1 * side, 1.1, 0], [0.16, 2.2, 0.16], TEAK);
  box(p, [0, 1.4, 0], [2.4, 1.3, 0.1], 0xe9dcb6);
  for (const y of [1.65, 1.1]) {
    box(p, [-0.75, y, 0.06], [0.7, 0.4, 0.02], WHITE, [0, 0, -0.04]);
    box(p, [0.25, y, 0.06], [0.7, 0.4, 0.02], WHITE, [0, 0, 0.05]);
  }
  roofTier(p, [0, 2.2, 0], [2.8, 0.55, 0.6], { colour: RED, trim: GOLD, hang: true });
  return null;
};

export const festivalSquare: Builder = (o) => {
  const { w, d } = o;
  const stage = o.pieces.frame([0, 0, -0.15 * d]);
  box(stage, [0, 0.3, 0], [5, 0.6, 3], TEAK);
  for (const x of BOTH) for (const z of BOTH) cyl(stage, [2.3 * x, 1.8, 1.3 * z], [0.2, 3, 0.2], RED);
  roofTier(stage, [0, 3.3, 0], [5.6, 1.2, 3.6], { colour: RED, trim: GOLD, hang: true, chofa: true });
  for (const i of range(10)) {
    const a = (2 * Math.PI * i) / 10;
    flag(o, Math.cos(a) * (w / 2 - 1), Math.sin(a) * (d / 2 - 1), 3.2, FLAGS[i % 5]!);
  }
  return null;
};
