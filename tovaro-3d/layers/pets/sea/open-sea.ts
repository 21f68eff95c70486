/** Which way the open sea lies. */

import type { Spot } from '../../../core/motion.ts';

export type TileAt = (x: number, y: number) => string;

/** A direction of length 1, and how many tiles away the water begins and ends. */
export interface SeaWay extends Spot {
  shore: number;
  end: number;
  /** All tiles in reach had arrived: nothing better can turn up. */
  sure: boolean;
}

const REACH = 18;
/** Water that begins farther away is no shore to stand at. */
const NEAREST = 6;
const NARROWEST = 3;

export function isSea(tileAt: TileAt, x: number, z: number): boolean {
  return tileAt(Math.floor(x), Math.floor(z)) === 's';
}

/** The longest and most open way out of sixteen; none inland. */
export function findSea(town: TileAt, x: number, z: number): SeaWay | null {
  let sure = true;
  const tileAt: TileAt = (tx, ty) => {
    const tile = town(tx, ty);
    if (tile === ' ') sure = false;
    return tile;
  };
  let best: SeaWay | null = null;
  let most = 0;
  for (let i = 0; i < 16; i++) {
    const [dx, dz] = [Math.sin((i * Math.PI) / 8), Math.cos((i * Math.PI) / 8)];
    let shore = 1;
    while (shore <= NEAREST && !isSea(tileAt, x + dx * shore, z + dz * shore)) shore++;
    if (shore > NEAREST) continue;
    let length = 1;
    while (shore + length <= REACH && isSea(tileAt, x + dx * (shore + length), z + dz * (shore + length))) length++;
    if (length < NARROWEST) continue;
    let open = 0;
    for (const share of [0.4, 0.7, 1]) {
      const out = shore + Math.min(length, 12) * share;
      for (const side of [-3, 3]) if (isSea(tileAt, x + dx * out + dz * side, z + dz * out - dx * side)) open++;
    }
    const score = Math.min(length, 14) + 2 * open;
    if (score <= most) continue;
    most = score;
    best = { x: dx, z: dz, shore, end: shore + length > REACH ? Number.POSITIVE_INFINITY : shore + length, sure };
  }
  return best && { ...best, sure };
}
