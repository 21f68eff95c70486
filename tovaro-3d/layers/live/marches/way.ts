/** Lays the server's paths on the roads of the city, and says on which side of them one keeps. */

import { groundOf, type Streets } from '../../../art/env/standing.ts';
import { clamp, lerp, type Point, type Polyline, pointAt } from '../../../core/motion.ts';
import { sameData } from '../../../core/outside.ts';
import { set } from '../../../core/set.ts';
import type { CityModel } from '../../../model/types.ts';
import { bypass, isBlocked, isWalked, leftsOn, STEP } from './bypass.ts';
import { centerOnRoads } from './roads.ts';
import { trackOf } from './track.ts';

export interface Routes {
  tileAt: ((x: number, y: number) => string) | null;
  nudge: (point: Point) => Point;
  /** What stands about there, at this moment. */
  streets?: (() => Streets) | undefined;
}

/** How far to the left of a way one goes, step by step. */
interface Line {
  /** Null where nothing is in the way. */
  lefts: Float32Array | null;
  /** Where those on their way go over to, since something else stands there. */
  goal: Float32Array | null;
}

/** The lines past what stands on a way, by how wide one is, below 0 for those who come the other way. */
interface Lines {
  of: Map<number, Line>;
  /** The camps and yards that they were looked for in. */
  camps: Streets['camps'];
  /** Server time in ms until which they have gone over to new ones; null while none does. */
  turnedAt: number | null;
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
  lines: Lines;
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
  const lefts = (way.lines.of.get(wide * side) ?? lineOn(way, wide, side)).lefts;
  if (!lefts) return usualOn(way, at, wide, side);
  const i = clamp(Math.floor(at / STEP), 0, lefts.length - 2);
  return lerp(lefts[i]!, lefts[i + 1]!, clamp(at / STEP - i, 0, 1));
}

/** Looks for a line, which takes a moment. */
function lineOn(way: Way, wide: number, side: 1 | -1): Line {
  const { path, streets, lines } = way;
  const around = streets?.();
  const line = { lefts: around ? bypass(path, (at) => usualOn(way, at, wide, side), wide, around) : null, goal: null };
  lines.camps ??= around?.camps;
  lines.of.set(wide * side, line);
  return line;
}

/** Whether this one's line is known: who comes into sight may wait for a frame in which nobody else looks for one. */
export const isLined = ({ lines, streets }: Way, wide: number, side: 1 | -1 = 1): boolean =>
  !streets || lines.of.has(wide * side);

/** Tiles per second to the side, for those whose line has moved. */
const TURN_PACE = 0.8;

function turn({ lines }: Way, now: number): void {
  if (lines.turnedAt === null) return;
  const far = (Math.max(0, now - lines.turnedAt) / 1000) * TURN_PACE;
  lines.turnedAt = null;
  for (const line of lines.of.values()) {
    const { lefts, goal } = line;
    if (!lefts || !goal) continue;
    let widest = 0;
    for (let i = 0; i < goal.length; i++) {
      const gap = goal[i]! - lefts[i]!;
      lefts[i]! += clamp(gap, -far, far);
      widest = Math.max(widest, Math.abs(gap));
    }
    if (widest > far) lines.turnedAt = now;
    else line.goal = null;
  }
}

/** Yards and camps show only when somebody comes near: whoever would walk into one looks for another line. */
function lookAgain(way: Way, streets: Streets, now: number): void {
  const { path, lines } = way;
  const { camps = [] } = streets;
  lines.camps = camps;
  if (!isWalked(path)) return;
  for (const [key, line] of lines.of) {
    const [wide, side] = [Math.abs(key), key < 0 ? -1 : 1] as const;
    const usual = (at: number) => usualOn(way, at, wide, side);
    const lefts = line.goal ?? line.lefts ?? leftsOn(path, usual);
    if (!isBlocked(path, lefts, wide, camps)) continue;
    const goal = bypass(path, usual, wide, streets) ?? leftsOn(path, usual);
    set(line, { lefts: line.lefts ?? leftsOn(path, usual), goal });
    lines.turnedAt = now;
  }
}

/** One that has been told again keeps its lines. */
export function keepLines(way: Way, known: Way | undefined): void {
  if (!known || !sameData(known.path.points, way.path.points)) return;
  way.lines = known.lines;
  // Found when less of the ground was there: it is laid again in its turn.
  if (!known.centered) set(way, { centered: false, city: known.city });
}

/** Lays a way on what has arrived of the ground. Whoever is on it finds the new line at once: nobody vanishes meanwhile. */
function layAgain(way: Way, routes: Routes): void {
  const { of } = way.lines;
  set(way, lay(way.raw, routes));
  for (const key of of.keys()) lineOn(way, Math.abs(key), key < 0 ? -1 : 1);
}

/**
 * The way on the roads; or the server's own, kept off walls. Long ways lead through country that nobody has seen yet:
 * they are laid on what is known of it.
 */
export function lay(raw: readonly Point[], { tileAt, nudge, streets }: Routes): Way {
  const lines: Lines = { of: new Map(), camps: undefined, turnedAt: null };
  const town = { streets, city: streets?.().city, lines };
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

/** Looks for new ground under one of these ways, and for what stands there, another one in each frame. */
export function layNext(ways: readonly Way[], frame: number, routes: Routes, now: number): void {
  for (const way of ways) turn(way, now);
  const way = ways[frame % ways.length];
  if (!way) return;
  const streets = routes.streets?.();
  // The same record of the town has nothing new.
  if (!way.centered && !(streets && streets.city === way.city)) layAgain(way, routes);
  else if (streets && way.lines.of.size > 0 && way.lines.camps !== streets.camps) lookAgain(way, streets, now);
}
