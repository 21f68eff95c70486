/** A battle's records behind the door: ids are texts, numbers are finite, lists have no second entry with an id. */

import type { PetLook } from '../../art/pets/types.ts';
import type { SoldierKind } from '../../art/war/troops/kinds.ts';
import type { Unread } from '../../core/outside.ts';
import type { Quality } from '../../core/quality.ts';
import type { Equipment, GeneralRecord } from '../../records.ts';

export type Side = 'a' | 'b';
/** Column and row of the grid; fractions are on the way from one cell to the next. */
export type Cell = readonly [x: number, y: number];
/** A text, or a record with one text per language: `warText` reads it for the player. */
export type Words = unknown;

/** Where a squad is and what it does, as the server has it. */
export interface Told {
  pos: Cell | null;
  state: string;
  target: string | null;
  manual: boolean;
  stance: string | null;
  goal: Cell | null;
}

export interface WarUnit {
  id: string;
  side: Side;
  /** The host's word: a kind of soldiers, an engine, "commander", or something new. */
  kind: string;
  /** What its soldiers are. */
  troop: SoldierKind;
  level: number;
  /** Null while it waits for its place. */
  pos: Cell | null;
  hp: number;
  hpMax: number;
  men: number;
  menMax: number;
  /** What the server counts of it, and takes it off the field by. */
  counted: { hp: boolean; men: boolean };
  /** The player's own squad, not only one of the same side. */
  mine: boolean | undefined;
  manual: boolean;
  stance: string | null;
  goal: Cell | null;
  team: string | undefined;
  owner: string | undefined;
  general: General | null;
  look: Unread<Equipment> | undefined;
  commander: CommanderRecord | undefined;
  state: string | undefined;
  target: string | null | undefined;
  speed: number | undefined;
  range: number | undefined;
  minRange: number | undefined;
  ship: string | undefined;
  onBow: boolean;
}

/** The owner's pet. */
interface General {
  name: Words;
  color: string | undefined;
  look: PetLook | undefined;
  /** As it came, for the answers to the host. */
  raw: Unread<GeneralRecord>;
}

/** Of pets that fight without soldiers. */
interface CommanderRecord {
  design: string | undefined;
  rage: number | undefined;
  rageMax: number | undefined;
  crown: string | undefined;
  crownSkill: string | undefined;
}

export interface WarBuilding {
  id: string;
  side: Side;
  kind: string;
  level: number;
  /** Its cell of the lowest column. */
  pos: Cell;
  /** Width in cells. */
  w: number;
  hp: number;
  hpMax: number;
  team: string | undefined;
  state: Damage | undefined;
}

export type Damage = 'ok' | 'damaged' | 'broken';

export interface WarTeam {
  id: string;
  side: Side;
  name: Words;
  color: number | undefined;
  emblem: string;
}

/** Absent fields keep what was known. */
export interface CaptureRecord {
  holder?: string | null;
  by?: string | null;
  progress?: number;
  need?: number;
}

export interface Tally {
  start: number;
  alive: number;
  routed?: number;
}
export type Forces = Readonly<Record<Side, Tally>>;

export interface FormationDef {
  name: Words;
  layout: string | undefined;
  atk: number | undefined;
  def: number | undefined;
}

export interface SeaWind {
  /** Degrees; it blows towards them. */
  dir: number;
  force: number;
}

export interface FiringArc {
  from: number;
  to: number;
  range: number;
  ready: boolean;
  inArc: boolean;
  blocked: boolean;
}

/** Merged field by field into what is known of the ship: absent fields keep their value. */
export interface WarShip {
  id: string;
  side?: Side;
  kind?: string;
  name?: Words;
  hp?: number;
  hpMax?: number;
  pos?: Cell;
  /** Degrees: 0 looks along rising columns, 90 along rising rows. */
  heading?: number;
  state?: string;
  units?: readonly string[];
  flagship?: boolean;
  aura?: boolean;
  mine?: boolean;
  pirate?: boolean;
  burning?: boolean;
  leak?: boolean;
  parts?: {
    sail?: { hp: number; max: number };
    rudder?: { hp: number; max: number };
    mast?: string;
  };
  arcs?: readonly FiringArc[];
  target?: string | null;
}

/** How an assault on an island opens. */
export interface NavyIntro {
  bombard: { ships: readonly string[]; guns?: number; seconds?: number; targets: readonly string[] } | null;
  landing: { units: readonly string[]; boats?: number; seconds?: number } | null;
}

