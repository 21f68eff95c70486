/** Lays the server's paths on the roads of the city, and says on which side of them one keeps. */

import { groundOf, type Streets } from '../../../art/env/standing.ts';
import { clamp, lerp, type Point, type Polyline, pointAt } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import type { CityModel } from '../../../model/types.ts';
import { bypass, STEP } from './bypass.ts';
import { centerOnRoads } from './roads.ts';
import { trackOf } from './track.ts';

export interface Routes {
  tileAt: ((x: number, y: number) => string) | null;
  nudge: (point: Point) => Point;
  /** What stands about there, at this moment. */
  streets?: (() => Streets) | undefined;
}

export interface Way {
  raw: readonly Point[];
  /** Whether all the ground that decides its path was there. */
  centered: boolean;
  path: Polyline;
  /** Whether it was laid on a road: there those who come home pass the others on the left. */
  onRoad: boolean;
  /** Tile by tile, how much free pavement there is on either side, on the way there and back. */
  rooms: readonly number[];
  streets: Routes['streets'];
  /** The town as it was when the way was laid. */
  city: CityModel | undefined;
  /** Past what stands there, by how wide one is, below 0 for those who come the other way; null where nothing is in the way. */
  lines: Map<number, Float32Array | null>;
}

/** How far armies and carts keep at least from the middle of the road, and what fits through every gate. */
const ASIDE = 0.35;
const ROOM = 1.25;
const KERB = 0.25;

/** Nobody keeps farther from the middle than this. */
const WIDEST = 3;
/** Tiles before a narrow place at which one is back in the middle. */
const [EARLY, SOFTLY] = [3, 2];

const around = (i: number, by: number) => Array.from({ length: 2 * by + 1 }, (_, k) => i - by + k);

function roomsOn(path: Polyline, tileAt: NonNullable<Routes['tileAt']>): number[] {
  const free: number[] = [];
  for (let at = 0; at <= path.total + 1; at++) {
    const { x, y, heading } = pointAt(path, Math.min(at, path.total));
    const [sin, cos] = [Math.sin(heading), Math.cos(heading)];
    let far = 0;
    const isOpen = (side: number) =>
      'RO'.includes(tileAt(Math.floor(x + 0.5 + side * far * sin), Math.floor(y + 0.5 - side * far * cos)) || ' ');
    while (far < WIDEST && isOpen(1) && isOpen(-1)) far += 0.5;
    free.push(far);
  }
  const least = free.map((_, i) => Math.min(...around(i, EARLY).map((k) => free[k] ?? WIDEST)));
  // Never more than there is: each of these looked as far as this one lies.
  return least.map((own, i) => {
    const near = around(i, SOFTLY).map((k) => least[k] ?? own);
    return near.reduce((sum, one) => sum + one, 0) / near.length;
  });
}

function roomAt({ rooms }: Way, at: number): number {
  const i = clamp(Math.floor(at), 0, Math.max(0, rooms.length - 2));
  const [a, b] = [rooms[i] ?? 0, rooms[i + 1] ?? 0];
  return a + (b - a) * clamp(at - i, 0, 1);
}

/** How far to the left one keeps who meets nothing but others. */
function usualOn(way: Way, at: number, wide: number, side: 1 | -1): number {
  if (!way.onRoad) return 0;
  const room = roomAt(way, at) - KERB;
  // Where there is room those who meet pass each other; in gates and lanes they squeeze by.
  return side * (clamp(ROOM - wide, 0, ASIDE) + clamp(room - ROOM, 0, Math.max(0, wide + 0.1 - ASIDE)));
}

/**
 * How many tiles to the left of the path somebody goes who reaches `wide` tiles to each side. `side` is -1 for those
 * who come the other way.
 */
export function asideOn(way: Way, at: number, wide: number, side: 1 | -1 = 1): number {
  const { path, streets, lines } = way;
  const usual = (d: number) => usualOn(way, d, wide, side);
  const key = wide * side;
  let line = lines.get(key);
  if (line === undefined) {
    line = streets ? bypass(path, usual, wide, streets()) : null;
    lines.set(key, line);
  }
  if (!line) return usual(at);
  const i = clamp(Math.floor(at / STEP), 0, line.length - 2);
  return lerp(line[i]!, line[i + 1]!, clamp(at / STEP - i, 0, 1));
}

/**
 * The way on the roads; or the server's own, kept off walls. Long ways lead through country that nobody has seen yet:
 * they are laid on what is known of it.
 */
export function lay(raw: readonly Point[], { tileAt, nudge, streets }: Routes): Way {
  const town = { streets, city: streets?.().city, lines: new Map() };
  const own = (centered: boolean): Way => ({
    ...town,
    raw,
    path: trackOf(raw.map(nudge)),
    centered,
    onRoad: false,
    rooms: [],
  });
  if (!tileAt) return own(false);
  const pairs = raw.map(({ x, y }) => [x, y] as const);
  const ground = streets ? groundOf(streets(), tileAt) : tileAt;
  const whole = centerOnRoads(pairs, ground);
  const moved = whole ?? centerOnRoads(pairs, ground, false);
  const centered = whole !== null;
  if (moved === pairs) return own(centered);
  const path = trackOf(moved.map(([x, y]) => ({ x, y })));
  return { ...town, raw, path, centered, onRoad: true, rooms: roomsOn(path, tileAt) };
}

/** Looks for new ground under one of these ways, another one in each frame. */
export function layNext(ways: readonly Way[], frame: number, routes: Routes): void {
  const way = ways[frame % ways.length];
  if (!way || way.centered) return;
  // The same record of the town has nothing new.
  const city = routes.streets?.().city;
  if (!city || city !== way.city) set(way, lay(way.raw, routes));
}
