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
}

/** How far armies and carts keep from the middle of the road, and what fits between the kerbs and through a gate. */
const ASIDE = 0.35;
const ROOM = 1.25;
/** What a lamp's foot takes up, and how far before it one begins to go round it. */
const FOOT = 0.25;
const AHEAD = 3;
/** Lamps this far away are in nobody's way. */
const BESIDE = 2.5;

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
export function asideOn({ onRoad, lamps }: Way, at: number, wide: number, side: 1 | -1 = 1): number {
  if (!onRoad) return 0;
  const usual = side * clamp(ROOM - wide, 0, ASIDE);
  for (const lamp of lamps) {
    const near = smooth01((AHEAD - Math.abs(lamp.at - at)) / 1.5);
    if (near === 0) continue;
    const clear = wide + FOOT;
    const free = lamp.left > usual ? Math.min(usual, lamp.left - clear) : Math.max(usual, lamp.left + clear);
    return usual + near * (free - usual);
  }
  return usual;
}

/**
 * The way on the roads; or the server's own, kept off walls. Long ways lead through country that nobody has seen yet:
 * they are laid on what is known of it.
 */
export function lay(raw: readonly Point[], { tileAt, nudge }: Routes): Way {
  const own = (centered: boolean): Way => ({ raw, path: trackOf(raw.map(nudge)), centered, onRoad: false, lamps: [] });
  if (!tileAt) return own(false);
  const pairs = raw.map(({ x, y }) => [x, y] as const);
  const whole = centerOnRoads(pairs, tileAt);
  const moved = whole ?? centerOnRoads(pairs, tileAt, false);
  const centered = whole !== null;
  if (moved === pairs) return own(centered);
  const path = trackOf(moved.map(([x, y]) => ({ x, y })));
  return { raw, path, centered, onRoad: true, lamps: lampsOn(path, tileAt) };
}

/** Looks for new ground under one of these ways, another one in each frame. */
export function layNext(ways: readonly Way[], frame: number, routes: Routes): void {
  const way = ways[frame % ways.length];
  if (way && !way.centered) Object.assign(way, lay(way.raw, routes));
}
