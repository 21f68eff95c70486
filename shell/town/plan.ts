/** The main lines of a town: where its wall, gates, streets, river and coast run. Any size of map works. */

import { clamp } from '../../tovaro-3d/core/motion.ts';
import { tileHash, valueNoise } from '../../tovaro-3d/core/random.ts';
import type { Dice } from './dice.ts';
import type { Bounds } from './tiles.ts';

/** A stretch of whole tiles along one axis, both ends included. */
export interface Band {
  a: number;
  b: number;
}

export interface Plan {
  width: number;
  height: number;
  wall: Bounds;
  /** Streets that run north to south, by their columns, and east to west, by their rows. */
  avenues: Band[];
  streets: Band[];
  /** The avenues as they are paved: between two streets a lesser one may lie a few steps aside. */
  runs: Bounds[];
  /** The ground between the streets, by column and row from the north-west. */
  blocks: Bounds[][];
  /** Which avenue and which street meet at the town's centre. */
  centre: { avenue: number; street: number };
  /** First and last column of the river in a row. */
  river(y: number): Band;
  /** First row of sand and first row of sea in a column. */
  coast(x: number): { sand: number; sea: number };
  noise(x: number, y: number, scale: number, k?: number): number;
}

/** The middle street leads to a gate; in a large town every fourth one from there does too. */
export const hasGate = (street: number, centre: number): boolean => (street - centre) % 4 === 0;

export const middle = (band: Band): number => Math.floor((band.a + band.b) / 2);

/** Cuts a stretch into blocks with streets between them: broad blocks at the centre, narrow ones at the wall. */
function divide(from: number, to: number, dice: Dice): { blocks: Band[]; streets: Band[] } {
  const n = Math.max(4, 2 * Math.round((to - from + 1) / 48));
  const mid = n / 2 - 1;
  const widths = Array.from({ length: n - 1 }, (_, i) => (i === mid ? 5 : 3));
  const weights = Array.from({ length: n }, (_, i) => {
    const fromCentre = Math.abs(i - (n - 1) / 2);
    return fromCentre < 1 ? 1.2 : i === 0 || i === n - 1 ? 0.8 : 0.92 + 0.2 * dice.unit();
  });
  const room = to - from + 1 - widths.reduce((sum, w) => sum + w, 0);
  const total = weights.reduce((sum, w) => sum + w, 0);
  const blocks: Band[] = [];
  const streets: Band[] = [];
  let weight = 0;
  let paved = 0;
  for (let i = 0; i < n; i++) {
    const a = from + paved + Math.round((weight / total) * room);
    weight += weights[i]!;
    const b = from + paved + Math.round((weight / total) * room) - 1;
    blocks.push({ a, b });
    if (i === n - 1) break;
    streets.push({ a: b + 1, b: b + widths[i]! });
    paved += widths[i]!;
  }
  return { blocks, streets };
}

export function makePlan(width: number, height: number, seed: number, dice: Dice): Plan {
  const wall = {
    x0: Math.round(width * 0.22),
    y0: Math.round(height * 0.2),
    x1: Math.round(width * 0.7),
    y1: Math.round(height * 0.685),
  };
  // Inside the wall: a strip of grass, then the lane along the wall, then the blocks.
  const columns = divide(wall.x0 + 4, wall.x1 - 4, dice);
  const rows = divide(wall.y0 + 4, wall.y1 - 4, dice);
  const main = { avenue: columns.streets.length >> 1, street: rows.streets.length >> 1 };
  const blocks = columns.blocks.map((c) => rows.blocks.map((r) => ({ x0: c.a, x1: c.b, y0: r.a, y1: r.b })));
  const runs: Bounds[] = [];
  columns.streets.forEach((avenue, i) => {
    rows.blocks.forEach((row, j) => {
      const straight = hasGate(i, main.avenue) || (Math.abs(i - main.avenue) === 1 && (j - main.street) >> 1 === 0);
      const aside = straight ? 0 : dice.pick([-3, -2, 0, 2, 3]);
      runs.push({ x0: avenue.a + aside, x1: avenue.b + aside, y0: row.a, y1: row.b });
      blocks[i]![j]!.x1 += aside;
      blocks[i + 1]![j]!.x0 += aside;
    });
  });
  const noise = (x: number, y: number, scale: number, k = 0) =>
    valueNoise(x / scale, y / scale, (ix, iy) => tileHash(ix, iy, seed + k));
  const shore = height - clamp(Math.round(height * 0.165), 30, 90);
  return {
    width,
    height,
    wall,
    avenues: columns.streets,
    streets: rows.streets,
    runs,
    blocks,
    centre: main,
    river(y) {
      const away = clamp(Math.max(wall.y0 - y, y - wall.y1) / 30, 0, 1);
      const bend = (noise(0, y, 24, 5) - 0.5) * (5 + 26 * away);
      const x = Math.round(wall.x1 + 15 + bend + 10 * away * away);
      return { a: x - 3, b: x + 3 };
    },
    coast(x) {
      const sand = Math.round(shore + 7 * (noise(x, 0, 22, 6) - 0.5));
      return { sand, sea: sand + 4 + Math.round(3 * noise(x, 9, 9, 7)) };
    },
    noise,
  };
}
