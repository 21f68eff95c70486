/** Which way the open sea lies. */

import type { Spot } from '../../../core/motion.ts';

type TileAt = (x: number, y: number) => string;

/** A direction of length 1, and how many tiles away the water begins and ends. */
export interface SeaWay extends Spot {
  shore: number;
  end: number;
  /** All tiles in reach had arrived: nothing better can turn up. */
  sure: boolean;
}

const WAYS = 16;
const REACH = 18;
/** Water that begins farther away is no shore to stand at. */
const NEAREST = 6;
const NARROWEST = 3;

export function isSea(tileAt: TileAt, x: number, z: number): boolean {
  return tileAt(Math.floor(x), Math.floor(z)) === 's';
}

/** The water in one direction, and how good it is to sail there. */
function lookOut(
  tileAt: TileAt,
  x: number,
  z: number,
  angle: number,
): (Omit<SeaWay, 'sure'> & { score: number }) | null {
  const [dx, dz] = [Math.sin(angle), Math.cos(angle)];
  const wet = (far: number, side = 0) => isSea(tileAt, x + dx * far + dz * side, z + dz * far - dx * side);
  let shore = 1;
  while (shore <= NEAREST && !wet(shore)) shore++;
  if (shore > NEAREST) return null;
  let length = 1;
  while (shore + length <= REACH && wet(shore + length)) length++;
  if (length < NARROWEST) return null;
  const sides = [0.4, 0.7, 1].flatMap((share) => {
    const out = shore + Math.min(length, 12) * share;
    return [wet(out, -3), wet(out, 3)];
  });
  const end = shore + length > REACH ? Number.POSITIVE_INFINITY : shore + length;
  return { x: dx, z: dz, shore, end, score: Math.min(length, 14) + 2 * sides.filter(Boolean).length };
}

/** The longest and most open way out; none inland. */
export function findSea(town: TileAt, x: number, z: number): SeaWay | null {
  let sure = true;
  const tileAt: TileAt = (tx, ty) => {
    const tile = town(tx, ty);
    if (tile === ' ') sure = false;
    return tile;
  };
  const ways = Array.from({ length: WAYS }, (_, i) => lookOut(tileAt, x, z, (2 * Math.PI * i) / WAYS));
  const [best] = ways.filter((way) => way !== null).sort((a, b) => b.score - a.score);
  return best ? { x: best.x, z: best.z, shore: best.shore, end: best.end, sure } : null;
}
