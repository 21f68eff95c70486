/** The opening of an assault on an island: ships bombard the shore, and boats row to the beach. */

import type { Group } from 'three';
import type { Landing, LandingPlan, NavalContext } from './api.ts';
import type { NavalPart, NavalState } from './state.ts';

export interface LandingState extends NavalPart {}

export const createLanding = (_group: Group, _ctx: NavalContext): LandingState => ({
  clear() {},
  renew() {},
  dispose() {},
});

/** Starts it; null when no own ship floats. */
export function land(_n: NavalState, _plan: LandingPlan): Landing | null {
  return null;
}

/** Ends it at once. */
export function cancelLanding(_n: NavalState): void {}

export function frameLanding(_n: NavalState, _t: number): void {}
