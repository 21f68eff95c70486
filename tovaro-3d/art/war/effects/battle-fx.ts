/**
 * A battle's projectiles, dust, smoke and blasts. All of it is opaque and ends by shrinking. Times are seconds of the
 * battle's clock; counts shrink with the tier, and the low one shows only what flies, muzzle flames and hits.
 */

import { Euler, type Object3D, Quaternion, Vector3 } from 'three';
import type { Quality } from '../../../core/quality.ts';
import { fxPools } from './fx-pools.ts';
import type { Point3 } from './glow-pool.ts';
import { createMissiles } from './missiles.ts';
import { createPuffs } from './puffs.ts';

interface Volley {
  /**
   * Targets scatter by up to this much to either side of the aim, on x and on z.
   */
  spread?: number;
  /** How high the arrows rise. */
  h?: number;
  /**
   * Seconds before the first arrow may leave; each arrow adds up to 0.35 of its own.
   */
  delay?: number;
  /**
   * Seconds of one arrow's flight. Left out, it grows with the distance: 10 units take 0.55 + 0.45
   * = 1, and from about 23.3 units on it stays at 1.6.
   */
  dur?: number;
  /** Called when the first arrow lands. */
  onHit?: () => void;
  /**
   * Lets some arrows stay in the ground: about 40 % on high and 25 % on medium, none on low.
   */
  stick?: boolean;
}

/**
 * Factor on the counts asked for. The 0 is also a switch: several effects compare with it and
 * return early.
 */
const LEVELS: Readonly<Record<Quality, number>> = { high: 1, medium: 0.5, low: 0 };

/**
 * Lays a ring flat, which would otherwise stand upright and face along z.
 */
const FLAT = new Quaternion().setFromEuler(new Euler(Math.PI / 2, 0, 0));
const UP = new Vector3(0, 1, 0);

const point = ({ x, y, z }: Point3) => new Vector3(x, y, z);
const all = (scale: number) => new Vector3(scale, scale, scale);
/**
 * Drops the height of the hit, so that what belongs to the ground lies at a fixed level.
 */
const onGround = ({ x, z }: Point3, y: number): Point3 => ({ x, y, z });
/**
 * Lifts low points only: with `least` at 0.4, a hit at 0 moves to 0.4 and one at 2 stays.
 */
const raised = ({ x, y, z }: Point3, least: number): Point3 => ({ x, y: Math.max(least, y), z });

/**
 * Missiles and puffs share one set of pools. The effects below hand over things with a start and a
 * life, and `update` turns them into instances. `rnd` has to give numbers from 0 to 1, since the
 * offsets are centred on 0.5.
 */
