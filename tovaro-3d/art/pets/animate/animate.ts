/** Poses a pet for a frame: the rest pose first, then what always moves, then what it does. */

import type { Action } from '../outfits/activities.ts';
import type { PetParts } from '../types.ts';
import type { Motion } from './motion.ts';
import { trackWalk, walk } from './walk.ts';
import { type Effects, WORK } from './work.ts';

const BLINK = 0.12;

const { sin } = Math;

/**
 * Undoes what last frame's pose left behind. The poses set only the joints they need, so a turn
 * missing here would leak from one action into the next. The eyes are not reset here because the
 * blink sets their height anew in every frame.
 */
function rest({ root, body, head, armL, armR, legL, legR }: PetParts, motion: Motion): void {
  if (root.rotation.z !== 0) root.rotation.z = 0;
  body.position.set(0, 0, 0);
  body.scale.y = 1;
  body.rotation.set(0, 0, 0);
  head.rotation.set(0, 0, 0);
  legL.rotation.set(0, 0, 0);
  legR.rotation.set(0, 0, 0);
  armL.rotation.set(0, 0, 0.15);
  armR.rotation.set(0, 0, -0.15);
  legL.position.y = motion.legL;
  legR.position.y = motion.legR;
}

function blink({ eyes }: PetParts, motion: Motion): void {
  const { time, blinkAt } = motion;
  // The next blink lies at most 5.5 s ahead, so one more than 6 s ahead means that the clock was
  // set back, and it is drawn anew.
  if (time > blinkAt || time < blinkAt - 6) motion.blinkAt = time + 2.5 + 3 * Math.random();
  // blinkAt is the end of a blink: if it is 14, the eyes are closed from 13.88 on.
  const closed = motion.blinkAt - time < BLINK;
  for (const eye of eyes) eye.scale.y = eye.userData.sy * (closed ? 0.15 : 1);
}

/** Tail, wings and the pearl are never still. */
function stir({ tail, wings, pearl }: PetParts, motion: Motion, walking: boolean): void {
  const { time } = motion;
  tail.rotation.y = walking ? 0.35 * sin(6 * time) : 0.18 * sin(2 * time);
  const flap = 0.2 + 0.18 * sin(5 * time);
  if (wings[0]) wings[0].rotation.y = flap;
  if (wings[1]) wings[1].rotation.y = -flap;
  pearl.rotation.y = 1.2 * time;
  pearl.position.y = motion.pearl + 0.05 * sin(2 * time);
}

interface Frame {
  walking: boolean;
  /** The pet's clock, and the time since the last frame. */
  seconds: number;
  dt: number;
}

export function animate(
  parts: PetParts,
  motion: Motion,
  work: Action,
  effects: Effects,
  { walking, seconds, dt }: Frame,
): void {
  // Must come before the new time is written, since loop events are found between the two.
  motion.before = motion.time;
  motion.time = seconds + parts.phase;
  rest(parts, motion);
  blink(parts, motion);
  stir(parts, motion, walking);
  // Called for a standing pet too, which forgets its last place; otherwise the way covered in
  // between would count as strides. It must precede the walk pose, which reads the strides.
  trackWalk(parts, motion, walking);
  const action = walking ? 'walk' : work;
  if (action === 'walk') {
    if (walk(parts, motion)) effects.beat(parts, 'step');
  } else WORK[action](parts, motion, effects, dt);
  // Written last, because the idle pose compares it with the action of the frame before to start
  // its look afresh.
  motion.action = action;
}
