/** Orders by hand: they play at once, until the server's word counts again. */

import { set } from '../../../core/set.ts';
import { T } from '../../../services/text/text.ts';
import { postUnits } from '../answers.ts';
import { cheb, rounded } from '../grid.ts';
import { inCommand, selectable } from '../places.ts';
import type { Cell } from '../records.ts';
import { abilities } from '../rules.ts';
import { floatText } from '../screen/floats.ts';
import { redraw, type SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { computeSel } from './selection.ts';

/** Steps after which it does, also when the server has said nothing since. */
const TRUST = 1.6;

/** "hold", "stop", "manual", "move" (to a cell), "attack" (a squad or building) or "auto". */
export function order(
  s: BattleState,
  squads: readonly SquadState[],
  kind: string,
  cell: Cell | null = null,
  targetId: string | null = null,
): void {
  if (!inCommand(s) || s.phase !== 'battle') return;
  const able = squads.filter((u) => selectable(s, u));
  if (able.length === 0) return;
  for (const u of able) obey(s, u, kind, cell, targetId);
  if (able.some(({ id }) => id === s.hands.selected)) computeSel(s);
  postUnits(s);
}

function obey(s: BattleState, u: SquadState, kind: string, cell: Cell | null, targetId: string | null): void {
  const ends = kind === 'stop' || kind === 'manual';
  u.ordered = { until: s.clock.now + (TRUST * s.stepMs) / 1000, kind: ends ? 'hold' : kind };
  if (ends || kind === 'hold') halt(s, u, kind === 'stop');
  else if (kind === 'move' && cell) {
    set(u, { stance: 'move', goal: cell, target: null, manual: true });
    walkToward(s, u, ...cell);
  } else if (kind === 'attack' && targetId) {
    set(u, { stance: 'attack', goal: null, target: targetId, manual: true });
    const at = targetCell(s, targetId);
    if (at && cheb(rounded(u.cur), [Math.round(at[0]), Math.round(at[1])]) > abilities(u).range)
      walkToward(s, u, ...at);
  } else if (kind === 'auto') set(u, { stance: 'auto', goal: null, manual: false });
}

function halt(s: BattleState, u: SquadState, stop: boolean): void {
  for (const end of [u.from, u.to]) end.copy(u.cur);
  redraw(u, { t0: s.clock.now, dur: 0.001, hopFrom: null });
  if (u.state === 'move') u.state = 'idle';
  if (stop) u.target = null;
  set(u, { stance: 'hold', goal: null, manual: true });
  floatText(s, u, T('待命'), { colour: '#ffe8a0', small: true });
  if (s.hands.mark?.uid === u.id) s.hands.mark = null;
}

/** Where a squad stands, or the middle of a building. */
function targetCell(s: BattleState, id: string): Cell | null {
  const u = s.units.get(id);
  if (u) return [u.cur.x, u.cur.y];
  const b = s.builds.get(id);
  return b ? [b.record.pos[0] + (b.w - 1) / 2, b.record.pos[1]] : null;
}

/** Starts this step's walk towards a cell, straight ahead and at the squad's own speed. */
function walkToward(s: BattleState, u: SquadState, x: number, y: number): void {
  const way = Math.hypot(x - u.cur.x, y - u.cur.y);
  if (way < 0.05) return;
  const speed = Math.max(0.5, abilities(u).speed);
  const walked = Math.min(way, speed);
  u.from.copy(u.cur);
  u.to.set(u.cur.x + ((x - u.cur.x) * walked) / way, u.cur.y + ((y - u.cur.y) * walked) / way);
  u.t0 = s.clock.now;
  u.dur = ((s.stepMs / 1000) * walked) / speed;
  u.hopFrom = null;
  redraw(u);
  if (u.state !== 'fight' && u.state !== 'shoot') u.state = 'move';
}

/** How far a halted squad lets itself be moved, and how much farther from its goal one that walks. */
const [NUDGE, DETOUR] = [0.3, 0.2];

/**
 * Whether the server's place of a squad counts already. For a moment after an order it may still play the older one:
 * the squad then stays, or walks on.
 */
export function believes(s: BattleState, u: SquadState, [x, y]: Cell): boolean {
  const { ordered, cur, goal } = u;
  if (!ordered) return true;
  if (ordered.kind === 'hold' && Math.hypot(x - cur.x, y - cur.y) > NUDGE) return false;
  if (ordered.kind === 'move' && goal) {
    const from = (px: number, py: number) => Math.hypot(goal[0] - px, goal[1] - py);
    if (from(x, y) > from(cur.x, cur.y) + DETOUR) {
      walkToward(s, u, ...goal);
      return false;
    }
  }
  ordered.kind = 'heard';
  return true;
}
