/** Where something on a path is at a distance from its start, with rounded corners and a heading that turns evenly. */

import { clamp, type Point, type Polyline, pointAt, polyline } from '../../../core/motion.ts';
import { list, numeric, record } from '../../../core/outside.ts';

export interface Pose {
  x: number;
  z: number;
  /** 0 looks towards +z, π/2 towards +x. */
  yaw: number;
}

/** A place `ahead` and `left` of another, as it looks. */
export function beside({ x, z, yaw }: Pose, ahead: number, left: number, turn = 0): Pose {
  const [s, c] = [Math.sin(yaw), Math.cos(yaw)];
  return { x: x + s * ahead + c * left, z: z + c * ahead - s * left, yaw: yaw + turn };
}

/** Farther than any map reaches: such points are no places. */
const FAR = 20_000;

/** The points of a server's path, as pairs or as records; what is no place is dropped. */
export function readPath(path: unknown): Point[] {
  return list(path).flatMap((entry) => {
    const [x, y] = Array.isArray(entry) ? entry.map(numeric) : [numeric(record(entry).x), numeric(record(entry).y)];
    if (x === undefined || y === undefined || Math.abs(x) > FAR || Math.abs(y) > FAR) return [];
    return [{ x, y }];
  });
}

export const trackOf = (points: readonly Point[]): Polyline => polyline(points);

/** The place in the world: tiles count from their corners. */
export function posOn(track: Polyline, distance: number): Pose {
  const { x, y, heading } = pointAt(track, clamp(distance, 0, track.total));
  return { x: x + 0.5, z: y + 0.5, yaw: Math.PI / 2 - heading };
}

/** The same with the steps of a diagonal path drawn straight, and corners as curves of `reach` tiles to either side. */
export function posSmooth(track: Polyline, distance: number, reach = 0.7, on = posOn): Pose {
  const [a, here, b] = [-reach, 0, reach].map((off) => on(track, distance + off)) as [Pose, Pose, Pose];
  const [back, ahead] = [on(track, distance - reach - 0.1), on(track, distance + reach + 0.1)];
  const [dx, dz] = [ahead.x - back.x, ahead.z - back.z];
  return {
    x: (a.x + b.x + 2 * here.x) / 4,
    z: (a.z + b.z + 2 * here.z) / 4,
    yaw: Math.abs(dx) + Math.abs(dz) > 0.0001 ? Math.atan2(dx, dz) : here.yaw,
  };
}
