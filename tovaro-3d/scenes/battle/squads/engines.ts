import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';

/** A siege engine in a frame: its wheels, what it strikes with, its crew. Called for each engine that is drawn. */
export function frameMachine(_s: BattleState, _u: SquadState, _t: number): void {}
