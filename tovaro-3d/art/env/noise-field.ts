/** What painted patterns draw from: noise in squares of 256 × 256 that repeat without a seam, and fixed dice. */

import { smooth01 } from '../../core/motion.ts';
import { intHash, xorshift } from '../../core/random.ts';

export const FIELD = 256;

/** A square of values that wraps at its edges. */
export type Field = Float32Array;

/** Value noise over `cells` × `cells` lattice points, whose values are asked for row by row. */
export function noiseField(cells: number, value: (x: number, y: number) => number): Field {
  const lattice = new Float64Array(cells * cells);
  for (let y = 0; y < cells; y++) for (let x = 0; x < cells; x++) lattice[y * cells + x] = value(x, y);
  const out = new Float32Array(FIELD * FIELD);
  for (let y = 0; y < FIELD; y++) {
    const iy = Math.floor((y * cells) / FIELD);
    const fy = smooth01((y * cells) / FIELD - iy);
    const row = iy * cells;
    const below = ((iy + 1) % cells) * cells;
    for (let x = 0; x < FIELD; x++) {
      const ix = Math.floor((x * cells) / FIELD);
      const fx = smooth01((x * cells) / FIELD - ix);
      const right = (ix + 1) % cells;
      const top = lattice[row + ix]! + (lattice[row + right]! - lattice[row + ix]!) * fx;
      const bottom = lattice[below + ix]! + (lattice[below + right]! - lattice[below + ix]!) * fx;
      out[y * FIELD + x] = top + (bottom - top) * fy;
    }
  }
  return out;
}

/** The field's value at whole coordinates, wrapped (negative ones too). */
export function sample(field: Field, x: number, y: number): number {
  return field[(y & 255) * FIELD + (x & 255)]!;
}

/** Draws from 0 up to 1, the same for the same seed. */
export function draws(seed: number): () => number {
  let state = seed || 1;
  return () => {
    state = xorshift(state);
    return (state >>> 0) / 2 ** 32;
  };
}

/** A value from 0 to 1 for a cell of a pattern. */
export function cellValue(a: number, b: number, key: number): number {
  return intHash(a, b, key, 2147483647) / 2 ** 32;
}
