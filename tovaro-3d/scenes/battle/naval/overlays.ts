/** What tells the ships' stories on a small screen: plates, rings of their sides, numbers, target lines, white flags. */

import type { Group } from 'three';
import type { NavalContext } from './api.ts';
import type { ShipState } from './ship.ts';
import type { NavalPart, NavalState } from './state.ts';

export interface Overlays extends NavalPart {}

export const createOverlays = (_group: Group, _ctx: NavalContext): Overlays => ({
  clear() {},
  renew() {},
  dispose() {},
});

/** In every frame, over all ships. */
export function frameOverlays(_n: NavalState, _t: number, _dt: number): void {}

/** A number over a ship, `delay` seconds from now. */
export function popDamage(_n: NavalState, _ship: ShipState, _damage: number, _delay = 0): void {}

export function popSunk(_n: NavalState, _ship: ShipState): void {}

/** Hangs out a white flag. */
export function surrender(_n: NavalState, _ship: ShipState): void {}
