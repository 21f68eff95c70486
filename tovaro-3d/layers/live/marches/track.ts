/** Where something on a path is at a distance from its start, with rounded corners and a heading that turns evenly. */

import {
  clamp,
  lerp,
  type Point,
  type Polyline,
  type Pose,
  polyline,
  segmentAt,
  smoothAlong,
} from '../../../core/motion.ts';
import { parsePath } from '../../../core/outside.ts';

/** A place `ahead` and `left` of another, as it looks. */
export function beside({ x, z, yaw }: Pose, ahead: number, left: number, turn = 0): Pose {
  const [s, c] = [Math.sin(yaw), Math.cos(yaw)];
  return { x: x + s * ahead + c * left, z: z + c * ahead - s * left, yaw: yaw + turn };
}

/** Farther than any map reaches: ways are looked through tile by tile. */
const FAR = 20_000;

export const readPath = (path: unknown): Point[] =>
  parsePath(path).filter(({ x, y }) => Math.max(Math.abs(x), Math.abs(y)) <= FAR);

export const trackOf = (points: readonly Point[]): Polyline => polyline(points);

/** The place in the world: tiles count from their corners. */
export function posOn(track: Polyline, distance: number): Pose {
  // Every soldier asks in every frame: no more objects than these two.
  const { index, share } = segmentAt(track, clamp(distance, 0, track.total));
  const a = track.points[index]!;
  const b = track.points[index + 1] ?? a;
  return { x: lerp(a.x, b.x, share) + 0.5, z: lerp(a.y, b.y, share) + 0.5, yaw: Math.atan2(b.x - a.x, b.y - a.y) };
}

/** How far to both sides a place depends on the way. */
const SOFT = 0.8;

/** The place in the world with the steps of a diagonal path drawn straight, and corners as curves. */
export function posSmooth(track: Polyline, distance: number): Pose {
  const { index } = segmentAt(track, distance - SOFT);
  const isStraight = track.lengths[index]! <= distance - SOFT && distance + SOFT <= track.lengths[index + 1]!;
  return isStraight ? posOn(track, distance) : smoothAlong((d) => posOn(track, d), distance);
}
