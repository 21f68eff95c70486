/** The marks on the field: rings, flags, bars, the deployment's tiles, what the selected squad can reach. */

import type { Group } from 'three';
import type { BattleState } from '../state.ts';

/** Their pools, which last as long as the scene. */
export interface Overlays {
  dispose(): void;
}

export function createOverlays(_root: Group): Overlays {
  return { dispose() {} };
}

/** Draws all of them anew in every frame. */
export function frameOverlays(_s: BattleState, _t: number): void {}
