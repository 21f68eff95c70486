/**
 * The town's clocks. Whatever the server decides (walks, marches, crops) is placed by server time, which must
 * run evenly on screen although every pushed record took its own time through the network.
 */

import { clamp, lerp, wrap } from '../core/motion.ts';
import { parseTime } from '../core/outside.ts';
import { page } from './page.ts';

/** A game day is two real hours, the same for every player. */
export const GAME_DAY_MS = 7_200_000;

/** Share of the game day → game hour, straight between the rows; hours from 24 on belong to the next morning. */
const SEG: readonly (readonly [phase: number, hour: number])[] = [
  [0, 6.5],
  [0.7, 18.5],
  [0.78, 20.5],
  [0.92, 29],
  [1, 30.5],
];

/** How dark the key moments of the day are, and how bright the lamps; the sky hangs its colours on the same hours. */
export const DAY_KEYS: readonly { readonly h: number; readonly night: number; readonly lamps: number }[] = [
  { h: 0, night: 1, lamps: 1 },
  { h: 5, night: 1, lamps: 1 },
  { h: 6.5, night: 0.25, lamps: 0.15 },
  { h: 9, night: 0, lamps: 0 },
  { h: 15.5, night: 0, lamps: 0 },
  { h: 17.6, night: 0.15, lamps: 0.3 },
  { h: 19, night: 0.7, lamps: 1 },
  { h: 20.5, night: 1, lamps: 1 },
  { h: 24, night: 1, lamps: 1 },
];

/** A larger step of the device's clock is none of its usual corrections. */
const LEAP_MS = 1000;

let wallBase = Number.NaN;
/** When the device's clock last leapt against the page's, on the page's: it was set, or the device slept. */
let leaptAt = 0;

/**
 * The local time in ms since 1970, without the jitter some devices' system clocks show against the frame
 * clock. Follows a changed system time at once.
 */
export function wallNow(): number {
  const sinceStart = performance.now();
  const base = Date.now() - sinceStart;
  if (Math.abs(base - wallBase) <= LEAP_MS) wallBase += 0.002 * (base - wallBase);
  else {
    wallBase = base;
    leaptAt = sinceStart;
  }
  return sinceStart + wallBase;
}

export type ClockEvent = 'clockStale' | 'clockReset';

let report: (event: ClockEvent) => void = () => {};

/** Tells the listener of every stale server time and every jump of a server clock. */
export function onClockEvent(listener: (event: ClockEvent) => void): void {
  report = listener;
}

const JUMP_MS = 3000;
/** On a bad network a good answer is rare: forgotten sooner, two phones would show the same pet in two places. */
const SAMPLE_MS = 600_000;
const STALE_MS = 15_000;
const STALE_SAMPLES = 3;
const STALE_AFTER_LEAP = 2;

/**
 * The offset of server time to `wallNow`, moving slowly enough that nobody sees a pet stutter. Each scene
 * owns one, and the bridge another; its server time is `wallNow() + clock.get()`.
 */
export class SkewClock {
  private skew = Number.NaN;
  /** Where the device's clock stood against the page's when the offset was last measured. */
  private base = 0;
  private target = 0;
  private last = 0;
  /** The largest first, each newer than the one before it. */
  private samples: { at: number; raw: number }[] = [];
  private stale: number[] = [];

  constructor(
    private readonly maxRate: number,
    private readonly tell: (event: ClockEvent) => void,
  ) {}

  isKnown(): boolean {
    return !Number.isNaN(this.skew);
  }

