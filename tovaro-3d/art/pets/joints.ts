/**
 * What a pet moves. Sides are the pet's own: it faces +z, so its right is on −x. Builders say which joint a part
 * belongs to; a part that says nothing goes with what it hangs on, in the end with the body.
 */

import type { Object3D } from 'three';

/** The order is that of the bones. */
export const JOINTS = [
  'body',
  'eyeR',
  'eyeL',
  'armR',
  'armL',
  'legR',
  'legL',
  'tail',
  'wingR',
  'wingL',
  'pearl',
  // What the look has on its head: a tuft, a cap, a crown.
  'crest',
  // What it has in its paws: a sword or a toy, and a shield.
  'weapon',
  'shield',
] as const;
export type JointName = (typeof JOINTS)[number];

/** The arms that hold the look's gear. Tools are for the right one. */
export const WEAPON_ARM = 'armL';
export const SHIELD_ARM = 'armR';

export function moveWith<T extends Object3D>(joint: JointName, part: T): T {
  part.userData.joint = joint;
  return part;
}

export const jointOf = (part: Object3D): JointName | undefined => part.userData.joint;
