/** Walking: the feet follow the ground that the pet really covers, so that they never slide. */

import { Vector3 } from 'three';
import type { PetParts } from '../types.ts';
import type { Motion } from './motion.ts';

/** In leg lengths: what one stride of both feet covers, and how far a foot reaches. */
const STRIDE = 1.64;
const REACH = STRIDE / 4;
const LIFT = 0.25;
/** A longer way within one frame was no walk. */
const JUMP = 1.5;

const at = new Vector3();
const size = new Vector3();

/** Counts the way since the last frame while the pet walks. */
export function trackWalk({ root }: PetParts, motion: Motion, walking: boolean): void {
  motion.stridesBefore = motion.strides;
  if (!walking) {
    motion.x = Number.NaN;
    return;
  }
  root.updateWorldMatrix(true, false);
  at.setFromMatrixPosition(root.matrixWorld);
  const way = Math.hypot(at.x - motion.x, at.z - motion.z);
  if (way < JUMP) {
    const scale = Math.max(0.05, size.setFromMatrixScale(root.matrixWorld).y);
    motion.strides += way / scale / (STRIDE * motion.leg);
  }
  motion.x = at.x;
  motion.z = at.z;
}

/** Half of the cycle a foot stands and moves back under the pet, half it swings forwards. */
function step(leg: PetParts['legL'], rest: number, cycle: number, length: number): void {
  const share = cycle - Math.floor(cycle);
  const k = 2 * (share - 0.5);
  const foot = share < 0.5 ? 1 - 4 * share : -1 + 2 * k * k * (3 - 2 * k);
  leg.rotation.x = -Math.asin(REACH * foot);
  leg.position.y = rest + (share < 0.5 ? 0 : LIFT * length * Math.sin(k * Math.PI));
}

/** Poses a walking pet; true when a foot has just come down. */
export function walk({ body, armL, armR, legL, legR }: PetParts, motion: Motion): boolean {
  const { strides, leg } = motion;
  const swing = Math.sin(2 * Math.PI * strides);
  step(legL, motion.legL, strides, leg);
  step(legR, motion.legR, strides + 0.5, leg);
  body.position.y = 0.05 * Math.abs(Math.cos(2 * Math.PI * strides));
  body.rotation.z = 0.05 * swing;
  armR.rotation.x = 0.5 * swing;
  // Something long is held still, or it would cut the air and the pet.
  if (motion.carriesLong) armL.rotation.set(-0.3 - 0.12 * swing, 0, -0.1);
  else armL.rotation.x = -0.5 * swing;
  return Math.floor(2 * strides) > Math.floor(2 * motion.stridesBefore);
}
