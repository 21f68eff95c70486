/** The deployment: dragging squads onto cells, and the layout that the server makes of it. */

import { disposeTree } from '../../../core/dispose.ts';
import { out, postUnits } from '../answers.ts';
import { sfx } from '../fight/sound.ts';
import { cellPos, fwdYaw, inField, key, rounded } from '../grid.ts';
import { blockedByBuilding, liftOf, onField, unitWorld } from '../places.ts';
import type { Cell, Side } from '../records.ts';
import { hear, redraw, type SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { ghostFor } from './ghost.ts';
import { cellAt } from './pick.ts';

/** Seconds of the hop to another cell. */
const HOP = 0.35;

/** The rows in which a side lines up. Defenders of a town also have the wall's top and all behind it. */
export function defRows({ grid }: BattleState, side: Side, y: number): boolean {
  const { terrain, wallRow, rows, deployRows } = grid;
  if (side === 'a') return y >= 0 && y < deployRows;
  const walled = (terrain === 'city' || terrain === 'pass') && wallRow >= 0;
  return y >= (walled ? wallRow : rows - deployRows);
}

/** Whether a squad of the player may be placed on a whole cell. */
export function canPlace(s: BattleState, cell: Cell): boolean {
  const { grid, battle, mySide } = s;
  if (!inField(grid, cell)) return false;
  const listed = battle?.deploy.cells;
  if (!(listed ? listed.some((one) => key(one) === key(cell)) : defRows(s, mySide, cell[1]))) return false;
  const onWall = cell[1] === grid.wallRow && grid.wallTop.has(cell[0]);
  return onWall || !blockedByBuilding(s, cell);
}

function show(s: BattleState, u: SquadState, cell: Cell | null): void {
  const { hands, root, grid } = s;
  const ghost = ghostFor(s, u.kind);
  if (hands.ghost !== ghost) {
    hands.ghost?.removeFromParent();
    hands.ghost = ghost;
    root.add(ghost);
  }
  ghost.visible = cell !== null;
  if (!cell) return;
  cellPos(grid, ...cell, ghost.position).y = 0.1 + liftOf(s, ...cell);
  ghost.rotation.y = fwdYaw(u.side);
}

/** Moves the drag to a point of the page. */
export function dragTo(s: BattleState, unitId: string, cx: number, cy: number, native: boolean): void {
  const u = s.units.get(unitId);
  if (!u?.mine || s.phase !== 'deploy') return;
  const at = cellAt(s, cx, cy);
  const whole: Cell | null = at && [Math.round(at[0]), Math.round(at[1])];
  const cell = whole && inField(s.grid, whole) ? whole : null;
  s.hands.drag = { unitId, cell, native };
  show(s, u, cell);
}

/** Ends the drag: a drop asks the server for the place, and nothing more. */
export function dragEnd(s: BattleState, drop: boolean): void {
  const { drag } = s.hands;
  dropDrag(s);
  const u = s.units.get(drag?.unitId ?? '');
  if (!drop || !drag || !u) return;
  const { cell, native } = drag;
  if (cell && canPlace(s, cell)) {
    const there = [...s.units.values()].find((one) => one !== u && onField(one) && key(rounded(one.cur)) === key(cell));
    if (there && !there.mine) return;
    out(s, { type: 'warPlace', unitId: u.id, cell, ...(there && { swapWith: there.id }) });
  } else if (!native && u.placed) out(s, { type: 'warUnplace', unitId: u.id });
}

/** Shows a squad's ghost on a cell, whatever the phase: the demo deploys with it. */
export function showDrag(s: BattleState, unitId: string, cell: Cell): void {
  const u = s.units.get(unitId);
  if (!u) return;
  s.hands.drag = { unitId, cell, native: true };
  show(s, u, cell);
}

/** Forgets the drag and takes its ghost away. */
export function dropDrag({ hands }: BattleState): void {
  hands.drag = null;
  hands.ghost?.removeFromParent();
  hands.ghost = null;
}

/** They are made of the tier's models: a change of tier forgets them. */
export function disposeGhosts(s: BattleState): void {
  dropDrag(s);
  for (const ghost of s.ghosts.values()) disposeTree(ghost);
  s.ghosts.clear();
}

/** Tells whether the squad was anywhere else. */
function put(s: BattleState, u: SquadState, pos: Cell | null): boolean {
  hear(u, { pos });
  if (!pos) {
    const was = u.placed;
    u.placed = false;
    return was;
  }
  if (u.placed && key(rounded(u.to)) === key(pos)) return false;
  const t = s.clock.now;
  const hops = u.placed;
  u.hopFrom = hops ? u.cur.clone() : null;
  for (const end of hops ? [u.from, u.to] : [u.from, u.to, u.cur]) end.set(...pos);
  redraw(u, { placed: true, gone: false, t0: t, dur: hops ? HOP : 0.001 });
  if (hops) return true;
  u.shown = null;
  const at = unitWorld(s, u);
  at.y += 0.2;
  s.fx.dust(at, 4, t);
  sfx(s, 'war_place', at, 0.6);
  return true;
}

/** Puts the squads where the server says. The same layout may come again and again. */
export function applyDeploy(s: BattleState, layout: readonly { id: string; pos: Cell | null }[]): void {
  let changed = false;
  for (const { id, pos } of layout) {
    const u = s.units.get(id);
    if (u && put(s, u, pos)) changed = true;
  }
  if (changed) postUnits(s);
}
