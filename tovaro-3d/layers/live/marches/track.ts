/** Where something on a path is at a distance from its start, with rounded corners and a heading that turns evenly. */

import { clamp, type Point, type Polyline, type Pose, pointAt, polyline, smoothAlong } from '../../../core/motion.ts';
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
  const { x, y, heading } = pointAt(track, clamp(distance, 0, track.total));
  return { x: x + 0.5, z: y + 0.5, yaw: Math.PI / 2 - heading };
}

/** The place in the world with the steps of a diagonal path drawn straight, and corners as curves. */
export const posSmooth = (track: Polyline, distance: number): Pose => smoothAlong((d) => posOn(track, d), distance);
