/** What leaves new light behind in every frame: comets that fly to a target, and bolts that flicker. */

import type { Color } from 'three';
import { Vector3 } from 'three';
import { type GlowPool, MODE, type Point3 } from './glow-pool.ts';
import { FR } from './glow-shapes.ts';

export interface CometOptions {
  /** How high the way curves. */
  h?: number;
  delay?: number;
  /** Seconds of flight. */
  dur?: number;
  col?: Color | number;
  size?: number;
  frame?: number;
  /** Puffs left behind at once. */
  trail?: number;
  /** Draws a streak behind the head. */
  stretch?: boolean;
  onHit?: () => void;
}

export interface BoltOptions {
  delay?: number;
  life?: number;
  col?: Color | number;
  w?: number;
  /** How far the joints jump. */
  jit?: number;
}

/**
 * A comet with its defaults filled in. `start` already includes the delay, and `puffed` is the
 * clock at its last puffs.
 */
interface Comet extends Required<Omit<CometOptions, 'delay' | 'onHit'>> {
  from: Vector3;
  to: Vector3;
  start: number;
  puffed: number;
  onHit: (() => void) | undefined;
}

interface Bolt extends Required<Omit<BoltOptions, 'delay'>> {
  points: Vector3[];
  start: number;
  /**
   * The clock from which the bolt may jump again.
   */
  next: number;
}

/**
 * Just under a frame at 60 a second, so each such frame leaves puffs, while faster ones skip some.
 */
const PUFF_EVERY = 0.016;
const JUMP_EVERY = 0.05;
/**
 * Streaks between two neighbouring points of a bolt.
 */
const PIECES = 5;

/**
 * Copies the point, so a flight keeps its ends even if the caller moves the object it passed.
 */
const vector = ({ x, y, z }: Point3) => new Vector3(x, y, z);

export function createFlights(pool: GlowPool, random: () => number) {
  let comets: Comet[] = [];
  let bolts: Bolt[] = [];

  /** A point of the way, from 0 to 1. */
  const along = ({ from, to, h }: Comet, u: number) => {
    const point = from.clone().lerp(to, u);
    // The sine is 0 at both ends and 1 halfway, so the curve adds `h` in the middle and still
    // meets the start and the target.
    point.y += Math.sin(Math.PI * u) * h;
    return point;
  };
  const jitter = (width: number) => (random() - 0.5) * width;

  // Leaves the light for one comet at the pool's clock and, at the end of the way, takes it off
  // the list and tells of the hit.
  const fly = (comet: Comet, shown: number) => {
    const { size, col, frame, trail } = comet;
    const u = (pool.clock - comet.start) / comet.dur;
    if (u < 0) return;
    // Held at 1, so a frame that oversteps the end still shows the head on its target.
    const at = Math.min(1, u);
    const head = along(comet, at);
    // The way covered in the last 6 % of the flight. At the very start it has no length and so no
    // direction, and the streak is left out.
    const way = head.clone().sub(along(comet, Math.max(0, at - 0.06)));
    const life = Math.max(0.05, shown);
    // Spreading `false` adds nothing, so `rot` is given for a slash alone.
    pool.spawn(head, { life, size, size1: 0.85 * size, col, frame, ...(frame === FR.slash && { rot: 0 }) });
    const length = way.length();
    if (comet.stretch && length > 0.001) {
      const middle = head.clone().addScaledVector(way, -0.5);
      const tail = pool.spawn(middle, { life, size: 0.45 * size, col, frame: FR.streak, mode: MODE.stretch });
      pool.dirOf(tail, way, Math.max(size, 3 * length));
    }
    // Minus infinity as the first value of `puffed` lets the first frame of the flight puff at
    // once.
    if (pool.clock - comet.puffed >= PUFF_EVERY) {
      comet.puffed = pool.clock;
      for (let i = 0; i < trail; i++) {
        const near = { x: head.x + jitter(0.12), y: head.y + jitter(0.12), z: head.z + jitter(0.12) };
        const vel = { x: jitter(0.6), y: 0.3, z: jitter(0.6) };
        pool.spawn(near, { life: 0.28, size: 0.55 * size, size1: 0.02, vel, col, alpha: 0.8 });
      }
    }
    if (u < 1) return;
    // Off the list before the hit is told, so `onHit` may clear the flights or begin others
    // without meeting this one again.
    comets = comets.filter((other) => other !== comet);
    comet.onHit?.();
  };

  const flicker = (bolt: Bolt, shown: number) => {
    const { points, w, jit, col } = bolt;
    // Not due yet, either because of the delay or because the last jump is less than 0.05 s old.
    // Until then the streaks already left behind are what is seen.
    if (pool.clock < bolt.next) return;
    bolt.next = pool.clock + JUMP_EVERY;
    for (let i = 1; i < points.length; i++) {
      let from = points[i - 1]!;
      for (let k = 1; k <= PIECES; k++) {
        // Measured on the straight line between the two points, so the jumps of the pieces do not
        // add up.
        const to = points[i - 1]!.clone().lerp(points[i]!, k / PIECES);
        // The last piece stays exact: the bolt passes through each given point and its stretches
        // join.
        if (k < PIECES) to.add({ x: jitter(jit), y: jitter(jit), z: jitter(jit) });
        const way = to.clone().sub(from);
        const length = way.length();
        if (length > 0.001) {
          const middle = from.clone().add(to).multiplyScalar(0.5);
          const life = Math.max(0.07, shown);
          const piece = pool.spawn(middle, { life, size: w, col, frame: FR.streak, mode: MODE.stretch });
          // A tenth longer than the gap, so the pieces overlap at the bends.
          pool.dirOf(piece, way, 1.1 * length);
        }
        from = to;
      }
    }
  };

  return {
    comet(a: Point3, b: Point3, options: CometOptions = {}): void {
      const { h = 0.3, delay = 0, dur = 0.3, col = 0xffffff, size = 0.35, frame = FR.glow, trail = 1 } = options;
      const { stretch = true, onHit } = options;
      // A delay counts from the pool's clock at the call. The time of flight is kept above 0
      // below, because `fly` divides by it.
      const start = pool.clock + delay;
      const puffed = Number.NEGATIVE_INFINITY;
      comets.push({
        from: vector(a),
        to: vector(b),
        h,
        start,
        dur: Math.max(0.001, dur),
        col,
        size,
        frame,
        trail,
        stretch,
        onHit,
        puffed,
      });
    },

    bolt(points: readonly Point3[], options: BoltOptions = {}): void {
      const { delay = 0, life = 0.25, col = 0xc8a0ff, w = 0.14, jit = 0.35 } = options;
      const start = pool.clock + delay;
      bolts.push({ points: points.map(vector), start, next: start, life, col, w, jit });
    },

    /** Leaves the light of this frame, from the newest flight to the oldest. */
    update(dt: number): void {
      // In slow frames the light has to live until it is drawn once.
      const shown = Math.min(0.2, 2 * dt);
      // A hit may end or begin other flights; the new ones wait for the next frame.
      for (const comet of [...comets].reverse()) if (comets.includes(comet)) fly(comet, shown);
      // Bolts past their end go before the flickering, so none of them leaves light after its
      // life.
      bolts = bolts.filter(({ start, life }) => pool.clock <= start + life);
      for (const bolt of [...bolts].reverse()) flicker(bolt, shown);
    },

    // Ends the flights without telling of a hit. Light they have already left belongs to the pool
    // and is not touched here.
    clear(): void {
      comets = [];
      bolts = [];
    },
  };
}
