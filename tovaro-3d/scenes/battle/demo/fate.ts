/** How the demo's battle is decided. */

import type { Outside } from '../../../core/outside.ts';
import { set } from '../../../core/set.ts';
import { cheb } from '../grid.ts';
import type { Side } from '../records.ts';
import { CAPTURE } from './armies.ts';
import { living, type Notes, type Sim, troops } from './sim.ts';

/** Sides give up when less than this share of them is left, and are gone some steps later. */
const ROUT = { a: 0.15, b: 0.3 };
const FLIGHT = 4;
const LONGEST = { city: 80, field: 60 };

const finish = (sim: Sim, winner: Side, reason: string) => void set(sim, { over: true, winner, reason });

/** Gives the capture point's record when it changed. */
export function capture(sim: Sim, notes: Notes): Outside | null {
  const { cap, legion } = sim;
  const before = { ...cap };
  const inRing = (side: Side) =>
    sim.units
      .filter((u) => u.side === side && living(u) && u.state !== 'rout' && troops(u))
      .some(({ x, y }) => cheb([x, y], CAPTURE.at) <= CAPTURE.r);
  if (!inRing('a')) {
    cap.progress = Math.max(0, cap.progress - 1);
    if (cap.progress === 0) cap.by = null;
  } else if (!inRing('b')) set(cap, { progress: Math.min(CAPTURE.need, cap.progress + 1), by: legion });
  if (cap.progress >= CAPTURE.need) {
    notes.events.push({ kind: 'captured', team: legion, side: 'a' });
    set(cap, { holder: 'a', by: null, progress: 0 });
    finish(sim, 'a', 'capture');
  }
  const same = cap.by === before.by && cap.progress === before.progress && cap.holder === before.holder;
  return same ? null : { ...cap, need: CAPTURE.need };
}

const healthOf = ({ units }: Sim, side: Side, who = troops) =>
  units.filter((u) => u.side === side && living(u) && who(u)).reduce((sum, { hp }) => sum + hp, 0);

export function morale(sim: Sim, notes: Notes): void {
  const { routed, n } = sim;
  if (routed) {
    if (n >= routed.at + FLIGHT && !sim.over) finish(sim, routed.side === 'a' ? 'b' : 'a', 'rout');
    return;
  }
  const sides = sim.city ? (['a'] as const) : (['a', 'b'] as const);
  const side = sides.find((one) => healthOf(sim, one) < ROUT[one] * sim.total[one]);
  if (!side) return;
  sim.routed = { side, at: n };
  for (const u of sim.units) if (u.side === side && living(u)) set(u, { state: 'rout', target: null });
  notes.events.push({ kind: 'rout', side });
}

export function timeUp(sim: Sim): void {
  if (sim.over || sim.n < LONGEST[sim.city ? 'city' : 'field']) return;
  const share = (side: Side) => healthOf(sim, side, () => true) / sim.total[side];
  finish(sim, !sim.city && share('a') >= share('b') ? 'a' : 'b', 'time');
}
