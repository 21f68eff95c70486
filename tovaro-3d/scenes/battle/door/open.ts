/** The record that opens a battle, read once. */

import { clamp } from '../../../core/motion.ts';
import {
  type Also,
  isRecord,
  list,
  numeric,
  type Outside,
  parseColor,
  parseTime,
  record,
  text,
  type Unread,
} from '../../../core/outside.ts';
import type {
  BattleEndRecord,
  BattlefieldRecord,
  BattleRecord,
  BattleStats,
  DeployRules,
  FormationRecord,
  HudRecord,
  LandingAct,
  Sides,
  TallyRecord,
  TeamRecord,
} from '../../../records.ts';
import type {
  FormationDef,
  HudConfig,
  NavyIntro,
  Side,
  WarEnd,
  WarField,
  WarOpen,
  WarShip,
  WarTeam,
  WarUnit,
} from '../records.ts';
import { DEPLOY_ROWS, GRID } from '../rules.ts';
import { oneOf, readBuilding, readShip, readUnit } from './units.ts';
import {
  ids,
  maybeSide,
  perSide,
  readAll,
  readCapture,
  readCell,
  readForces,
  readSide,
  readWind,
  SIDES,
  whole,
  word,
} from './values.ts';

/** More squads than this no host can mean. */
const MOST_UNITS = 400;
const MOST_CELLS = 64;
const LEAST_STEP_MS = 100;
const MOST_STEP_MS = 600_000;

const cells = (value: unknown[]) => value.map(readCell).filter((cell) => cell !== undefined);

function readField(value: unknown): WarField {
  const field = record<BattlefieldRecord>(value);
  const capture = record<NonNullable<BattlefieldRecord['capture']>>(field.capture);
  const pos = readCell(capture.pos);
  const rows = whole(field.rows, GRID.rows, 1, MOST_CELLS);
  return {
    cols: whole(field.cols, GRID.cols, 1, MOST_CELLS),
    rows,
    deployRows: whole(field.deployRows, DEPLOY_ROWS, 0, rows),
    terrain: text(field.terrain) || 'field',
    wallRow: numeric(field.wallRow),
    capture: pos ? { pos, r: clamp(numeric(capture.r) ?? 1, 0, MOST_CELLS) } : null,
    seaBg: field.seaBg,
    wind: readWind(field.wind),
  };
}

function readTeam(value: Unread<TeamRecord>): WarTeam {
  const { color } = value;
  const parsed = parseColor(color, -1);
  return {
    id: text(value.id),
    side: readSide(value.side),
    name: value.name,
    color: parsed < 0 ? undefined : parsed,
    emblem: text(value.emblem) || 'sword',
  };
}

/** Without wishes the host counts down the deployment itself. */
function readHud(value: unknown): HudConfig {
  if (typeof value === 'boolean') return { deploy: value, top: value, banner: value };
  const { deploy = false, top = true, banner = true } = record<HudRecord>(value);
  return { deploy: Boolean(deploy), top: Boolean(top), banner: Boolean(banner) };
}

function readIntro(value: unknown): NavyIntro {
  const acts = list(record<{ intro: unknown }>(value).intro).filter(isRecord<LandingAct>);
  const bombard = acts.find(({ kind }) => kind === 'shoreBombard');
  const landing = acts.find(({ kind }) => kind === 'landing');
  const seconds = (act: Unread<LandingAct>) => {
    const told = numeric(act.seconds);
    return told === undefined ? undefined : clamp(told, 0, 60);
  };
  return {
    bombard: bombard
      ? {
          ships: list(bombard.ships)
            .slice(0, 16)
            .map((ship) => text(record<{ kind: unknown }>(ship).kind) || 'warship'),
          guns: numeric(bombard.guns),
          seconds: seconds(bombard),
          targets: ids(record<{ buildings: unknown }>(bombard.target).buildings),
        }
      : null,
    landing: landing ? { units: ids(landing.units), boats: numeric(landing.boats), seconds: seconds(landing) } : null,
  };
}

