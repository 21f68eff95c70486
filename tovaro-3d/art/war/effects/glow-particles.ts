/** The glowing effects of battles: sparks, flashes, shock waves, charms, flying blades and lightning. */

import type { Color, Mesh, Object3D } from 'three';
import type { Quality } from '../../../core/quality.ts';
import { type BoltOptions, type CometOptions, createFlights } from './glow-flights.ts';
import { createGlowPool, type GlowOptions, MODE, type Point3 } from './glow-pool.ts';
import { FR } from './glow-shapes.ts';

export { FR, MODE, type Point3 };

type Some<K extends keyof GlowOptions> = Pick<GlowOptions, K>;

interface BurstOptions
  extends Some<'life' | 'size' | 'size1' | 'col' | 'frame' | 'grav' | 'drag' | 'stretch' | 'delay'> {
  speed?: number;
  up?: number;
  /** The box in which sparks start. */
  spread?: number;
}

interface RiseOptions extends Some<'life' | 'size' | 'col' | 'frame' | 'follow' | 'delay'> {
  r?: number;
  up?: number;
  /** Seconds over which they start. */
  spread?: number;
}

/** Seconds are the caller's own; `k` is a number of particles on the high tier. */
export interface BattleVfx {
  /** The tier's share of particles, for loops of the caller's own. */
  readonly K: number;
  readonly mesh: Mesh;
  /**
   * The slot holds only until the next `update`, when the last particle may move into a gap. It is
   * −1 for one with a delay, and `dirOf` ignores that. When the pool is full, a random living
   * particle is overwritten.
   */
  spawn(p: Point3, options?: GlowOptions): number;
  /** Turns a particle that was just spawned into a streak. */
  dirOf(slot: number, d: Point3, length: number): void;
  /** Sparks that fly out. */
  burst(p: Point3, k: number, options?: BurstOptions): void;
  /** A light that grows fast and fades. */
  flash(p: Point3, size: number, options?: Some<'life' | 'col' | 'frame' | 'alpha' | 'follow' | 'delay'>): void;
  /** A spinning star. */
  twinkle(p: Point3, size: number, col?: Color | number, life?: number, delay?: number): void;
  /** A ring on the ground that widens to the radius `r`. */
  ring(p: Point3, r: number, options?: Some<'frame' | 'life' | 'col' | 'alpha' | 'delay'> & { r0?: number }): void;
  /** A spot or rune on the ground. */
  disc(
    p: Point3,
    r: number,
    options?: Some<'frame' | 'life' | 'col' | 'spin' | 'alpha' | 'fadeIn' | 'follow' | 'delay'> & { r1?: number },
  ): void;
  /** Streaks that are drawn in from around. */
  converge(p: Point3, k: number, r: number, options?: Some<'life' | 'size' | 'col' | 'frame' | 'follow'>): void;
  /** Lights that rise from a disc. */
  rise(p: Point3, k: number, options?: RiseOptions): void;
  /** A crescent that faces the camera. */
  slash(p: Point3, size: number, options?: Some<'life' | 'col' | 'rot' | 'delay'>): void;
  comet(a: Point3, b: Point3, options?: CometOptions): void;
  bolt(points: readonly Point3[], options?: BoltOptions): void;
  /**
   * Call it once per frame. Delays count from the `now` of the last call: after `update(10, dt)`,
   * an effect with a delay of 0.3 starts at the first update whose `now` is at least 10.3.
   */
  update(now: number, dt: number): void;
  clear(): void;
  dispose(): void;
}

const SHARE: Readonly<Record<Quality, number>> = { high: 1, medium: 0.75, low: 0.5 };
const TURN = 2 * Math.PI;

