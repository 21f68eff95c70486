/**
 * What a commander's pet does with its body: it marches, strikes, guards itself, suffers and cheers. It has to be read
 * from afar, so all of it is larger than life.
 */

import { clamp, smooth01 } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import type { PetWeapon, SoldierSlot, SquadState } from '../squad.ts';

const { sin, abs, floor, max, min, PI } = Math;

/** Where a figure stands in its squad's frame, how it is turned, and how it is stretched. */
export interface FigurePose {
  x: number;
  y: number;
  z: number;
  yaw: number;
  pitch: number;
  roll: number;
  width: number;
  height: number;
}

/**
 * Angles from the hanging arm: negative `x` lifts it ahead, `z` away from the body. Both arms mirror each other. A blade
 * stands upright in a hanging hand: it strikes with positive `x`, and negative `z` lays it outwards.
 */
export interface Arm {
  x: number;
  y: number;
  z: number;
}

export interface Act extends FigurePose {
  weapon: Arm;
  shield: Arm;
  /** The weapon moves fast enough to leave a trail. */
  armSwing: boolean;
  /** What it has walked by itself, apart from its squad; null while it goes with it. */
  way: number | null;
}

/** What a pet's acts follow from. */
export type Actor = Pick<
  SquadState,
  | 'state'
  | 'weapon'
  | 'armed'
  | 'joy'
  | 'walked'
  | 'walking'
  | 'castAt'
  | 'castSkill'
  | 'hurtAt'
  | 'knockedAt'
  | 'knockForce'
  | 'blockAt'
  | 'chargeAt'
>;

/** Brings an arm to angles, by a share. */
export function bend(arm: Arm, share: number, x: number, y = 0, z = 0): void {
  arm.x += (x - arm.x) * share;
  arm.y += (y - arm.y) * share;
  arm.z += (z - arm.z) * share;
}

/** Whether the pet holds something long. */
export const holds = ({ weapon }: Actor): boolean => weapon === 'sword' || weapon === 'wand';

/** Both arms high; a blade points to the sky. */
export function raise(act: Act, u: Actor, share: number, out = 0.3, wave = 0): void {
  if (holds(u)) bend(act.weapon, share, -0.1, 0, 0.7 * wave - 0.1);
  else bend(act.weapon, share, -2.8, 0, out + wave);
  bend(act.shield, share, -2.8, 0, out - wave);
}

/** Stretched figures get thinner. */
export function stretch(act: Act, by: number): void {
  act.height *= 1 + by;
  act.width *= 1 - 0.5 * by;
}

/** Blows a second, and the moment of the hit in a blow. */
const RATE = 0.95;
export const HIT = 0.42;

/** The blows that a pet has begun, with the share of this one. Each pet has a time of its own. */
export const blows = ({ phase }: SoldierSlot, t: number): number => RATE * (t + phase);

/** Of a blow that is drawn back to −1 and struck to 1. */
function drive(share: number): number {
  if (share < 0.28) return -smooth01(share / 0.28);
  if (share < HIT) return -1 + 2 * ((share - 0.28) / (HIT - 0.28)) ** 2;
  return 1 - smooth01((share - 0.58) / (1 - 0.58));
}

/** Strikes change sides; without a weapon every third one is a bite. */
export const sideOf = (strike: number): number => (strike % 2 === 0 ? -1 : 1);
export const isBite = (strike: number): boolean => strike % 3 === 2;

/** How each weapon is used: `b` is where the blow is, `k` how much the pet fights. */
const STRIKES: Readonly<Record<PetWeapon, (act: Act, b: number, k: number, strike: number) => void>> = {
  sword(act, b, k, strike) {
    const side = sideOf(strike);
    act.yaw -= 0.5 * side * b * k;
    bend(act.weapon, k, 0.45 + 1.15 * b, 0, side * b);
    bend(act.shield, k, -0.7, 0, 0.5);
  },
  wand(act, b, k) {
    bend(act.weapon, k, 0.35 + 1.05 * b, 0, 0);
    bend(act.shield, k, -0.6 - 0.7 * b, 0, 0.9);
  },
  ball(act, b, k) {
    bend(act.weapon, k, -2 + 1.2 * b, 0, 0.2);
    bend(act.shield, k, -1.2 - 0.5 * b, 0, 0.3);
  },
  bow(act, b, k) {
    act.yaw += 0.6 * k;
    act.z -= 0.1 * max(0, b) * k;
    bend(act.shield, k, -1.55, -0.5, 0);
    bend(act.weapon, k, -1.5, 0.5 - 0.9 * b, 0.3 + 0.3 * max(0, b));
  },
  none(act, b, k, strike) {
    if (isBite(strike)) {
      act.pitch += 0.35 * b * k;
      act.z += 0.2 * max(0, b) * k;
      for (const arm of [act.weapon, act.shield]) bend(arm, k, 0.9, 0, 0.6);
      return;
    }
    const [claw, rest] = sideOf(strike) > 0 ? [act.weapon, act.shield] : [act.shield, act.weapon];
    act.yaw -= 0.45 * sideOf(strike) * b * k;
    bend(claw, k, -1.7 + 1.1 * b, 0, 0.7 - 0.6 * b);
    bend(rest, k, -0.9, 0, 0.5);
  },
};

