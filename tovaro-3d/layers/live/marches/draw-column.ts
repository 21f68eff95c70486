/** Draws a whole column: its general with the flag, its soldiers and engines, its wounded and its loot. */

import { rideIdOf } from '../../../art/pets/rides/rides.ts';
import { isPet, rideFor } from '../../../art/pets/templates.ts';
import { type EngineKind, isEngine } from '../../../art/war/engines/kinds.ts';
import { isMounted, MOUNTS, SOLDIERS } from '../../../art/war/troops/kinds.ts';
import { clamp, type Pose } from '../../../core/motion.ts';
import { record } from '../../../core/outside.ts';
import type { Quality } from '../../../core/quality.ts';
import { signed } from '../../../model/pick-tile.ts';
import type { LookRecord } from '../../../records.ts';
import { probe } from '../../../services/probe.ts';
import { type ArmyLook, type Column, chaseAt, headAt, placeOn } from './columns.ts';
import { type Formation, isBeaten, lineUp, type Member } from './formation.ts';
import type { MarchKit } from './kit.ts';
import { type Hoist, hoist, type Manner, put, putSoldier, SIZE, tappable } from './place.ts';
import { BANNER, bannerWords, NAME_PLATE, nameWords, timeLeft } from './plates.ts';
import { beside } from './track.ts';

/** Worked out once for each feed. */
const formations = new WeakMap<Column, Formation>();

/** Lines up a new column. */
export function muster(column: Column, quality: Quality): void {
  const formation = lineUp(column, quality);
  column.length = formation.length;
  column.wide = formation.wide;
  formations.set(column, formation);
}

/** That of a general in gold. */
const FUR = 0xf2c890;

/**
 * The one at the head of an army: its pet as it walks through the town, or a general in gold. Tells how high it sits.
 */
export function putGeneral(kit: MarchKit, army: ArmyLook, at: Pose, manner: Manner): number {
  const { general, owner, troop, mine } = army;
  const { models } = kit;
  const own = record<LookRecord>(general?.look ?? owner.look);
  const color = general?.color ?? own.color;
  const mount = MOUNTS[SOLDIERS[troop].on];
  const ride = rideFor(own, mount.ride);
  if (isPet(own, color) || rideIdOf(own.ride)) {
    const pet = models.pet(own, color, mine, ride);
    const scale = 1 / (pet?.meta.k ?? 1);
    put(kit, pet, at, { ...manner, scale, bulk: ride ? [0.7, 1.4, 1.2] : undefined });
    put(kit, models.halo(), at, { scale: ride ? 1.5 : 1, y: 0.05, bulk: null });
    return scale * (pet?.meta.seat ?? 0);
  }
  const scale = mount.pet * SIZE;
  if (isMounted(troop)) putSoldier(kit, troop, 3, at, { ...manner, army, scale });
  else put(kit, models.general(), at, { ...manner, army, fur: FUR, scale });
  return 0;
}

/** A foot soldier with the army's flag beside him. */
function carry(kit: MarchKit, army: ArmyLook, at: Pose, manner: Manner, flag: Hoist): void {
  putSoldier(kit, 'infantry', army.level, at, { ...manner, army });
  hoist(kit, army, beside(at, 0, -0.4), flag);
}

/** Those who push and carry. */
const helper = (kit: MarchKit, at: Pose, manner: Manner, scale: number, seed: number) =>
  putSoldier(kit, 'engineer', 1, at, { ...manner, scale: scale * SIZE, seed });

const BIG = [1.3, 1.8, 2.4] as const;
/** From the middle of an engine to those who push it. */
const PUSHED: Readonly<Record<EngineKind, number>> = {
  catapult: 1.4,
  ram: 1.5,
  ladder: 1.3,
  tower_cart: 1.3,
  cannon: 1.3,
};

/** What each member but the general is made of. */
const DRAW: Readonly<
  Record<Exclude<Member['role'], 'general'>, (kit: MarchKit, member: Member, at: Pose, manner: Manner) => void>
