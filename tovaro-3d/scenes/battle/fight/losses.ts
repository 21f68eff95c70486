/** How soldiers fall: one by one during the step in which their squad lost them. */

import type { Vector3 } from 'three';
import type { Look } from '../records.ts';
import type { SoldierSlot, SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';

/** Decides who falls during a step, and when. */
export function scheduleLosses(_s: BattleState, _u: SquadState, _t: number, _duration: number): void {}

/** A soldier falls now, and becomes a corpse; `vel` throws him. */
export function killSol(_s: BattleState, _u: SquadState, soldier: SoldierSlot, _t: number, _vel?: Vector3): void {
  soldier.b.release(soldier.slot);
  soldier.slot = -1;
  soldier.dieAt = null;
}

/** Throws some of a squad's soldiers through the air. */
export function fling(_s: BattleState, _u: SquadState, _t: number, _count: number, _towards: Vector3): void {}

/** Gives a siege engine the look of its state. */
export function setMachState(_s: BattleState, _u: SquadState, _state: Look): void {}
