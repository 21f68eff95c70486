/** Arrows, stones and cannonballs on their way, and arrows that stay in the ground. */

import { Quaternion, Vector3 } from 'three';
import type { Quality } from '../../../core/quality.ts';
import { type FxPools, fxLimits, put } from './fx-pools.ts';

/** Lengths in world units, times in seconds of the battle's clock. */
interface Missile {
  kind: 'arrows' | 'stones' | 'balls';
  from: Vector3;
  to: Vector3;
  /** How high it rises over the straight line. */
  rise: number;
  start: number;
  dur: number;
  onHit?: (() => void) | undefined;
  trail: boolean;
  /** It stays in the ground for a while. */
  stick?: boolean;
}

interface Stuck {
  at: Vector3;
  turn: Quaternion;
  since: number;
}

const FORWARD = new Vector3(0, 0, 1);
const UP = new Vector3(0, 1, 0);
const WHOLE = new Vector3(1, 1, 1);
const STUCK = new Vector3(1, 1, 0.8);
/** The streaks behind an arrow: how far behind, and how thick. */
const TRAIL = [0.5, 0.7, 0.9, 1.1].map((back, i) => [back, 1 - 0.25 * i] as const);
const TRAIL_COLOR = 0xf6f2ea;
const PUFF_EVERY = 0.05;
/** How long stuck arrows stay on the high tier, and how long they sink at the end. */
const STAYS = 7;
const SINKS = 0.6;

const at = new Vector3();
const way = new Vector3();
const streak = new Vector3();
const size = new Vector3();
const turn = new Quaternion();

function along({ from, to, rise }: Missile, u: number, out: Vector3): Vector3 {
  out.lerpVectors(from, to, u);
  out.y += Math.sin(Math.PI * u) * rise;
  return out;
}

/** `smoke` leaves a puff behind a stone or a ball. */
export function createMissiles(
  pools: FxPools,
  quality: Quality,
  lv: number,
  smoke: (kind: Missile['kind'], at: Vector3, now: number) => void,
) {
  const most = fxLimits(quality).arrows;
  const flying: Missile[] = [];
  const landed: Missile[] = [];
  const stuck: Stuck[] = [];
  const puffed = new WeakMap<Missile, number>();

  const draw = (missile: Missile, u: number, now: number): void => {
    const { kind, trail } = missile;
    along(missile, u, at);
    if (kind !== 'arrows') {
      put(pools[kind], at, turn.setFromAxisAngle(UP, (7 * now) % 6.28), WHOLE);
      if (!trail || now - (puffed.get(missile) ?? 0) <= PUFF_EVERY) return;
      smoke(kind, at, now);
      puffed.set(missile, now);
      return;
    }
    along(missile, Math.min(1, u + 0.02), way)
      .sub(at)
      .normalize();
    put(pools.arrows, at, turn.setFromUnitVectors(FORWARD, way), WHOLE);
    if (!trail) return;
    for (const [back, thick] of TRAIL)
      put(pools.streaks, streak.copy(at).addScaledVector(way, -back), turn, size.set(thick, thick, 1), TRAIL_COLOR);
  };

  const stay = (missile: Missile, now: number): void => {
    const { to } = missile;
    along(missile, 0.97, at);
    const turned = new Quaternion().setFromUnitVectors(FORWARD, way.subVectors(to, at).normalize());
    if (stuck.length >= most) stuck.shift();
    stuck.push({ at: new Vector3(to.x, Math.max(0.05, 0.3 * to.y) + 0.12, to.z), turn: turned, since: now });
  };

  return {
    get count(): number {
      return flying.length;
    },

    /** Whether the air has room for another arrow. */
    get room(): boolean {
      return flying.length <= 1.4 * most;
    },

    fire(missile: Missile): void {
      flying.push(missile);
    },

    /** The newest come first: when a pool is full, the oldest are left out. */
    update(now: number): void {
      for (let i = flying.length - 1; i >= 0; i--) {
        const missile = flying[i]!;
        const u = (now - missile.start) / missile.dur;
        if (u >= 1) landed.push(...flying.splice(i, 1));
        else if (u >= 0) draw(missile, u, now);
      }
      // Whoever hears of a hit may fire again, or clear everything.
      for (let missile = landed.shift(); missile; missile = landed.shift()) {
        if (missile.stick) stay(missile, now);
        missile.onHit?.();
      }
      for (let i = stuck.length - 1; i >= 0; i--) {
        const arrow = stuck[i]!;
        const left = STAYS * lv - (now - arrow.since);
        if (left < 0) {
          stuck.splice(i, 1);
          continue;
        }
        way.copy(FORWARD).applyQuaternion(arrow.turn);
        at.copy(arrow.at).addScaledVector(way, Math.max(0, 1 - left / SINKS));
        put(pools.arrows, at, arrow.turn, STUCK);
      }
    },

    clear(): void {
      flying.length = landed.length = stuck.length = 0;
    },
  };
}
