/**
 * Measures on a real device how smoothly things move. Off until the host asks for it; then it sends a summary
 * every five seconds, in which jumps can be lined up with events such as a change of resolution.
 */

import { type Camera, Vector3 } from 'three';
import type { Spot } from '../core/motion.ts';
import type { Outside } from '../core/outside.ts';
import { onClockEvent } from './clock.ts';

export type ProbeReport = Outside & { type: 'motionProbe' };

/** The last sample of one thing. Screen places are fractions of the screen, NaN when off it. */
interface EntityTrack {
  x: number;
  z: number;
  sx: number;
  sy: number;
  v: number;
  vAvg: number;
  t: number;
}

interface KindStats {
  n: number;
  moving: number;
  /** Changes of speed from sample to sample, in percent. */
  deviations: number[];
  jumps: number;
  screenJumps: number;
  notAnimating: number;
}

const REPORT_EVERY = 5000;
const FORGET_AFTER = 3000;
const MOST_JUMPS_LOGGED = 8;
/** World units per second; below it a thing stands. */
const MOVING = 0.2;
/** Sent even when they did not happen, so that silence is not taken for a missing count. */
const NOTES = ['pixelRatio', 'clockStale', 'clockReset', 'marchSet'];

const place = new Vector3();

function percentile(sorted: readonly number[], share: number): number {
  const value = sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * share))] ?? 0;
  return Math.round(value * 10) / 10;
}

const ascending = (a: number, b: number) => a - b;
const to = (digits: number, value: number) => Number(value.toFixed(digits));

export class MotionProbe {
  private active = false;
  private sender: ((report: ProbeReport) => void) | undefined;
  private notes = new Map<string, number>();
  private jumpLog: string[] = [];
  private traceKey = '';
  private trace: number[][] = [];
  private intervals: number[] = [];
  private reportStart = 0;
  private lastFrame = 0;
  private loop = 0;
  private entities = new Map<string, EntityTrack>();
  private kinds = new Map<string, KindStats>();

  /** Callers test it before they work out what `track` needs. */
  get on(): boolean {
    return this.active;
  }

  setSender(sender: ((report: ProbeReport) => void) | undefined): void {
    this.sender = sender;
  }

  note(event: string): void {
    if (this.active) this.notes.set(event, (this.notes.get(event) ?? 0) + 1);
  }

  /** Records every sample of one thing, by "kind:id"; "kind:*" takes the first one met. */
  setTrace(key: string): void {
    this.traceKey = key;
    this.trace = [];
  }

  enable(flag: boolean): void {
    this.active = flag;
    this.entities.clear();
    this.kinds.clear();
    this.intervals = [];
    this.reportStart = performance.now();
    this.lastFrame = 0;
    if (!flag || this.loop !== 0) return;
    const step = (now: number) => {
      this.loop = this.active ? requestAnimationFrame(step) : 0;
      this.frame(now);
    };
    this.loop = requestAnimationFrame(step);
  }

  /** One animation frame, in monotonic milliseconds. */
  frame(now: number): void {
    if (!this.active) return;
    if (this.lastFrame > 0) this.intervals.push(now - this.lastFrame);
    this.lastFrame = now;
    if (now - this.reportStart >= REPORT_EVERY) this.report(now);
  }

