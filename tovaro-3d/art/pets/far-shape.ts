/** The shape of a pet that is some twenty pixels tall: corners that would share a pixel become one. */

import type { BufferGeometry } from 'three';
import { borrowGeometry, shared } from '../../core/dispose.ts';

/** The edge of the cells whose corners become one, in the pet's own size. */
const GRAIN = 0.1;

/**
 * A shape as it looks from afar: fewer triangles over the same corners. `ends` says where the corners of each piece end: pieces keep their colours
 * and joints, and those smaller than a grain are gone. Works in steps of one piece each.
 */
export function* farShape(near: BufferGeometry, ends: readonly number[]): Generator<void, BufferGeometry> {
  const { array: position, count } = near.getAttribute('position');
  const cellOf = new Uint32Array(count);
  /** The sums of x, y and z of each cell's corners, and how many they are. */
  const sums: number[] = [];
  let at = 0;
  for (const end of ends) {
    const cells = new Map<number, number>();
    for (; at < end; at++) {
      let key = 0;
      for (let axis = 0; axis < 3; axis++) key = 1024 * key + Math.round(position[3 * at + axis]! / GRAIN);
      const cell = cells.get(key) ?? sums.push(0, 0, 0, 0) / 4 - 1;
      cells.set(key, cell);
      cellOf[at] = cell;
      for (let axis = 0; axis < 3; axis++) sums[4 * cell + axis]! += position[3 * at + axis]!;
      sums[4 * cell + 3]!++;
    }
    yield;
  }

  // The corner nearest to the middle of its cell stands for all of them.
  const chosen = new Uint32Array(sums.length / 4);
  const least = new Float32Array(chosen.length).fill(Number.POSITIVE_INFINITY);
  for (at = 0; at < count; at++) {
    const cell = cellOf[at]!;
    let off = 0;
    for (let axis = 0; axis < 3; axis++)
      off += (position[3 * at + axis]! - sums[4 * cell + axis]! / sums[4 * cell + 3]!) ** 2;
    if (off >= least[cell]!) continue;
    least[cell] = off;
    chosen[cell] = at;
  }
  yield;

  const index: number[] = [];
  const { array: corners } = near.index!;
  for (let i = 0; i < corners.length; i += 3) {
    const [a, b, c] = [cellOf[corners[i]!]!, cellOf[corners[i + 1]!]!, cellOf[corners[i + 2]!]!];
    if (a !== b && b !== c && c !== a) index.push(chosen[a]!, chosen[b]!, chosen[c]!);
  }
  return shared(borrowGeometry(near, index));
}
