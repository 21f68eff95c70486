/** What a siege remembers from step to step, and the squads that run in through a broken gate. */

import type { WarOpen } from '../records.ts';
import { dust } from './clouds.ts';
import type { LandState } from './state.ts';

export interface Siege {
  /** What each ram's engine does in this step. */
  readonly tasks: Map<string, string>;
  /** First times that have had their look. */
  readonly seen: Set<string>;
  /** Squads that run in through a broken gate. */
  pouring: readonly string[];
  pouredAt: number;
  /** What counters what, where the battle has a table of its own. */
  table: WarOpen['counters'];
}

export const createSiege = (): Siege => ({ tasks: new Map(), seen: new Set(), pouring: [], pouredAt: 0, table: null });

export function clearSiege({ siege }: LandState): void {
  siege.tasks.clear();
  siege.seen.clear();
  siege.pouring = [];
  siege.table = null;
}

/** True the first time. */
export function first({ siege }: LandState, key: string): boolean {
  if (siege.seen.has(key)) return false;
  siege.seen.add(key);
  return true;
}

const POURED = { size: 0.4, size1: 1.3, life: 1.2, up: 0.3, speed: 0.9, alpha: 0.55 };

/** Dust under those who run in. */
export function framePouring(l: LandState, t: number): void {
  const { siege, ctx } = l;
  const beat = Math.floor(4 * t);
  if (siege.pouring.length === 0 || beat === siege.pouredAt) return;
  siege.pouredAt = beat;
  for (const id of siege.pouring) {
    const u = ctx.units.get(id);
    if (u && !u.dead) dust(l, ctx.unitWorld(u).clone().setY(0.12), 2, POURED);
  }
}