export function createFx(parent: Object3D, quality: Quality, rnd: () => number) {
  const lv = LEVELS[quality];
  const pools = fxPools(parent, quality);
  const puffs = createPuffs(pools);
  const { puff, burst } = puffs;
  const off = (by: number) => (rnd() - 0.5) * by;
  const times = (k: number, act: (i: number) => void) => {
    // Rounded after scaling, so `k` may be a fraction, as in 14 * big. 3 asked for give 3 on high,
    // 2 on medium and none on low.
    const count = Math.round(k * lv);
    for (let i = 0; i < count; i++) act(i);
  };
  const missiles = createMissiles(pools, quality, lv, (kind, at, start) => {
    // A stone's puff lasts twice as long as that of the other kinds and begins about twice as
    // large.
    const [life, size0] = kind === 'stones' ? [0.7, 0.42] : [0.35, 0.2];
    const vel = new Vector3(0, 0.15, 0);
    // The clone gives the puff a place of its own, whatever the caller does with its vector
    // afterwards.
    puff({ pool: 'puffs', from: at.clone(), vel, start, life, size0, size1: 0.08, color: 0xf2ece0 });
  });

  // The methods reach each other through this constant and not through `this`, so they also work
  // when handed on alone, as `fx.clear` can be for a hit.
  const fx = {
    /** How much the tier shows: 1, 0.5 or 0. */
    lv,

    // `spread` is the side of the square in which the puffs begin, and it widens their sideways
    // speed as well.
    dust(p: Point3, k: number, now: number, spread = 1, color = 0xc8b088): void {
      times(k, () =>
        puff({
          pool: 'puffs',
          from: new Vector3(p.x + off(spread), p.y + 0.15 * rnd(), p.z + off(spread)),
          vel: new Vector3(off(0.6 * spread), 0.45 * (0.4 + rnd()), off(0.6 * spread)),
          start: now,
          life: 0.9 + 0.6 * rnd(),
          size0: 0.22,
          size1: 0.6 + 0.3 * rnd(),
          color,
        }),
      );
    },

    // `big` scales the size of the puffs, but neither their number nor the area they rise from.
    smoke(p: Point3, k: number, now: number, color = 0x3a3430, big = 1): void {
      times(k, () =>
        puff({
          pool: 'puffs',
          from: new Vector3(p.x + off(0.4), p.y, p.z + off(0.4)),
          vel: new Vector3(off(0.4), 1.1 * (0.4 + rnd()), off(0.4)),
          start: now,
          life: 1.8 + rnd(),
          size0: 0.3 * big,
          size1: big,
          color,
        }),
      );
    },

    debris(p: Point3, k: number, now: number, r = 1, color = 0x6a5038): void {
      times(k, () => {
        const a = 6.28 * rnd();
        // `r` adds to the sideways speed only: with 1.2 it lies between 1.2 and 3.84, while the
        // throw upwards stays between 2.5 and 6.
        const speed = 1.2 + 2.2 * r * rnd();
        puff({
          pool: 'puffs',
          from: point(p),
          vel: new Vector3(Math.cos(a) * speed, 2.5 + 3.5 * rnd(), Math.sin(a) * speed),
          start: now,
          life: 1 + 0.4 * rnd(),
          size0: 0.14 + 0.14 * rnd(),
          size1: 0.12,
          color,
          grav: 11,
          turn: new Quaternion().setFromEuler(new Euler(3 * rnd(), 3 * rnd(), 3 * rnd())),
        });
      });
    },

    sparks(p: Point3, k: number, now: number, color = 0xffd040): void {
      times(k, () => {
        const a = 6.28 * rnd();
        // Elevation in radians, from -0.42 to 0.98, so more sparks go up than down. Its cosine
        // shortens the sideways part, which keeps the whole speed at `speed` before 1 is added
        // upwards.
        const b = 1.4 * (rnd() - 0.3);
        const speed = 2 + 3 * rnd();
        const out = Math.cos(b) * speed;
        puff({
          pool: 'streaks',
          from: point(p),
          vel: new Vector3(Math.cos(a) * out, Math.sin(b) * speed + 1, Math.sin(a) * out),
          start: now,
          life: 0.25 + 0.2 * rnd(),
          size0: 1,
          size1: 0.4,
          color,
          grav: 6,
        });
      });
    },

    // Goes past `times` and the check of the tier, because hits show on low too.
    hitFlash(p: Point3, big: number, now: number): void {
      const [size0, size1] = [all(0.5 * big), all(1.3 * big)];
      burst({ pool: 'flashes', at: point(p), start: now, life: 0.14, size0, size1 });
    },

    shockwave(p: Point3, r: number, now: number): void {
      if (lv === 0) return;
      // The size applies before the turn, so z is the thickness of the ring: it thins from 0.4 to
      // 0.25 while the ring widens.
      const [size0, size1] = [new Vector3(0.3, 0.3, 0.4), new Vector3(1.6 * r, 1.6 * r, 0.25)];
      const ring = { pool: 'rings', at: point(onGround(p, 0.1)), turn: FLAT, color: 0xe8d8b0 } as const;
      burst({ ...ring, start: now, life: 0.45, size0, size1 });
    },

    /** A cannon fires towards `yaw`. */
    muzzle(p: Point3, yaw: number, now: number, sc = 1): void {
      const ahead = new Quaternion().setFromAxisAngle(UP, yaw);
      const [size0, size1] = [all(0.6 * sc), all(1.4 * sc)];
      burst({ pool: 'flames', at: point(p), turn: ahead, start: now, life: 0.16, size0, size1 });
      fx.hitFlash(p, 0.5 * sc, now);
      // The same direction that `ahead` gives to the z axis: a yaw of 0 points to +z, a quarter
      // turn to +x.
      const f = new Vector3(Math.sin(yaw), 0, Math.cos(yaw));
      // Rings of smoke leave one after another, each 0.05 s later, 0.25 further ahead, wider and
      // slower than the one before. Medium shows two of them.
      times(3, (i) => {
        const wide = 1.1 + 0.3 * i;
        // Cloned, because multiplyScalar changes the vector in place and all the rings need `f`.
        const drift = f.clone().multiplyScalar(1.2 - 0.2 * i);
        drift.y = 0.25;
        burst({
          pool: 'rings',
          at: point(p).addScaledVector(f, 0.3 + 0.25 * i),
          turn: ahead,
          start: now + 0.05 * i,
          life: 1.1,
          size0: new Vector3(0.3, 0.3, 0.6),
          size1: new Vector3(wide, wide, 0.4),
          color: 0xd8d4cc,
          drift,
        });
      });
    },

    /** A shell bursts. */
    explode(p: Point3, now: number, big = 1): void {
      // Comes before the check of the tier: on low this flash is the whole blast.
      fx.hitFlash(raised(p, 0.4), big, now);
      if (lv === 0) return;
      const size0 = new Vector3(0.6, 0.5, 0.6).multiplyScalar(big);
      const size1 = new Vector3(1.8, 1.3, 1.8).multiplyScalar(big);
      const fire = { pool: 'flashes', at: point(onGround(p, 0.6)), color: 0xff8a2a } as const;
      burst({ ...fire, start: now, life: 0.35, size0, size1 });
      fx.shockwave(p, 2.2 * big, now);
      fx.debris(onGround(p, 0.3), 14 * big, now, 1.2);
      // Always 4 puffs before the tier scales them; only the debris above grows in number with
      // `big`.
      fx.smoke(onGround(p, 1), 4, now, 0x5a4a3a, 1.2);
      fx.crater(p, now, 0.9 * big);
    },

    /** A boulder comes down on the ground. */
    rockHit(p: Point3, now: number): void {
      fx.hitFlash(p, 0.8, now);
      if (lv === 0) return;
      fx.debris(raised(p, 0.3), 16, now, 1.4, 0x8a867c);
      fx.dust(onGround(p, 0.2), 8, now, 2.2);
      fx.crater(p, now, 1.2);
      fx.shockwave(p, 1.4, now);
    },

    crater(p: Point3, now: number, r = 1): void {
      if (lv === 0) return;
      // A random turn about the upright axis keeps neighbouring craters from looking alike.
      const turned = new Quaternion().setFromAxisAngle(UP, 6 * rnd());
      const [size0, size1] = [new Vector3(0.3 * r, 1, 0.3 * r), new Vector3(0.9 * r, 1, 0.9 * r)];
      // Slightly above the ground, as surfaces at the same height would flicker through each
      // other.
      burst({ pool: 'craters', at: point(onGround(p, 0.035)), turn: turned, start: now, life: 6, size0, size1 });
    },

    // Scatters starts, targets and times around the given ones. `onHit` goes with arrow 0, whose
    // start is as random as the others'. On high each arrow has a trail, on medium every second
    // one, on low none.
    volley(from: Point3, to: Point3, k: number, now: number, options: Volley = {}): void {
      const d = point(from).distanceTo(point(to));
      const { spread = 1.2, h = Math.max(1.5, 0.28 * d), delay = 0, stick = true, onHit } = options;
      const { dur = Math.min(1.6, 0.55 + 0.045 * d) } = options;
      // At least one arrow flies, even for a `k` of 0. Low halves the number, rounding up; medium
      // keeps it whole, unlike the counts that go through `times`.
      const count = Math.max(1, lv === 0 ? Math.ceil(k / 2) : k);
      // Room is asked for before each arrow and the rest of the volley is dropped without it. If
      // there is none at the start, no arrow carries `onHit`.
      for (let i = 0; i < count && missiles.room; i++)
        missiles.fire({
          kind: 'arrows',
          from: new Vector3(from.x + off(1.2), from.y + 0.8 + 0.4 * rnd(), from.z + off(1.2)),
          to: new Vector3(to.x + off(2 * spread), to.y, to.z + off(2 * spread)),
          rise: h,
          start: now + delay + 0.35 * rnd(),
          dur,
          onHit: i === 0 ? onHit : undefined,
          trail: lv === 1 || (lv > 0 && i % 2 === 0),
          stick: stick && lv > 0 && rnd() < 0.3 * lv + 0.1,
        });
    },

    stone(from: Point3, to: Point3, now: number, onHit?: () => void, delay = 0): void {
      const d = point(from).distanceTo(point(to));
      // 10 units take 1.3 s with a rise of 4.2. From 27.5 units on the time stays at 2 s, while
      // the rise goes on growing.
      const dur = Math.min(2, 0.9 + 0.04 * d);
      const flight = { from: point(from), to: point(to), rise: Math.max(4, 0.42 * d), start: now + delay, dur };
      missiles.fire({ kind: 'stones', ...flight, onHit, trail: lv > 0 });
    },

    /** Guns of ships shoot in a higher arc. */
    ball(from: Point3, to: Point3, now: number, onHit?: () => void, delay = 0, arc = 1): void {
      const d = point(from).distanceTo(point(to));
      // The limit of 0.9 s comes before the arc, so high arcs may take longer. Over 10 units an
      // arc of 2 gives 0.47 * 1.45 = 0.68 s and a rise of 1.6. Arcs below 1 fly lower, but no
      // faster.
      const dur = Math.min(0.9, 0.25 + 0.022 * d) * (1 + 0.45 * Math.max(0, arc - 1));
      const flight = { from: point(from), to: point(to), rise: Math.max(0.6, 0.08 * d) * arc, start: now + delay, dur };
      missiles.fire({ kind: 'balls', ...flight, onHit, trail: lv > 0 });
    },

    /** What is in the air, for statistics. */
    get busy(): number {
      // Flashes, rings and craters count as well; arrows stuck in the ground do not.
      return missiles.count + puffs.count;
    },

    // `now` is a moment, not a step. Everything has to be pushed between `begin` and `end`.
    // Missiles go first because their hits are told during their update: a blast that a hit starts
    // is then among the puffs of the same frame.
    update(now: number): void {
      for (const pool of Object.values(pools)) pool.begin();
      missiles.update(now);
      puffs.update(now);
      for (const pool of Object.values(pools)) pool.end();
    },

    /** Forgets everything; whoever waits for a hit will not hear of it. */
    clear(): void {
      missiles.clear();
      puffs.clear();
    },
  };
  return fx;
}

export type BattleFx = ReturnType<typeof createFx>;
