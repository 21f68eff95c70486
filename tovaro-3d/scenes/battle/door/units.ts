/** Squads, buildings and ships as the server sends them. */

import { isEngine } from '../../../art/war/engines/kinds.ts';
import { soldierKind } from '../../../art/war/troops/kinds.ts';
import { clamp } from '../../../core/motion.ts';
import {
  type Also,
  finite,
  isRecord,
  list,
  lookup,
  numeric,
  record,
  text,
  type Unread,
} from '../../../core/outside.ts';
import type {
  ArcRecord,
  CommanderRecord,
  Equipment,
  GeneralRecord,
  LookRecord,
  PartRecord,
  ShipParts,
  SquadRecord,
  WarBuildingRecord,
  WarShipRecord,
} from '../../../records.ts';
import type { FiringArc, WarBuilding, WarShip, WarUnit } from '../records.ts';
import { flag, idOrNull, ids, level, readCell, readLook, readSide, whole, word } from './values.ts';

/**
 * Both ends of the clamp hold for the fallback too, so whatever stands in for a missing count also
 * lies between 0 and 1e9.
 */
const MOST = 1e9;
const amount = (value: unknown, fallback: number) => clamp(numeric(value) ?? fallback, 0, MOST);

/** So many cells; no field is longer. */
const reach = (value: unknown) => {
  // Unlike `amount` this has no fallback: an unreadable value stays undefined, so that "not told"
  // can be distinguished from a real 0.
  const told = numeric(value);
  return told === undefined ? undefined : clamp(told, 0, 64);
};

/**
 * Turns one squad's record into a full unit. Fields that can't be read get a default, null or
 * undefined, so a sparse record still yields a unit; one without an id gets an empty id here, not
 * a refusal.
 */
export function readUnit(value: Unread<SquadRecord>): WarUnit {
  const { general, commander, look, target } = value;
  const kind = text(value.kind, 'infantry');
  const hp = amount(value.hp, 100);
  const men = amount(value.men, 1);
  // Engines and pets that fight alone have no men to lose.
  const countsMen = numeric(value.men) !== undefined && kind !== 'commander' && !isEngine(kind);
  const pet = record<GeneralRecord>(general);
  // Unpacked before it is known whether there is a commander at all; the isRecord check further
  // down decides whether these values are used or the field stays undefined.
  const { design, rage, rageMax, crown, crownSkill } = record<CommanderRecord>(commander);
  return {
    id: text(value.id),
    side: readSide(value.side),
    kind,
    troop: soldierKind(kind),
    level: level(value.level),
    pos: readCell(value.pos) ?? null,
    hp,
    hpMax: amount(value.hpMax, hp),
    men,
    menMax: amount(value.menMax, men),
    counted: { hp: numeric(value.hp) !== undefined || !countsMen, men: countsMen },
    mine: flag(value.mine),
    manual: value.manual === true,
    stance: word(value.stance) ?? null,
    goal: readCell(value.goal) ?? null,
    team: word(value.team),
    owner: word(value.owner),
    general: isRecord(general)
      ? {
          name: pet.name,
          color: word(pet.color),
          look: isRecord<LookRecord>(pet.look) ? pet.look : undefined,
          raw: pet,
        }
      : null,
    look: isRecord<Equipment>(look) ? look : undefined,
    commander: isRecord(commander)
      ? {
          design: word(design),
          rage: numeric(rage),
          rageMax: numeric(rageMax),
          crown: word(crown),
          crownSkill: word(crownSkill),
        }
      : undefined,
    state: word(value.state),
    target: target === undefined ? undefined : idOrNull(target),
    speed: reach(value.speed),
    range: reach(value.range),
    minRange: reach(value.minRange),
    ship: word(value.ship),
    onBow: value.onBow === true,
  };
}

