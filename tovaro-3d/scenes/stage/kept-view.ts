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
  /** Null while there is nothing to look at. */
  keepView(): KeptStage | null;
  resumeView(kept: KeptStage): void;
}

export interface Seen {
  orbit: OrbitView;
  pet: Object3D;
}

/** `seen` gives null until the scene stands: what it is to show then waits. */
export function createViewKeeper(stage: Stage, seen: () => Seen | null): ViewKeeper {
  let next: KeptStage | null = null;
  return {
    keepView() {
      const now = seen();
      if (next || !now) return next;
      const { position, rotation } = now.pet;
      return { orbit: { ...now.orbit.st }, x: position.x, z: position.z, heading: rotation.y };
    },
    resumeView(kept) {
      next = kept;
      stage.whenBuilt(() => {
        next = null;
        const now = seen();
        if (!now) return;
        stage.skipEntry();
        now.orbit.resume(kept.orbit);
        now.pet.position.set(kept.x, now.pet.position.y, kept.z);
        now.pet.rotation.y = kept.heading;
      });
    },
  };
}
