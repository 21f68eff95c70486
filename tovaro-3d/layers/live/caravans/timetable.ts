/**
 * Where caravans are. All of it follows from their timetables: those that come to one place while others unload there
 * queue behind them, and move up.
 */

import { CARTS, type CartKind } from '../../../art/war/carts/carts.ts';
import { clamp, type Point, type Polyline, type Pose, pointAt, smooth01, smoothAlong } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { beside, posOn } from '../marches/track.ts';
import { asideOn, isLined } from '../marches/way.ts';
import type { Caravan } from './records.ts';

/** Tiles before its place at which a train slows down. */
const EASE = 1.5;
/** Roads that lie nearer to each other are one street: who queues there stands in the way of all. */
const SIDE_BY_SIDE = 3;
/** Nobody looks farther along two roads for the place where they part. */
const LONGEST_QUEUE = 100;
/** Tiles before the end of a road at which it is settled who is first there: from then on nobody overtakes. */
const SETTLED = 50;
/** Seconds in which a train that has unloaded vanishes. */
const VANISHING = 0.6;
/** No caravan has more trains than this at once. */
const MOST_TRAINS = 40;

/** How far a loaded cart reaches to each side. */
const WIDE: Readonly<Record<CartKind, number>> = { ox: 0.6, elephant: 0.9, horse: 0.65, cart: 0.4 };

/** One of a caravan's departures. */
interface Departure {
  caravan: Caravan;
  /** The same on all phones. */
  number: number;
  /** Server time in ms when it is at the end of its road, and when it has unloaded. */
  arrives: number;
  leaves: number;
  /** When it comes to the place from which on it keeps behind those before it. */
  linesUp: number;
}

export interface Train extends Departure {
  /** Tiles from the start of its road to its head. */
  way: number;
  /** 1 on the road, towards 0 while it comes to a stand. */
  walking: number;
  /** How much of it is still there, 0 to 1. */
  size: number;
}

/** From a train's head to where the next one may stand. */
const lengthOf = ({ units, kind }: Caravan): number => units * CARTS[kind].gap + 1;

/** The seconds in which those behind a train move up when it has gone. */
const movingUp = (caravan: Caravan): number => lengthOf(caravan) / caravan.speed;

/** Those on the road or at its end, and those that have just left room there. */
function departures(caravan: Caravan, now: number, settled: number): Departure[] {
  const { departAt, period, speed, unload, road } = caravan;
  const since = (now - departAt) / 1000;
  const trip = road.total / speed;
  const out: Departure[] = [];
  let number = period > 0 ? Math.floor(since / period) : 0;
  let age = since - number * period;
  while (age >= 0 && age <= trip + unload + movingUp(caravan) && out.length < MOST_TRAINS) {
    // Not from `now`: those that arrive at the same time keep their order.
    const arrives = departAt + 1000 * (number * period + trip);
    const linesUp = arrives - (1000 * settled) / speed;
    out.push({ caravan, number, arrives, leaves: arrives + 1000 * unload, linesUp });
    if (period <= 0) break;
    number--;
    age += period;
  }
  return out;
}

/** Tile by tile, where a road lies before its end. */
const tailOf = (road: Polyline): Point[] =>
  Array.from({ length: Math.ceil(Math.min(road.total, LONGEST_QUEUE)) }, (_, left) => pointAt(road, road.total - left));

/** How many tiles before their ends each two of these roads become one; 0 where they end at different places. */
function joinsOf(roads: readonly Polyline[]): number[][] {
  const tails = roads.map(tailOf);
  return tails.map((tail, i) =>
    tails.map((other, k) => {
      if (i === k) return Number.POSITIVE_INFINITY;
      const parts = tail.findIndex((p, left) => {
        const q = other[left];
        return !q || (p.x - q.x) ** 2 + (p.y - q.y) ** 2 >= SIDE_BY_SIDE ** 2;
      });
      return parts < 0 ? tail.length : parts;
    }),
  );
}

function trainOf(departure: Departure, now: number, place: number, movesUp: number): Train {
  const { caravan, arrives, leaves } = departure;
  const { speed, road } = caravan;
  const way = road.total - ((arrives - now) / 1000) * speed;
  const end = Math.max(0, road.total - place);
  const ease = Math.min(EASE, end);
  const past = way - (end - ease);
  const size = clamp((leaves - now) / (1000 * VANISHING), 0, 1);
  if (past <= 0) return { ...departure, way, walking: 1, size };
  const braking = Math.exp(-past / Math.max(ease, 0.01));
  return { ...departure, way: end - ease * braking, walking: Math.max(braking, movesUp), size };
}

