/** Lays the server's paths on the roads of the city, and says on which side of them one keeps. */

import { type Point, type Polyline, pointAt } from '../../../core/motion.ts';
import { centerOnRoads, isOpen } from './roads.ts';
import { trackOf } from './track.ts';

export interface Routes {
  tileAt: ((x: number, y: number) => string) | null;
  nudge: (point: Point) => Point;
}

export interface Way {
  raw: readonly Point[];
  /** Whether all the ground that decides its path was there. */
  centered: boolean;
  path: Polyline;
  /** How many tiles to the left of the path armies and carts go, so that those who come home pass them. */
  aside: number;
}

/** On roads three tiles wide there is room for one each way. */
const ASIDE = 0.8;
const NARROW = 0.35;
/** How far from the middle of the road their wheels are then. */
const WHEELS = 1.3;
/** So near to its ends a way may touch the house that it leads to. */
const DOORSTEP = 3;

function asideOn(path: Polyline, tileAt: NonNullable<Routes['tileAt']>): number {
  for (let at = DOORSTEP; at < path.total - DOORSTEP; at++) {
    const { x, y, heading } = pointAt(path, at);
    const [dx, dy] = [WHEELS * Math.sin(heading), -WHEELS * Math.cos(heading)];
    if (!isOpen(tileAt, x + dx, y + dy) || !isOpen(tileAt, x - dx, y - dy)) return NARROW;
  }
  return ASIDE;
}

/**
 * The way on the roads; or the server's own, kept off walls. Long ways lead through country that nobody has seen yet:
 * they are laid on what is known of it.
 */
export function lay(raw: readonly Point[], { tileAt, nudge }: Routes): Way {
  const own = () => trackOf(raw.map(nudge));
  if (!tileAt) return { raw, path: own(), centered: false, aside: 0 };
  const pairs = raw.map(({ x, y }) => [x, y] as const);
  const whole = centerOnRoads(pairs, tileAt);
  const moved = whole ?? centerOnRoads(pairs, tileAt, false);
  const centered = whole !== null;
  if (moved === pairs) return { raw, path: own(), centered, aside: 0 };
  const path = trackOf(moved.map(([x, y]) => ({ x, y })));
  return { raw, path, centered, aside: asideOn(path, tileAt) };
}

/** Looks for new ground under one of these ways, another one in each frame. */
export function layNext(ways: readonly Way[], frame: number, routes: Routes): void {
  const way = ways[frame % ways.length];
  if (way && !way.centered) Object.assign(way, lay(way.raw, routes));
}
