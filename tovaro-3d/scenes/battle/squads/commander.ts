/** What a commander's pet does beside its skills: a strike in each cycle, the trail of its blade, its withdrawal. */

import type { Matrix4 } from 'three';
import { floatText } from '../screen/floats.ts';
import { L } from '../screen/words.ts';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';

/** Lands a strike when the pet's attack cycle comes to its hit. */
export function cmdTick(_s: BattleState, _u: SquadState, _t: number): void {}

/** Light behind the tip of a blade that moves fast. */
export function bladeTrail(_s: BattleState, _u: SquadState, _place: Matrix4, _t: number): void {}

/** A pet is never killed: from `at` on it withdraws wounded. */
export function cmdDown(s: BattleState, u: SquadState, at: number): void {
  if (!u.cmd || u.hurtAt !== null) return;
  u.hurtAt = at;
  s.clock.later(at, () => floatText(s, u, L('负伤撤回'), u.side === s.mySide ? '#ff9a8a' : '#ffe08a'));
}
