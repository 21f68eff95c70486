/** What is left of ships on the water, and how the battle's end looks at sea. */

import type { Group } from 'three';
import type { Side } from '../records.ts';
import type { NavalContext } from './api.ts';
import type { NavalPart, NavalState } from './state.ts';

export interface Wrecks extends NavalPart {}

export const createWrecks = (_group: Group, _ctx: NavalContext): Wrecks => ({ clear() {}, renew() {}, dispose() {} });

export function driftWrecks(_n: NavalState, _t: number, _dt: number): void {}

/** White flags, wreckage and cheers. */
export function aftermath(n: NavalState, winner: Side | null): void {
  n.winner = winner;
}
