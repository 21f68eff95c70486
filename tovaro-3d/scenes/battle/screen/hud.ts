/** The small HUD: force bars, time left, capture bar, the deployment's countdown, and the tip for a selected squad. */

import type { BattleState } from '../state.ts';
import { L } from './words.ts';

export interface Hud {
  /** Whether this battle has one; the look around after a battle does without. */
  on: boolean;
}

export const createHud = (_layer: HTMLElement): Hud => ({ on: false });

/** In every frame, after the picture's things have moved. */
export function hudTick(s: BattleState, _t: number): void {
  s.layers.hud.hidden = !s.hud.on;
}

/** Writes the texts that stay, at each opening and after a change of language. */
export function relabel({ layers: { reset } }: BattleState): void {
  reset.title = reset.ariaLabel = L('回到默认视角');
}

/** What to do with the selected squad. */
export function drawTip(_s: BattleState): void {}
