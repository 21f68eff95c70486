/** A steep stair along a wall. It starts before the origin and rises along +x. */

import { HALL, type Place } from '../kit/place.ts';

/**
 * Builds a straight stair and the chest of drawers for the space beneath it. `RUN` and `RISE` fix
 * the pitch, and treads, beams and handrail are derived from them, so they stay in line when the
 * number of steps changes. The drawers use their own numbers and must be matched to the pitch by
 * hand.
 */
const RUN = 0.28;
const RISE = 0.38;

interface StairOptions {
  /** The depth of the treads. */
  d?: number;
  steps?: number;
}

export function stairs(place: Place, { d = 0.8, steps = 10 }: StairOptions = {}): void {
  const [dx, dy] = [RUN * (steps - 1), RISE * (steps - 1)];
  const length = Math.hypot(dx, dy);
  const slope = Math.atan2(dy, dx);
  // The point halfway between the first and last tread, raised by `lift`; the sloping parts turn
  // about it. Ten steps give x = 1.26 and y = 1.91.
  const middle = (lift: number, z: number) => [dx / 2, 0.2 + dy / 2 + lift, z] as const;
  for (let k = 0; k < steps; k++) {
    const [x, y] = [RUN * k, 0.2 + RISE * k];
    place.box([x, y, 0], [0.3, 0.05, d - 0.02], HALL.teakLight);
    place.box([x - 0.13, y - 0.03, 0], [0.03, 0.04, d - 0.04], HALL.teak);
    if (k % 2 === 0) {
      place.box([x, y + 0.42, d / 2 + 0.02], [0.045, 0.84, 0.045], HALL.teakDark);
      place.sph([x, y + 0.42, d / 2 + 0.02], [0.075, 0.1, 0.075], HALL.teak);
    }
  }
  for (const side of [-1, 1])
    place.box(middle(-0.06, side * (d / 2)), [length + 0.3, 0.2, 0.05], HALL.teakDark, [0, 0, slope]);
  // A lift of 0.86 buries the tops of the 0.84 high balusters in the rail.
  place.box(middle(0.86, d / 2 + 0.02), [length + 0.3, 0.06, 0.08], HALL.teakLight, [0, 0, slope]);
  const post = place.at([-0.15, 0, d / 2 + 0.02]);
  post.box([0, 0.5, 0], [0.1, 1.0, 0.1], HALL.teakDark);
  post.box([0, 1.02, 0], [0.14, 0.05, 0.14], HALL.teak);
  post.sph([0, 1.1, 0], [0.12, 0.13, 0.12], HALL.gold);
}

/** Drawers that grow with the stair above them. */
export function stairDrawers(place: Place, d = 0.7): void {
  for (let i = 0; i < 4; i++) {
    const [x, h] = [0.62 + 0.36 * i, 0.45 + 0.47 * i];
    place.box([x, h / 2, 0], [0.34, h, d], i % 2 ? HALL.teak : 0x7a4a28);
    place.box([x, h + 0.015, 0], [0.36, 0.03, d + 0.02], HALL.teakDark);
    // Column i holds i + 1 drawers, which keeps them nearly equal in height: 0.45 / 1, 0.92 / 2 =
    // 0.46, up to 1.86 / 4 = 0.465.
    for (let j = 0; j <= i; j++) {
      const y = (h * (j + 0.5)) / (i + 1);
      place.box([x, y, d / 2 + 0.005], [0.28, h / (i + 1) - 0.08, 0.016], HALL.teakLight);
      place.sph([x, y, d / 2 + 0.02], [0.04, 0.04, 0.03], HALL.gold);
    }
  }
}
