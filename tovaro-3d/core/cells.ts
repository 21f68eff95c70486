/**
 * Large geometries in parts that a picture can leave out by themselves: those that are not in view, and the small
 * pieces of those far away.
 */

import { Box3, type BufferGeometry } from 'three';
import { clamp } from './motion.ts';

/**
 * Squares on the ground, `across` by `across` of them, each `side` tiles long; what lies beyond belongs to the
 * outermost. The corner may be moved before a writer is filled anew.
 */
export interface Grid {
  x: number;
  z: number;
  side: number;
  across: number;
}

export interface Cell {
  box: Box3;
  /** Where its triangles begin in the index. */
  from: number;
  /** Where those of its pieces of each size end, the largest first. */
  ends: readonly number[];
}

/**
 * The size of a piece is the root of the area that its two longest sides span, in tiles. These part walls and roofs
 * from doors and signs, those from railings and pots, and those from what is a speck a few houses away.
 */
const SIZES = [1, 0.45, 0.2] as const;
const KINDS = SIZES.length + 1;
const AREAS = SIZES.map((size) => size * size);
/** Posts this tall carry something, however thin they are: a roof must not lose them before it goes itself. */
const POST = 1.3;

/** The cells of a geometry; one that was not sorted is a single cell. */
export function cellsOf(geometry: BufferGeometry): readonly Cell[] {
  let cells = geometry.userData.cells as readonly Cell[] | undefined;
  if (!cells) {
    if (!geometry.boundingBox) geometry.computeBoundingBox();
    const all = geometry.index?.count ?? 0;
    cells = [wholeCell(geometry.boundingBox!, 0, all)];
    geometry.userData.cells = cells;
  }
  return cells;
}

/** A cell that is drawn as a whole or not at all. */
export function wholeCell(box: Box3, from: number, to: number): Cell {
  return { box, from, ends: new Array<number>(KINDS).fill(to) };
}

/** Notes where pieces are while a geometry is written, and sorts its index in the end. */
export class CellSorter {
  /** Runs of triangles that belong together: their cell and size as one number, and where they end. */
  private readonly runs: number[] = [];
  private readonly boxes: Box3[];

  constructor(private readonly grid: Grid) {
    this.boxes = Array.from({ length: grid.across ** 2 }, () => new Box3());
  }

  clear(): void {
    this.runs.length = 0;
    for (const box of this.boxes) box.makeEmpty();
  }

  /** The triangles up to `end` are a piece of this extent; some count as large whatever it is. */
  note(end: number, piece: Box3, large = false): void {
    const { x, z, side, across } = this.grid;
    const { min, max } = piece;
    const column = clamp(Math.floor(((min.x + max.x) / 2 - x) / side), 0, across - 1);
    const row = clamp(Math.floor(((min.z + max.z) / 2 - z) / side), 0, across - 1);
    const cell = row * across + column;
    this.boxes[cell]!.union(piece);
    const [w, h, d] = [max.x - min.x, max.y - min.y, max.z - min.z];
    const area = Math.max(w * h, h * d, d * w);
    const size = large || h >= POST ? 0 : AREAS.findIndex((least) => area >= least);
    const kind = KINDS * cell + (size < 0 ? KINDS - 1 : size);
    const { runs } = this;
    if (runs[runs.length - 2] === kind) runs[runs.length - 1] = end;
    else runs.push(kind, end);
  }

  /** Copies an index in the order of the cells; a job in portions. */
  *sort(from: Uint32Array, to: Uint16Array | Uint32Array): Generator<void, Cell[]> {
    const { runs, boxes } = this;
    const ends = new Uint32Array(KINDS * boxes.length + 1);
    for (let i = 0, start = 0; i < runs.length; start = runs[i + 1]!, i += 2)
      ends[runs[i]! + 1]! += runs[i + 1]! - start;
    for (let kind = 1; kind < ends.length; kind++) ends[kind]! += ends[kind - 1]!;
    const starts = boxes.map((_, cell) => ends[KINDS * cell]!);
    let k = 0;
    for (let i = 0; i < runs.length; i += 2) {
      const kind = runs[i]!;
      let at = ends[kind]!;
      for (const end = runs[i + 1]!; k < end; k++) to[at++] = from[k]!;
      // By the end each kind has moved on to where the next one begins.
      ends[kind] = at;
      if (i % 2048 === 2046) yield;
    }
    return boxes
      .map((box, cell): Cell => {
        const own = ends.slice(KINDS * cell, KINDS * (cell + 1));
        return { box: box.clone(), from: starts[cell]!, ends: [...own] };
      })
      .filter(({ from, ends }) => ends[KINDS - 1]! > from);
  }
}