function readFormations(value: unknown): Record<string, FormationDef> {
  const table: Record<string, FormationDef> = Object.create(null);
  for (const [id, entry] of Object.entries(record<Outside>(value))) {
    const { name, layout, atk, def } = record<FormationRecord>(entry);
    table[id] = { name, layout: word(layout), atk: numeric(atk), def: numeric(def) };
  }
  return Object.assign({}, table);
}

function readCounters(value: unknown): Record<string, string[]> | null {
  if (!isRecord<Outside>(value)) return null;
  return Object.fromEntries(Object.entries(value).map(([kind, countered]) => [kind, ids(countered)]));
}

const men = (value: unknown): Partial<Record<Side, number>> =>
  perSide(value, (entry) => {
    const told = numeric(isRecord<TallyRecord>(entry) ? entry.start : entry);
    return told !== undefined && told > 0 ? told : undefined;
  });

type OutsideBattle = BattleRecord & Also<'stats'>;

/** A squad aboard needs no place of its own. */
function placeOf({ id, pos, ship }: WarUnit, ships: readonly WarShip[]): WarUnit['pos'] {
  return pos ?? ships.find((one) => one.id === ship || one.units?.includes(id))?.pos ?? null;
}

export function readOpen(value: Unread<OutsideBattle>): WarOpen {
  const hud = record<HudRecord & Also<'spectator' | 'sideLabels'>>(value.hud);
  const { stepMs, marchUntil, deploy, battle, forces, stats, start, reserve } = value;
  const allowed = record<DeployRules>(deploy).cells;
  const [field, ships] = [readField(value.field), readAll(value.ships, readShip)];
  // Off an island they wait for their place ashore.
  const decks = field.terrain === 'island' ? [] : ships;
  return {
    id: text(value.id),
    hostId: value.id,
    n: numeric(value.n),
    lang: word(value.lang)?.slice(0, 2),
    mySide: readSide(value.mySide),
    phase: value.phase === 'deploy' ? 'deploy' : 'battle',
    stepMs: clamp(numeric(stepMs) ?? 2000, LEAST_STEP_MS, MOST_STEP_MS),
    marchUntil: parseTime(marchUntil),
    hud: readHud(value.hud),
    spectator: hud.spectator === true || value.spectator === true,
    sideLabels: hud.sideLabels ?? value.sideLabels,
    quality: oneOf(['low', 'medium', 'high'], value.quality),
    field,
    teams: readAll(value.teams, readTeam),
    deploy: {
      cells: Array.isArray(allowed) ? cells(allowed) : null,
      endsAt: parseTime(record<DeployRules>(deploy).endsAt),
      editable: record<DeployRules>(deploy).editable !== false,
    },
    battleEndsAt: parseTime(record<{ endsAt: unknown }>(battle).endsAt),
    buildings: readAll(value.buildings, readBuilding),
    units: readAll(value.units, readUnit)
      .slice(0, MOST_UNITS)
      .map((unit) => ({ ...unit, pos: placeOf(unit, decks) })),
    capture: readCapture(value.capture),
    forces: readForces(forces),
    start: { ...men(start), ...men(stats) },
    reserve: { a: 0, b: 0, ...perSide(reserve, (count) => Math.max(0, numeric(count) ?? 0)) },
    ships,
    intro: readIntro(value.navy),
    formations: readFormations(value.formations),
    formation: perSide(value.formation, word),
    counters: readCounters(value.counters),
    enter: value.enter === true,
    finished: value.phase === 'done',
    replayed: value.replayed === true || value.phase === 'done',
  };
}

/** How a battle ended. Both sides' men are known only when the host counted them. */
export function readEnd(value: Unread<BattleEndRecord>): WarEnd {
  const stats = record<Sides<BattleStats>>(value.stats);
  const [a, b] = SIDES.map((side) => {
    const count = record<BattleStats>(stats[side]);
    const start = numeric(count.start);
    if (start === undefined) return null;
    const gone = [count.losses, count.wounded, count.fled].reduce<number>((sum, n) => sum + (numeric(n) ?? 0), 0);
    return { start, alive: Math.max(0, numeric(count.standing) ?? start - gone) };
  });
  return { winner: maybeSide(value.winner) ?? null, reason: text(value.reason), forces: a && b ? { a, b } : null };
}
