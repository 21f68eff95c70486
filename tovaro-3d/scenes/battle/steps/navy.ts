/** Ships in a step: their records, their events, and what those ask of the battle. */

import type { WarStep } from '../records.ts';
import type { BattleState } from '../state.ts';

/** Hands a step's ships over, and then lets its events at sea happen over its `dur` seconds from `t` on. */
export function playNavy({ naval }: BattleState, step: WarStep, _t: number, _dur: number): void {
  if (!naval) return;
  naval.set(step.ships);
  naval.setWind(step.wind);
  naval.bindUnits(step.join);
}
