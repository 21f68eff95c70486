/** The camera's first and last shot of a battle, on the player's own commander. */

import type { Vector3 } from 'three';
import type { BattleState } from '../state.ts';

/** What both shots look at: the own commander, else the middle of the own squads. */
export function myAnchor(_s: BattleState): Vector3 | null {
  return null;
}

/** When the deployment turns into a battle. */
export function camOpen(_s: BattleState): void {}

/** With the result. */
export function camEnd(_s: BattleState, _won: boolean): void {}
