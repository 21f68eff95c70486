/** One step of a battle, read when it arrives. */

import { clamp } from '../../../core/motion.ts';
import {
  type Also,
  finite,
  isRecord,
  list,
  numeric,
  parseTime,
  record,
  text,
  type Unread,
} from '../../../core/outside.ts';
import type {
  BuffRecord,
  EngineTask,
  FocusRecord,
  HitRecord,
  LandEvent,
  SeaEvent,
  ShotRecord,
  SkillRecord,
  SquadStep,
  StepRecord,
  WarBuildingStep,
} from '../../../records.ts';
import type {
  BuildingUpdate,
  SquadUpdate,
  Told,
  WarEvent,
  WarFocus,
  WarHit,
  WarShot,
  WarSkillCast,
  WarStep,
} from '../records.ts';
import { readShip, readUnit } from './units.ts';
import {
  flag,
  idOrNull,
  ids,
  maybeSide,
  perSide,
  present,
  readAll,
  readCapture,
  readCell,
  readEach,
  readForces,
  readLook,
  readWind,
  word,
} from './values.ts';

const positive = (value: unknown) => {
  const told = numeric(value);
  return told === undefined ? undefined : Math.max(0, told);
};

function readSquad(value: Unread<SquadStep>): SquadUpdate {
  const { engine } = value;
  const update = present<SquadUpdate, SquadStep>(value, {
    id: (id) => text(id),
    hp: positive,
    men: positive,
    rage: numeric,
  });
  const told = present<Partial<Told>, SquadStep>(value, {
    pos: readCell,
    state: word,
    target: idOrNull,
    manual: flag,
    stance: word,
    goal: (goal) => readCell(goal) ?? null,
  });
  if (isRecord<EngineTask>(engine)) update.engine = { task: text(engine.task), target: word(engine.target) };
  return { ...update, told, burning: value.burning === true };
}

function readBuildingUpdate(value: Unread<WarBuildingStep>): BuildingUpdate {
  const update = present<BuildingUpdate, WarBuildingStep>(value, {
    id: (id) => text(id),
    hp: positive,
    state: readLook,
  });
  return { ...update, burning: value.burning === true };
}

function readShot(value: unknown): WarShot[] {
  const shot = record<ShotRecord>(value);
  const from = text(shot.from);
  const to = readCell(shot.to) ?? text(shot.to);
  if (!from || !to) return [];
  const at = numeric(shot.at);
  return [
    {
      from,
      to,
      hit: shot.hit !== false,
      kind: word(shot.kind),
      at: at === undefined ? undefined : clamp(at, 0, 1),
      gun: finite(shot.gun),
      part: word(shot.part),
      fire: shot.fire === true || shot.kind === 'fire' || shot.kind === 'fire_arrow',
      fromWall: shot.fromWall === true,
    },
  ];
}

function readSkill(value: unknown): WarSkillCast {
  const cast = record<SkillRecord & Also<'unitId' | 'id' | 'skillId'>>(value);
  const buff = record<BuffRecord>(cast.buff);
  return {
    commander: text(cast.commander) || text(cast.unitId) || text(cast.id),
    skill: text(cast.skill),
    skillId: text(cast.skillId),
    targets: Array.isArray(cast.targets) ? ids(cast.targets) : [],
    slot: numeric(cast.slot) ?? 1,
    name: cast.name,
    damage: numeric(cast.damage) ?? 0,
    stunned: ids(cast.stunned),
    range: positive(cast.range) ?? 0,
    area: text(cast.area),
    center: readCell(cast.center) ?? null,
    buff: isRecord(cast.buff)
      ? { kind: text(buff.kind), steps: positive(buff.steps) ?? 3, pct: numeric(buff.pct) ?? 0 }
      : null,
  };
}

/** Each kind has a few of these fields. */
type OutsideEvent = (LandEvent | SeaEvent) & Also<'commander'>;

function readEvent(value: Unread<OutsideEvent>): WarEvent {
  const event = present<WarEvent, OutsideEvent>(value, {
    kind: (kind) => text(kind),
    id: word,
    unit: word,
    target: word,
    side: maybeSide,
    team: word,
    by: word,
    commander: word,
    gate: word,
    ship: word,
    from: word,
    to: word,
    cause: word,
    wave: numeric,
    hp: numeric,
    x: numeric,
    y: numeric,
    guns: numeric,
    hits: numeric,
  });
  return {
    ...event,
    targets: ids(value.targets),
    units: ids(value.units),
    dmg: numeric(value.dmg) ?? 0,
    importance: numeric(value.importance) ?? 0,
    lost: positive(value.lost) ?? 0,
    start: value.start !== false,
  };
}

function readHit(value: Unread<HitRecord>): WarHit {
  const mult = numeric(value.mult);
  const ends = { from: text(value.from), to: text(value.to) };
  return { ...ends, mult, counter: value.counter === true, dmg: numeric(value.dmg) ?? 0 };
}

function readFocus(value: unknown): WarFocus | null {
  const { x, y, importance, closeUp } = record<FocusRecord>(value);
  const cell = readCell([x, y]);
  return (cell && { x: cell[0], y: cell[1], importance: numeric(importance) ?? 0, closeUp: closeUp === true }) || null;
}

const SKILLS = ['skill', 'commanderSkill'];

/** Null without a number: nobody could tell where it belongs. */
export function readStep(value: Unread<StepRecord>): WarStep | null {
  const n = finite(value.n);
  if (n === undefined) return null;
  const events = list(value.events).filter(isRecord<OutsideEvent>);
  return {
    n,
    battleId: text(value.battleId),
    ...(value.endsAt !== undefined && { endsAt: parseTime(value.endsAt) }),
    forces: readForces(value.forces),
    join: readAll(value.join, readUnit),
    leave: ids(value.leave),
    capture: readCapture(value.capture),
    units: readEach(value.units, readSquad),
    shots: list(value.shots).flatMap(readShot),
    buildings: readEach(value.buildings, readBuildingUpdate),
    skills: [...list(value.skills), ...events.filter(({ kind }) => SKILLS.includes(text(kind)))].map(readSkill),
    events: events.map(readEvent),
    hits: list(value.hits)
      .filter(isRecord<HitRecord>)
      .map(readHit),
    focus: readFocus(value.focus),
    formation: perSide(value.formation, word),
    pouring: ids(value.pouring),
    ships: readEach(value.ships, readShip),
    wind: readWind(value.wind),
  };
}