/** Tells which trains of these caravans are out at a time, and where. */
export function createTimetable(caravans: readonly Caravan[]): (now: number) => Train[] {
  const roads = [...new Set(caravans.map(({ road }) => road))];
  const roadOf = new Map(roads.map((road, i) => [road, i]));
  const joins = joinsOf(roads);
  // The same for all that end at one place: of those that are equally fast the first one there goes first.
  const settled = joins.map((joined) =>
    Math.min(SETTLED, ...roads.map(({ total }, i) => (joined[i]! > 0 ? total : SETTLED))),
  );
  // Of those that arrive at the same time the same is first on all phones, in whatever order the hosts tell of them.
  const inOrder = [...caravans].sort((a, b) => (a.id < b.id ? -1 : a.id > b.id ? 1 : 0));

  return (now) => {
    /** The last one on each road: how far from the end it stands, its room, and how much of that it still takes. */
    const lasts = roads.map(() => ({ place: 0, length: 0, share: 0, movesUp: 0, ahead: 0, speed: 0 }));
    const trains: Train[] = [];
    const all = inOrder
      .flatMap((caravan) => departures(caravan, now, settled[roadOf.get(caravan.road)!]!))
      .sort((a, b) => a.linesUp - b.linesUp);
    for (const departure of all) {
      const { caravan, leaves } = departure;
      const road = roadOf.get(caravan.road)!;
      const joined = joins[road]!;
      let [place, movesUp] = [0, 0];
      // Hundreds of trains ask all roads in every frame.
      for (let i = 0; i < lasts.length; i++) {
        const last = lasts[i]!;
        // Beyond the place where their roads part nobody is in the way.
        const shared = joined[i]!;
        if (shared === 0 || last.length === 0) continue;
        // A slower one that is still on its way is followed.
        const front = caravan.speed > last.speed ? Math.max(last.place, last.ahead) : last.place;
        const behind = Math.min(front, shared) + last.share * clamp(shared - front, 0, last.length);
        if (behind <= place) continue;
        place = behind;
        movesUp = behind >= shared ? 0 : front > last.place ? last.speed / caravan.speed : last.movesUp;
      }
      const train = trainOf(departure, now, place, movesUp);
      if (now < leaves) trains.push(train);
      const gone = clamp((now - leaves) / (1000 * movingUp(caravan)), 0, 1);
      const length = lengthOf(caravan);
      const share = 1 - smooth01(gone);
      const last = lasts[road]!;
      if (place + share * length > last.place + last.share * last.length)
        set(last, {
          place,
          length,
          share,
          movesUp: Math.max(movesUp, 4 * gone * (1 - gone)),
          ahead: caravan.road.total - train.way,
          speed: caravan.speed,
        });
    }
    return trains;
  };
}

/** Whether its line past what stands on its way has been found. */
export const knowsItsLine = ({ kind, way, back }: Caravan): boolean => isLined(way, WIDE[kind], back ? -1 : 1);

/** On the middle of its way. */
export function roughlyOn({ road, way: { path }, back }: Caravan, told: number): Pose {
  const distance = told * (path.total / road.total || 1);
  return posOn(path, back ? path.total - distance : distance);
}

/** Where a part of it is, seen from its start and in the direction of travel. */
export function placeOn({ kind, road, way, back }: Caravan, told: number): Pose {
  const { path } = way;
  // The streets may lead a little farther than the server reckons.
  const distance = told * (path.total / road.total || 1);
  // A cart that follows its ox out of the gate is not on the road yet: before and behind it, the way goes straight on.
  const at = (d: number): Pose => {
    const { x, z, yaw } = posOn(path, back ? path.total - d : d);
    return beside({ x, z, yaw: back ? yaw + Math.PI : yaw }, d - clamp(d, 0, path.total), 0);
  };
  // Those who come back see the same road from its other end.
  const aside = back ? -asideOn(way, path.total - distance, WIDE[kind], -1) : asideOn(way, distance, WIDE[kind]);
  return beside(smoothAlong(at, distance, 1), 0, aside);
}
