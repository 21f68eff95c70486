/** An assault on an island opens with a bombardment and boats that row ashore. */

import { out } from '../answers.ts';
import type { BattleState } from '../state.ts';

export interface Intro {
  /** When it ends on the battle's clock; null when none plays. */
  until: number | null;
  /** When each squad is ashore; until then it is not drawn. */
  landAt: Map<string, number>;
}

export const createIntro = (): Intro => ({ until: null, landAt: new Map() });

/** Starts it for an island that is attacked; a battle that is watched again does without. */
export function startIntro(_s: BattleState): void {}

/** In every frame: own squads are drawn anew while they land, and the host hears of the end once. */
export function tickIntro(s: BattleState, t: number): void {
  const { intro } = s;
  if (intro.until === null) return;
  for (const u of s.units.values()) if (u.side === s.mySide) u.still = 0;
  if (t < intro.until) return;
  s.intro = createIntro();
  out(s, { type: 'warIntroDone' });
}

/** Ends it with the next frame. */
export function skipIntro(s: BattleState): void {
  if (s.intro.until === null) return;
  s.naval?.cancelLanding();
  s.intro = { until: s.clock.now, landAt: new Map() };
}

/** Whether a squad is still in its boat. */
export const atSea = (s: BattleState, u: { id: string; side: string }, t: number): boolean =>
  s.intro.until !== null && u.side === s.mySide && t < (s.intro.landAt.get(u.id) ?? s.intro.until);