  /** One sample of a moving thing, once per frame; `now` is in monotonic milliseconds. */
  track(kind: string, id: string, { x, z }: Spot, animating: boolean, now: number, camera?: Camera): void {
    if (!this.active) return;
    const key = `${kind}:${id}`;
    if (this.traceKey.endsWith('*') && key.startsWith(this.traceKey.slice(0, -1))) this.traceKey = key;
    if (key === this.traceKey) this.trace.push([to(1, now), to(3, x), to(3, z), animating ? 1 : 0]);
    const stats = this.statsOf(kind);
    let sx = Number.NaN;
    let sy = Number.NaN;
    if (camera) {
      place.set(x, 0, z).project(camera);
      if (place.z < 1 && Math.abs(place.x) <= 1.1 && Math.abs(place.y) <= 1.1) {
        sx = place.x / 2;
        sy = place.y / 2;
      }
    }
    const last = this.entities.get(key);
    if (!last) {
      this.entities.set(key, { x, z, sx, sy, v: 0, vAvg: 0, t: now });
      return;
    }
    const dt = (now - last.t) / 1000;
    if (dt > 0 && dt <= 0.25) {
      const d = Math.hypot(x - last.x, z - last.z);
      const v = d / dt;
      stats.n++;
      if (v > MOVING || last.v > MOVING) {
        stats.moving++;
        if (!animating) stats.notAnimating++;
        // Starting and braking change the speed by right.
        if (last.v > MOVING && v > MOVING && Math.abs(v - last.vAvg) < 0.4 * last.vAvg)
          stats.deviations.push((Math.abs(v - last.v) / last.v) * 100);
        const expected = Math.max(last.v, last.vAvg) * dt;
        if (last.v > MOVING && d > 2 * expected && d > 0.05 && v > 2.5 * last.v) {
          stats.jumps++;
          if (this.jumpLog.length < MOST_JUMPS_LOGGED)
            this.jumpLog.push(jumpText(key, last, { x, z, d, expected, dt, v }));
        }
        if (last.v > MOVING && Math.hypot(sx - last.sx, sy - last.sy) > 0.06) stats.screenJumps++;
      }
      last.vAvg += (v - last.vAvg) * Math.min(1, dt / 0.5);
      last.v = v;
    }
    last.x = x;
    last.z = z;
    last.sx = sx;
    last.sy = sy;
    last.t = now;
  }

  private statsOf(kind: string): KindStats {
    let stats = this.kinds.get(kind);
    if (!stats) {
      stats = { n: 0, moving: 0, deviations: [], jumps: 0, screenJumps: 0, notAnimating: 0 };
      this.kinds.set(kind, stats);
    }
    return stats;
  }

  private report(now: number): void {
    const sorted = [...this.intervals].sort(ascending);
    const report: ProbeReport = {
      type: 'motionProbe',
      frame: {
        n: sorted.length,
        p50: percentile(sorted, 0.5),
        p95: percentile(sorted, 0.95),
        max: percentile(sorted, 1),
        over50: sorted.filter((ms) => ms > 50).length,
      },
      kinds: Object.fromEntries([...this.kinds].map(([kind, stats]) => [kind, summary(stats)])),
      notes: { ...Object.fromEntries(NOTES.map((name) => [name, 0])), ...Object.fromEntries(this.notes) },
    };
    if (this.jumpLog.length > 0) report.jumpLog = this.jumpLog;
    if (this.traceKey !== '') {
      report.trace = this.trace;
      report.frames = this.intervals.map((ms) => to(1, ms));
    }
    this.jumpLog = [];
    this.trace = [];
    this.intervals = [];
    this.kinds.clear();
    this.notes.clear();
    this.reportStart = now;
    for (const [key, track] of this.entities) if (now - track.t > FORGET_AFTER) this.entities.delete(key);
    this.sender?.(report);
  }
}

function summary(stats: KindStats): Outside {
  const sorted = stats.deviations.sort(ascending);
  return {
    n: stats.n,
    moving: stats.moving,
    speedDevP95: percentile(sorted, 0.95),
    speedDevMax: percentile(sorted, 1),
    jumps: stats.jumps,
    screenJumps: stats.screenJumps,
    notAnimating: stats.notAnimating,
  };
}

interface Jump extends Spot {
  /** The way since the last sample, and the longest that its speed explains. */
  d: number;
  expected: number;
  dt: number;
  v: number;
}

function jumpText(key: string, last: EntityTrack, { x, z, d, expected, dt, v }: Jump): string {
  const at = (px: number, pz: number) => `(${px.toFixed(2)},${pz.toFixed(2)})`;
  return [
    key,
    `d${d.toFixed(2)}`,
    `e${expected.toFixed(3)}`,
    `dt${Math.round(dt * 1000)}`,
    `v${last.v.toFixed(2)}>${v.toFixed(2)}`,
    `${at(last.x, last.z)}->${at(x, z)}`,
  ].join('|');
}

export const probe = new MotionProbe();

onClockEvent((event) => probe.note(event));
