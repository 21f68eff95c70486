/** The lie of the land around a battle. */

import { smooth01 } from '../../../core/motion.ts';
import { CELL } from '../batches/squads.ts';

/** Length and width of the ground of a battle on land. */
export const SIZE = [130, 90] as const;

const MARGIN = [3, 2.5] as const;

/** Half the length and width of the ground that armies fight on, with a margin: rows follow each other along x. */
export const fieldExtent = (cols: number, rows: number): readonly [fx: number, fz: number] => [
  (rows * CELL) / 2 + MARGIN[0],
  (cols * CELL) / 2 + MARGIN[1],
];

/** 1 in the middle of the battle, falling to 0 at its edge. */
export const inField = (x: number, z: number, fx: number, fz: number): number =>
  Math.max(0, 1 - Math.max(Math.abs(x) / fx, Math.abs(z) / fz) ** 6);

/** Reserves walk in over so much ground behind the last rows: nobody steps out of a tree, a house or the ground. */
export const WAY_IN = 6;

/** The ground rolls fully this far outside the level part. */
const ROLLING = 8;

/** Flat wherever somebody stands or walks, or it would hide them; rolling outside, and rising into the hills behind. */
export function groundHeight(x: number, z: number, fx: number, fz: number): number {
  const waves = Math.sin(0.17 * x) + Math.cos(0.23 * z) + Math.sin(0.11 * (x + z));
  const outside = Math.max(Math.abs(x) - fx + MARGIN[0] - WAY_IN, Math.abs(z) - fz + MARGIN[1]);
  return waves * 0.55 * smooth01(outside / ROLLING) + Math.max(0, -z - 22) * 0.45;
}

/** What shapes the ground of a battle on land. */
interface Land {
  cols: number;
  rows: number;
  terrain: string;
  wallX: number;
  /** What the armies fight for stands on level ground. */
  capture?: { x: number; z: number; r: number } | null;
}

/** The height of the ground at each place: whatever lies on it asks here. */
export function reliefOf({ cols, rows, terrain, wallX, capture }: Land): (x: number, z: number) => number {
  const [fx, fz] = fieldExtent(cols, rows);
  const pass = terrain === 'pass';
  return (x, z) => {
    let y = groundHeight(x, z, fx, fz);
    if (capture) y *= smooth01((Math.hypot(x - capture.x, z - capture.z) - capture.r - 2.5) / 3);
    const beside = Math.abs(z) - fz - 1;
    // The slopes of a pass come down again behind its rocks, and run out softly before the wall.
    if (pass && beside > 0)
      y += Math.min(9, 1.1 * beside) * smooth01((x - wallX + 24) / 20) * (1 - smooth01((beside - 12) / 20));
    return y;
  };
}
