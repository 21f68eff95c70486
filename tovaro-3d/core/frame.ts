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

  /** One that waits already gets the new rank; one that runs goes on. */
  add(key: string, rank: number, start: () => Job): void {
    if (this.running?.key !== key) this.waiting.set(key, { rank, start });
  }

  /** Forgets a job, and stops it if it runs; generators get to run their `finally`. */
  drop(key: string): void {
    this.waiting.delete(key);
    if (this.running?.key !== key) return;
    this.running.job.return?.();
    this.running = undefined;
  }

  /** Forgets what has not begun. */
  keepRunning(): void {
    this.waiting.clear();
  }

  clear(): void {
    this.waiting.clear();
    if (this.running) this.drop(this.running.key);
  }

  /** Brings one job to its end before all others; what runs in its place is stopped. */
  hurry(key: string): void {
    if (this.running && this.running.key !== key) this.drop(this.running.key);
    this.running ??= this.take(key);
    while (this.running) this.step();
  }

  /** Works for about `budget` milliseconds, but at least one step. Tells how many jobs came to their end. */
  run(budget: number): number {
    const until = performance.now() + budget;
    let finished = 0;
    do {
      this.running ??= this.take(this.next());
      if (!this.running) break;
      if (this.step()) finished++;
    } while (performance.now() < until);
    return finished;
  }

  /** Does the next piece of the job that runs; true at its end. */
  private step(): boolean {
    let done = true;
    try {
      done = this.running!.job.next().done === true;
    } finally {
      // A job that throws is over; the next call goes on with the others.
      if (done) this.running = undefined;
    }
    return done;
  }

  private next(): string | undefined {
    let best: string | undefined;
    let rank = Number.POSITIVE_INFINITY;
    for (const [key, entry] of this.waiting)
      if (best === undefined || entry.rank < rank) {
        best = key;
        rank = entry.rank;
      }
    return best;
  }

  private take(key: string | undefined): { key: string; job: Job } | undefined {
    const entry = key === undefined ? undefined : this.waiting.get(key);
    if (key === undefined || !entry) return undefined;
    this.waiting.delete(key);
    return { key, job: entry.start() };
  }
}

/** A shorter gap is never a pause. */
const SHORTEST_PAUSE_MS = 300;
/** So many times longer than the frames before it, a gap was no frame: something else held the page. */
const FAR_LONGER = 5;

/** Tells of the milliseconds between two frames whether they were a pause, however slowly the device draws. */
export function pauseSense(): (passed: number) => boolean {
  let usual = 1000 / 60;
  return (passed) => {
    const most = FAR_LONGER * usual;
    // One pause says little of what comes after it; several in a row are how this device draws.
    usual += 0.2 * (Math.min(passed, most) - usual);
    return passed > Math.max(SHORTEST_PAUSE_MS, most);
  };
}

/** Tells the mean frame rate of each window of `ms`, pauses left out. Call it in every frame. */
export function frameMeter(ms: number, tell: (rate: number) => void): (now: number) => void {
  const isPause = pauseSense();
  let frames = 0;
  let start = Number.NaN;
  let last = Number.NaN;
  return (now) => {
    const passed = now - last;
    last = now;
    if (Number.isNaN(passed)) start = now;
    else if (isPause(passed)) start += passed;
    else frames++;
    if (now - start < ms) return;
    const rate = Math.round((frames * 1000) / (now - start));
    frames = 0;
    start = now;
    tell(rate);
  };
}

/**
 * Seconds for shaders: a 32-bit float cannot hold the seconds since 1970 to the frame. `period` should be a
 * whole number of every wave's cycles.
 */
export function wrapSeconds(seconds: number, period = 3600): number {
  return wrap(seconds, period);
}
