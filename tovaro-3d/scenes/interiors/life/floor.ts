/** The floor of a home in cells: where a pet can stand, and how it gets from one place to another. */

import { clamp, type Spot } from '../../../core/motion.ts';
import type { Footprint } from '../furnish/context.ts';

const CELL = 0.2;
/** What a pet keeps from furniture, and from the floor's edges. */
const RADIUS = 0.26;
const EDGE = 0.32;
/** Straight steps first; a diagonal one never cuts a corner. */
const STEPS = [
  [1, 0],
  [-1, 0],
  [0, 1],
  [0, -1],
  [1, 1],
  [1, -1],
  [-1, 1],
  [-1, -1],
] as const;

export interface FloorSize {
  /** The floor's width, and its back and front edges. */
  W: number;
  z0: number;
  z1: number;
}

export interface Floor extends FloorSize {
  columns: number;
  rows: number;
  /** 1 for every cell that a pet can stand on. */
  free: Uint8Array;
  /** The cell before each on the way from the last start; −1 where no way leads. */
  from: Int32Array;
  /** Room for the search. */
  queue: Int32Array;
}

export function createFloor({ W, z0, z1 }: FloorSize): Floor {
  const columns = Math.max(2, Math.floor(W / CELL));
  const rows = Math.max(2, Math.floor((z1 - z0) / CELL));
  const count = columns * rows;
  const [free, from, queue] = [new Uint8Array(count), new Int32Array(count), new Int32Array(count)];
  return { W, z0, z1, columns, rows, free, from, queue };
}

export const middleOf = ({ W, z0, columns }: Floor, cell: number): Spot => ({
  x: -W / 2 + ((cell % columns) + 0.5) * CELL,
  z: z0 + (Math.floor(cell / columns) + 0.5) * CELL,
});

function cellOf({ W, z0, columns, rows }: Floor, { x, z }: Spot): number {
  const row = clamp(Math.floor((z - z0) / CELL), 0, rows - 1);
  return row * columns + clamp(Math.floor((x + W / 2) / CELL), 0, columns - 1);
}

export const isFree = (floor: Floor, at: Spot): boolean => floor.free[cellOf(floor, at)] === 1;

function covers({ x, z, w, d, rot }: Footprint, at: Spot, margin: number): boolean {
  const [dx, dz] = [at.x - x, at.z - z];
  const a = (rot * Math.PI) / 180;
  const u = dx * Math.cos(a) - dz * Math.sin(a);
  const v = dx * Math.sin(a) + dz * Math.cos(a);
  return Math.abs(u) <= w / 2 + margin && Math.abs(v) <= d / 2 + margin;
}

export function furnishFloor(floor: Floor, furniture: readonly Footprint[]): void {
  const { W, z0, z1, free } = floor;
  for (let cell = 0; cell < free.length; cell++) {
    const at = middleOf(floor, cell);
    const inside = Math.abs(at.x) < W / 2 - EDGE && at.z > z0 + EDGE && at.z < z1 - EDGE;
    free[cell] = Number(inside && !furniture.some((piece) => covers(piece, at, RADIUS)));
  }
}

export function nearestFree(floor: Floor, to: Spot): Spot | undefined {
  let best: Spot | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (let cell = 0; cell < floor.free.length; cell++) {
    if (!floor.free[cell]) continue;
    const at = middleOf(floor, cell);
    const far = (at.x - to.x) ** 2 + (at.z - to.z) ** 2;
    if (far < least) [best, least] = [at, far];
  }
  return best;
}

/** The cells that can be reached from a place, in their order; `wayTo` then leads to any of them. */
export function reach(floor: Floor, at: Spot): number[] {
  const { columns, rows, free, from, queue } = floor;
  from.fill(-1);
  const start = cellOf(floor, at);
  from[start] = start;
  queue[0] = start;
  let count = 1;
  for (let i = 0; i < count; i++) {
    const cell = queue[i]!;
    const [x, z] = [cell % columns, Math.floor(cell / columns)];
    const open = (dx: number, dz: number) =>
      x + dx >= 0 && x + dx < columns && z + dz >= 0 && z + dz < rows && free[cell + dx + dz * columns] === 1;
    for (const [dx, dz] of STEPS) {
      const next = cell + dx + dz * columns;
      if (!open(dx, dz) || from[next] !== -1) continue;
      if (dx && dz && !(open(dx, 0) && open(0, dz))) continue;
      from[next] = cell;
      queue[count++] = next;
    }
  }
  return [...queue.subarray(0, count)].sort((a, b) => a - b);
}

function sees(floor: Floor, a: Spot, b: Spot): boolean {
  const parts = Math.ceil(Math.hypot(b.x - a.x, b.z - a.z) / 0.1);
  for (let j = 1; j < parts; j++)
    if (!isFree(floor, { x: a.x + ((b.x - a.x) * j) / parts, z: a.z + ((b.z - a.z) * j) / parts })) return false;
  return true;
}

/** The corners of the way to a cell, from the place that `reach` was asked for: always on to the farthest in sight. */
export function wayTo(floor: Floor, goal: number, start: Spot): Spot[] {
  const { from } = floor;
  const steps: Spot[] = [];
  for (let cell = goal; from[cell] !== cell; cell = from[cell]!) steps.unshift(middleOf(floor, cell));
  const way: Spot[] = [];
  let at = start;
  for (let i = 0; i < steps.length; ) {
    let j = steps.length - 1;
    while (j > i && !sees(floor, at, steps[j]!)) j--;
    at = steps[j]!;
    way.push(at);
    i = j + 1;
  }
  return way;
}
