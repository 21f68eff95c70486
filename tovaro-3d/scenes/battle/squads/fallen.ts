/** Those who have fallen topple or fly, lie for a while, and go. */

import { Matrix4, Quaternion, Vector3 } from 'three';
import { clamp } from '../../../core/motion.ts';
import type { Corpse } from '../squad.ts';
import type { BattleState } from '../state.ts';

const GRAVITY = 12;
/** Seconds of the fall. */
const FALL = 0.35;
/** When they begin to go, how long that takes, and when they are gone. */
const GOES = { low: [0.6, 0.9, 1.5], other: [2.6, 1.6, 4.4] } as const;

const [UP, AHEAD, TUMBLE] = [new Vector3(0, 1, 0), new Vector3(0, 0, 1), new Vector3(1, 0, 0.4).normalize()];
const [at, size] = [new Vector3(), new Vector3()];
const [turn, own] = [new Quaternion(), new Quaternion()];
const place = new Matrix4();

export function frameCorpses(s: BattleState, t: number): void {
  const [from, lasts, end] = s.low ? GOES.low : GOES.other;
  for (const corpse of s.corpses) {
    if (corpse.vel && flies(s, corpse, corpse.vel, t)) continue;
    const age = t - corpse.t0;
    if (age > end) {
      corpse.batch.release(corpse.slot);
      continue;
    }
    lie(corpse, floorOf(s, corpse), age, clamp((age - from) / lasts, 0, 1), s.low);
  }
  if (s.corpses.some(({ slot }) => slot < 0)) s.corpses = s.corpses.filter(({ slot }) => slot >= 0);
}

/** Through the air, tumbling; false once it has landed. */
function flies(s: BattleState, corpse: Corpse, vel: Vector3, t: number): boolean {
  const { pos, yaw, spin } = corpse;
  const age = t - corpse.t0;
  const y = pos.y + vel.y * age - (GRAVITY / 2) * age * age;
  at.set(pos.x + vel.x * age, Math.max(0, y), pos.z + vel.z * age);
  if (y > 0 || age < 0.1) {
    turn.setFromAxisAngle(UP, yaw).multiply(own.setFromAxisAngle(TUMBLE, spin * age));
    corpse.batch.set(corpse.slot, place.compose(at, turn, size.setScalar(corpse.scale)));
    return true;
  }
  pos.copy(at);
  corpse.vel = null;
  corpse.t0 = t - FALL;
  s.fx.dust(at.setY(0.1), 3, t, 0.6);
  return false;
}

/** What it comes down on: the ground, or a deck that takes it along. */
function floorOf({ naval }: BattleState, { deck, pos }: Corpse): number {
  const here = deck && naval?.deckOf(deck.ship, at);
  if (!here) return 0;
  pos.x += here.x - deck.at.x;
  pos.z += here.z - deck.at.z;
  return deck.at.copy(here).y;
}

function lie(
  { batch, slot, pos, yaw, side, scale }: Corpse,
  floor: number,
  age: number,
  gone: number,
  low: boolean,
): void {
  const fall = clamp(age / FALL, 0, 1);
  const back = 0.32 * (1 - (1 - fall) ** 2);
  // From a wall it is a long way down.
  const high = Math.max(floor, pos.y - (GRAVITY / 2) * age * age);
  const y = high + 0.12 * fall + 0.22 * Math.sin(Math.PI * fall) - 0.6 * scale * gone;
  at.set(pos.x - back * Math.sin(yaw), y, pos.z - back * Math.cos(yaw));
  turn.setFromAxisAngle(UP, yaw).multiply(own.setFromAxisAngle(AHEAD, side * 1.45 * fall * fall));
  batch.set(slot, place.compose(at, turn, size.setScalar(scale)));
  if (!low) batch.setFade(slot, 1 - gone);
}

export function clearCorpses(s: BattleState): void {
  for (const corpse of s.corpses) corpse.batch.release(corpse.slot);
  s.corpses = [];
}
