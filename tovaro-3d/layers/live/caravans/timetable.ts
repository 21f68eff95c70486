/** Where a caravan is by its timetable. */

import { CARTS, type CartKind } from '../../../art/war/carts/carts.ts';
import { clamp, type Pose, smoothAlong, wrap } from '../../../core/motion.ts';
import { beside, posOn } from '../marches/track.ts';
import { asideOn } from '../marches/way.ts';
import type { Caravan } from './records.ts';

/** Tiles before the far end at which it slows down. */
const EASE = 1.5;

/** How far a loaded cart reaches to each side. */
const WIDE: Readonly<Record<CartKind, number>> = { ox: 0.6, elephant: 0.9, horse: 0.65, cart: 0.4 };

interface Head {
  /** Tiles from the start of its route. */
  way: number;
  /** 1 on the road, towards 0 while it comes to a stand. */
  walking: number;
}

/** No caravan has more trains than this on the road at once. */
const MOST_TRAINS = 12;

/** From a train's head to where the next one may stand. */
const lengthOf = ({ units, kind }: Pick<Caravan, 'units' | 'kind'>): number => units * CARTS[kind].gap + 1;

/** How many of its trains unload at the same time. */
const standing = ({ period, unload }: Caravan): number =>
  period > 0 ? clamp(Math.ceil(unload / period), 1, MOST_TRAINS) : 1;

/** Gives each of those that end on one tile a place of its own on the road before it. */
export function lineUp(caravans: readonly Caravan[]): void {
  const taken = new Map<string, number>();
  for (const caravan of caravans) {
    if (caravan.back) continue;
    const { x, y } = caravan.way.raw.at(-1)!;
    const stop = taken.get(`${x},${y}`) ?? 0;
    caravan.stop = stop;
    taken.set(`${x},${y}`, stop + standing(caravan) * lengthOf(caravan));
  }
}

/** Where the heads of its trains are, the latest first: on a long road one leaves before the last has arrived. */
export function trainsAt(caravan: Caravan, now: number): Head[] {
  const { departAt, period, speed, unload, way } = caravan;
  const since = (now - departAt) / 1000;
  if (period <= 0) return since < 0 ? [] : [headAfter(caravan, since, 0)];
  const trip = way.path.total / speed + unload;
  const trains: Head[] = [];
  let number = Math.floor(since / period);
  for (let age = wrap(since, period); age <= trip && trains.length < MOST_TRAINS; age += period)
    trains.push(headAfter(caravan, age, number--));
  return trains;
}

/** Where the head of a train is so many seconds after it has left. */
function headAfter(caravan: Caravan, age: number, number: number): Head {
  const { speed, unload, stop, way: road } = caravan;
  const way = age * speed;
  const end = Math.max(0, road.path.total - stop - wrap(number, standing(caravan)) * lengthOf(caravan));
  const ease = Math.min(EASE, end);
  const past = way - (end - ease);
  if (past <= 0) return { way, walking: 1 };
  // It is not there any more.
  if (way >= end + unload * speed) return { way: Number.POSITIVE_INFINITY, walking: 1 };
  const walking = Math.exp(-past / Math.max(ease, 0.01));
  return { way: end - ease * walking, walking };
}

/** Where a part of it is, seen from its start and in the direction of travel. */
export function placeOn({ kind, way, back }: Caravan, distance: number): Pose {
  const { path } = way;
  // A cart that follows its ox out of the gate is not on the road yet: before and behind it, the way goes straight on.
  const at = (d: number): Pose => {
    const { x, z, yaw } = posOn(path, back ? path.total - d : d);
    return beside({ x, z, yaw: back ? yaw + Math.PI : yaw }, d - clamp(d, 0, path.total), 0);
  };
  // Those who come back see the same road from its other end.
  const aside = back ? -asideOn(way, path.total - distance, WIDE[kind], -1) : asideOn(way, distance, WIDE[kind]);
  return beside(smoothAlong(at, distance, 1), 0, aside);
}
