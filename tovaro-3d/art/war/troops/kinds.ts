/**
 * The kinds of soldiers: a row for each has what several places ask. What one place alone knows stands there, in a table
 * that wants a row for each kind as well.
 */

import { known } from '../../../core/outside.ts';
import type { RideId } from '../../pets/rides/rides.ts';
import type { SWING } from '../skins/weapon-swing.ts';

export type SoldierKind = 'infantry' | 'archer' | 'cavalry_horse' | 'cavalry_elephant' | 'engineer' | 'recruit';

/** What carries soldiers. */
export type Mount = 'foot' | 'horse' | 'elephant';

interface Soldier {
  on: Mount;
  /** What its weapon does. */
  swing: keyof typeof SWING;
  /** What it counts as where an army shows its main arms only: in camps, and by the pet at its head. */
  arm: SoldierKind;
  /** What fades the colours of its team. */
  teamMix?: typeof UNDYED;
}

/** Cloth that was hardly dyed: its own colour, and how much of that shows. */
export const UNDYED = { c: 0xb8a888, k: 0.45 };

export const SOLDIERS: Readonly<Record<SoldierKind, Soldier>> = {
  infantry: { on: 'foot', swing: 'thrust', arm: 'infantry' },
  archer: { on: 'foot', swing: 'bow', arm: 'archer' },
  cavalry_horse: { on: 'horse', swing: 'mounted', arm: 'cavalry_horse' },
  cavalry_elephant: { on: 'elephant', swing: 'mounted', arm: 'cavalry_elephant' },
  engineer: { on: 'foot', swing: 'hammer', arm: 'infantry' },
  recruit: { on: 'foot', swing: 'thrust', arm: 'infantry', teamMix: UNDYED },
};

export const SOLDIER_KINDS = Object.keys(SOLDIERS) as readonly SoldierKind[];

/** Whom nobody here knows fights as infantry. */
export const soldierKind = (word: unknown): SoldierKind => known(SOLDIERS, word, 'infantry');

export const isMounted = (kind: SoldierKind): boolean => SOLDIERS[kind].on !== 'foot';
export const shoots = (kind: SoldierKind): boolean => SOLDIERS[kind].swing === 'bow';

/** What the pet at their head rides, and the scale at which it is drawn. */
export const MOUNTS: Readonly<Record<Mount, { ride: RideId | undefined; pet: number }>> = {
  foot: { ride: undefined, pet: 0.8 },
  horse: { ride: 'war_horse', pet: 0.85 },
  elephant: { ride: 'war_elephant', pet: 0.62 },
};
