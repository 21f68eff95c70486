/** Lists of boxes with six numbers each: their corners of least and greatest x, y, z. */

import { lerp } from './motion.ts';
import type { Vec3 } from './pieces.ts';

/** Along an axis that a ray does not move on, it is either always or never inside. */
const inverse = (d: number) => 1 / (Math.abs(d) < 1e-6 ? 1e-9 : d);

/** How far a ray gets along a unit direction before it enters a box, at most `reach`. */
export function castBoxes(boxes: readonly number[], [ox, oy, oz]: Vec3, [dx, dy, dz]: Vec3, reach: number): number {
  const ix = inverse(dx);
  const iy = inverse(dy);
  const iz = inverse(dz);
  let best = reach;
  for (let i = 0; i < boxes.length; i += 6) {
    const ax = (boxes[i]! - ox) * ix;
    const ay = (boxes[i + 1]! - oy) * iy;
    const az = (boxes[i + 2]! - oz) * iz;
    const bx = (boxes[i + 3]! - ox) * ix;
    const by = (boxes[i + 4]! - oy) * iy;
    const bz = (boxes[i + 5]! - oz) * iz;
    const near = Math.max(Math.min(ax, bx), Math.min(ay, by), Math.min(az, bz));
    const far = Math.min(Math.max(ax, bx), Math.max(ay, by), Math.max(az, bz));
    // A box around the origin is entered behind it.
    if (near <= far && near > 0.05 && near < best) best = near;
  }
  return best;
}

/**
 * How near obstacles hold a camera that wants to be `dist` away from what it looks at; infinite when they don't. It
 * comes in to what is `free` at once, or by the share `nearer` of the way, and goes back softly, by the share `back`.
 */
export function keepClear(held: number, free: number, dist: number, back: number, nearer = 1): number {
  if (free < held) return lerp(Math.min(held, dist), free, nearer);
  if (held >= dist) return Number.POSITIVE_INFINITY;
  // It aims a little farther, so that it arrives.
  const next = lerp(held, Math.min(free, dist + 0.5), back);
  return next < dist ? next : Number.POSITIVE_INFINITY;
}
