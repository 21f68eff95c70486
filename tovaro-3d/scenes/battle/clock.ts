/**
 * The battle's clock: real seconds, held back by slow motion. It never runs backwards nor jumps ahead. Whatever
 * happens later in a battle is an entry in its one list of timers.
 */

import { clamp, lerp } from '../../core/motion.ts';

interface Timer {
  at: number;
  act: () => void;
  /** Seconds it may be late; after a long pause nobody wants to hear the blows of a minute at once. */
  patience: number;
}

/** Seconds in which the clock gains its speed again. */
const RAMP = 0.15;

export class BattleClock {
  /** What this clock shows beyond the page's, and its time while it is held. */
  private ahead = 0;
  private held: number | null = null;
  private debt = 0;
  private slow = { scale: 1, end: 0 };
  /** The battle is far behind its server: no slow motion begins. */
  hurries = false;
  private last = Number.NaN;
  private timers: Timer[] = [];
  private due: Timer[] = [];

  /** Seconds that no slow motion holds back, for the camera and for hands. */
  get real(): number {
    return this.held ?? performance.now() / 1000 + this.ahead;
  }

  get now(): number {
    return this.real - this.debt;
  }

  /** Lets the battle run at `scale` for some real seconds, in place of any slow motion before. */
  slowMo(scale: number, seconds: number): void {
    if (!this.hurries) this.slow = { scale, end: this.real + seconds };
  }

  endSlowMo(): void {
    this.slow = { scale: 1, end: 0 };
  }

  /** Once a frame, before anybody reads the time. */
  tick(): void {
    const { real, slow } = this;
    const past = real - slow.end;
    if (past < RAMP && !Number.isNaN(this.last)) {
      const speed = lerp(slow.scale, 1, clamp(past / RAMP, 0, 1));
      this.debt += Math.min(0.1, real - this.last) * (1 - speed);
    }
    this.last = real;
  }

  /** Runs by fixed steps: `act` gets the function that takes one. The time it needs itself does not count. */
  stepwise<T>(act: (step: (seconds: number) => void) => T): T {
    this.held = this.real;
    try {
      return act((seconds) => {
        this.held! += seconds;
      });
    } finally {
      this.ahead = this.held - performance.now() / 1000;
      this.held = null;
    }
  }

  /** Does something at a time of this clock. */
  later(at: number, act: () => void, patience = Number.POSITIVE_INFINITY): void {
    this.timers.push({ at, act, patience });
  }

  /** Does what is due by `t`, in the order of its times. What that adds itself waits for the next frame. */
  run(t: number, guard: (act: () => void) => void): void {
    this.due = this.timers.filter(({ at }) => at <= t).sort((one, other) => one.at - other.at);
    if (this.due.length === 0) return;
    this.timers = this.timers.filter(({ at }) => at > t);
    for (let next = this.due.shift(); next; next = this.due.shift()) if (t - next.at <= next.patience) guard(next.act);
  }

  /** Forgets all that was to come, also when one of its own timers asks for it. */
  clear(): void {
    this.timers = [];
    this.due = [];
    this.hurries = false;
  }
}
