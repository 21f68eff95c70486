/** The marks of a blow: flashes, knock-backs, blasts, the light around a pet that gathers its strength, stars. */

import type { Vector3 } from 'three';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import type { SkillStyle } from './skill-styles.ts';

/** Marks a squad as struck; from 0.6 on it is a heavy blow. */
export function hitUnit(_s: BattleState, u: SquadState, t: number, amount = 0.5): void {
  if (u.dead) return;
  u.hitAt = amount < 0.6 ? t - 0.08 : t;
  u.kbAt = t;
  u.kbAmt = amount;
  u.still = 0;
}

/** The blast where a skill lands. */
export function impact(_s: BattleState, _at: Vector3, _style: SkillStyle, _t: number, _scale = 1): void {}

/** The light that a pet gathers for some seconds before a big skill. */
export function charge(_s: BattleState, _u: SquadState, _style: SkillStyle, _seconds: number): void {}

/** Stars around a stunned head. */
export function stunStars(_s: BattleState, _at: Vector3, _colour = 0xffe060): void {}
