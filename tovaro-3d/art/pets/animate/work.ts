/** The motions of work and rest. Each poses the pet for this moment, over its rest pose. */

import { approach } from '../../../core/motion.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import type { Action } from '../outfits/activities.ts';
import type { BeatKind, PetParts } from '../types.ts';
import { loopAt, type Motion, passes } from './motion.ts';

export interface Effects {
  beat(parts: PetParts, kind: BeatKind): void;
  burst(parts: PetParts, at: Vec3, count: number, color: number): void;
}

type Pose = (parts: PetParts, motion: Motion, effects: Effects, dt: number) => void;

const { sin, abs, PI } = Math;

/** Where tools strike, and where hands work. */
const AHEAD: Vec3 = [-0.1, 0.3, 0.95];
const AT_HAND: Vec3 = [-0.35, 0.45, 0.8];
const FULL = 2 * PI;

/** The tool goes up for 60 % of the time and strikes down in the rest. */
function strike(rate: number, kind: BeatKind, color: number): Pose {
  return (parts, motion, effects) => {
    const { armR, armL, body, head } = parts;
    const k = loopAt(motion, rate);
    const up = k < 0.6 ? k / 0.6 : 1 - (k - 0.6) / 0.4;
    armR.rotation.x = 0.3 - 2.4 * up;
    armL.rotation.x = -1.2 * up;
    body.rotation.x = 0.18 * (1 - up) - 0.08 * up;
    // The right arm winds up behind the pet and strikes before its middle.
    body.rotation.y = 0.5 - 0.85 * up;
    head.rotation.x = 0.12 * (1 - up);
    if (!passes(motion, rate, 0.97)) return;
    effects.beat(parts, kind);
    effects.burst(parts, AHEAD, 4, color);
  };
}

/** Casts a second. The line is drawn in step with it. */
export const FISHING = 0.25;

const fish: Pose = (parts, motion, effects) => {
  const { armR, hand, float } = parts;
  const k = loopAt(motion, FISHING);
  armR.rotation.x = k < 0.1 ? -1.6 + 16 * k : 0;
  const bite = k > 0.8 && k < 0.85;
  float.position.y = 0.05 + (bite ? -0.08 : 0.02 * sin(3 * motion.time));
  // At sea it works without the rod.
  if (!hand.visible) return;
  if (passes(motion, FISHING, 0)) effects.beat(parts, 'cast');
  if (!passes(motion, FISHING, 0.8)) return;
  effects.beat(parts, 'reel');
  effects.burst(parts, [float.position.x, 0.05, float.position.z], 6, 0xcfe8f0);
};

const bend: Pose = (parts, motion, effects) => {
  const { body, armR, armL } = parts;
  // Not so deep that its face is hidden.
  body.rotation.x = 0.2 + 0.08 * sin(1.5 * motion.time);
  armR.rotation.x = -0.8 + 0.45 * sin(3 * motion.time);
  armL.rotation.x = -0.5;
  if (passes(motion, 1.5 / FULL, 0.25)) effects.burst(parts, AT_HAND, 8, 0xfff2a0);
};

const idle: Pose = ({ body, head }, motion, _, dt) => {
  const { time } = motion;
  body.scale.y = 1 + 0.02 * sin(2 * time);
  if (motion.action !== 'idle') motion.yaw = 0;
  if (time > motion.lookAt || time < motion.lookAt - 7) {
    motion.lookAt = time + 3 + 4 * Math.random();
    motion.lookYaw = (Math.random() - 0.5) * 1.2;
  }
  motion.yaw += (motion.lookYaw - motion.yaw) * approach(3, dt);
  head.rotation.y = 0.4 * motion.yaw;
  // Its face is on its body.
  body.rotation.y = 0.6 * motion.yaw;
};

const saw: Pose = (parts, motion, effects) => {
  const { armR, armL } = parts;
  const s = sin(7 * motion.time);
  armR.rotation.x = -1.2 + 0.5 * s;
  armL.rotation.x = -1.2 - 0.5 * s;
  if (passes(motion, 7 / PI, 0)) effects.beat(parts, 'saw');
  if (passes(motion, 7 / FULL, 0.25)) effects.burst(parts, AT_HAND, 4, 0xe8cfa0);
};

const weave: Pose = ({ armR, armL }, { time }) => {
  const s = sin(4 * time);
  armR.rotation.x = -1.2 + 0.5 * s;
  armL.rotation.x = -1.2 - 0.5 * s;
};

const toss: Pose = (parts, motion, effects) => {
  const up = sin(loopAt(motion, 1.4) * PI);
  parts.armR.rotation.x = -1.4 - 0.8 * up;
  parts.armL.rotation.x = -1.2 - 0.25 * up;
  if (passes(motion, 1.4, 0.45)) effects.burst(parts, [0.6, 0.8, 0.8], 3, 0xff8a3a);
};

const read: Pose = (parts, motion, effects) => {
  const { armR, armL, head } = parts;
  armR.rotation.x = armL.rotation.x = -1.3;
  head.rotation.x = 0.25;
  if (passes(motion, 1 / 6, 0)) effects.burst(parts, [0, 1.7, 0], 1, 0xfff27a);
};

/** How far the side of the round body lies from its middle axis. */
const LYING = 0.46;

const sleep: Pose = (parts, motion, effects) => {
  const { root, body, eyes } = parts;
  root.rotation.z = 1.35;
  // On the ground, not in it.
  body.position.x = LYING;
  body.scale.y = 1 + 0.03 * sin(1.6 * motion.time);
  for (const eye of eyes) eye.scale.y = 0.02;
  if (passes(motion, 1 / 3, 0)) effects.burst(parts, [0.4, 0.9, 0], 1, 0xffffff);
};

/** The right hand raised at the side of the head. */
export function waveHand({ armR }: PetParts, seconds: number): void {
  armR.rotation.set(0, 0, -2 + 0.35 * sin(8 * seconds));
}

export const WORK: Record<Exclude<Action, 'walk'>, Pose> = {
  idle,
  pick: strike(1.6, 'pick', 0x9a9088),
  chop: strike(1.6, 'chop', 0xc89a62),
  hammer: strike(2.2, 'hammer', 0xffb040),
  hoe: strike(1.6, 'hoe', 0x6a4a2e),
  fish,
  bend,
  reach({ armR, armL, body }, { time }) {
    armR.rotation.x = -2.6 + 0.2 * sin(2 * time);
    armL.rotation.x = -2.2;
    body.position.y = 0.05 * abs(sin(2 * time));
  },
  saw,
  weave,
  wheel({ armR, armL }, { time }) {
    const s = 0.2 * sin(4 * time);
    armR.rotation.set(-1.2, 0, -0.3 + s);
    armL.rotation.set(-1.2, 0, 0.3 - s);
  },
  toss,
  carry({ armR, armL, body }, { time }) {
    armR.rotation.x = armL.rotation.x = -1.5;
    body.position.y = 0.05 * abs(sin(6 * time));
  },
  wave(parts, { time }) {
    waveHand(parts, time);
    parts.head.rotation.y = 0.4 * sin(0.8 * time);
  },
  read,
  sleep,
  eat({ armR, head }, motion) {
    const k = loopAt(motion, 1.2);
    armR.rotation.x = -1.2 - 1.2 * (k < 0.5 ? k : 1 - k);
    head.rotation.x = 0.15;
  },
};
