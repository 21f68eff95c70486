/** What floats over a pet begins above its name and plate. Whoever draws those says how high over its place they reach. */

import type { Object3D } from 'three';

export function setHeadroom(pet: Object3D, height: number): void {
  // Most stay as they are, and each number that is stored has to be cleared away.
  if (pet.userData.headroom !== height) pet.userData.headroom = height;
}

export const headroomOf = (pet: Object3D): number => pet.userData.headroom ?? 0;
