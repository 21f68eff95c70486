/** Which ships there are, and who is aboard: all that the server's records tell. */

import { MathUtils } from 'three';
import { shoots } from '../../../art/war/troops/kinds.ts';
import { clamp, shortAngle } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { CELL, fwdYaw } from '../grid.ts';
import type { SeaWind, WarShip, WarUnit } from '../records.ts';
import { dressCrews } from './crews.ts';
import { lookOf } from './looks.ts';
import { dropMast } from './masts.ts';
import { popSunk } from './overlays.ts';
import { afloat, createShip, LONG_AGO, type ShipState } from './ship.ts';
import type { NavalState } from './state.ts';

/** Degrees of the grid as a yaw. */
const yawOf = (degrees: number) => shortAngle(MathUtils.degToRad(degrees));

/** Off an island a crew has gone ashore: only squads that name their ship themselves are still on it. */
function board({ ctx, aboard }: NavalState, ship: ShipState, units: readonly string[]): void {
  for (const id of ship.army) if (aboard.get(id) === ship.d.id) aboard.delete(id);
  ship.army = [...units];
  if (ctx.seaShift() === 0) for (const id of units) aboard.set(id, ship.d.id);
}

function launch({ ctx, ships }: NavalState, d: WarShip): ShipState {
  const { id, side = 'a', kind = 'warship', pirate = false } = d;
  const look = lookOf(kind, pirate, CELL, ctx.low());
  const ship = createShip({ ...d, side, kind }, ctx.isOurs({ side }), look, fwdYaw(side), 6.28 * ctx.rnd());
  ships.set(id, ship);
  return ship;
}

/**
 * Adds a ship, or takes in what is new of it. One that sinks never floats again; one of the `doomed` waits for its
 * event, and keeps a last hit point until then.
 */
function muster(n: NavalState, record: WarShip, doomed: ReadonlySet<string>): void {
  const { ctx } = n;
  const { hp, hpMax, parts, leak, burning, units, pos, heading, state } = record;
  const isNew = !n.ships.has(record.id);
  const ship = n.ships.get(record.id) ?? launch(n, record);
  set(ship.d, record);
  const waits = afloat(ship) && doomed.has(record.id);
  if (hp !== undefined) ship.hp = waits ? Math.max(1, hp) : hp;
  if (hpMax !== undefined) ship.hpMax = hpMax;
  if (parts?.sail) ship.torn = parts.sail.hp < 0.5 * parts.sail.max;
  if (parts?.mast === 'down') dropMast(n, ship);
  if (parts?.rudder) ship.rudder = parts.rudder.hp <= 0;
  if (leak !== undefined) ship.leak = leak;
  if (burning !== undefined) ship.burning = burning;
  if (units) board(n, ship, units);
  const known = ship.goal !== null;
  if (pos) {
    ship.goal = ctx.cellPos(...pos, ship.goal ?? ship.pos.clone());
    ship.goal.x += ctx.seaShift();
    ship.goalAt = ctx.now();
    if (!known) for (const at of [ship.pos, ship.last]) at.copy(ship.goal);
  }
  if (heading !== undefined) {
    ship.yawGoal = yawOf(heading);
    if (!known) ship.yaw = ship.yawGoal;
  }
  if (afloat(ship) && !waits && (ship.hp <= 0 || state === 'sunk')) {
    // Whoever comes back to a battle does not see it go down again.
    ship.sinkAt = isNew ? LONG_AGO : ctx.now();
    if (!isNew) popSunk(n, ship);
  }
}

const NOBODY: ReadonlySet<string> = new Set();

export function musterAll(n: NavalState, ships: readonly WarShip[], doomed = NOBODY): void {
  for (const ship of ships) muster(n, ship, doomed);
  // Where the host marks some as the viewer's own, those it is silent about are not.
  const all = [...n.ships.values()];
  const marked = all.some(({ d }) => d.mine);
  for (const ship of all) ship.mine = !n.ctx.spectator() && (ship.d.mine ?? (ship.ours && !marked));
}

/** Squads can name their ship before it is known. */
export function bindUnits(n: NavalState, squads: readonly WarUnit[]): void {
  const { ctx, ships, aboard, archers, bows } = n;
  for (const { id, kind, troop, side, general, ship: on, onBow } of squads) {
    if (on !== undefined) {
      aboard.set(id, on);
      const ship = ships.get(on);
      if (ship && !ship.army.includes(id)) ship.army.push(id);
      if (ship && shoots(troop) && !archers.has(id)) {
        archers.add(id);
        ship.archers++;
      }
    }
    if (kind === 'commander' && ctx.isOurs({ side }) && general?.color) dressCrews(n, general.color);
    if (onBow) bows.add(id);
  }
}

export function setWind({ wind }: NavalState, blows: SeaWind | undefined): void {
  if (blows) set(wind, { yaw: yawOf(blows.dir), force: clamp(blows.force, 0, 3) });
}
