/** Where squads, buildings and ships are, in the field's own places, and how high. */

import { Vector3 } from 'three';
import { clamp } from '../../core/motion.ts';
import { CELL, cellPos } from './grid.ts';
import type { Cell, Side } from './records.ts';
import type { BuildingState, SquadState } from './squad.ts';
import type { BattleState } from './state.ts';

/**
 * Of the viewer's side: decides colours, words, crews and victory. Whom the viewer leads is `mine` of a squad or ship:
 * friends fight on the same side.
 */
export const isOurs = (s: BattleState, one: { side: Side }): boolean => one.side === s.mySide;

/** Whether the viewer has anybody to lead: spectators do not, nor does anybody once a battle is over. */
export const inCommand = ({ spectator, steps, battle }: BattleState): boolean =>
  !spectator && !steps.over && !battle?.finished;

/** Those who can be met on the field. */
export const onField = (u: SquadState): boolean => u.placed && !u.gone && !u.dead;

/** Those who are on their way out of the battle. A pet that fights alone is called back like one that is wounded. */
export const withdraws = ({ leaving, kind, hurtAt }: SquadState): boolean =>
  leaving || (kind === 'commander' && hurtAt !== null);

/** Whom the viewer can lead. While squads are placed, also those that wait; those who run hear nobody. */
export const selectable = ({ phase }: BattleState, u: SquadState): boolean =>
  u.mine && !u.dead && !u.gone && u.state !== 'rout' && !withdraws(u) && (u.placed || phase === 'deploy');

/** Where a squad is drawn, on the ground or over it. */
export function unitWorld(s: BattleState, u: SquadState, to = new Vector3()): Vector3 {
  if (s.naval?.stand(u.id, to)) return to.setY(0);
  const { x, y } = u.shown ?? u.cur;
  return cellPos(s.grid, x, y, to);
}

/** Where a squad, building or ship is drawn, by its id. */
export function posOf(s: BattleState, id: string | null | undefined, to = new Vector3()): Vector3 | null {
  if (!id) return null;
  const squad = s.units.get(id);
  if (squad) return unitWorld(s, squad, to);
  const place = s.builds.get(id)?.pos ?? s.naval?.shipLocal(id);
  return place ? to.copy(place) : null;
}

/** How high a squad stands on the wall under a cell. */
export function liftOf({ grid }: BattleState, x: number, y: number): number {
  const away = Math.abs(y - grid.wallRow);
  if (away > 0.75 || grid.wallTop.size === 0) return 0;
  return (grid.wallTop.get(Math.round(x)) ?? 0) * clamp((0.75 - away) / 0.35, 0, 1);
}

const JUMP = 0.9;
const deck = new Vector3();

/** How high a squad stands, also on a deck or on its way to one. */
export function liftU(s: BattleState, u: SquadState): number {
  if (u.machine) return 0;
  const wall = liftOf(s, u.cur.x, u.cur.y);
  if (!s.naval) return wall;
  const jumped = (s.clock.now - u.jumpAt) / JUMP;
  const jump = jumped >= 0 && jumped < 1 ? 2.2 * Math.sin(Math.PI * jumped) : 0;
  return wall + (s.naval.stand(u.id, deck)?.y ?? 0) + jump;
}

/** Where a squad's feet are drawn, or those of its pet. */
export function petWorld(s: BattleState, u: SquadState, to = new Vector3()): Vector3 {
  if (u.petAt && u.general && u.general.slot >= 0) return to.copy(u.petAt);
  return unitWorld(s, u, to).setY(liftU(s, u));
}

const [finger, place] = [new Vector3(), new Vector3()];

/** The squad whose place is nearest to a cell, if it is nearer than `reach` cells. Those aboard are where their ship is. */
export function unitAtCell(s: BattleState, [x, y]: Cell, reach = 0.7): SquadState | null {
  let found: SquadState | null = null;
  let least = reach;
  cellPos(s.grid, x, y, finger);
  for (const u of s.units.values()) {
    if (!onField(u)) continue;
    const away = s.naval?.shipOf(u.id)
      ? unitWorld(s, u, place).distanceTo(finger) / CELL
      : Math.hypot(u.cur.x - x, u.cur.y - y);
    if (away >= least) continue;
    least = away;
    found = u;
  }
  return found;
}

/** The building under a cell with fractions. */
export function buildingAtCell(s: BattleState, [x, y]: Cell): BuildingState | null {
  for (const b of s.builds.values()) {
    const [left, row] = b.record.pos;
    if (Math.abs(row - y) < 0.6 && x > left - 0.5 && x < left + b.w - 0.5) return b;
  }
  return null;
}

const BLOCKING = ['arrow_tower', 'battery', 'palisade', 'wall', 'gate'];

/** Whether nobody gets past such a building while it stands. */
export const blocks = (kind: string): boolean => BLOCKING.includes(kind);

/** Whether a defence that still stands takes up a cell. */
export function blockedByBuilding(s: BattleState, [x, y]: Cell): boolean {
  for (const { kind, look, record, w } of s.builds.values()) {
    const [left, row] = record.pos;
    if (look !== 'broken' && blocks(kind) && Math.round(row) === y && x >= left && x < left + w) return true;
  }
  return false;
}

/** True once per interval for each key, a little earlier or later each time. */
export function every(s: BattleState, key: string, t: number, seconds: number): boolean {
  if (t < (s.pace.get(key) ?? 0)) return false;
  s.pace.set(key, t + seconds * (0.7 + 0.6 * s.rnd()));
  return true;
}
