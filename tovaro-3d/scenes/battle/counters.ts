/**
 * Who has the better of whom, in two tables. `STRENGTHS` has all that a kind is good at: it colours the arrows over
 * those whom the player's squad could be sent against. `TRIUMPHS` are the ones worth a golden word when it happens:
 * with the long table, every shot of a cannon would bring one. A battle may send a table of its own, which then serves
 * for both.
 */

import { ENGINE_KINDS, type EngineKind } from '../../art/war/engines/kinds.ts';
import { SOLDIER_KINDS, type SoldierKind } from '../../art/war/troops/kinds.ts';
import { lookup } from '../../core/outside.ts';
import { DEFENCES, type Defence } from './rules.ts';

type Beaten = readonly (SoldierKind | EngineKind | Defence)[];
type Counters = Readonly<Record<SoldierKind | EngineKind, Beaten> & Partial<Record<Defence, Beaten>>>;

export const STRENGTHS: Counters = {
  recruit: ENGINE_KINDS,
  engineer: ['palisade', 'wall', 'gate'],
  infantry: ['cavalry_horse', ...ENGINE_KINDS],
  cavalry_horse: ['archer', ...ENGINE_KINDS],
  archer: ['infantry', 'recruit', 'cavalry_elephant'],
  cavalry_elephant: ['infantry', 'recruit', 'cavalry_horse'],
  cannon: [...SOLDIER_KINDS, 'catapult', 'ram', 'ladder', 'tower_cart', ...DEFENCES],
  catapult: DEFENCES,
  ram: DEFENCES,
  ladder: [],
  tower_cart: [],
  arrow_tower: ['infantry', 'recruit', ...ENGINE_KINDS],
  battery: [...SOLDIER_KINDS, ...ENGINE_KINDS],
};

export const TRIUMPHS: Counters = {
  recruit: [],
  engineer: ['wall', 'gate', 'palisade'],
  infantry: ['cavalry_horse'],
  cavalry_horse: ['archer'],
  archer: ['infantry', 'recruit'],
  cavalry_elephant: ['infantry', 'cavalry_horse', 'recruit'],
  cannon: [],
  catapult: DEFENCES,
  ram: ['gate', 'wall', 'palisade'],
  ladder: [],
  tower_cart: [],
};

/** Words of the host count as well: they may stand in a table of its own. */
export type CounterTable = Readonly<Record<string, readonly string[]>>;

/** Whether one kind has the better of another; both may have it of each other. */
export const beats = (kind: string, other: string, table: CounterTable): boolean =>
  lookup(table, kind, undefined)?.includes(other) ?? false;
