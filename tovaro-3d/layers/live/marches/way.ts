/** Lays the server's paths on the roads of the city, and says on which side of them one keeps. */

import { isAmidPavement } from '../../../art/env/lamp-places.ts';
import { clamp, type Point, type Polyline, pointAt, smooth01 } from '../../../core/motion.ts';
import { centerOnRoads } from './roads.ts';
import { trackOf } from './track.ts';

export interface Routes {
  tileAt: ((x: number, y: number) => string) | null;
  nudge: (point: Point) => Point;
}

/** A lamp on a wide street: how far along the path it stands, and how far to its left. */
interface Lamp {
  at: number;
  left: number;
}

export interface Way {
  raw: readonly Point[];
  /** Whether all the ground that decides its path was there. */
  centered: boolean;
  path: Polyline;
  /** Whether it was laid on a road: there those who come home pass the others on the left. */
  onRoad: boolean;
  lamps: readonly Lamp[];
  /** Tile by tile, how much free pavement there is on either side, on the way there and back. */
  rooms: readonly number[];
}

/** How far armies and carts keep at least from the middle of the road, and what fits through every gate. */
const ASIDE = 0.35;
const ROOM = 1.25;
const KERB = 0.25;
/** What a lamp's foot takes up, and how far before it one begins to go round it. */
const FOOT = 0.25;
const AHEAD = 3;
/** Lamps this far away are in nobody's way. */
const BESIDE = 2.5;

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

function lampsOn(path: Polyline, tileAt: NonNullable<Routes['tileAt']>): Lamp[] {
  const lamps: Lamp[] = [];
  const nearest = (tile: number) => 8 * Math.round((tile - 4) / 8) + 4;
  for (let at = 0; at < path.total; at++) {
    const { x, y, heading } = pointAt(path, at);
    const [lampX, lampY] = [nearest(x), nearest(y)];
    const [dx, dy, cos, sin] = [lampX - x, lampY - y, Math.cos(heading), Math.sin(heading)];
    const [ahead, left] = [dx * cos + dy * sin, dx * sin - dy * cos];
    if (ahead < -0.5 || ahead >= 0.5 || Math.abs(left) > BESIDE || !isAmidPavement(tileAt, lampX, lampY)) continue;
    lamps.push({ at: at + ahead, left });
  }
  return lamps;
}

/**
 * How many tiles to the left of the path somebody goes who reaches `wide` tiles to each side. `side` is -1 for those
 * who come the other way.
 */
export function asideOn(way: Way, at: number, wide: number, side: 1 | -1 = 1): number {
  const { onRoad, lamps } = way;
  if (!onRoad) return 0;
  const room = roomAt(way, at) - KERB;
  // Where there is room those who meet pass each other; in gates and lanes they squeeze by.
  const usual = side * (clamp(ROOM - wide, 0, ASIDE) + clamp(room - ROOM, 0, Math.max(0, wide + 0.1 - ASIDE)));
  for (const lamp of lamps) {
    const near = smooth01((AHEAD - Math.abs(lamp.at - at)) / 1.5);
    if (near === 0) continue;
    const clear = wide + FOOT;
    if (Math.abs(lamp.left - usual) >= clear) continue;
    const [right, left] = [lamp.left - clear, lamp.left + clear];
    const nearer = Math.abs(right - usual) <= Math.abs(left - usual) ? right : left;
    const free = Math.abs(nearer) + wide <= room ? nearer : Math.abs(right) < Math.abs(left) ? right : left;
    return usual + near * (free - usual);
  }
  return usual;
}

/**
 * The way on the roads; or the server's own, kept off walls. Long ways lead through country that nobody has seen yet:
 * they are laid on what is known of it.
 */
export function lay(raw: readonly Point[], { tileAt, nudge }: Routes): Way {
  const own = (centered: boolean): Way => ({
    raw,
    path: trackOf(raw.map(nudge)),
    centered,
    onRoad: false,
    lamps: [],
    rooms: [],
  });
  if (!tileAt) return own(false);
  const pairs = raw.map(({ x, y }) => [x, y] as const);
  const whole = centerOnRoads(pairs, tileAt);
  const moved = whole ?? centerOnRoads(pairs, tileAt, false);
  const centered = whole !== null;
  if (moved === pairs) return own(centered);
  const path = trackOf(moved.map(([x, y]) => ({ x, y })));
  return { raw, path, centered, onRoad: true, lamps: lampsOn(path, tileAt), rooms: roomsOn(path, tileAt) };
}

/** Looks for new ground under one of these ways, another one in each frame. */
export function layNext(ways: readonly Way[], frame: number, routes: Routes): void {
  const way = ways[frame % ways.length];
  if (way && !way.centered) Object.assign(way, lay(way.raw, routes));
}
