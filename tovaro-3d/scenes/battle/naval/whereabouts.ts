/** Where ships, decks and bows are, for the battle around them. */

import { Box3, Vector3 } from 'three';
import { clamp, smooth01 } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { afloat, heave, LONG_AGO, type ShipState } from './ship.ts';
import type { NavalState } from './state.ts';

/** Both as a fraction of the ship's length. */
const BOW = 0.36;
const REACH = 0.5;
/** How far beside a hull a finger still means it. */
const NEAR = { ends: 0.4, sides: 0.5 };

export const shipOf = ({ ships, aboard }: NavalState, squad: string): ShipState | null =>
  ships.get(aboard.get(squad) ?? '') ?? null;

export const afloatShips = ({ ships }: NavalState): ShipState[] => [...ships.values()].filter(afloat);

/** Several squads share a deck: each has this part of its length. */
const ROOM = 0.3;
/** Seconds in which a squad jumps from one deck to another. */
const CROSSING = 1.1;

/** Where a squad stands on its ship, or is on its way to. */
export interface Stand {
  ship: ShipState;
  readonly at: Vector3;
  /** Where it came from, and when. */
  readonly from: Vector3;
  since: number;
}

function spotOf({ bows }: NavalState, ship: ShipState, squad: string, t: number, out: Vector3): Vector3 {
  const { pos, yaw, look } = ship;
  const ranks = ship.army.filter((id) => !bows.has(id));
  const rank = ranks.indexOf(squad);
  const ahead = rank < 0 ? 0 : (rank - (ranks.length - 1) / 2) * ROOM * look.len;
  return out.set(pos.x + Math.sin(yaw) * ahead, look.deck + heave(ship, t), pos.z + Math.cos(yaw) * ahead);
}

/** In every frame: squads ride their ships. */
export function standAboard(n: NavalState, t: number): void {
  for (const squad of n.aboard.keys()) {
    const ship = shipOf(n, squad);
    if (!ship) continue;
    let stand = n.stands.get(squad);
    if (!stand) {
      stand = { ship, at: new Vector3(), from: new Vector3(), since: LONG_AGO };
      n.stands.set(squad, stand);
    } else if (stand.ship !== ship) {
      stand.from.copy(stand.at);
      set(stand, { ship, since: t });
    }
    const { at, from, since } = stand;
    spotOf(n, ship, squad, t, at);
    if (t < since + CROSSING) at.lerpVectors(from, at, smooth01((t - since) / CROSSING));
  }
}

/** On its deck; null for squads ashore. */
export function standOf(n: NavalState, squad: string, out: Vector3): Vector3 | null {
  const ship = shipOf(n, squad);
  if (!ship) return null;
  const stand = n.stands.get(squad);
  return stand ? out.copy(stand.at) : spotOf(n, ship, squad, n.ctx.now(), out);
}

export function deckOf({ ctx, ships }: NavalState, id: string, out: Vector3): Vector3 | null {
  const ship = ships.get(id);
  return ship ? out.copy(ship.pos).setY(ship.look.deck + heave(ship, ctx.now())) : null;
}

/** How far from its middle a squad's outer soldiers stand on land. */
const SQUAD = 1.02;
/** The part of a deck's width between the rails. */
const RAILS = 0.7;

/** A squad lines up along its ship: as wide as the deck, and as long as its part of it. */
export function ontoDeck(n: NavalState, squad: string, place: Vector3): void {
  const [ship, stand] = [shipOf(n, squad), n.stands.get(squad)];
  if (!ship || !stand) return;
  const { pos, yaw, look } = ship;
  const [sin, cos, { x, z }] = [Math.sin(yaw), Math.cos(yaw), stand.at];
  const [dx, dz] = [place.x - x, place.z - z];
  // Some formations are wider.
  const share = (off: number) => clamp(off / SQUAD, -1, 1);
  const along = share(dx * sin + dz * cos) * Math.min(SQUAD, (ROOM / 2) * look.len);
  const ahead = (x - pos.x) * sin + (z - pos.z) * cos + along;
  const across = share(dx * cos - dz * sin) * Math.min(RAILS * look.beam, look.room(ahead));
  place.x = x + along * sin + across * cos;
  place.z = z + along * cos - across * sin;
}

/** Where a commander stands; null for other squads, and ashore. */
export function bowOf(n: NavalState, squad: string, out: Vector3, commander: boolean): Vector3 | null {
  const ship = commander || n.bows.has(squad) ? shipOf(n, squad) : null;
  if (!ship) return null;
  const { pos, yaw, look } = ship;
  return out
    .set(Math.sin(yaw), 0, Math.cos(yaw))
    .multiplyScalar(BOW * look.len)
    .add(pos);
}

export function shipAt(n: NavalState, { x, z }: Vector3): { id: string; mine: boolean } | null {
  let best = 1;
  let found: ShipState | null = null;
  for (const ship of afloatShips(n)) {
    const { pos, yaw, look } = ship;
    const [dx, dz, sin, cos] = [x - pos.x, z - pos.z, Math.sin(yaw), Math.cos(yaw)];
    const along = (dx * sin + dz * cos) / (look.len / 2 + NEAR.ends);
    const across = (dx * cos - dz * sin) / (look.beam + NEAR.sides);
    const away = along ** 2 + across ** 2;
    if (away >= best) continue;
    best = away;
    found = ship;
  }
  return found && { id: found.d.id, mine: found.mine };
}

const [around, size] = [new Box3(), new Vector3()];

export function bounds(n: NavalState): { c: Vector3; x: number; z: number } | null {
  const box = new Box3();
  for (const { pos, look } of afloatShips(n))
    box.union(around.setFromCenterAndSize(pos, size.setScalar(2 * REACH * look.len)));
  if (box.isEmpty()) return null;
  const { x, z } = box.getSize(size).divideScalar(2);
  return { c: box.getCenter(new Vector3()).setY(0), x, z };
}
