/** What happens to ships in a step. */

import { clamp } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { fewer } from '../context.ts';
import type { WarEvent } from '../records.ts';
import type { NavalAction } from './api.ts';
import { beside, guns } from './gunnery.ts';
import { dropMast } from './masts.ts';
import { popDamage, popSunk } from './overlays.ts';
import { afloat, type ShipState } from './ship.ts';
import type { NavalState } from './state.ts';

/** Seconds until the balls of a broadside land, and with them their damage. */
const FLIGHT = 0.5;
const BROADSIDE = 3;
/** So many guns of a ship fire at once. */
const MOST_GUNS = { low: 6, other: 13 };

const SPRAY = { col: 0xe0f4ff, speed: 2.6, up: 3, life: 0.6, size: 0.2 };
const SPLASH = { col: 0xe0f4ff, speed: 2.2, up: 3.2, life: 0.7, size: 0.2 };
const FOAM = { col: 0xe0f4ff, life: 0.6, alpha: 0.7 };

/** Hit points that the server tells are its own affair: events only count where it is silent. */
function book(ship: ShipState, damage: number): void {
  if (ship.d.hp === undefined) ship.hp = Math.max(0, ship.hp - damage);
}

function strike(n: NavalState, ship: ShipState, { cause, dmg }: WarEvent, t: number): NavalAction | null {
  book(ship, dmg);
  popDamage(n, ship, dmg, cause === 'cannon' ? FLIGHT : 0);
  if (cause === 'fire') ship.burning = true;
  // Balls show their own hits.
  if (cause === 'fire' || cause === 'cannon') return null;
  const { ctx } = n;
  const [fx, vfx, rams] = [ctx.fx(), ctx.vfx(), cause === 'ram'];
  const { len } = ship.look;
  ship.hitAt = t;
  const at = beside(ship, 0.5 * (ctx.rnd() - 0.5) * len, 0.3 * (ctx.rnd() - 0.5) * len, 0.7);
  fx.debris(at, fewer(n, 6, 12), t, 0.9);
  vfx.burst({ ...at, y: 0.1 }, fewer(n, 4, 9), SPRAY);
  vfx.ring(at.setY(0.05), 1.2, { col: 0xffffff, life: 0.5, alpha: 0.5 });
  if (rams) vfx.ring({ ...ship.pos, y: 0.08 }, 2.4, FOAM);
  return rams ? { shake: 0.18 } : null;
}

function overboard(n: NavalState, ship: ShipState, { unit, lost }: WarEvent): NavalAction | null {
  const { ctx } = n;
  const side = ctx.rnd() < 0.5 ? -1 : 1;
  const at = beside(ship, 1.5 * (ctx.rnd() - 0.5), side * (ship.look.beam + 0.3), 0.05);
  ctx.vfx().burst(at, fewer(n, 5, 10), SPLASH);
  ctx.vfx().ring(at, 1, { col: 0xffffff, life: 0.6, alpha: 0.6 });
  return unit === undefined ? null : { overboard: { unit, lost } };
}

/** Squads go over to another ship, which takes them along from now on. */
function board(n: NavalState, from: ShipState, to: ShipState, unit: string | undefined): NavalAction {
  const units = unit === undefined ? [...from.army] : [unit];
  for (const id of units) n.aboard.set(id, to.d.id);
  from.army = from.army.filter((id) => !units.includes(id));
  to.army = [...new Set([...to.army, ...units])];
  n.ctx.vfx().ring({ ...to.pos, y: to.look.deck + 0.05 }, 2, { col: 0xfff0c0, life: 0.5, alpha: 0.5 });
  return { board: { units } };
}

function volley(from: ShipState, to: ShipState, event: WarEvent, t: number): NavalAction {
  from.volleyAt = t;
  // Whoever shoots is seen: without squads of archers a pair of the crew does.
  from.archers = Math.max(1, from.archers);
  const named = (id: string | undefined, army: readonly string[]) => (id === undefined ? [...army] : [id]);
  return { volley: { from: named(event.from, from.army), to: named(event.to, to.army) } };
}

function broadside(n: NavalState, ship: ShipState, target: ShipState, event: WarEvent): NavalAction {
  const count = Math.round(clamp(event.guns ?? BROADSIDE, 1, fewer(n, MOST_GUNS.low, MOST_GUNS.other)));
  const hits = clamp(event.hits ?? Math.ceil(count / 2), 0, count);
  return { broadside: { ship: ship.d.id, target: target.d.id, guns: count, hits } };
}

/** What happens between two ships. */
function between(n: NavalState, event: WarEvent, t: number): NavalAction | null {
  const { kind, ship, from, target, to, unit } = event;
  const boards = kind === 'board';
  const one = n.ships.get((boards ? from : ship) ?? '');
  const other = n.ships.get((boards ? to : target) ?? '');
  if (!one || !other) return null;
  if (boards) return board(n, one, other, unit);
  if (kind === 'volley') return volley(one, other, event, t);
  guns(n, one.d.id, other.pos, 0, t);
  return kind === 'broadside' ? broadside(n, one, other, event) : null;
}

/** Plays one event; what it needs of the battle comes back. */
export function playEvent(n: NavalState, event: WarEvent, t: number): NavalAction | null {
  const { kind, start, dmg } = event;
  if (['broadside', 'broadsideAim', 'board', 'volley'].includes(kind)) return between(n, event, t);
  const ship = n.ships.get(event.ship ?? '');
  if (!ship) return null;
  if (kind === 'shipHit') return strike(n, ship, event, t);
  if (kind === 'overboard') return overboard(n, ship, event);
  if (kind === 'mastDown') dropMast(n, ship);
  else if (kind === 'sailTorn') ship.torn = true;
  else if (kind === 'leak') ship.leak = true;
  else if (kind === 'rudderBroken') {
    ship.rudder = true;
    n.ctx.fx().debris(beside(ship, -0.48 * ship.look.len, 0, 0.4), 6, t, 0.7);
  } else if (kind === 'fire') {
    // Fire that does damage burns.
    ship.burning = start || dmg > 0;
    book(ship, dmg);
  } else if (kind === 'shipSunk' && afloat(ship)) {
    set(ship, { sinkAt: t, hp: 0 });
    popSunk(n, ship);
  }
  return null;
}
