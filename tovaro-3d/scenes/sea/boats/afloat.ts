/** How boats move between what is known of them: they glide, turn slowly, lean into turns and rock on the waves. */

import { Vector3 } from 'three';
import { approach, clamp, damp, lerp, type Point, shortAngle } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { SHIPS } from '../kinds.ts';
import type { Boat, BoatWish } from './boat.ts';

/** A boat that is farther from where it should be is put there. */
const JUMP = 8;
const FASTEST_TURN = 1.2;
/** Tiles a second, at most, with which it steps aside for others. */
const SIDEWAYS = 1.2;
const NOWHERE = { x: 0, y: 0 };

export interface Afloat extends Boat {
  wish: BoatWish;
  aside: Point;
  /** How the hull lies: its height, and its turns about the two level axes. */
  rise: number;
  pitch: number;
  roll: number;
  lean: number;
  /** The share of the last cast; −1 before the first. */
  lastNet: number;
}

export function launch(wish: BoatWish): Afloat {
  const { owner, id, ship, mine, x, z, aside = NOWHERE, yaw, shown } = wish;
  const still = { rise: 0, pitch: 0, roll: 0, lean: 0, lastNet: -1 };
  return { owner, id, ship, mine, at: new Vector3(x, 0, z), aside, yaw, shown, pet: null, wish, ...still };
}

/** Server time in ms, seconds since the last frame. */
export function sail(boat: Afloat, wish: BoatWish, t: number, dt: number): void {
  const { at, aside: was } = boat;
  const { ship, x, z, aside = NOWHERE, yaw, moving } = wish;
  // The way that it has to go, and the step aside.
  const [dx, dz] = [x - aside.x - at.x + was.x, z - aside.y - at.z + was.y];
  const jumps = Math.hypot(dx, dz) > JUMP;
  const sideways = Math.hypot(aside.x - was.x, aside.y - was.y);
  const share = jumps ? 1 : damp(6, dt);
  const step = jumps ? 1 : Math.min(damp(3, dt), (SIDEWAYS * dt) / Math.max(0.01, sideways));
  const now = { x: lerp(was.x, aside.x, step), y: lerp(was.y, aside.y, step) };
  set(boat, { wish, ship, mine: wish.mine, shown: wish.shown, aside: now });
  at.set(at.x + share * dx + now.x - was.x, 0, at.z + share * dz + now.y - was.y);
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
