/** What happened in a step beside moves and shots: blows of luck, withdrawals, repairs, and what banners tell. */

import type { WarStep } from '../records.ts';
import type { BattleState } from '../state.ts';

/** Lays a step's events out over its `dur` seconds from `t` on. */
export function playEvents(_s: BattleState, _step: WarStep, _t: number, _dur: number): void {}
