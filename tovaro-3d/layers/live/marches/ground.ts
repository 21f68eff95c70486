/** The ground that tents stand on. */

import type { Spot } from '../../../core/motion.ts';

export type TileAt = (x: number, y: number) => string;

const WATER = 'wsr';
/** Grass, woods, sand, earth and rock: no water, and nobody's ground or way. */
const OPEN = 'gFckq';
/** From the middle of a tent to its sides. */
const ENDS = [-0.7, 0.7] as const;
/** What a corner in the water costs, for which no open ground makes up. The middle costs ten times as much. */
const DROWNED = 100;
/** All ways to turn, the smallest first. */
const TURNS = Array.from({ length: 16 }, (_, i) => ((i % 2 ? 1 : -1) * Math.ceil(i / 2) * Math.PI) / 8);

const isWet = (tileAt: TileAt, { x, z }: Spot): boolean => WATER.includes(tileAt(Math.floor(x), Math.floor(z)) || ' ');

export const isOpenGround = (tileAt: TileAt, { x, z }: Spot): boolean =>
  OPEN.includes(tileAt(Math.floor(x), Math.floor(z)) || ' ');

/**
 * How far tents turn about the middle of their camp so that none stands in water: not at all, or to where the fewest
 * do, and most find open ground. `mayTurn` tells where there is room for them.
 */
export function dryTurn(
  tileAt: TileAt,
  tentsAt: (turn: number) => readonly Spot[],
  mayTurn: (turn: number) => boolean = () => true,
): number {
  const worthOf = ({ x, z }: Spot): number => {
    let worth = isWet(tileAt, { x, z }) ? -10 * DROWNED : 0;
    for (const dx of ENDS)
      for (const dz of ENDS) {
        const corner = { x: x + dx, z: z + dz };
        worth += isWet(tileAt, corner) ? -DROWNED : Number(isOpenGround(tileAt, corner));
      }
    return worth;
  };
  const tents = tentsAt(0);
  if (!tents.some((tent) => worthOf(tent) < 0)) return 0;
  let [best, most] = [0, Number.NEGATIVE_INFINITY];
  for (const turn of TURNS.filter(mayTurn)) {
    const worth = tentsAt(turn).reduce((sum, tent) => sum + worthOf(tent), 0);
    if (worth > most) [best, most] = [turn, worth];
    if (worth === 4 * tents.length) break;
  }
  return best;
}

/** How far one keeps from the water … */
const SHORE = 0.4;
/** … and how exactly that is found out. */
const STEP = 0.3;

/** The directions in which so many stand around a fire: all around it, or side by side where the ground is dry. */
export function dryWays(tileAt: TileAt, count: number, placeAt: (way: number) => Spot): number[] {
  const all = Array.from({ length: 4 * count }, (_, i) => (i * Math.PI) / (2 * count));
  const dry = all.filter((way) => !isWet(tileAt, placeAt(way)));
  const ways = dry.length > 0 ? dry : all;
  return Array.from({ length: count }, (_, i) => ways[Math.floor((i * ways.length) / count)]!);
}

/** How far somebody gets who runs from a camp: `to`, or as far as there is dry ground. */
export function dryReach(tileAt: TileAt, from: number, to: number, placeAt: (away: number) => Spot): number {
  let away = from;
  while (away < to && !isWet(tileAt, placeAt(away + STEP + SHORE))) away += STEP;
  return Math.min(away, to);
}
