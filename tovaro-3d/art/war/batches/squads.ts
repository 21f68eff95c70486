/** How squads stand on a battlefield, and how many of their soldiers show details. */

import type { Quality } from '../../../core/quality.ts';
import { MOUNTS, type Mount, SOLDIERS, type SoldierKind } from '../troops/kinds.ts';

/** The side of a cell of the battle's grid. */
export const CELL = 2.4;

/** The most soldiers that are drawn from near models; all others are far ones. */
export const DETAIL_CAP: Readonly<Record<Quality, number>> = { high: 200, medium: 120, low: 60 };

interface SquadSpec {
  /** Soldiers drawn. */
  n: number;
  cols: number;
  gap: number;
  /** The scale of its soldiers. */
  s: number;
}

const SQUADS: Readonly<Record<Mount, Readonly<Record<'full' | 'low', SquadSpec>>>> = {
  foot: { full: { n: 12, cols: 4, gap: 0.55, s: 0.82 }, low: { n: 6, cols: 3, gap: 0.62, s: 0.88 } },
  horse: { full: { n: 4, cols: 2, gap: 0.95, s: 0.72 }, low: { n: 2, cols: 2, gap: 0.95, s: 0.72 } },
  elephant: { full: { n: 2, cols: 2, gap: 1.15, s: 0.55 }, low: { n: 1, cols: 1, gap: 1.15, s: 0.55 } },
};

export const squadSpec = (kind: SoldierKind, low: boolean): SquadSpec =>
  SQUADS[SOLDIERS[kind].on][low ? 'low' : 'full'];

/** The scale of a pet that leads soldiers of a kind; the low tier's, on foot, are larger. */
export function petScale(kind: SoldierKind, low: boolean): number {
  const { on } = SOLDIERS[kind];
  return on === 'foot' && low ? 1.25 : MOUNTS[on].pet;
}
