/** The levels of a house, a row each: its look, the room it leaves in front, its building site. */

import { clamp } from '../../../core/motion.ts';
import { HOUSE } from '../../kit/prims.ts';
import type { House } from './house.ts';
import { manor } from './manor.ts';
import { stoneHouse } from './stone-house.ts';
import { teakHouse } from './teak-house.ts';
import { whiteHouse } from './white-house.ts';

/** A place in the house's frame, in front of it. */
type Place = readonly [x: number, z: number];

/** The scaffold: its size, the colour of the first walls, and how high the countdown hangs over it. */
export interface BuildingSite {
  w: number;
  d: number;
  h: number;
  wall: number;
  plate: number;
}

/** How far a building reaches from its middle: to each side, behind it, and to the end of its steps. */
export interface Ground {
  side: number;
  back: number;
  front: number;
}

export interface HouseLevel {
  build(house: House): void;
  site: BuildingSite;
  ground: Ground;
  /** Where the owner's vegetable bed and private teleport stand. */
  bed: Place;
  teleport: Place;
  /** Where a path from the street ends: before the steps, or at the manor's own gate. */
  door: Place;
  /** Takes its whole plot and brings its own front yard, with a gate between two lamps. */
  estate: boolean;
}

const yard = {
  ground: { side: 1.95, back: 1.7, front: 1.9 },
  bed: [-1.4, 1.35],
  teleport: [1.45, 1.4],
  door: [0, 1.25],
  estate: false,
} as const;

const LEVELS: readonly HouseLevel[] = [
  { build: teakHouse, site: { w: 2.3, d: 1.8, h: 1.8, wall: HOUSE.wood, plate: 2.7 }, ...yard, door: [-0.6, 1.85] },
  { build: stoneHouse, site: { w: 2.3, d: 1.8, h: 1.8, wall: HOUSE.stone, plate: 2.7 }, ...yard, door: [-0.1, 1.2] },
  { build: whiteHouse, site: { w: 2.3, d: 1.8, h: 2.6, wall: HOUSE.stone, plate: 3.4 }, ...yard },
  {
    build: manor,
    site: { w: 2.6, d: 2, h: 2.6, wall: HOUSE.stone, plate: 3.4 },
    ground: { side: 2.06, back: 2.06, front: 2.15 },
    bed: [-1.2, 1.2],
    teleport: [1.2, 1.2],
    door: [0, 2],
    estate: true,
  },
];

/** The row of a level from 1 on; what lies beyond the last looks like it. */
export function houseLevel(level: number): HouseLevel {
  return LEVELS[clamp(Math.round(level) || 1, 1, LEVELS.length) - 1]!;
}
