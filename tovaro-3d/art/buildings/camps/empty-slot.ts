/** A legion's slot that is still free: its lines are staked out, and what a camp begins with lies ready. */

import type { Pieces } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { T } from '../../../services/text/text.ts';
import { lettered } from '../../kit/lettering.ts';
import { box, cyl, cyl12, sph } from '../../kit/prims.ts';
import { hearth } from '../../props/camp.ts';
import { logPile } from '../../props/goods.ts';
import { GOLD } from '../officials/official.ts';

const POLE = 0x6a4a2a;
const ROPE = 0xe8dcc0;
const CANVAS = 0xd8cca8;
const EARTH = 0xa8986c;
/** Half of the smallest camp's side. */
const H = 6;

function lines(p: Pieces): void {
  for (const x of BOTH)
    for (const z of BOTH) {
      cyl(p, [H * x, 0.5, H * z], [0.16, 1, 0.16], POLE);
      box(p, [H * x, 1, H * z], [0.2, 0.12, 0.2], 0xd84a2a);
    }
  for (const i of range(4)) {
    const side = p.frame([0, 0, 0], (i * Math.PI) / 2);
    box(side, [0, 0.5, H], [2 * H, 0.03, 0.03], ROPE);
    for (const k of range(5)) cyl(side, [2 * k - 4, 0.3, H], [0.08, 0.6, 0.08], POLE);
  }
}

/** Two poles at each end under a ridge, and the canvas half drawn over them. */
function tentFrame(pieces: Pieces, x: number): void {
  const p = pieces.frame([x, 0, 2.6]);
  const [half, ridge] = [1.1, 1.5];
  const lean = Math.atan2(half, ridge);
  const leg = Math.hypot(half, ridge);
  for (const z of [-1.3, 1.3])
    for (const side of BOTH) cyl(p, [(side * half) / 2, ridge / 2, z], [0.08, leg, 0.08], POLE, [0, 0, side * lean]);
  cyl(p, [0, ridge, 0], [0.07, 2.9, 0.07], POLE, [Math.PI / 2, 0, 0]);
  box(p, [-half / 2 - 0.05, ridge / 2, -0.6], [0.03, leg, 1.4], CANVAS, [0, 0, -lean]);
  cyl(p, [1.5, 0.16, 0], [0.32, 2, 0.32], CANVAS, [Math.PI / 2, 0, 0]);
}

export function emptySlot(p: Pieces, low: boolean): void {
  lines(p);
  // Trodden ground where people have begun to work.
  for (const [x, z, d] of [
    [0, -0.2, 2.8],
    [-3.2, 2.6, 4.2],
    [3.2, 2.6, 4.2],
    [2.5, -2.2, 3],
  ] as const)
    cyl12(p, [x, 0.012, z], [d, 0.024, d], EARTH);
  for (const x of BOTH) tentFrame(p, 3.2 * x);
  hearth(p.frame([0, 0.02, -0.2]), 0.6);
  cyl(p, [0, 1.9, -4.2], [0.1, 3.8, 0.1], POLE);
  sph(p, [0, 3.86, -4.2], [0.18, 0.18, 0.18], GOLD);
  for (const x of BOTH) cyl(p, [0.5 * x, 0.6, 6.35], [0.09, 1.2, 0.09], POLE);
  lettered(p, [0, 1.25, 6.38], 1.5, T('空驻地'), {
    high: 0.4,
    ground: '#8a6a42',
    letters: '#fff4d8',
    frame: '#4a2e1a',
  });
  if (low) return;
  for (const i of range(4)) box(p, [0.7 * (i % 2) - 3, 0.23 + 0.4 * (i >> 1), -2], [0.6, 0.4, 0.5], 0x9a948a, 0.12 * i);
  logPile(p, [2.5, 0, -2.06], Math.PI / 2, 5, 1.35);
  for (const i of range(4))
    box(p, [0.75 * (i % 2) - 1.2, 0.12 + 0.2 * (i >> 1), -3.6], [0.7, 0.18, 0.5], CANVAS, 0.15 * i);
}
