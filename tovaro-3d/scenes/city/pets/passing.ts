/** Pets that come towards each other on a street make room: each steps a little to the same side of its own way. */

import { footingAt, type Streets, standingAt } from '../../../art/env/standing.ts';
import type { Point, Spot } from '../../../core/motion.ts';
import type { CityContext } from '../context.ts';
import { PET, streetsOf, walkableAt } from '../paths.ts';

/** Two pets side by side are so far apart, from middle to middle. */
const ROOM = 1.3;
/** They see each other from this far away, and go back once they are so far past. */
const SEES = 3.2;
const PAST = 0.8;
/** Tiles per second to the side. */
const PACE = 0.9;

const MIDDLE: Spot = { x: 0, z: 0 };

/** A pet under way, and the direction of its way. */
interface Walker extends Spot {
  key: string;
  at: Point;
}

interface Passing {
  /** In every frame. */
  update(dt: number): void;
  /** How far beside its way a pet goes. */
  asideOf(key: string): Spot;
}

export function createPassing(ctx: CityContext): Passing {
  const asides = new Map<string, Spot>();
  const asideOf = (key: string) => asides.get(key) ?? MIDDLE;

  /** How far a walker has to step to its left for another one; to the right when below 0. */
  function leftFor({ x, z, at }: Walker, other: Walker): number {
    if (x * other.x + z * other.z > -0.7) return 0;
    const dx = other.at.x - at.x;
    const dz = other.at.y - at.y;
    const ahead = dx * x + dz * z;
    const left = dx * z - dz * x;
    if (ahead < -PAST || ahead > SEES || Math.abs(left) >= ROOM) return 0;
    return left > 0.05 ? (left - ROOM) / 2 : (left + ROOM) / 2;
  }

  function isFree(streets: Streets, x: number, z: number): boolean {
    const [tx, tz] = [Math.floor(x), Math.floor(z)];
    const isOpen = walkableAt(ctx, tx, tz) && footingAt(streets, tx, tz) !== 'closed';
    return isOpen && standingAt(streets, x, z, PET).length === 0;
  }

  function goalOf(one: Walker, walkers: readonly Walker[], streets: Streets): Spot {
    for (const other of walkers) {
      const left = other === one ? 0 : leftFor(one, other);
      if (left === 0) continue;
      const aside = { x: one.z * left, z: -one.x * left };
      return isFree(streets, one.at.x + 0.5 + aside.x, one.at.y + 0.5 + aside.z) ? aside : MIDDLE;
    }
    return MIDDLE;
  }

  function stepAside(key: string, goal: Spot, far: number): void {
    const at = asideOf(key);
    const [dx, dz] = [goal.x - at.x, goal.z - at.z];
    const gap = Math.hypot(dx, dz);
    const next = gap > far ? { x: at.x + (dx * far) / gap, z: at.z + (dz * far) / gap } : goal;
    if (next === MIDDLE) asides.delete(key);
    else asides.set(key, next);
  }

  return {
    update(dt) {
      const walkers: Walker[] = [];
      for (const { key, entry, away, x, y } of ctx.pets.values()) {
        if (!entry.moving || away) continue;
        const way = Math.hypot(entry.x - x, entry.y - y);
        if (way === 0) continue;
        walkers.push({ key, at: entry, x: (entry.x - x) / way, z: (entry.y - y) / way });
      }
      const far = PACE * dt;
      for (const key of asides.keys()) if (!walkers.some((one) => one.key === key)) stepAside(key, MIDDLE, far);
      const streets = streetsOf(ctx);
      for (const one of walkers) {
        const goal = goalOf(one, walkers, streets);
        if (goal !== MIDDLE || asides.has(one.key)) stepAside(one.key, goal, far);
      }
    },
    asideOf,
  };
}
