/** The steps of a quarry's pit, and what keeps people from falling in. The ground itself sinks with its tiles. */

import type { Pieces } from '../../../core/pieces.ts';
import { tileHash } from '../../../core/random.ts';
import { BOTH, range } from '../../../core/series.ts';
import { plane } from '../../../core/shapes.ts';
import { box, cyl } from '../../kit/prims.ts';
import { type Quarry, STEP } from './quarries.ts';
import { ALONG_X, BAMBOO, BAMBOO_RAIL, ladder, rock } from './tools.ts';

export const CHISELLED = 0x857a66;
export const HOLE = 0x3e342a;
const WALLS = [0x857a68, 0x7c7262, 0x8c8270] as const;

/** The turn that brings +z to a neighbour. */
const SIDES = [
  [0, -1, Math.PI],
  [0, 1, 0],
  [-1, 0, -Math.PI / 2],
  [1, 0, Math.PI / 2],
] as const;

export function digPit(pieces: Pieces, quarry: Quarry, low: boolean): void {
  const { x0, y0, x1, y1, level } = quarry;
  for (let y = y0; y < y1; y++)
    for (let x = x0; x < x1; x++) {
      const own = level(x, y);
      if (own === 0) continue;
      const tile = pieces.frame([x + 0.5, 0, y + 0.5]);
      for (const [dx, dy, turn] of SIDES) {
        const next = level(x + dx, y + dy);
        if (next < own) wall(tile.frame([0.5 * dx, 0, 0.5 * dy], turn + Math.PI), x, y, own, next, low);
        // Along the north stands the face.
        if (next === 0 && dy >= 0) railing(tile.frame([0.55 * dx, 0, 0.55 * dy], turn));
      }
    }
  pitFloor(pieces, quarry, low);
}

/** Between two steps, looking towards the deeper one. */
function wall(p: Pieces, x: number, y: number, own: number, next: number, low: boolean): void {
  const [floor, top] = [-STEP * own, -STEP * next];
  const height = top - floor;
  box(p, [0, (floor + top) / 2, 0], [1.02, height, 0.08], WALLS[(x + y) % 3]!);
  // Wet dust along the foot.
  box(p, [0, floor + 0.006, 0.2], [1, 0.012, 0.32], 0x4e463a);
  box(p, [0, floor + 0.004, 0.45], [1, 0.008, 0.2], 0x6a6050);
  const line = (at: readonly [number, number], size: readonly [number, number], colour: number, lean = 0) =>
    p.place(plane(), colour, [...at, 0.05], [...size, 1], [0, 0, lean]);
  for (let k = 1; k < 2 * (own - next); k++) line([0, floor + 0.35 * k], [1, 0.025], k % 2 ? 0x5a5040 : 0x6a604e);
  if (low) return;
  for (const at of [-0.3, 0, 0.3]) {
    line([at, floor + 0.45 * height], [0.018, height / 2], CHISELLED, 0.35);
    if ((x + y) % 2 === 0) line([at, top - 0.08], [0.06, 0.1], HOLE);
  }
}

function railing(p: Pieces): void {
  for (const side of BOTH) cyl(p, [0.25 * side, 0.35, 0], [0.035, 0.7, 0.035], BAMBOO);
  for (const y of [0.3, 0.6]) cyl(p, [0, y, 0], [0.025, 1, 0.025], BAMBOO_RAIL, ALONG_X);
}

function pitFloor(p: Pieces, { x0, y0, x1, y1, level }: Quarry, low: boolean): void {
  const seed = 7 * x0 + y0;
  const south = Math.min(y1 - 1, y0 + 3);
  for (const i of range(low ? 4 : 10)) {
    const x = x0 + 1 + Math.floor(tileHash(seed, i, 31) * (x1 - x0 - 2));
    const y = y0 + Math.floor(tileHash(seed, i, 32) * (south - y0));
    if (level(x, y) === 0) continue;
    const e = 0.12 + 0.2 * tileHash(seed, i, 33);
    const [dx, dz] = [34, 35].map((k) => 0.2 + 0.6 * tileHash(seed, i, k)) as [number, number];
    const at = [x + dx, 0.35 * e - STEP * level(x, y), y + dz] as const;
    rock(p, at, [1.4 * e, e, 1.2 * e], i % 2 ? 0xa89c84 : 0x8a806c, i);
  }
  const middle = Math.floor((x0 + x1) / 2);
  const foot = level(middle, south - 1);
  if (foot > 0) ladder(p, [middle + 0.5, -STEP * foot, south - 0.08], 1.4, -0.25);
}
