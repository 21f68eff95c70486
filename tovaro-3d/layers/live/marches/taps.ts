/** Taps on what moves: whoever aims at a soldier lifts the finger when it is some steps farther on. */

import { type Ray, Vector3 } from 'three';
import type { Hit } from './kit.ts';

const MEMORY_MS = 700;
/** How far beside a spot a tap still means it: in tiles, and from farther away by the angle. */
const REACH = 1.6;
const ANGLE = 0.05;

export function createTaps() {
  let frames: { at: number; hits: readonly Hit[] }[] = [];
  const spot = new Vector3();

  return {
    note(hits: readonly Hit[], now = performance.now()): void {
      frames = frames.filter(({ at }) => now - at <= MEMORY_MS);
      frames.push({ at: now, hits });
    },
    /** What a ray from the camera passes nearest, as seen from there, within a share of the usual reach. */
    find(ray: Ray, now = performance.now(), share = 1): Hit | null {
      let best: Hit | null = null;
      let least = share;
      for (const { at, hits } of frames) {
        if (now - at > MEMORY_MS) continue;
        for (const hit of hits) {
          spot.set(hit.x, hit.h, hit.z);
          const score = ray.distanceToPoint(spot) / Math.max(REACH, ANGLE * ray.origin.distanceTo(spot));
          if (score >= least) continue;
          least = score;
          best = hit;
        }
      }
      return best;
    },
  };
}
