/** Where the player looks in a scene under a roof, for the one that is built in its place. */

import type { Object3D } from 'three';
import type { OrbitState, OrbitView } from '../../services/input/orbit.ts';
import type { Stage } from './stage.ts';

export interface KeptStage {
  orbit: OrbitState;
  /** Where the own pet stands: close views turn around it. */
  x: number;
  z: number;
  heading: number;
}

export interface ViewKeeper {
  keepView(): KeptStage;
  resumeView(kept: KeptStage): void;
}

export function createViewKeeper(stage: Stage, orbit: OrbitView, { position, rotation }: Object3D): ViewKeeper {
  return {
    keepView: () => ({ orbit: { ...orbit.st }, x: position.x, z: position.z, heading: rotation.y }),
    resumeView({ orbit: kept, x, z, heading }) {
      stage.skipEntry();
      orbit.resume(kept);
      position.set(x, position.y, z);
      rotation.y = heading;
    },
  };
}
