/** How strong both sides are, for the force bars. */

import { isEngine } from '../../../art/war/engines/kinds.ts';
import { other } from '../grid.ts';
import type { Side } from '../records.ts';
import type { BattleState } from '../state.ts';

export interface Force {
  now: number;
  full: number;
}

interface Count {
  squads: number;
  living: number;
  men: number;
  full: number;
  leaving: number;
}

function count(s: BattleState, side: Side): Count {
  const sum: Count = { squads: 0, living: 0, men: 0, full: 0, leaving: 0 };
  for (const { side: own, kind, leaving, menMax, men, dead, gone, state } of s.units.values()) {
    if (own !== side) continue;
    const soldiers = !isEngine(kind) && kind !== 'commander';
    const full = soldiers ? menMax || 0 : 0;
    sum.full += full;
    if (leaving) continue;
    sum.squads++;
    if (!dead && !gone) sum.living++;
    if (soldiers && state !== 'rout') sum.men += Math.min(men || 0, full || men || 0);
  }
  return sum;
}

/** The men of a side, as the server counted them, else by its squads. */
function menOf({ strength }: BattleState, side: Side, { full, men }: Count): Force | null {
  const { start, reserveMen, reserve } = strength;
  const total = start[side] ?? full + reserve[side] * reserveMen[side];
  return total > 0 ? { full: total, now: Math.max(0, total - (full - men)) } : null;
}

/** Own side first. `squads` says that men are unknown, and squads are counted instead. */
export function forcesOf(s: BattleState): { forces: readonly [Force, Force]; squads: boolean } {
  const sides = [s.mySide, other(s.mySide)] as const;
  const { now, end } = s.strength;
  // The last count waits for the result.
  const told = (s.steps.over ? end : null) ?? now;
  if (told) {
    const tally = (side: Side): Force => ({ now: told[side].alive, full: Math.max(1, told[side].start) });
    return { forces: [tally(sides[0]), tally(sides[1])], squads: false };
  }
  const counts = sides.map((side) => count(s, side)) as [Count, Count];
  const men = counts.map((one, i) => menOf(s, sides[i]!, one));
  const squads = counts.some(({ squads }, i) => squads > 0 && !men[i]);
  const inSquads = ({ living, squads: all }: Count): Force => ({ now: living, full: all });
  const of = (i: 0 | 1) => (squads ? inSquads(counts[i]) : (men[i] ?? { now: 0, full: 0 }));
  return { forces: [of(0), of(1)], squads };
}
