/** Opens what hides the subject: whole buildings, and gaps in walls and in whatever has no ground of its own. */

import type { Vector3 } from 'three';
import { type Opening, setOpenings } from '../../../art/kit/opening.ts';
import { damp, lerp } from '../../../core/motion.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import type { CityContext } from '../context.ts';
import { castOcc, type Ground, groundAt } from './occlusion.ts';

/** A line of sight from the subject, or back from the camera. */
export interface Sight {
  from: Vec3;
  /** Of length 1. */
  way: Vec3;
  reach: number;
}

/** Half a gap's side. */
const GAP = 2.5;
/** A gap begins so far before the subject, since things open a little beyond it. */
const CLOSE = 1.2;
/** How many things one looks through, one behind the other. */
const DEEP = 4;

/** How far along a way one has left a piece of ground. */
function leave({ x0, z0, x1, z1 }: Ground, { from: [x, , z], way: [dx, , dz] }: Sight): number {
  const along = (at: number, d: number, low: number, high: number) =>
    Math.abs(d) < 1e-6 ? Number.POSITIVE_INFINITY : ((d > 0 ? high : low) - at) / d;
  return Math.min(along(x, dx, x0, x1), along(z, dz, z0, z1));
}

/** A gap around a place in a line of sight. What stands behind the subject hides nothing. */
function gapAt(x: number, z: number, { from, way: [dx, , dz] }: Sight): Ground {
  const gap = { key: null, x0: x - GAP, z0: z - GAP, x1: x + GAP, z1: z + GAP, passage: false };
  const alongX = Math.abs(dx) > Math.abs(dz);
  if (alongX && dx > 0) gap.x0 = Math.max(gap.x0, from[0] + CLOSE);
  else if (alongX) gap.x1 = Math.min(gap.x1, from[0] - CLOSE);
  else if (dz > 0) gap.z0 = Math.max(gap.z0, from[2] + CLOSE);
  else gap.z1 = Math.min(gap.z1, from[2] - CLOSE);
  return gap;
}

/** What stands in a line of sight, from its beginning. */
export function* inTheWay(ctx: CityContext, sight: Sight): Generator<Ground> {
  const { from, way, reach } = sight;
  const at = (t: number): Vec3 => [from[0] + way[0] * t, from[1] + way[1] * t, from[2] + way[2] * t];
  const home = groundAt(ctx, ctx.target.x, ctx.target.z);
  if (home?.passage) yield home;
  let t = 0;
  /** How far one sees through the last gap. */
  let open = 0;
  for (let n = 0; n < DEEP; ) {
    t += castOcc(ctx, at(t), way, reach - t);
    if (t >= reach - 0.01) return;
    const [x, , z] = at(t + 0.1);
    const ground = groundAt(ctx, x, z);
    // Whoever stands in a yard or a doorway still sees the house.
    if (ground && (ground.passage || ground.key !== home?.key)) {
      yield ground;
      n++;
      t = Math.max(t + 0.3, leave(ground, sight) + 0.05);
      continue;
    }
    if (t >= open) {
      const gap = gapAt(x, z, sight);
      yield gap;
      n++;
      open = leave(gap, sight);
    }
    // Right behind it a house may stand on ground of its own.
    t += 0.3;
  }
}

export interface Openings {
  /** Finds out anew what stands in these lines of sight. */
  look(sights: readonly Sight[]): void;
  /** Opens it softly, or at once, before who is seen. */
  update(seen: Vector3, dt: number, atOnce: boolean): void;
}

export function createOpenings(ctx: CityContext): Openings {
  const all = new Map<string, Opening>();
  let wanted = new Map<string, Ground>();
  /** The town knows that nothing is open. */
  let closed = false;

  return {
    look(sights) {
      wanted = new Map();
      for (const [i, sight] of sights.entries()) {
        let gaps = 0;
        for (const ground of inTheWay(ctx, sight)) {
          const key = ground.key ?? `gap ${i} ${gaps++}`;
          if (!wanted.has(key)) wanted.set(key, ground);
        }
      }
    },
    update(seen, dt, atOnce) {
      if (closed && wanted.size === 0) return;
      const share = atOnce ? 1 : damp(9, dt);
      for (const [key, { x0, z0, x1, z1 }] of wanted) {
        const one = all.get(key) ?? { x0, z0, x1, z1, open: 0 };
        all.set(key, one);
        // A gap goes along with the subject.
        for (const [side, to] of Object.entries({ x0, z0, x1, z1 }) as [keyof Opening, number][])
          one[side] = lerp(one[side], to, share);
      }
      for (const [key, one] of all) {
        one.open = lerp(one.open, wanted.has(key) ? 1 : 0, share);
        if (one.open < 0.02 && !wanted.has(key)) all.delete(key);
      }
      setOpenings(
        [...all.values()].sort((a, b) => b.open - a.open),
        seen,
      );
      closed = all.size === 0;
    },
  };
}
