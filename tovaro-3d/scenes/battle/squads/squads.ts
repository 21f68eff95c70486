/** From a squad's record to its figures on the field. */

import { Vector3 } from 'three';
import { rideFor } from '../../../art/pets/templates.ts';
import { petScale, squadSpec } from '../../../art/war/batches/squads.ts';
import { type EngineKind, isEngine } from '../../../art/war/engines/kinds.ts';
import { packQual } from '../../../art/war/skins/looks.ts';
import { SOLDIERS, type SoldierKind } from '../../../art/war/troops/kinds.ts';
import { clamp } from '../../../core/motion.ts';
import { lookup } from '../../../core/outside.ts';
import { MinStd } from '../../../core/random.ts';
import { set } from '../../../core/set.ts';
import { petColor } from '../../../model/pets.ts';
import type { Damage, Side, WarUnit } from '../records.ts';
import { NEVER, redraw, type SoldierSlot, type SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { GONE } from './commander-acts.ts';
import { isCommander } from './leaders.ts';
import { newSquad } from './new-squad.ts';

/** Room in the batches. Few soldiers are drawn near, but far away all squads of a battle may be of one kind. */
export const ROOM = { soldiers: 900, far: 4800, generals: 80, machines: 24 };

/** Of `n` soldiers, those that a living squad's men are still worth; there may be more men than it began with. */
export const drawnCount = ({ men, menMax }: SquadState, n: number): number =>
  clamp(Math.round((n * men) / Math.max(1, menMax)), 1, n);

/** An engine's look by its hit points; half of them keep it whole. */
export const engineLookOf = (hp: number, max: number): Damage =>
  hp <= 0 ? 'broken' : hp / Math.max(1, max) >= 0.5 ? 'ok' : 'damaged';

/** What a figure's model depends on. */
type Build = Pick<SoldierSlot, 'troop' | 'lv' | 'lod'> &
  Partial<Pick<SoldierSlot, 'isGeneral' | 'look' | 'lookColor' | 'far'>>;

/** The figure's batch in the models of the tier, by what the figure is. */
export function batchOf(s: BattleState, { isGeneral, troop, lv, lod, look, lookColor, far }: Build, fade = false) {
  return isGeneral
    ? s.models.generalBatch(troop, ROOM.generals, fade, look, lookColor, far)
    : s.models.troopBatch(troop, lv, lod === 2 && !fade ? ROOM.far : ROOM.soldiers, fade, lod);
}

/** Puts a figure into the batch it belongs to now; there it stays hidden until it is placed. */
export function enrol(s: BattleState, soldier: SoldierSlot): void {
  const { gear, team, fur, phase } = soldier;
  soldier.batch = batchOf(s, soldier);
  soldier.slot = -1;
  soldier.atk = -1;
  soldier.batch.own(soldier.batch.alloc(gear, team, fur, phase), soldier);
}

interface Figure {
  troop: SoldierKind;
  spot: Vector3;
  scale: number;
  lv?: number;
  lod?: number;
  isGeneral?: boolean;
  /** He has fallen, but may come back. */
  missing?: boolean;
}

function createSoldier(
  s: BattleState,
  u: SquadState,
  { troop, spot, scale, lv = u.lv, lod = 1, isGeneral = false, missing = false }: Figure,
): SoldierSlot {
  const { general, look } = u.record;
  const soldier = {
    slot: -1,
    gear: packQual(look),
    spot,
    scattered: spot.clone(),
    phase: 2 * Math.PI * s.rnd(),
    scale,
    troop,
    lv,
    lod,
    isGeneral,
    team: u.teamColor,
    fur: petColor(general, undefined),
    far: false,
    dieAt: null,
    downAt: null,
    look: isGeneral ? general?.look : undefined,
    lookColor: isGeneral ? general?.color : undefined,
    atk: -1,
  } as SoldierSlot;
  if (missing) soldier.batch = batchOf(s, soldier);
  else enrol(s, soldier);
  return soldier;
}

/** What a pet fights as: with a squad as its soldiers do, alone by what it rides or shoots. */
export function petTroop({ kind, troop, general, commander }: WarUnit): SoldierKind {
  if (kind !== 'commander') return SOLDIERS[troop].arm;
  if (rideFor(general?.look) !== undefined) return 'cavalry_horse';
  return commander?.design === 'bow' ? 'archer' : 'infantry';
}

/** A pet without soldiers. */
function lonePet(s: BattleState, u: SquadState): SoldierSlot {
  const troop = petTroop(u.record);
  return createSoldier(s, u, {
    troop,
    spot: new Vector3(),
    scale: 1.25 * petScale(troop, s.low),
    lv: 3,
    isGeneral: true,
  });
}

/** The pet before its squad. */
function leader(s: BattleState, u: SquadState): SoldierSlot {
  const troop = petTroop(u.record);
  return createSoldier(s, u, {
    troop,
    spot: new Vector3(0, 0, u.on === 'elephant' ? 1.45 : 1.25),
    scale: 1.2 * petScale(troop, s.low),
    lv: 3,
    isGeneral: true,
  });
}

/** Details of crews, who are never far from their engine. */
const crewLod = ({ quality }: BattleState) => (quality === 'high' ? 0 : 1);
/** Who stands or climbs on an engine. */
const ABOARD = { tower_cart: 'archer', ladder: 'infantry' } as const;

/** The soldiers of an engine: those who push it, and those on it. */
export function crewModels(s: BattleState, { kind, level }: WarUnit): Build[] {
  const lod = crewLod(s);
  const aboard = lookup(ABOARD, kind, undefined);
  const pushing: Build = { troop: 'engineer', lv: 1, lod };
  return aboard ? [pushing, { troop: aboard, lv: level, lod }] : [pushing];
}

function dressEngine(s: BattleState, u: SquadState, kind: EngineKind): void {
  const look = u.dead ? 'broken' : engineLookOf(u.hp, u.hpMax);
  const batch = s.models.engineBatch(kind, look, ROOM.machines, u.lv);
  u.engine = { batch, slot: -1, look };
  batch.own(batch.alloc(0, u.teamColor), u.engine);
  if (u.dead) return;
  const lod = crewLod(s);
  u.crew = s.models.pushPoints(kind).map((at) =>
    createSoldier(s, u, {
      troop: 'engineer',
      spot: new Vector3(...at).multiplyScalar(0.85),
      scale: 0.95,
      lv: 1,
      lod,
    }),
  );
  if (kind === 'tower_cart')
    // Small enough for the room under its roof.
    u.extras = [-0.28, 0.28].map((x) =>
      createSoldier(s, u, { troop: ABOARD.tower_cart, spot: new Vector3(x, 2.1, 0.1), scale: 0.65, lod }),
    );
  if (kind === 'ladder')
    u.extras = Array.from({ length: s.low ? 2 : 3 }, () =>
      createSoldier(s, u, { troop: ABOARD.ladder, spot: new Vector3(), scale: 0.85, lod }),
    );
}

/** Gives a squad its figures from the tier's models. They go with `freeUnit`. */
export function dress(s: BattleState, u: SquadState): void {
  if (isEngine(u.kind)) dressEngine(s, u, u.kind);
  if (u.dead || u.machine) return;
  const present = u.hurtAt === null || s.clock.now < u.hurtAt + GONE;
  if (u.kind === 'commander') {
    if (present) u.general = lonePet(s, u);
    return;
  }
  const { n, cols, gap, s: scale } = squadSpec(u.troop, s.low);
  const depth = u.on === 'horse' ? 1.3 : 1;
  const left = drawnCount(u, n);
  u.lod = 2;
  u.soldiers = Array.from({ length: n }, (_, i) => {
    const rank = Math.floor(i / cols);
    const x = ((i % cols) - (cols - 1) / 2) * gap + (rank % 2) * 0.22 * gap;
    const spot = new Vector3(x, 0, 0.25 - rank * gap * depth);
    return createSoldier(s, u, { troop: u.troop, spot, scale, lod: 2, missing: i >= left });
  });
  if (u.led && u.record.general && present) u.general = leader(s, u);
  reshuffle(u);
}

/** A squad lives as long as anything is left of what the server counts of it. */
export const isLost = ({ state, hp, men, record: { counted } }: SquadState): boolean =>
  state === 'dead' || !((counted.hp && hp > 0) || (counted.men && men > 0));

export function buildUnit(s: BattleState, d: WarUnit): SquadState {
  const u = newSquad(s, d);
  if (isLost(u)) set(u, { state: 'dead', dead: true, men: 0, gone: !u.machine });
  // Whoever had left before the player came back is not there again.
  if (u.state === 'left') set(u, { leaving: true, gone: true, hurtAt: NEVER });
  u.led ||= !u.machine && d.general !== null && isCommander(s, d);
  dress(s, u);
  return u;
}

/** Draws lots for the places that a squad's soldiers take in a fight, from its `scatterSeed`. */
export function reshuffle(u: SquadState): void {
  const dice = new MinStd(Math.floor(u.scatterSeed) + 7);
  const wide = u.on === 'foot' ? 1 : 1.25;
  for (const { spot, scattered } of u.soldiers)
    scattered.set(spot.x + (dice.unit() - 0.5) * 0.4 * wide, 0, spot.z + (dice.unit() - 0.5) * 0.3);
  u.general?.scattered.set(u.general.spot.x + (dice.unit() - 0.5) * 0.3, 0, u.general.spot.z);
}

/** Gives back all figures of a squad. */
export function freeUnit(u: SquadState): void {
  for (const figure of [...u.soldiers, ...u.crew, ...u.extras, u.general, u.engine]) figure?.batch.release(figure.slot);
  set(u, { soldiers: [], crew: [], extras: [], general: null, engine: null });
}

/** The battle is over: weapons rest, and the winners cheer. */
export function endFight({ units }: BattleState, winner: Side | null): void {
  for (const u of units.values()) {
    if (u.dead || u.state === 'rout') continue;
    redraw(u, { state: 'idle', target: null, ramming: null, cheer: u.side === winner });
  }
}
