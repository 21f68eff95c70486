/** The bakes at hand: one for all pets that look the same, ready at once or worked on between frames. */

import type { Quality } from '../../core/quality.ts';
import { bakeLook, type LookBake } from './bake.ts';
import { drawnKey, lookOf } from './look.ts';
import type { PetLook, ResolvedLook } from './types.ts';

interface Entry {
  bake: LookBake;
  /** How many pets show it. */
  living: number;
}

/** Bakes without a pet that wait for its return; a bake holds about half a megabyte. */
const IDLE = 24;
/**
 * Bakes that were begun; half-made, one holds nearly as much. More than scenes work on together, which is a pet for each
 * of some ten boats: a job that is let go begins anew.
 */
const BEGUN = 16;

/** Both from the longest unused to the last used. */
const entries = new Map<string, Entry>();
const jobs = new Map<string, Iterator<void, LookBake>>();

const keyOf = (look: ResolvedLook, tier: Quality) => `${drawnKey(look)}|${tier}`;

function touch<T>(map: Map<string, T>, key: string, value: T): void {
  map.delete(key);
  map.set(key, value);
}

function letIdleGo(): void {
  let idle = 0;
  for (const { living } of entries.values()) if (living === 0) idle++;
  for (const [key, { bake, living }] of entries) {
    if (idle <= IDLE) return;
    if (living > 0) continue;
    entries.delete(key);
    bake.far.dispose();
    bake.solid.dispose();
    bake.wing?.dispose();
    idle--;
  }
}

/** Works on a bake until it is ready (true) or `budget` milliseconds have passed; at least one step. */
function advance(look: ResolvedLook, tier: Quality, budget: number): boolean {
  const key = keyOf(look, tier);
  const entry = entries.get(key);
  if (entry) {
    touch(entries, key, entry);
    return true;
  }
  const job = jobs.get(key) ?? bakeLook(look, tier);
  touch(jobs, key, job);
  if (jobs.size > BEGUN) jobs.delete(jobs.keys().next().value!);
  const start = performance.now();
  do {
    // A job that throws is over; the next call begins it anew.
    let step: IteratorResult<void, LookBake> | undefined;
    try {
      step = job.next();
    } finally {
      if (!step || step.done) jobs.delete(key);
    }
    if (step.done) {
      entries.set(key, { bake: step.value, living: 0 });
      letIdleGo();
      return true;
    }
  } while (performance.now() - start < budget);
  return false;
}

/**
 * Works on the bake of a look for up to `budgetMs`, at least one step; true when a rig of it can be built
 * without delay.
 */
export function bakeStep(
  look: PetLook | null | undefined,
  colorName: unknown,
  tier: Quality,
  budgetMs: number,
): boolean {
  return advance(lookOf(look, colorName), tier, budgetMs);
}

/** The bake of a look, finished now if need be. It is kept at least until the next bake is made. */
export function bakeOf(look: ResolvedLook, tier: Quality): LookBake {
  advance(look, tier, Number.POSITIVE_INFINITY);
  return entries.get(keyOf(look, tier))!.bake;
}

/** The bake of a look for a pet that shows it until `release` is called. */
export function holdBake(look: ResolvedLook, tier: Quality): { bake: LookBake; release(): void } {
  const bake = bakeOf(look, tier);
  const entry = entries.get(keyOf(look, tier))!;
  entry.living++;
  let held = true;
  return {
    bake,
    release() {
      if (!held) return;
      held = false;
      entry.living--;
      letIdleGo();
    },
  };
}
