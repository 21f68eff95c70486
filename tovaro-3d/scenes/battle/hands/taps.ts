/** What a tap on the field means: a report to the host, and an order for the selected squad. */

import { set } from '../../../core/set.ts';
import type { WarTapTarget } from '../../../messages.ts';
import { out } from '../answers.ts';
import { buildingAtCell, inCommand, isOurs, unitAtCell } from '../places.ts';
import type { Cell } from '../records.ts';
import type { BuildingState, SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { order } from './orders.ts';
import { metAt, shipNamedAt, shipUnder } from './pick.ts';
import { canGo, select, selectShip } from './selection.ts';

/** Near enough to mean the target and not the ground beside it, or an own squad and not the enemy behind it. */
const [CLEARLY, EXACTLY] = [0.6, 0.35];

type Ship = ReturnType<typeof shipUnder>;

/** A walk to the cell, or an attack. */
type Meaning = { attack: null } | { attack: string; chase: boolean };

/** A tap at a point of the page. Whoever skips the opening shot means nothing that is seen in it. */
export function warTapAt(s: BattleState, cx: number, cy: number): void {
  const { cam } = s;
  if (cam.shot?.kind === 'open') {
    cam.shot = null;
    return;
  }
  const named = shipNamedAt(s, cx, cy);
  const { at, squad } = (named ? { at: named.at, squad: unitAtCell(s, named.at) } : metAt(s, cx, cy)) ?? {};
  if (at && s.battle) tap(s, at, squad ?? null, named ?? shipUnder(s, cx, cy));
}

/** Whoever is tapped comes into the picture, and at sea keeps the camera. */
function lookAt({ cam, grid }: BattleState, squad: SquadState | null): void {
  cam.focus = squad?.id ?? null;
  if (!squad) return;
  cam.slid = false;
  if (grid.terrain === 'sea') set(cam, { touched: true, pano: false });
}

function tap(s: BattleState, at: Cell, squad: SquadState | null, under: Ship): void {
  const { battle } = s;
  const cell: Cell = [Math.round(at[0]), Math.round(at[1])];
  const building = squad ? null : buildingAtCell(s, at);
  const own = squad?.mine === true;
  const { selected } = s.hands;
  const fighter = inCommand(s) && s.phase === 'battle' ? s.units.get(selected ?? '') : undefined;
  const meaning = fighter && meant(s, fighter, at, cell, squad ?? building, squad !== null);
  // The picture stays with whom the player leads, until a tap selects another squad, or nobody.
  if (!meaning && (own || !squad || !fighter)) lookAt(s, squad);
  tell(s, at, cell, squad, building, under);
  // The host may answer with another battle.
  if (s.battle !== battle || !inCommand(s)) return;
  if (fighter && meaning) command(s, fighter, cell, meaning);
  else if (own) select(s, s.phase === 'battle' && squad.id === selected ? null : squad.id);
  else if (!squad && selected && s.phase === 'battle') select(s, null);
}

/** Tells the host what was tapped. At sea a ship is meant, and an own one is selected. */
function tell(
  s: BattleState,
  at: Cell,
  cell: Cell,
  squad: SquadState | null,
  building: BuildingState | null,
  under: Ship,
): void {
  const hit = squad ?? building;
  const target: WarTapTarget = hit
    ? { kind: squad ? 'unit' : 'building', id: hit.id, cell, side: hit.side }
    : { kind: 'cell', cell };
  const { naval, hands, grid } = s;
  if (!naval) {
    out(s, { type: 'warTap', target });
    return;
  }
  const aboard = squad && naval.shipOf(squad.id);
  const ship = under ?? (aboard && { id: aboard.d.id, mine: aboard.mine });
  const [x, y] = at;
  const outside = x < -0.5 || y < -0.5 || x > grid.cols - 0.5 || y > grid.rows - 0.5;
  if (ship?.mine && inCommand(s)) selectShip(s, ship.id);
  else if (!ship && outside) selectShip(s, null);
  hands.tapped = ship?.id ?? null;
  out(s, {
    type: 'warTap',
    kind: ship ? 'ship' : 'sea',
    cell: at.map((one) => Math.round(10 * one) / 10),
    shipId: ship?.id ?? null,
    mine: ship?.mine ?? null,
    selectedShip: hands.ship,
    target,
  });
}

/** How far a target of the selected squad is from the finger. */
function distance({ units, builds }: BattleState, id: string, [x, y]: Cell): number {
  const u = units.get(id);
  if (u) return Math.hypot(u.cur.x - x, u.cur.y - y);
  const b = builds.get(id);
  if (!b) return Number.POSITIVE_INFINITY;
  const [left, row] = b.record.pos;
  return Math.hypot(Math.max(left - x, 0, x - (left + b.w - 1)), row - y);
}

/** The order that the tap means for the selected squad, if it means one. */
function meant(
  s: BattleState,
  fighter: SquadState,
  at: Cell,
  cell: Cell,
  hit: SquadState | BuildingState | null,
  onSquad: boolean,
): Meaning | null {
  const { targets } = s.hands;
  // What shows there is meant before what is near it. Where a building has stood, one can go.
  const shown: Meaning | null =
    hit && hit.side !== fighter.side && (onSquad || !canGo(s, cell))
      ? { attack: hit.id, chase: !targets.has(hit.id) }
      : null;
  // But a ladder leans against the wall, whoever stands on it.
  if (shown && fighter.kind !== 'ladder') return shown;
  let nearest: string | null = null;
  let least = 1;
  for (const id of targets) {
    const away = distance(s, id, at);
    if (away >= least) continue;
    least = away;
    nearest = id;
  }
  const own = onSquad && hit !== null && isOurs(s, hit) && distance(s, hit.id, at) <= EXACTLY;
  if (nearest && least < CLEARLY && !own) return { attack: nearest, chase: false };
  if (!onSquad && canGo(s, cell)) return { attack: null };
  return nearest && !own ? { attack: nearest, chase: false } : shown;
}

function command(s: BattleState, fighter: SquadState, cell: Cell, meaning: Meaning): void {
  const { hands, clock } = s;
  const { id: unitId } = fighter;
  const { attack } = meaning;
  out(s, attack === null ? { type: 'warMove', unitId, cell } : { type: 'warAttack', unitId, targetId: attack });
  hands.mark = { cell, t: clock.now, uid: unitId, attack, chase: attack !== null && meaning.chase };
  order(s, [fighter], attack === null ? 'move' : 'attack', attack === null ? cell : null, attack);
}
