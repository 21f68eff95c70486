/** What a pet's motion remembers from frame to frame. */

import type { Action } from '../outfits/activities.ts';
import type { PetParts } from '../types.ts';

export interface Motion {
  action: Action;
  /** The pet's own clock in this frame and in the last. */
  time: number;
  before: number;
  blinkAt: number;
  lookAt: number;
  /** Where an idle pet wants to look, and where it looks. */
  lookYaw: number;
  yaw: number;
  /** The last place on the ground; NaN unless it walked there. */
  x: number;
  z: number;
  /** Strides walked, one of each foot; now and in the last frame. */
  strides: number;
  stridesBefore: number;
  /** In the pet's own units, as are the rest heights. */
  leg: number;
  legR: number;
  legL: number;
  pearl: number;
  /** Holds something too long to swing with the arm. */
  carriesLong: boolean;
}

/** To be called while the pet rests. */
export function motionOf({ legR, legL, pearl, look }: PetParts): Motion {
  return {
    action: 'idle',
    time: Number.NaN,
    before: Number.NaN,
    blinkAt: 0,
    lookAt: 0,
    lookYaw: 0,
    yaw: 0,
    x: Number.NaN,
    z: Number.NaN,
    strides: 0,
    stridesBefore: 0,
    leg: Math.max(0.06, legR.position.y + 0.02),
    legR: legR.position.y,
    legL: legL.position.y,
    pearl: pearl.position.y,
    carriesLong: look.weapon !== '' || look.worn.includes('magic_wand'),
  };
}

/** A clock that was set anew has passed nothing. */
const SLOWEST_FRAME = 0.5;

/** How far a loop of `rate` turns a second has come, 0 to 1. */
export const loopAt = ({ time }: Motion, rate: number) => time * rate - Math.floor(time * rate);

/** Whether such a loop has come past `point` since the last frame, however long that was. */
export function passes({ time, before }: Motion, rate: number, point: number): boolean {
  const elapsed = time - before;
  return elapsed > 0 && elapsed < SLOWEST_FRAME && Math.floor(time * rate - point) > Math.floor(before * rate - point);
}
