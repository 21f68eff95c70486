/**
 * The battle's grid. Rows run along the field's x axis and columns along its z axis: cell (x, y) is column x in row y
 * and stands at (`wx(y)`, 0, `wz(x)`). Row 0 is the rearmost of side "a", which faces +x.
 */

import { type Vector2, Vector3 } from 'three';
import { CELL } from '../../art/war/batches/squads.ts';
import type { Cell, Side } from './records.ts';

export { CELL };

/** The field as the battle on show has it. */
export interface Grid {
  cols: number;
  rows: number;
  deployRows: number;
  terrain: string;
  /** Whether a wall may stand on it: every terrain but "field", "sea" and "island". */
  siege: boolean;
  /** The wall's row, −99 without one. */
  wallRow: number;
  /** How high squads stand on the wall, by the columns where it still stands. */
  wallTop: Map<number, number>;
}

const NO_WALL = -99;

export const createGrid = (): Grid => ({
  cols: 8,
  rows: 14,
  deployRows: 4,
  terrain: 'field',
  siege: false,
  wallRow: NO_WALL,
  wallTop: new Map(),
});

export const wx = (grid: Grid, y: number): number => (y - (grid.rows - 1) / 2) * CELL;
const wz = (grid: Grid, x: number): number => (x - (grid.cols - 1) / 2) * CELL;

/** The middle of a cell on the ground. */
export const cellPos = (grid: Grid, x: number, y: number, out = new Vector3()): Vector3 =>
  out.set(wx(grid, y), 0, wz(grid, x));

/** The cell at a place of the field, with fractions. */
export const cellAtPos = (grid: Grid, { x, z }: { x: number; z: number }): Cell => [
  z / CELL + (grid.cols - 1) / 2,
  x / CELL + (grid.rows - 1) / 2,
];

/** Models look along +z: side "a" faces rising rows. */
export const fwdYaw = (side: Side): number => (side === 'b' ? -Math.PI / 2 : Math.PI / 2);

/** The way to a side's rear: −1 or +1 in rows. */
export const rearward = (side: Side): number => (side === 'b' ? 1 : -1);

export const other = (side: Side): Side => (side === 'a' ? 'b' : 'a');

export const key = ([x, y]: Cell): string => `${x},${y}`;
/** How far apart two cells are: a diagonal counts as one. */
export const cheb = (a: Cell, b: Cell): number => Math.max(Math.abs(a[0] - b[0]), Math.abs(a[1] - b[1]));
export const rounded = ({ x, y }: Vector2): Cell => [Math.round(x), Math.round(y)];
export const inField = ({ cols, rows }: Grid, [x, y]: Cell): boolean => x >= 0 && x < cols && y >= 0 && y < rows;

/** Rams stand this far before the middle of what they knock at, in cells. */
export const RAM_AT = 0.78;

interface Wide {
  record: { pos: Cell };
  w: number;
}

/** The distance to the nearest cell of something that stands across several columns. */
export function chebTo(from: Cell, { record, w }: Wide): number {
  const [left, row] = record.pos;
  const column = Math.min(left + w - 1, Math.max(left, from[0]));
  return cheb(from, [column, row]);
}
