/** Easing, turning and walking along lines: motion that depends on seconds, never on frames. */

export interface Point {
  x: number;
  y: number;
}

/** A point on the ground. */
export interface Spot {
  x: number;
  z: number;
}

/** A place with where one looks: a yaw of 0 looks along +z, of π/2 along +x. */
export interface Pose extends Spot {
  yaw: number;
}

export function clamp(value: number, low: number, high: number): number {
  return Math.max(low, Math.min(high, value));
}

export function lerp(a: number, b: number, t: number): number {
  return a + (b - a) * t;
}

/** A value brought into 0 … `period` by whole periods. */
export function wrap(value: number, period: number): number {
  // The second remainder catches what rounding lifts onto the period itself.
  return ((value % period) + period) % period;
}

/** 3t² − 2t³ between two edges. */
export function smooth01(t: number): number {
  const c = clamp(t, 0, 1);
  return c * c * (3 - 2 * c);
}

/** The share of the way covered in `dt` seconds, the same at any frame rate. */
export function damp(rate: number, dt: number): number {
  return 1 - Math.exp(-rate * dt);
}

/** The share of the way as a straight step, at most all of it. Arrives; `damp` only comes close. */
export function approach(rate: number, dt: number): number {
  return Math.min(1, rate * dt);
}

/** An angle brought into −π … π. */
export function shortAngle(angle: number): number {
  return angle - 2 * Math.PI * Math.round(angle / (2 * Math.PI));
}

/** `from` turned towards `to` the short way round, by the given share. */
export function turnTowards(from: number, to: number, share: number): number {
  return from + shortAngle(to - from) * share;
}

/** A line of points with the length walked up to each. */
export interface Polyline<P extends Point = Point> {
  points: readonly P[];
  lengths: Float64Array;
  total: number;
}

export function polyline<P extends Point>(points: readonly P[]): Polyline<P> {
  const lengths = new Float64Array(points.length);
  for (let i = 1; i < points.length; i++) {
    const [a, b] = [points[i - 1]!, points[i]!];
    lengths[i] = lengths[i - 1]! + Math.hypot(b.x - a.x, b.y - a.y);
  }
  return { points, lengths, total: lengths[points.length - 1] ?? 0 };
}

/** The first point of the segment that holds a length along the line. */
function indexAt({ points, lengths }: Polyline, length: number): number {
  let low = 0;
  let high = points.length - 1;
  while (length > 0 && high - low > 1) {
    const mid = (low + high) >> 1;
    if (lengths[mid]! <= length) low = mid;
    else high = mid;
  }
  return low;
}

function shareOf({ points, lengths }: Polyline, index: number, length: number): number {
  const span = index + 1 < points.length ? lengths[index + 1]! - lengths[index]! : 0;
  return span > 0 ? clamp((length - lengths[index]!) / span, 0, 1) : 0;
}

/** The segment that holds a length along the line: its first point's index and the share of the segment. */
export function segmentAt(line: Polyline, length: number): { index: number; share: number } {
  const index = indexAt(line, length);
  return { index, share: shareOf(line, index, length) };
}

/** Sets `at` to the place at a length along a line that has one; for those who ask in every frame. */
export function placeAt(line: Polyline, length: number, at: Point): void {
  const index = indexAt(line, length);
  const share = shareOf(line, index, length);
  const a = line.points[index]!;
  const b = line.points[index + 1] ?? a;
  at.x = lerp(a.x, b.x, share);
  at.y = lerp(a.y, b.y, share);
}

/** The place at a length along the line, and the heading there (0 = +x, towards +y positive). */
export function pointAt(line: Polyline, length: number): Point & { heading: number } {
  const { index, share } = segmentAt(line, length);
  const a = line.points[index];
  if (!a) return { x: 0, y: 0, heading: 0 };
  const b = line.points[index + 1] ?? a;
  return { x: lerp(a.x, b.x, share), y: lerp(a.y, b.y, share), heading: Math.atan2(b.y - a.y, b.x - a.x) };
}

/**
 * The place at distance `d` of a route, softened over `w` to both sides. With the route's length `len` the
 * softening fades out at both ends, so that walks begin and arrive exactly.
 */
export function smoothAlong(at: (d: number) => Pose, d: number, w = 0.7, len?: number): Pose {
  const reach = len === undefined ? w : Math.max(0, Math.min(w, d, len - d));
  const here = at(d);
  if (reach < 0.001) return { x: here.x, z: here.z, yaw: here.yaw };
  const before = at(d - reach);
  const after = at(d + reach);
  const from = at(d - reach - 0.1);
  const to = at(d + reach + 0.1);
  const dx = to.x - from.x;
  const dz = to.z - from.z;
  return {
    x: (before.x + after.x + 2 * here.x) / 4,
    z: (before.z + after.z + 2 * here.z) / 4,
    yaw: Math.abs(dx) + Math.abs(dz) > 0.0001 ? Math.atan2(dx, dz) : here.yaw,
  };
}
