import type { BattleState } from '../state.ts';

/** Those who have fallen topple or fly, lie for a while, and go. */
export function frameCorpses(_s: BattleState, _t: number): void {}

export function clearCorpses(s: BattleState): void {
  for (const corpse of s.corpses) corpse.b.release(corpse.slot);
  s.corpses = [];
}
