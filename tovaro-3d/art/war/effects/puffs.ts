/** Smoke, dust, sparks and blasts: what is there for a moment, and ends by shrinking. */

import { Color, Quaternion, Vector3 } from 'three';
import { lerp } from '../../../core/motion.ts';
import { type FxPools, type FxShape, put } from './fx-pools.ts';

/** Something that flies and falls, and grows or shrinks evenly. */
interface Puff {
  pool: 'puffs' | 'streaks';
  from: Vector3;
  vel: Vector3;
  start: number;
  life: number;
  size0: number;
  size1: number;
  color: number;
  grav?: number;
  /** Makes it a chip. */
  turn?: Quaternion;
}

/** Something that grows fast and then stops. */
interface Burst {
  pool: FxShape;
  at: Vector3;
  turn?: Quaternion;
  start: number;
  life: number;
  size0: Vector3;
  size1: Vector3;
  color?: number;
  drift?: Vector3;
}

const MOST_PUFFS = 900;
const MOST_BURSTS = 120;
const GROUND = 0.04;
/** What smoke and dust turn into as they spread. */
const ASH = new Color(0xc4baa8);

const UNTURNED = new Quaternion();
const UP = new Vector3(0, 1, 0);
const FORWARD = new Vector3(0, 0, 1);
const at = new Vector3();
const size = new Vector3();
const way = new Vector3();
const turn = new Quaternion();
const tint = new Color();

/** 1 until `from`, then down to 0 at the end. */
const shrunk = (k: number, from: number) => Math.min(1, (1 - k) / (1 - from));

/** Beyond `most`, the oldest goes. */
function add<T>(list: T[], most: number, item: T): void {
  if (list.length >= most) list.shift();
  list.push(item);
}

/** Draws the newest first, so that a full pool leaves out the oldest, and forgets what is over. */
function sweep<T extends { start: number; life: number }>(list: T[], now: number, draw: (one: T, k: number) => void) {
  for (let i = list.length - 1; i >= 0; i--) {
    const one = list[i]!;
    const k = (now - one.start) / one.life;
    if (k >= 1) list.splice(i, 1);
    else if (k >= 0) draw(one, k);
  }
}

export function createPuffs(pools: FxPools) {
  const puffs: Puff[] = [];
  const bursts: Burst[] = [];

  const drawPuff = (now: number) => (one: Puff, k: number) => {
    const { pool, from, vel, grav = 0, color } = one;
    const t = now - one.start;
    at.copy(from).addScaledVector(vel, t);
    at.y = Math.max(GROUND, at.y - (grav * t * t) / 2);
    const scale = lerp(one.size0, one.size1, k * (2 - k)) * shrunk(k, 0.7);
    if (pool === 'streaks') {
      way.copy(vel).y -= grav * t;
      put(pools.streaks, at, turn.setFromUnitVectors(FORWARD, way.normalize()), size.set(1, 1, scale), color);
    } else if (one.turn) put(pools.puffs, at, one.turn, size.set(1.6 * scale, 0.5 * scale, scale), color);
    else {
      // No two clouds look alike.
      turn.setFromAxisAngle(UP, 9 * (from.x + from.z));
      put(pools.puffs, at, turn, size.setScalar(scale), tint.setHex(color).lerp(ASH, 0.5 * k));
    }
  };
  const drawBurst = (now: number) => (one: Burst, k: number) => {
    const { pool, drift, color } = one;
    at.copy(one.at);
    if (drift) at.addScaledVector(drift, now - one.start);
    size.lerpVectors(one.size0, one.size1, 1 - (1 - k) * (1 - k));
    put(pools[pool], at, one.turn ?? UNTURNED, size.multiplyScalar(shrunk(k, pool === 'craters' ? 0.85 : 0.6)), color);
  };

  return {
    get count(): number {
      return puffs.length + bursts.length;
    },
    puff: (made: Puff) => add(puffs, MOST_PUFFS, made),
    burst: (made: Burst) => add(bursts, MOST_BURSTS, made),
    update(now: number): void {
      sweep(puffs, now, drawPuff(now));
      sweep(bursts, now, drawBurst(now));
    },
    clear(): void {
      puffs.length = bursts.length = 0;
    },
  };
}