export interface WarField {
  cols: number;
  rows: number;
  deployRows: number;
  terrain: string;
  wallRow: number | undefined;
  capture: { pos: Cell; r: number } | null;
  /** The isles on the horizon, for whoever builds the ground. */
  seaBg: unknown;
  wind: SeaWind | undefined;
}

export interface HudConfig {
  deploy: boolean;
  top: boolean;
  banner: boolean;
}

export interface WarOpen {
  id: string;
  /** The id as the host wrote it. */
  hostId: unknown;
  /** The last step that it contains; older ones come too late. */
  n: number | undefined;
  lang: string | undefined;
  mySide: Side;
  phase: 'deploy' | 'battle';
  stepMs: number;
  /** Epoch milliseconds, NaN without one; the same for all times below. */
  marchUntil: number;
  hud: HudConfig;
  spectator: boolean;
  sideLabels: unknown;
  quality: Quality | undefined;
  field: WarField;
  teams: readonly WarTeam[];
  deploy: { cells: readonly Cell[] | null; endsAt: number; editable: boolean };
  battleEndsAt: number;
  buildings: readonly WarBuilding[];
  /** Squads that join are added. */
  units: WarUnit[];
  capture: CaptureRecord | null;
  forces: Forces | null;
  /** Men at the start and squads in reserve. */
  start: Readonly<Partial<Record<Side, number>>>;
  reserve: Readonly<Record<Side, number>>;
  ships: readonly WarShip[];
  intro: NavyIntro;
  formations: Readonly<Record<string, FormationDef>>;
  formation: Readonly<Partial<Record<Side, string>>>;
  /** What counters what in this battle, instead of the built-in table. */
  counters: Readonly<Record<string, readonly string[]>> | null;
  enter: boolean;
  /** It is over, and only watched: it opens quietly. */
  finished: boolean;
  /** Without the landing that opens it. */
  replayed: boolean;
}

/** What a step tells of a squad; absent fields keep their value. */
export interface SquadUpdate {
  id: string;
  told: Partial<Told>;
  hp?: number;
  men?: number;
  rage?: number;
  engine?: { task: string; target: string | undefined };
  burning: boolean;
}

export interface BuildingUpdate {
  id: string;
  hp?: number;
  state?: Damage;
  burning: boolean;
}

export interface WarShot {
  from: string;
  to: string | Cell;
  hit: boolean;
  kind?: string;
  /** The share of the step after which it leaves. */
  at?: number;
  gun?: number;
  part?: string;
  fire: boolean;
  fromWall: boolean;
}

export interface WarSkillCast {
  /** Who casts it; empty when nobody was named. */
  commander: string;
  skill: string;
  skillId: string;
  targets: readonly string[];
  slot: number;
  name: Words;
  damage: number;
  stunned: readonly string[];
  range: number;
  area: string;
  center: Cell | null;
  buff: { kind: string; steps: number; pct: number } | null;
}

/** One record for all kinds of events, at land and at sea; each kind has a few of these fields. */
export interface WarEvent {
  kind: string;
  id?: string;
  unit?: string;
  /** One squad, several, or a ship. */
  target?: string;
  targets: readonly string[];
  units: readonly string[];
  side?: Side;
  team?: string;
  by?: string;
  commander?: string;
  gate?: string;
  ship?: string;
  from?: string;
  to?: string;
  cause?: string;
  wave?: number;
  hp?: number;
  dmg: number;
  x?: number;
  y?: number;
  importance: number;
  guns?: number;
  hits?: number;
  lost: number;
  /** False ends a fire. */
  start: boolean;
}

export interface WarHit {
  from: string;
  to: string;
  mult?: number;
  counter: boolean;
  dmg: number;
}

/** Where the server finds something worth seeing. */
export interface WarFocus {
  x: number;
  y: number;
  importance: number;
  closeUp: boolean;
}

export interface WarStep {
  n: number;
  /** Empty when the host does not tell. */
  battleId: string;
  /** Epoch milliseconds when the step sets the time limit anew; NaN clears it. */
  endsAt?: number;
  forces: Forces | null;
  join: readonly WarUnit[];
  leave: readonly string[];
  capture: CaptureRecord | null;
  units: readonly SquadUpdate[];
  shots: readonly WarShot[];
  buildings: readonly BuildingUpdate[];
  /** The step's own, then those told as events. */
  skills: readonly WarSkillCast[];
  events: readonly WarEvent[];
  hits: readonly WarHit[];
  focus: WarFocus | null;
  formation: Readonly<Partial<Record<Side, string>>>;
  pouring: readonly string[];
  ships: readonly WarShip[];
  wind: SeaWind | undefined;
}

export interface WarEnd {
  winner: Side | null;
  reason: string;
  forces: Forces | null;
}