export function createVfx(parent: Object3D, tier: Quality, random: () => number = Math.random): BattleVfx {
  const pool = createGlowPool(parent, tier, random);
  const flights = createFlights(pool, random);
  const { spawn } = pool;
  const K = SHARE[tier];
  const times = (k: number, emit: () => void) => {
    // At least one is emitted on every tier: 10 become 10, 8 or 5 from high to low, and 1 stays 1.
    for (let left = Math.max(1, Math.round(k * K)); left > 0; left--) emit();
  };
  /** On the ground, but above what lies on it. */
  const lying = ({ x, y, z }: Point3, least: number) => ({ x, y: Math.max(least, y), z });

  return {
    K,
    mesh: pool.mesh,
    spawn,
    dirOf: pool.dirOf,

    burst(p, k, options = {}) {
      const { speed = 4, up = 1, spread = 0, life = 0.45, size = 0.12, size1 = 0.02, stretch = 0.06 } = options;
      const { col = 0xffe0a0, grav = 7, drag = 1.5, delay } = options;
      const long = stretch > 0;
      // Without stretch the sparks are round glows that face the camera; a frame given by the
      // caller wins either way.
      const { frame = long ? FR.streak : FR.glow } = options;
      times(k, () => {
        const angle = TURN * random();
        // Between −0.77 and 1.43 radians, so about a third of the sparks head below the horizontal
        // before `up` is added. The cosine stays positive over this range, and `angle` alone
        // decides the side.
        const rise = (random() - 0.35) * 2.2;
        const fast = speed * (0.45 + 0.75 * random());
        const flat = Math.cos(rise) * fast;
        const vel = { x: Math.cos(angle) * flat, y: Math.sin(rise) * fast + up, z: Math.sin(angle) * flat };
        const at = { ...p };
        if (spread) {
          at.x += (random() - 0.5) * spread;
          at.y += ((random() - 0.5) * spread) / 2;
          at.z += (random() - 0.5) * spread;
        }
        spawn(at, {
          vel,
          life: life * (0.6 + 0.7 * random()),
          size: size * (0.7 + 0.6 * random()),
          size1,
          col,
          stretch,
          mode: long ? MODE.stretch : MODE.bill,
          frame,
          grav,
          drag,
          delay,
        });
      });
    },

    flash(p, size, options) {
      // The sizes come after the options so that they hold, while the life may be replaced. The
      // pool's easing puts most of the growth early: a size of 2 goes from 1.1 to 2.5 and is
      // already 2.15 halfway through.
      spawn(p, { life: 0.18, ...options, size: 0.55 * size, size1: 1.25 * size });
    },

    twinkle(p, size, col = 0xffffff, life = 0.35, delay = 0) {
      const spin = (random() - 0.5) * 3;
      spawn(p, { life, size: 0.3 * size, size1: size, col, frame: FR.star, spin, rot: 0.8 * random(), delay });
    },

    ring(p, r, { r0 = 0.3, ...options } = {}) {
      // A particle's size is the full width of its square, hence the doubling. The painted band is
      // brightest about 50 pixels out of the cell's half of 64, so with `r` = 3 the light ends up
      // strongest near 2.4, and its rim stays just inside 3.
      const still = { mode: MODE.ground, hot: false, size: 2 * r0, size1: 2 * r };
      spawn(lying(p, 0.06), { frame: FR.ring, ...options, ...still });
    },

    disc(p, r, { r1 = r, ...options } = {}) {
      const still = { mode: MODE.ground, hot: false, size: 2 * r, size1: 2 * r1 };
      spawn(lying(p, 0.07), { life: 0.8, fadeIn: 0.15, ...options, ...still });
    },

    converge(p, k, r, { life = 0.45, size = 0.12, col, frame = FR.streak, follow } = {}) {
      times(k, () => {
        const angle = TURN * random();
        const rise = (random() - 0.3) * 1.2;
        const flat = Math.cos(rise) * r;
        const away = { x: Math.cos(angle) * flat, y: Math.sin(rise) * r * 0.7 + 0.2, z: Math.sin(angle) * flat };
        // It arrives as it dies.
        const own = life * (0.6 + 0.4 * random());
        // The whole way in one lifetime, with neither drag nor gravity to bend it: from 2 units
        // away with 0.4 seconds to live, it flies at 5 units a second.
        const vel = { x: -away.x / own, y: -away.y / own, z: -away.z / own };
        const at = { x: p.x + away.x, y: p.y + away.y, z: p.z + away.z };
        spawn(at, {
          vel,
          life: own,
          size,
          size1: 0.4 * size,
          col,
          frame,
          follow,
          mode: MODE.stretch,
          stretch: 0.08,
          fadeIn: 0.3,
          delay: 0.12 * random(),
        });
      });
    },

    rise(p, k, options = {}) {
      const { r = 0.8, up = 1.6, life = 0.9, size = 0.16, col = 0xffe070, frame, follow } = options;
      const { delay = 0, spread = 0.25 } = options;
      times(k, () => {
        const angle = TURN * random();
        // Evenly over the disc.
        const away = r * Math.sqrt(random());
        // The square root makes up for the smaller area near the middle: a random 0.25 lands at
        // half the radius, which encloses a quarter of the disc.
        const at = { x: p.x + Math.cos(angle) * away, y: p.y + 0.4 * random(), z: p.z + Math.sin(angle) * away };
        const vel = { x: (random() - 0.5) * 0.3, y: up * (0.6 + 0.7 * random()), z: (random() - 0.5) * 0.3 };
        spawn(at, {
          vel,
          life: life * (0.7 + 0.5 * random()),
          size,
          size1: 0.3 * size,
          col,
          frame,
          follow,
          fadeIn: 0.2,
          delay: delay + random() * spread,
          drag: 0.6,
        });
      });
    },

    slash(p, size, { rot, ...options } = {}) {
      const turn = rot ?? (random() - 0.5) * 1.2;
      // A given turn swings back towards zero from either side: 0.5 ends near −0.05 after the
      // default 0.22 seconds. Without one, the spin is 2.5 whatever the random turn.
      const spin = (rot ?? 0) > 0 ? -2.5 : 2.5;
      const grown = { size: 0.7 * size, size1: 1.15 * size };
      spawn(p, { life: 0.22, ...options, ...grown, frame: FR.slash, rot: turn, spin });
    },

    comet: flights.comet,
    bolt: flights.bolt,

    update(now, dt) {
      // The order matters: `begin` sets the clock and starts what was due, and `advance` moves all
      // particles and writes them to the GPU. With `advance` before the flights, anything they
      // spawn would be seen a frame late.
      pool.begin(now);
      flights.update(dt);
      pool.advance(dt);
    },
    clear() {
      pool.clear();
      flights.clear();
    },
    dispose: pool.dispose,
  };
}
