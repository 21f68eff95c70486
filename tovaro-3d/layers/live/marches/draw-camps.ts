/** Draws what stands outside the city: armies in their camps, rebels around their fires, and those who run. */

import { isEngine } from '../../../art/war/engines/kinds.ts';
import { isMounted, type Mount, SOLDIERS, type SoldierKind } from '../../../art/war/troops/kinds.ts';
import { clamp, type Point, type Pose } from '../../../core/motion.ts';
import { signed } from '../../../model/pick-tile.ts';
import { T } from '../../../services/text/text.ts';
import { HOLD_PLATE } from '../hold-plate.ts';
import { armyHash } from './columns.ts';
import { putGeneral } from './draw-column.ts';
import { soldiersOf } from './formation.ts';
import { dryReach, dryTurn, dryWays } from './ground.ts';
import type { MarchKit } from './kit.ts';
import { burn, hoist, put, putSoldier, SIZE, sizeOf, tappable } from './place.ts';
import { NAME_PLATE, NOTE, nameWords } from './plates.ts';
import type { FieldArmy } from './records.ts';
import { beside } from './track.ts';
import { type Camp, ROUT_MS, rebelsOf } from './wild.ts';

const TENT = [1.4, 1.2, 1.7] as const;
const CREAM = 0xf0e4c8;

/** How far a soldier of size 1 reaches ahead and behind. */
const REACH: Readonly<Record<Mount, number>> = { foot: 0.5, horse: 1.2, elephant: 1.8 };
const reachOf = (troop: SoldierKind) => sizeOf(troop) * REACH[SOLDIERS[troop].on];
/** How far from its fire a field army stands. */
const AWAY: Readonly<Record<Mount, number>> = { foot: 1.9, horse: 2.4, elephant: 2.8 };
/** What a tent of size 1 takes up from its middle, with the step that one keeps from it. */
const TENT_REACH = 1.1;
/** What needs to be free around a field army. */
export const FIELD_ROOM = 5;

const turnOf = (id: string, k: number) => 2 * Math.PI * armyHash(id, k);

/** The middle of a camp, turned so that its tents stand on dry ground. */
function middleOf({ routes }: MarchKit, { x, y }: Point, yaw: number, tentsOf: (middle: Pose) => Pose[]): Pose {
  const turned = (turn: number): Pose => ({ x: x + 0.5, z: y + 0.5, yaw: yaw + turn });
  return turned(routes.tileAt ? dryTurn(routes.tileAt, (turn) => tentsOf(turned(turn))) : 0);
}

function drawFieldArmy(kit: MarchKit, army: FieldArmy, named: boolean): void {
  const { id, kind, level, leader } = army;
  const troop = SOLDIERS[army.troop].arm;
  const away = AWAY[SOLDIERS[troop].on];
  const behind = away + reachOf(troop) + TENT_REACH;
  const tentOf = (middle: Pose) => beside(middle, -behind, 0.8, 0.4);
  /** In an arc behind the fire, which they look at. */
  const seatAt = (middle: Pose, share: number) =>
    beside({ ...middle, yaw: middle.yaw + Math.PI + 2.6 * (share - 0.5) }, away, 0, Math.PI);
  const centre = middleOf(kit, army, turnOf(id, 3), (middle) => [
    tentOf(middle),
    beside(middle, 1.4, 0),
    ...[0, 0.25, 0.5, 0.75, 1].map((share) => seatAt(middle, share)),
  ]);
  const seed = centre.yaw;
  burn(kit, centre);
  put(kit, kit.models.prop('tent'), tentOf(centre), { scale: 1, team: CREAM, bulk: TENT });
  const head = beside(centre, 1.4, 0);
  const missing = kit.models.missing();
  let seat = 0;
  // Whose pet is on the road with another army has a soldier hold the flag.
  if (!army.led || kit.leading.has(leader)) putSoldier(kit, 'infantry', level, head, { army, seed });
  else {
    seat = putGeneral(kit, army, head, { seed });
    if (missing === kit.models.missing()) kit.generals.set(`field ${id}`, { x: head.x, z: head.z, seat });
  }
  const isThere = missing === kit.models.missing();
  hoist(kit, army, beside(head, 0, -0.7), { seed });
  if (isEngine(kind)) {
    const engine = kit.models.engine(kind, level, false);
    put(kit, engine, beside(centre, -2.4, -2.9, 1.2), { scale: 0.85 * SIZE, army, bulk: [1.3, 1.8, 2.4] });
  }
  const count = soldiersOf(army, 2, kit.low ? 4 : 7, 5);
  for (let i = 0; i < count; i++) {
    const at = seatAt(centre, count > 1 ? i / (count - 1) : 0.5);
    putSoldier(kit, troop, level, at, { army, seed: turnOf(id, i) });
    tappable(kit, id, 'field', at, 0.9);
  }
  tappable(kit, id, 'field', head, 0.9);
  tappable(kit, id, 'field', centre, 0.5);
  if (!named || !isThere) return;
  kit.labels.show(NAME_PLATE, nameWords(army), head.x, 2 + seat, head.z, { of: signed('field', id, head) });
}