/** One without a place has nowhere to stand. */
export function readBuilding(value: Unread<WarBuildingRecord>): WarBuilding | undefined {
  const pos = readCell(value.pos);
  if (!pos) return undefined;
  const kind = text(value.kind);
  // At least 1, because buildBuilding divides by it. With no maximum told, the present hit points
  // serve as one: hp 40 alone gives 40 of 40, a full bar.
  const hpMax = Math.max(1, numeric(value.hpMax) ?? numeric(value.hp) ?? 100);
  return {
    id: text(value.id),
    side: readSide(value.side),
    kind,
    level: level(value.level),
    pos,
    w: whole(value.w, kind === 'gate' ? 2 : 1, 1, 64),
    hp: amount(value.hp, hpMax),
    hpMax,
    team: word(value.team),
    state: readLook(value.state),
  };
}

/**
 * A part without a positive maximum counts as not told. One with a maximum but no hit points is
 * taken as whole.
 */
const part = (value: unknown) => {
  const { hp, max } = record<PartRecord>(value);
  const most = numeric(max) ?? 0;
  return most > 0 ? { hp: numeric(hp) ?? most, max: most } : undefined;
};

/**
 * The defaults differ on purpose of meaning: an arc is ready unless the record says false, but
 * inArc and blocked hold only when it says true.
 */
function readArc(value: unknown): FiringArc {
  const { from, to, range, ready, inArc, blocked } = record<ArcRecord>(value);
  const degrees = { from: numeric(from) ?? 0, to: numeric(to) ?? 0, range: amount(range, 0) };
  return { ...degrees, ready: ready !== false, inArc: inArc === true, blocked: blocked === true };
}

type OutsideShip = WarShipRecord & Also<'x' | 'y' | 'maxHp' | 'army'>;

/** Only what the record tells: the naval layer merges it into what it knows. */
export function readShip(value: Unread<OutsideShip>): WarShip {
  // Only the id is set at once. Each later field is added just when it was told, since a default
  // written here would overwrite known values in the merge.
  const ship: WarShip = { id: text(value.id) };
  const { side, kind, name, pos, x, y, heading, state, units, army, parts, arcs, target } = value;
  if (side !== undefined) ship.side = readSide(side);
  if (word(kind)) ship.kind = text(kind);
  if (name !== undefined) ship.name = name;
  if (word(state)) ship.state = text(state);
  // The pair x and y is tried only when pos gives no cell, and both must be readable; otherwise
  // pos stays out.
  const place = readCell(pos) ?? readCell([x, y]);
  if (place) ship.pos = place;
  const [hp, hpMax, ahead] = [numeric(value.hp), numeric(value.hpMax) ?? numeric(value.maxHp), finite(heading)];
  if (hp !== undefined) ship.hp = Math.max(0, hp);
  if (hpMax !== undefined) ship.hpMax = Math.max(1, hpMax);
  if (ahead !== undefined) ship.heading = ahead;
  // An empty `units` list still wins over `army` and means that nobody is aboard.
  const aboard = units === undefined ? army : units;
  if (aboard !== undefined) ship.units = ids(aboard);
  for (const mark of ['flagship', 'aura', 'mine', 'pirate', 'burning', 'leak'] as const) {
    const told = flag(value[mark]);
    // A told false is written as well, so a fire that went out can clear `burning`.
    if (told !== undefined) ship[mark] = told;
  }
  if (isRecord<ShipParts>(parts))
    ship.parts = { sail: part(parts.sail), rudder: part(parts.rudder), mast: word(parts.mast) };
  if (Array.isArray(arcs)) ship.arcs = list(arcs).slice(0, 16).map(readArc);
  if (target !== undefined) ship.target = idOrNull(target);
  return ship;
}

/**
 * Builds a table of each word to itself, so that a match comes back typed as T and anything else
 * as undefined.
 */
export const oneOf = <T extends string>(words: readonly T[], value: unknown): T | undefined =>
  lookup(Object.fromEntries(words.map((one) => [one, one])) as Record<string, T>, value, undefined);