  /** Takes one measured offset: server time minus the local clock at arrival. */
  set(raw: number): void {
    if (!Number.isFinite(raw)) return;
    const now = performance.now();
    const told = wallNow() + raw;
    const leapt = Math.abs(wallBase - this.base) > LEAP_MS;
    if (!this.isKnown()) this.jump(raw, now);
    else if (raw < this.skew - JUMP_MS) {
      // Most likely an old answer, out of a cache or from before the device slept. Only several in a row mean that the
      // server's time went back, or that somebody has put the device's clock forward.
      if (!leapt) this.stale = this.stale.filter((at) => now - at <= STALE_MS);
      this.stale.push(now);
      this.tell('clockStale');
      const wasOnItsWay = leapt && told < this.base + this.skew + leaptAt - 1;
      if (wasOnItsWay || this.stale.length < (leapt ? STALE_AFTER_LEAP : STALE_SAMPLES)) return;
      this.jump(raw, now);
      this.tell('clockReset');
    } else if (raw > this.skew + JUMP_MS) {
      this.jump(raw, now);
      this.tell('clockReset');
    } else this.stale.length = 0;

    // A slow network only makes the offset smaller, so the largest is the closest to the truth.
    const counts = (sample: { at: number; raw: number }) => sample.raw > raw && now - sample.at <= SAMPLE_MS;
    this.samples = leapt ? [] : this.samples.filter(counts);
    this.samples.push({ at: now, raw });
    this.target = this.samples[0]!.raw;
    this.base = wallBase;
  }

  /** The offset in ms, 0 before the first sample. Each call moves it on: call it once per frame. */
  get(): number {
    if (Number.isNaN(this.skew)) return 0;
    const now = performance.now();
    const step = Math.min(1000, now - this.last) * this.maxRate;
    this.last = now;
    this.skew += clamp(this.target - this.skew, -step, step);
    return this.skew;
  }

  private jump(raw: number, now: number): void {
    this.skew = raw;
    this.last = now;
    this.samples.length = 0;
    this.stale.length = 0;
  }
}

/** A new server clock; it catches up by at most `maxRate` ms per ms. */
export function smoothSkew(maxRate = 0.05): SkewClock {
  return new SkewClock(maxRate, (event) => report(event));
}

/** A server clock whose events are not told, for who measures what another clock measures, too. */
export function quietSkew(): SkewClock {
  return new SkewClock(0.05, () => {});
}

/** Whether a time of the host has passed; one that names none never does. */
export const isOver = (endsAt: unknown, now: number): boolean => parseTime(endsAt) <= now;

/** The game hour (0 ≤ hour < 24) at a server time. The page global `__quilHour` pins it for everybody. */
export function gameHour(serverMs: number): number {
  const pinned = page.__quilHour;
  if (typeof pinned === 'number' && Number.isFinite(pinned)) return wrap(pinned, 24);
  const phase = wrap(serverMs, GAME_DAY_MS) / GAME_DAY_MS;
  let i = 0;
  while (i < SEG.length - 2 && SEG[i + 1]![0] <= phase) i++;
  const [from, hour] = SEG[i]!;
  const [to, next] = SEG[i + 1]!;
  return lerp(hour, next, (phase - from) / (to - from)) % 24;
}

function keyed(serverMs: number, name: 'night' | 'lamps'): number {
  const hour = gameHour(serverMs);
  const i = dayKey(hour);
  return lerp(DAY_KEYS[i]![name], DAY_KEYS[i + 1]![name], dayShare(hour, i));
}

/** How dark it is at a server time, 0 to 1, whatever the weather. */
export const nightAt = (serverMs: number): number => keyed(serverMs, 'night');

/** How bright the lamps are at a server time, 0 to 1. */
export const lampsAt = (serverMs: number): number => keyed(serverMs, 'lamps');

/** The row of `DAY_KEYS` that an hour follows; there is always a next one. */
export function dayKey(hour: number): number {
  let i = 0;
  while (i < DAY_KEYS.length - 2 && DAY_KEYS[i + 1]!.h <= hour) i++;
  return i;
}

/** How far an hour lies between row `i` of `DAY_KEYS` and the next. */
export function dayShare(hour: number, i: number): number {
  const from = DAY_KEYS[i]!.h;
  return clamp((hour - from) / (DAY_KEYS[i + 1]!.h - from), 0, 1);
}
