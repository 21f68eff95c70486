/** The ground that tents stand on. */

import type { Spot } from '../../../core/motion.ts';

export type TileAt = (x: number, y: number) => string;

const WATER = 'wsr';
/** Grass, woods, sand, earth and rock: no water, and nobody's ground or way. */
const OPEN = 'gFckq';
/** Half a tent. */
const HALF = 0.7;
/** All ways to turn, the smallest first. */
const TURNS = Array.from({ length: 16 }, (_, i) => ((i % 2 ? 1 : -1) * Math.ceil(i / 2) * Math.PI) / 8);

export const isOpenGround = (tileAt: TileAt, { x, z }: Spot): boolean =>
  OPEN.includes(tileAt(Math.floor(x), Math.floor(z)) || ' ');

/**
 * How far tents turn about the middle of their camp so that none stands in water: not at all, or to where most find
 * open ground. `mayTurn` tells where there is room for them.
 */
export function dryTurn(
  tileAt: TileAt,
  tentsAt: (turn: number) => readonly Spot[],
  mayTurn: (turn: number) => boolean = () => true,
): number {
  const corners = ({ x, z }: Spot): Spot[] =>
    [-HALF, HALF].flatMap((dx) => [-HALF, HALF].map((dz) => ({ x: x + dx, z: z + dz })));
  const isWet = ({ x, z }: Spot) => WATER.includes(tileAt(Math.floor(x), Math.floor(z)) || ' ');
  if (!tentsAt(0).some((tent) => corners(tent).some(isWet))) return 0;
  let [best, most] = [0, 0];
  for (const turn of TURNS.filter(mayTurn)) {
    const open = tentsAt(turn).filter((tent) => corners(tent).every((corner) => isOpenGround(tileAt, corner))).length;
    if (open > most) [best, most] = [turn, open];
  }
  return best;
}
