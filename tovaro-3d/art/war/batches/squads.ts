/** How squads stand on a battlefield, and how many of their soldiers show details. */

import type { Quality } from '../../../core/quality.ts';

/** The side of a cell of the battle's grid. */
export const CELL = 2.4;

/** The most soldiers that are drawn from near models; all others are far ones. */
export const DETAIL_CAP: Readonly<Record<Quality, number>> = { high: 200, medium: 120, low: 60 };

export interface SquadSpec {
  /** Soldiers drawn. */
  n: number;
  cols: number;
  gap: number;
  /** The scale of its soldiers. */
  s: number;
}

export function squadSpec(kind: string, low: boolean): SquadSpec {
  if (kind === 'cavalry_horse') return { n: low ? 2 : 4, cols: 2, gap: 0.95, s: 0.72 };
  if (kind === 'cavalry_elephant') return { n: low ? 1 : 2, cols: low ? 1 : 2, gap: 1.15, s: 0.55 };
  return low ? { n: 6, cols: 3, gap: 0.62, s: 0.88 } : { n: 12, cols: 4, gap: 0.55, s: 0.82 };
}