export function strike(act: Act, u: Actor, soldier: SoldierSlot, t: number): void {
  const k = smooth01(u.armed);
  if (k === 0) return;
  const begun = blows(soldier, t);
  const share = begun - floor(begun);
  const b = drive(share);
  const far = u.weapon === 'bow' || u.weapon === 'wand' || u.weapon === 'ball';
  act.z += (b < 0 ? 0.14 : far ? 0.1 : 0.38) * b * k;
  act.y += 0.2 * sin(PI * clamp((share - 0.24) / 0.2, 0, 1)) * k;
  act.pitch += 0.26 * b * k;
  stretch(act, -0.09 * b * k);
  STRIKES[u.weapon](act, b, k, floor(begun) + 1);
  act.armSwing = k > 0.5 && share > 0.28 && share < 0.52;
}

/** On the march it steps high, and swings its arms. */
export function march(act: Act, u: Actor, t: number, ph: number): void {
  const { walked, walking } = u;
  const step = (2 * PI * walked) / 1.1 + ph;
  const swing = 0.6 * walking * sin(step);
  act.y += 0.1 * walking * abs(sin(step));
  act.pitch += 0.1 * walking;
  act.roll += 0.07 * walking * sin(step);
  stretch(act, 0.025 * (1 - walking) * sin(2.2 * t + ph));
  act.weapon.x -= swing;
  act.shield.x += swing;
  if (u.state === 'rout') raise(act, u, 1, 0.3, 0.4 * sin(14 * t));
  if (u.state !== 'stunned') return;
  act.roll += 0.16 * sin(2.6 * t);
  act.pitch += 0.12 + 0.08 * sin(3.3 * t);
}

/** With its weapon ahead, low and fast. */
export function charge(act: Act, u: Actor, t: number): void {
  const since = t - u.chargeAt;
  if (since < 0 || since > 0.8) return;
  const k = smooth01(min(since / 0.12, (0.8 - since) / 0.25));
  act.pitch += 0.28 * k;
  bend(act.weapon, k, holds(u) ? 1.35 : -1.5);
}

const KNOCKED = 0.35;
const GUARDED = 0.45;

/** A blow pushes it back and brings its shield up. */
export function suffer(act: Act, { knockedAt, knockForce, blockAt }: Actor, t: number): void {
  const since = t - knockedAt;
  if (since >= 0 && since < KNOCKED) {
    const blow = knockForce * (1 - since / KNOCKED) ** 2;
    act.z -= 0.5 * blow;
    act.pitch -= 0.38 * blow;
    stretch(act, -0.14 * blow);
  }
  const up = t - max(knockedAt, blockAt);
  if (up < 0 || up > GUARDED) return;
  const k = smooth01(min(up / 0.06, (GUARDED - up) / 0.15));
  bend(act.shield, k, -1.7, 0.7, 0);
  if (t - blockAt < GUARDED) stretch(act, -0.1 * k);
}

/** It jumps, waves with both arms, and turns about itself in every fourth jump. */
export function cheer(act: Act, u: Actor, t: number, ph: number): void {
  const { joy } = u;
  const jumps = 1.5 * (t + ph);
  const share = jumps - floor(jumps);
  const up = sin(PI * clamp(share / 0.75, 0, 1));
  act.y += 0.75 * up * joy;
  stretch(act, joy * (share < 0.75 ? 0.12 * up : -0.16 * sin((PI * (share - 0.75)) / 0.25)));
  if (floor(jumps) % 4 === 0) act.yaw += 2 * PI * smooth01(share / 0.75) * joy;
  raise(act, u, joy, 0.35, 0.35 * sin(9 * t));
}

/** A wounded pet is thrown on its back, sees stars, gets up, and limps away; then it is gone. */
export const GONE = 3;
const WOUND = { thrown: 0.3, lies: 1.1, up: 1.6 };
const LIMP = 1.5;

export function withdraw(act: Act, u: Actor, since: number): void {
  const thrown = clamp(since / WOUND.thrown, 0, 1);
  const lying = min(smooth01(thrown), 1 - smooth01((since - WOUND.lies) / (WOUND.up - WOUND.lies)));
  const turned = smooth01((since - WOUND.lies) / 0.6);
  const way = LIMP * max(0, since - WOUND.up);
  const limp = way > 0 ? abs(sin(7 * since)) : 0;
  set(act, { roll: 0.14 * limp, pitch: 0.16 * turned - 1.3 * lying, way });
  act.yaw += PI * turned;
  act.z -= 0.6 * thrown + way;
  act.y += 0.55 * sin(PI * thrown) + 0.12 * lying + 0.07 * limp;
  bend(act.weapon, 1, -0.2, 0, (holds(u) ? -1.2 : 1.3) * lying);
  bend(act.shield, 1, -0.9, 0.6, 0);
  // It does not vanish at once.
  const left = smooth01((GONE - since) / 0.3);
  act.width *= left;
  act.height *= left;
}
