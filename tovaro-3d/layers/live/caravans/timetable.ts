/** Where a caravan is by its timetable. */

import type { CartKind } from '../../../art/war/carts/carts.ts';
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

/** Null before its first departure. */
export function headAt({ departAt, period, speed, unload, way: { path } }: Caravan, now: number): Head | null {
  const since = (now - departAt) / 1000;
  const phase = period > 0 ? wrap(since, period) : since;
  if (phase < 0) return null;
  const way = phase * speed;
  const ease = Math.min(EASE, path.total);
  const past = way - (path.total - ease);
  if (past <= 0 || way >= path.total + unload * speed) return { way, walking: 1 };
  const walking = Math.exp(-past / ease);
  return { way: path.total - ease * walking, walking };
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
