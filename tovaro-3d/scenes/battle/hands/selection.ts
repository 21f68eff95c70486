/** One own squad at a time is under the player's finger. */

import { out, postUnits } from '../answers.ts';
import { cheb, chebTo, inField, key, rounded } from '../grid.ts';
import { blockedByBuilding, inCommand, onField, selectable } from '../places.ts';
import type { Cell } from '../records.ts';
import { abilities } from '../rules.ts';
import { drawTip } from '../screen/hud.ts';
import type { BattleState } from '../state.ts';

/** Selects an own squad that can be led, else none. The host is not told of what it asked for itself. */
export function select(s: BattleState, id: string | null, fromNative = false): void {
  const squad = s.units.get(id ?? '');
  s.hands.selected = squad && selectable(s, squad) && inCommand(s) ? squad.id : null;
  computeSel(s);
  postUnits(s);
  if (!fromNative) out(s, { type: 'warSelect', unitId: s.hands.selected });
  drawTip(s);
}

/** Selects an own ship, and the camera stays with it until the player wants the whole fleet. */
export function selectShip({ hands, cam, grid }: BattleState, id: string | null): void {
  hands.ship = id;
  // Off an island the camera stays with the squads.
  cam.ship = grid.terrain === 'sea' ? id : null;
}

/** In every frame: whoever has fallen, runs, leaves or sinks is let go, or the next tap would be an order for them. */
export function letGo(s: BattleState): void {
  const { ship } = s.hands;
  if (ship !== null && !s.naval?.alive(ship)) selectShip(s, null);
  const squad = s.units.get(s.hands.selected ?? '');
  if (squad && !selectable(s, squad)) select(s, null);
}

/** Whether a squad could stand there as far as the field goes. */
export const canGo = (s: BattleState, cell: Cell): boolean => inField(s.grid, cell) && !blockedByBuilding(s, cell);

/** Finds the cells that the selected squad can reach, and whom it can hit from where it will stand. */
export function computeSel(s: BattleState): void {
  const { hands, units, builds, naval, phase } = s;
  const { reach, targets } = hands;
  reach.clear();
  targets.clear();
  const squad = units.get(hands.selected ?? '');
  if (!squad || squad.gone || squad.dead || phase !== 'battle' || naval?.shipOf(squad.id)) return;

  const { speed, range, minRange } = abilities(squad);
  const far = Math.floor(speed);
  const at = rounded(squad.to);
  const others = [...units.values()].filter((u) => u !== squad && onField(u));
  const taken = new Set(others.map(({ to }) => key(rounded(to))));
  for (let dy = -far; dy <= far; dy++)
    for (let dx = -far; dx <= far; dx++) {
      const cell: Cell = [at[0] + dx, at[1] + dy];
      if ((dx || dy) && !taken.has(key(cell)) && canGo(s, cell)) reach.add(key(cell));
    }

  const inRange = (away: number, most = range) => away >= minRange && away <= most;
  for (const { id, side, to } of others) if (side !== squad.side && inRange(cheb(at, rounded(to)))) targets.add(id);
  for (const b of builds.values()) {
    if (b.side === squad.side || b.look === 'broken') continue;
    // Ladders lean against walls, and do nothing else.
    if (squad.kind === 'ladder' && b.kind !== 'wall') continue;
    if (inRange(chebTo(at, b), squad.kind === 'ladder' ? 1 : range)) targets.add(b.id);
  }
}
