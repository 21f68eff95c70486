/** Where a forest opens: the same blotches decide the ground, the trees and the ponds. */

import { tileHash, valueNoise } from '../../core/random.ts';

const lattice = (x: number, y: number) => tileHash(x, y, 77);

/** A value from 0 to 1 in blotches about nine tiles across. */
export function forestNoise(x: number, y: number): number {
  return valueNoise(x / 9, y / 9, lattice);
}

export const FOREST = 0;
const CLEARING = 1;
export const ROCKS = 2;
const POND = 3;

/** What stands on a forest tile: trees, a grass clearing, bare rock or a pond. */
export function forestPatch(x: number, y: number): 0 | 1 | 2 | 3 {
  const noise = forestNoise(x, y);
  if (noise < 0.1) return POND;
  if (noise < 0.3) return CLEARING;
  return noise < 0.36 ? ROCKS : FOREST;
}
