/** How boats move between what is known of them: they glide, turn slowly, lean into turns and rock on the waves. */

import { Vector3 } from 'three';
import { approach, clamp, damp, shortAngle } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { SHIPS } from '../kinds.ts';
import type { Boat, BoatWish } from './boat.ts';

/** A boat that is farther from where it should be is put there. */
const JUMP = 8;
const FASTEST_TURN = 1.2;
/** A boat of which nothing else is known points west, out to sea. */
export const FIRST_YAW = -Math.PI / 2;

export interface Afloat extends Boat {
  wish: BoatWish;
  /** How the hull lies: its height, and its turns about the two level axes. */
  rise: number;
  pitch: number;
  roll: number;
  lean: number;
  /** The share of the last cast; −1 before the first. */
  lastNet: number;
}

export function launch(wish: BoatWish): Afloat {
  const { owner, id, ship, mine, x, z, yaw = FIRST_YAW, shown } = wish;
  const still = { rise: 0, pitch: 0, roll: 0, lean: 0, lastNet: -1 };
  return { owner, id, ship, mine, at: new Vector3(x, 0, z), yaw, shown, pet: null, wish, ...still };
}

/** Server time in ms, seconds since the last frame. */
export function sail(boat: Afloat, wish: BoatWish, t: number, dt: number): void {
  const { at } = boat;
  const { ship, x, z, yaw = boat.yaw, moving } = wish;
  set(boat, { wish, ship, mine: wish.mine, shown: wish.shown });
  const [dx, dz] = [x - at.x, z - at.z];
  const share = Math.hypot(dx, dz) > JUMP ? 1 : damp(6, dt);
  at.set(at.x + share * dx, 0, at.z + share * dz);
  const turn = clamp(shortAngle(yaw - boat.yaw) * approach(3, dt), -FASTEST_TURN * dt, FASTEST_TURN * dt);
  boat.yaw += turn;
  if (dt > 0) boat.lean += ((-0.1 * turn) / dt - boat.lean) * approach(3, dt);
  boat.rise = 0.06 * Math.sin(t / 700 + x) - 0.04;
  // Whoever sails lifts its bow a little.
  boat.pitch = 0.03 * Math.sin(t / 900 + z) - (moving ? 0.02 : 0);
  boat.roll = 0.04 * Math.sin(t / 1100 + x) + clamp(boat.lean, -0.1, 0.1);
}

/** Where its pet stands on deck. */
export function deckOf({ ship, at, yaw, rise }: Afloat): Vector3 {
  const { deck, pet } = SHIPS[ship];
  return new Vector3(at.x + pet * Math.sin(yaw), deck + rise, at.z + pet * Math.cos(yaw));
}