> = {
  soldier(kit, { army }, at, manner) {
    putSoldier(kit, army.troop, army.level, at, manner);
  },
  banner(kit, { army, seed }, at, manner) {
    // Mounts and engines reach farther ahead than soldiers.
    const ahead = isMounted(army.troop) || isEngine(army.kind) ? 0.5 : 0;
    carry(kit, army, beside(at, ahead, 0), manner, { height: 1.7, width: 0.7, seed });
  },
  engine(kit, { army, seed }, at, manner) {
    const { kind, level } = army;
    if (!isEngine(kind)) return;
    put(kit, kit.models.engine(kind, level, isBeaten(army)), at, { ...manner, scale: 0.85 * SIZE, bulk: BIG });
    const behind = -PUSHED[kind];
    for (const side of [-1, 1]) helper(kit, beside(at, behind, 0.42 * side), manner, 0.95, seed + side);
  },
  stretcher(kit, { seed }, at, manner) {
    put(kit, kit.models.prop('stretcher'), at, { ...manner, scale: 0.76, bulk: null });
    for (const side of [-1, 1]) helper(kit, beside(at, 0.64 * side, 0), manner, 0.8, seed + side);
  },
  wounded(kit, _, at, manner) {
    put(kit, kit.models.cart('ox'), beside(at, -0.5, 0), { ...manner, scale: 0.75, team: 0xe8e0d0, bulk: [1, 1.2, 3] });
  },
  loot(kit, _, at, manner) {
    put(kit, kit.models.cart('horse'), beside(at, -0.5, 0), {
      ...manner,
      scale: 0.75,
      team: 0xe8b830,
      bulk: [1, 1.4, 3],
    });
  },
};

/** Draws those of a column who are on the road now, its head where it is `seen`; the others are still in the gate, or in already. */
export function drawColumn(kit: MarchKit, column: Column, seen: Pose, named: boolean): void {
  const { now } = kit;
  const { id, troop, path, arr, leader } = column;
  const { members } = formations.get(column)!;
  const head = headAt(column, now);
  const chase = chaseAt(column, now);
  const beaten = isBeaten(column);
  let seat = 0;
  /** A name comes with whom it names, and stays until all have arrived. */
  let isThere = column.warmed && (head >= 0 || chase !== null);
  for (const member of members) {
    const { role, army, behind, side, sway, seed } = member;
    const way = head - behind;
    const leads = role === 'general' && chase !== null;
    if (!leads && !kit.dry && (way < 0 || way >= path.total)) continue;
    const d = clamp(way, 0, path.total - 0.01);
    const walks = now < arr && d > 0 && d < path.total - 0.01;
    const at = beside(placeOn(column, d), 0, side, sway);
    const manner: Manner = { walked: walks ? d : null, seed, army };
    const missing = kit.models.missing();
    if (role === 'general') {
      const spot = chase ? seen : at;
      if (chase) manner.walked = chase.walked;
      // A pet that still follows another of its columns is drawn there, and one that stays in town, here not at all.
      if (!column.led || (!chase && kit.chasing.has(leader)))
        putSoldier(kit, isMounted(troop) ? troop : 'infantry', Math.max(2, column.level), at, manner);
      else {
        seat = putGeneral(kit, column, spot, manner);
        if (!kit.dry && missing === kit.models.missing())
          kit.generals.set(`march ${id}`, { x: spot.x, z: spot.z, seat });
      }
      const flag = beaten ? { height: 1.5, lean: 0.7 } : {};
      isThere = missing === kit.models.missing();
      hoist(kit, column, beside(spot, 0, -0.5), { ...flag, y: seat, seed });
      tappable(kit, id, 'march', spot, 0.9);
    } else {
      DRAW[role](kit, member, at, manner);
      if (role === 'banner' && named && missing === kit.models.missing())
        kit.labels.show(BANNER, bannerWords(army), at.x, 1.95, at.z, { of: signed('march', id, at) });
      tappable(kit, id, 'march', at, role === 'soldier' ? 0.9 : 0.6);
    }
    if (probe.on && !kit.dry && ['general', 'soldier', 'engine'].includes(role))
      probe.track(
        isMounted(army.troop) ? 'marchCavalry' : 'march',
        [id, role, behind.toFixed(2), side.toFixed(2)].join(':'),
        at,
        true,
        performance.now(),
      );
  }
  if (!named || !isThere) return;
  const words = nameWords(column, timeLeft(column, now), beaten);
  kit.labels.show(NAME_PLATE, words, seen.x, 2 + seat, seen.z, { of: signed('march', id, seen) });
}
