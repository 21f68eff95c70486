/** What a frame can afford: one heavy job, a few milliseconds of queued work. */

import { wrap } from './motion.ts';

/** One slot per frame for work that would show as a stutter if two of its kind met. */
export class HeavySlot {
  private taken = false;

  /** A new frame has begun. */
  open(): void {
    this.taken = false;
  }

  get free(): boolean {
    return !this.taken;
  }

  /** Takes the slot; false when this frame's is gone. */
  claim(): boolean {
    if (this.taken) return false;
    this.taken = true;
    return true;
  }
}

/** A job that can stop in the middle: each `next` is a piece of work far below a frame's budget. */
export type Job = Iterator<unknown>;

/** Runs a job to its end in one go. */
export function finish<R>(job: Iterator<unknown, R>): R {
  for (;;) {
    const step = job.next();
    if (step.done) return step.value;
  }
}

/** Jobs by key that run in turn for a given time per frame, in the order of their rank (least first). */
export class JobQueue {
  private readonly waiting = new Map<string, { rank: number; start: () => Job }>();
  private running: { key: string; job: Job } | undefined;

  get size(): number {
    return this.waiting.size + (this.running ? 1 : 0);
  }

  has(key: string): boolean {
    return this.waiting.has(key) || this.running?.key === key;
  }

  add(key: string, rank: number, start: () => Job): void {
    this.waiting.set(key, { rank, start });
  }

  /** Forgets a job, and stops it if it runs; generators get to run their `finally`. */
  drop(key: string): void {
    this.waiting.delete(key);
    if (this.running?.key !== key) return;
    this.running.job.return?.();
    this.running = undefined;
  }

  clear(): void {
    this.waiting.clear();
    if (this.running) this.drop(this.running.key);
  }

  /** Works for about `budget` milliseconds, but at least one step. Tells how many jobs came to their end. */
  run(budget: number): number {
    const until = performance.now() + budget;
    let finished = 0;
    do {
      this.running ??= this.take();
      if (!this.running) break;
      const { job } = this.running;
      let done = true;
      try {
        done = job.next().done === true;
      } finally {
        // A job that throws is over; the next call goes on with the others.
        if (done) this.running = undefined;
      }
      if (done) finished++;
    } while (performance.now() < until);
    return finished;
  }

  private take(): { key: string; job: Job } | undefined {
    let best: string | undefined;
    let rank = Number.POSITIVE_INFINITY;
    for (const [key, entry] of this.waiting)
      if (best === undefined || entry.rank < rank) {
        best = key;
        rank = entry.rank;
      }
    if (best === undefined) return undefined;
    const { start } = this.waiting.get(best)!;
    this.waiting.delete(best);
    return { key: best, job: start() };
  }
}

/** No frame takes so long: between two so far apart, the page rested. */
const REST_MS = 1000;

/** Tells the mean frame rate of each window of `ms`. Call it in every frame; a rest begins the window anew. */
export function frameMeter(ms: number, tell: (rate: number) => void): (now: number) => void {
  let frames = 0;
  let start = Number.NEGATIVE_INFINITY;
  let last = start;
  return (now) => {
    const rested = now - last > REST_MS;
    last = now;
    if (!rested) frames++;
    if (!rested && now - start < ms) return;
    const rate = Math.round((frames * 1000) / (now - start));
    frames = 0;
    start = now;
    if (!rested) tell(rate);
  };
}

/**
 * Seconds for shaders: a 32-bit float cannot hold the seconds since 1970 to the frame. `period` should be a
 * whole number of every wave's cycles.
 */
export function wrapSeconds(seconds: number, period = 3600): number {
  return wrap(seconds, period);
}
