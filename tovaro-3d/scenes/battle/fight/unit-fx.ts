import type { BattleState } from '../state.ts';

/** What lasts as long as squads do something: dust, sparks, hammering, smoke. Paced by `every`. */
export function unitFx(_s: BattleState, _t: number, _dt: number): void {}
