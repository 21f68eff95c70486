/** Courses over the chart: lines of points that ships sail along. */

import { clamp, lerp, type Point, type Polyline, polyline, segmentAt, smoothAlong } from '../../../core/motion.ts';

/** A place on a course. A yaw of 0 looks south (+y), of π/2 east. */
interface CoursePoint extends Point {
  yaw: number;
}

/** Hulls swing so many tiles before and after a corner. */
const SOFTENED = 0.9;

const lines = new WeakMap<readonly Point[], Polyline>();

/** Courses are never changed in place, so each is measured once. */
function lineOf(course: readonly Point[]): Polyline {
  let line = lines.get(course);
  if (!line) {
    // A step of no length has no heading.
    line = polyline(course.filter((at, i) => i === 0 || at.x !== course[i - 1]!.x || at.y !== course[i - 1]!.y));
    lines.set(course, line);
  }
  return line;
}

export const polyLen = (course: readonly Point[]): number => lineOf(course).total;

function placeOn(line: Polyline, length: number): CoursePoint {
  const { index, share } = segmentAt(line, length);
  const from = line.points[index] ?? { x: 0, y: 0 };
  const to = line.points[index + 1] ?? from;
  return {
    x: lerp(from.x, to.x, share),
    y: lerp(from.y, to.y, share),
    yaw: Math.atan2(to.x - from.x, to.y - from.y),
  };
}

/** The place at a share (0 … 1) of a course, with sharp corners. */
export function alongPoly0(course: readonly Point[], share: number): CoursePoint {
  const line = lineOf(course);
  return placeOn(line, clamp(share, 0, 1) * line.total);
}

/** The place at a share (0 … 1) of a course, with rounded corners: the router's courses are staircases. */
export function alongPoly(course: readonly Point[], share: number): CoursePoint {
  const line = lineOf(course);
  const length = clamp(share, 0, 1) * line.total;
  if (line.points.length < 3) return placeOn(line, length);
  const at = (d: number) => {
    const { x, y, yaw } = placeOn(line, d);
    return { x, z: y, yaw };
  };
  const { x, z, yaw } = smoothAlong(at, length, SOFTENED, line.total);
  return { x, y: z, yaw };
}
