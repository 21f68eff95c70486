/** The pets that work the ships: gunners, a lookout, archers. */

import type { Group } from 'three';
import type { NavalContext } from './api.ts';
import type { NavalPart, NavalState } from './state.ts';

export interface Crews extends NavalPart {}

export const createCrews = (_group: Group, _ctx: NavalContext): Crews => ({ clear() {}, renew() {}, dispose() {} });

/** In every frame, after the ships have their poses (`ship.matrix`). */
export function drawCrews(_n: NavalState, _t: number): void {}

/** The own crews wear the colour of the first own commander that is seen; only the first one counts. */
export function dressCrews(_n: NavalState, _color: string): void {}