/** How large a camp's rebels and its tents are, and how far from the fire they stand. */
function plan({ level, units }: Camp) {
  const troops: SoldierKind[] = ['infantry', ...units.map(({ kind }) => kind)];
  const grown = 0.95 + 0.04 * level;
  const tent = 0.9 + 0.05 * level;
  const ringOf = (troop: SoldierKind) => 1.5 + 0.12 * level + (isMounted(troop) ? 0.6 : 0);
  const ring = Math.max(...troops.map((troop) => ringOf(troop) + grown * reachOf(troop)));
  return { grown, ringOf, tent, tents: ring + TENT_REACH * tent };
}

/** What needs to be free around a camp. */
export function roomOf(camp: Camp): number {
  const { tent, tents } = plan(camp);
  return Math.ceil(tents + tent);
}

/** A camp, or what is left of it some seconds after its rout began. */
function drawCamp(kit: MarchKit, camp: Camp, routed = 0): void {
  const { id, level, fighting } = camp;
  const strong = level >= 7;
  const { grown, ringOf, tent, tents } = plan(camp);
  const count = 1 + Number(level >= 4) + Number(level >= 8);
  // Behind those around the fire, and open towards it.
  const tentsOf = (middle: Pose) =>
    Array.from({ length: count }, (_, i) => beside({ ...middle, yaw: middle.yaw + 2.2 + 1.3 * i }, tents, 0, Math.PI));
  const centre = middleOf(kit, camp, turnOf(id, 5), tentsOf);
  const seed = centre.yaw;
  if (routed <= 0.25) {
    burn(kit, centre);
    for (const at of tentsOf(centre))
      put(kit, kit.models.prop('tent'), at, { scale: tent, team: strong ? 0x7a4632 : 0xb08a58, bulk: TENT });
  }
  const rebels = rebelsOf(camp, kit.low ? 6 : 12);
  const tileAt = kit.routes.tileAt ?? (() => ' ');
  const left = routed > 0 ? Math.max(0.01, 1 - (routed - 1.2) / 0.6) : 1;
  const missing = kit.models.missing();
  const placeAt = (way: number, away: number) => beside({ ...centre, yaw: seed + way }, away, 0);
  const widest = Math.max(...rebels.map(ringOf));
  const ways = dryWays(tileAt, rebels.length, (way) => placeAt(way, widest));
  for (const [i, troop] of rebels.entries()) {
    const [run, ring] = [4.5 * routed, ringOf(troop)];
    const place = (away: number) => placeAt(ways[i]!, away);
    const at = place(dryReach(tileAt, ring, ring + run, place));
    const scale = sizeOf(troop) * grown * Math.min(1, left);
    const walked = routed > 0 ? run : null;
    // Gold armour would make royal guards of them.
    putSoldier(kit, troop, strong ? 2 : 1, at, {
      scale,
      walked,
      team: strong ? 0x3a1a14 : 0x8a2a1a,
      seed: turnOf(id, i) + (fighting ? (3 * kit.now) / 1000 : 0),
    });
    if (routed === 0) tappable(kit, id, 'wild', at, 0.9);
  }
  if (routed === 0) tappable(kit, id, 'wild', centre, 0.6);
  // No plate hangs over an empty clearing.
  const late = kit.models.missing() - missing;
  if (late > 0 && late === rebels.length) return;
  const top = 2.5 + 0.08 * level;
  if (routed > 0) {
    const look = { scale: 0.9 + 0.03 * level, opacity: Math.max(0, 1 - (1000 * routed) / ROUT_MS) };
    kit.labels.show(NOTE, { text: T('溃散！'), ground: '#7a6a5a' }, centre.x, top, centre.z, look);
    return;
  }
  const words = { level, band: clamp(Math.floor((level - 1) / 2.5), 0, 3), holder: T('叛军'), battle: fighting };
  const look = { scale: 0.9 + 0.015 * level, of: signed('wild', id, centre) };
  kit.labels.show(HOLD_PLATE, words, centre.x, top, centre.z, look);
}

export function drawCamps(kit: MarchKit, x: number, z: number, radius: number, plates: number): void {
  const near = (spot: { x: number; y: number }) =>
    Math.abs(spot.x + 0.5 - x) < radius + 6 && Math.abs(spot.y + 0.5 - z) < radius + 6;
  const away = (spot: Point) => Math.hypot(spot.x + 0.5 - x, spot.y + 0.5 - z);
  /** The player's own first, then the nearest. */
  const first = <T extends Point & { mine: boolean }>(camps: readonly T[], most: number): T[] =>
    camps
      .filter(near)
      .sort((a, b) => Number(b.mine) - Number(a.mine) || away(a) - away(b))
      .slice(0, most);
  const most = { low: 6, medium: 12, high: 20 }[kit.quality];
  for (const [i, army] of first(kit.field, most).entries()) drawFieldArmy(kit, army, i < plates);
  for (const camp of first(kit.wild.camps, kit.low ? 6 : 12)) drawCamp(kit, camp);
  kit.wild.routs = kit.wild.routs.filter((rout) => {
    const age = kit.now - (rout.since ??= kit.now);
    const runs = age >= 0 && age <= ROUT_MS;
    if (runs) drawCamp(kit, rout.camp, Math.max(0.001, age / 1000));
    return runs;
  });
  for (const { name, x: at, y } of kit.fighting.filter(near)) {
    const text = ['⚔', name && `${name} ·`, T('交战中')].filter(Boolean).join(' ');
    kit.labels.show(NOTE, { text, ground: '#b0302a' }, at + 0.5, 3, y + 0.5, { scale: 0.95 });
  }
}
