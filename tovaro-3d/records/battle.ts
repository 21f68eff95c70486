/** Battles on land and at sea. */

import type { Point } from '../core/motion.ts';
import type { Quality } from '../core/quality.ts';
import type { Emblem, Id, Lang, Name, Time } from './basics.ts';
import type { EngineKind, Equipment, GeneralRecord, SoldierKind } from './country.ts';
import type { GearRecord } from './pets.ts';
import type { ShipKind } from './sea.ts';

export type Side = 'a' | 'b';

/** Column and row of a battlefield. */
export type Cell = readonly [x: number, y: number];

/** A battle to open. */
export interface BattleRecord {
  op: 'open';
  /** Steps name it as their `battleId`. */
  id: Id;
  mySide: Side;
  phase: 'deploy' | 'battle' | 'done';
  /** The player only watches. */
  spectator?: boolean;
  /** Leaves out the landing on an island, for those who come back to the fight. */
  replayed?: boolean;
  /** The last step that the record contains. */
  n?: number;
  /** How long the server's steps take, 2000 without it. */
  stepMs?: number;
  field?: BattlefieldRecord;
  teams?: TeamRecord[];
  units?: SquadRecord[];
  /** Walls, gates and towers. Steps can only change what has been opened. */
  buildings?: WarBuildingRecord[];
  ships?: WarShipRecord[];
  /** Who holds the place to take, as in steps. */
  capture?: CaptureRecord | null;
  deploy?: DeployRules;
  /** The clock at the top. */
  battle?: { endsAt?: Time };
  /** What the view shows around the field. `deploy` is false without it: you count down yourself. */
  hud?: boolean | HudRecord;
  /** What the sides are called for those who only watch. */
  sideLabels?: { a: Name; b: Name };
  /** The men of both sides, for the bars at the top. Without them those of all squads count. */
  forces?: Sides<TallyRecord>;
  /** How many squads come later. */
  reserve?: Partial<Sides<number>>;
  /** All men at the beginning. */
  start?: Partial<Sides<number>>;
  /** How a side's squads line up. */
  formation?: Partial<Sides<Formation | (string & {})>>;
  /** Formations of your own, by the word that names them. */
  formations?: Record<string, FormationRecord>;
  /** Which kinds each kind beats, where your rules differ from the view's. */
  counters?: Record<string, string[]>;
  /** "Troops on the march" stands there until then. */
  marchUntil?: Time;
  /** The squads march in. */
  enter?: boolean;
  /** What opens the assault on an island. */
  navy?: { intro?: LandingAct[] };
  /** The battle's own, in place of the view's: the language is that of names. */
  lang?: Lang;
  quality?: Quality;
}

export interface DeployRules {
  /** A countdown, if `hud` leaves that to the view. */
  endsAt?: Time;
  /** Where squads may stand; all of the own rows without it. */
  cells?: Cell[];
  /** False keeps them where they are. */
  editable?: boolean;
}

export interface HudRecord {
  deploy?: boolean;
  top?: boolean;
  banner?: boolean;
}

export type Sides<T> = { [S in Side]: T };

/** How many men a side had, and has. */
export interface TallyRecord {
  start: number;
  alive: number;
  routed?: number;
}

export type Formation = 'naga' | 'lotus' | 'stupa' | 'wedge' | 'scale' | 'square' | 'wide';

export interface FormationRecord {
  name?: Name;
  layout?: 'wedge' | 'wide' | 'square';
  /** Per cent on attack and defence. */
  atk?: number;
  def?: number;
}

export interface BattlefieldRecord {
  /** Cells. */
  cols?: number;
  rows?: number;
  /** How many rows a side has to deploy in. */
  deployRows?: number;
  terrain?: 'field' | 'siege' | 'city' | 'pass' | 'sea' | 'island';
  /** The row of the walls. Without it the first wall or gate tells. */
  wallRow?: number;
  /** The place to take: a ring on the ground, and a bar. `r` is its radius in cells. */
  capture?: { pos: Cell; r?: number } | null;
  wind?: WindRecord;
  /** Isles on the horizon; without them the view has its own. */
  seaBg?: IsleRecord[];
}

export interface WindRecord {
  /** Degrees; it blows towards them. */
  dir: number;
  /** 0 to 3. */
  force?: number;
}

export interface IsleRecord {
  /** Degrees. */
  dir?: number;
  dist?: number;
  size?: number;
  kind?: 'rock' | 'volcano' | 'sand' | (string & {});
}

/** A legion in battle: its squads wear its colour. */
export interface TeamRecord {
  id: string;
  side: Side;
  name?: Name;
  color?: string;
  emblem?: Emblem;
}

export interface SquadRecord {
  id: string;
  side: Side;
  /** Of a "commander" the pet fights alone. */
  kind: SoldierKind | EngineKind | 'commander' | (string & {});
  /** Without one it waits for its place, or at sea is where its ship is. */
  pos?: Cell | null;
  /** Whether the player leads it. */
  mine?: boolean;
  /** The id of its team. */
  team?: string;
  /** 1 to 3. */
  level?: number;
  hp?: number;
  hpMax?: number;
  men?: number;
  menMax?: number;
  /** The pet at its head. Of one pet's squads the foremost has it. */
  general?: GeneralRecord | null;
  /** The key of that pet. */
  owner?: string;
  commander?: CommanderRecord;
  look?: Equipment;
  state?: SquadState | (string & {});
  /** Whom it fights. */
  target?: string | null;
  /** The player leads it himself: his order, and where it goes. */
  manual?: boolean;
  stance?: 'move' | 'attack' | 'hold' | 'auto' | null;
  goal?: Cell | null;
  /** Cells, where your rules differ from the view's. */
  speed?: number;
  range?: number;
  minRange?: number;
  /** The id of the ship that carries it, and whether it stands at the bow. */
  ship?: string;
  onBow?: boolean;
}

export type SquadState = 'idle' | 'move' | 'fight' | 'shoot' | 'climb' | 'rout' | 'stunned' | 'dead' | 'left';

/** Of a pet that fights alone. */
export interface CommanderRecord {
  /** Its class, and the skill that goes with it. */
  design?: ClassSkill;
  /** A skill can be cast when it is full. */
  rage?: number;
  rageMax?: number;
  crown?: GearRecord['crown'];
  crownSkill?: CrownSkill;
}

export type ClassSkill = 'puff' | 'star' | 'bun' | 'bow';
export type CrownSkill = 'shield' | 'awe' | 'guard' | 'regen' | 'chain';

export interface WarBuildingRecord {
  id: string;
  side: Side;
  kind: 'wall' | 'gate' | 'palisade' | 'arrow_tower' | 'battery' | (string & {});
  /** Its lowest column. */
  pos: Cell;
  /** Cells: 2 for a gate, 1 for all else without it. */
  w?: number;
  /** 1 to 3. */
  level?: number;
  hp?: number;
  hpMax?: number;
  state?: Damage;
  /** The id of a team. */
  team?: string;
}

export type Damage = 'ok' | 'damaged' | 'broken';

/** Who holds the place to take, and who takes it: the ids of teams, or sides. */
export interface CaptureRecord {
  holder?: string | null;
  by?: string | null;
  /** 0 to 1, or steps, where `need` tells how many it takes. */
  progress?: number;
  need?: number;
}

/** A ship of a battle. Later records need only what has changed. */
export interface WarShipRecord {
  id: string;
  side?: Side;
  kind?: ShipKind | 'pirate_sloop' | 'pirate_brig';
  name?: Name;
  /** Cells, also between two. */
  pos?: Cell;
  /** Degrees: 0 is along a row, 90 towards side "b". */
  heading?: number;
  hp?: number;
  hpMax?: number;
  state?: 'ok' | 'sunk';
  /** The squads aboard. */
  units?: string[];
  mine?: boolean;
  pirate?: boolean;
  burning?: boolean;
  /** Water stands in its hull. */
  leak?: boolean;
  /** A ring and a star, also for one of another `kind`. */
  flagship?: boolean;
  /** A ring only. */
  aura?: boolean;
  parts?: ShipParts;
  /** Where it can shoot, while it is selected. */
  arcs?: ArcRecord[];
  /** The ship that it aims at. */
  target?: string | null;
}

export interface ShipParts {
  sail?: PartRecord;
  rudder?: PartRecord;
  mast?: 'ok' | 'down';
}

export interface PartRecord {
  hp: number;
  max: number;
}

/** A stretch around the ship, in degrees from its bow. */
export interface ArcRecord {
  from: number;
  to: number;
  /** Cells. */
  range: number;
  ready?: boolean;
  /** Something can be hit there, or something stands in the way. */
  inArc?: boolean;
  blocked?: boolean;
}

/** What happens to ships in a step. */
export type SeaEvent =
  /** Guns fire, and so many hit. */
  | { kind: 'broadside'; ship: string; target: string; guns?: number; hits?: number }
  | { kind: 'volley'; ship: string; target: string }
  /** A squad, or all aboard, goes over to another ship. */
  | { kind: 'board'; from: string; to: string; unit?: string }
  | { kind: 'shipHit'; ship: string; dmg: number; cause?: 'cannon' | 'ram' | 'fire' }
  /** `start` false puts it out. */
  | { kind: 'fire'; ship: string; start?: boolean; dmg?: number }
  | { kind: 'overboard'; ship: string; unit?: string; lost?: number }
  | { kind: 'mastDown' | 'sailTorn' | 'leak' | 'rudderBroken' | 'shipSunk'; ship: string };

/** What opens the assault on an island. */
export type LandingAct =
  | {
      kind: 'shoreBombard';
      ships?: { kind: ShipKind }[];
      guns?: number;
      target?: { buildings: string[] };
      seconds?: number;
    }
  | { kind: 'landing'; units: string[]; boats?: number; seconds?: number };

/** Squads of a battle that is being prepared, and where they stand. */
export interface DeployRecord {
  op: 'deploy';
  units?: Pick<SquadRecord, 'id' | 'pos'>[];
  endsAt?: Time;
}

/** What `war` takes while a battle is open. */
export type WarCommand =
  | DeployRecord
  /** The host's card of a squad is over the view: "drop" asks for the place. */
  | { op: 'drag'; unitId: string; x: number; y: number; phase: 'move' | 'drop' | 'cancel' }
  | { op: 'start'; endsAt?: Time }
  /** Shows an order at once. "all" means all own squads. */
  | { op: 'order'; unitId: string; order: WarOrder; cell?: Cell; targetId?: string }
  | { op: 'select'; unitId: string | null }
  | { op: 'selectShip'; ship: string | null }
  /** Marks squads that the player leads. */
  | { op: 'manual'; unitId?: string; all?: boolean; manual: boolean }
  /** Asks whether a commander may cast. */
  | { op: 'skill'; unitId: string }
  | { op: 'camera'; cmd?: 'follow' | 'look'; unitId?: string }
  /** A look around the field when all is over. */
  | { op: 'aftermath'; winner?: Side }
  /** Plays a battle without a server. */
  | { op: 'demo'; terrain?: BattlefieldRecord['terrain']; side?: Side }
  | { op: 'skipIntro' | 'close' };

export type WarOrder = 'move' | 'attack' | 'hold' | 'stop' | 'auto';

/** A step of a battle. What it does not tell stays as it was. */
export interface StepRecord {
  /** Steps play in this order. */
  n: number;
  battleId?: Id;
  units?: SquadStep[];
  /** Squads that come, and the ids of those that leave. */
  join?: SquadRecord[];
  leave?: string[];
  buildings?: WarBuildingStep[];
  ships?: WarShipRecord[];
  shots?: ShotRecord[];
  events?: (LandEvent | SeaEvent)[];
  /** The skills that commanders cast. */
  skills?: SkillRecord[];
  /** Who strikes whom. Without them the view guesses who has the better of it. */
  hits?: HitRecord[];
  capture?: CaptureRecord | null;
  focus?: FocusRecord;
  /** The ids of squads that run through a breach. */
  pouring?: string[];
  forces?: Sides<TallyRecord>;
  formation?: Partial<Sides<Formation | (string & {})>>;
  wind?: WindRecord;
  /** The clock at the top. */
  endsAt?: Time | null;
}

/** What is worth a look from near: with an `importance` of 4 or 5. */
export interface FocusRecord extends Point {
  importance?: number;
  closeUp?: boolean;
}

export interface SquadStep
  extends Pick<SquadRecord, 'id' | 'hp' | 'men' | 'pos' | 'state' | 'target' | 'manual' | 'stance' | 'goal'> {
  /** Of a commander. */
  rage?: number;
  burning?: boolean;
  /** What an engine works at. */
  engine?: EngineTask;
}

export interface EngineTask {
  task: 'ram' | (string & {});
  target?: string;
}

export interface WarBuildingStep extends Pick<WarBuildingRecord, 'id' | 'hp' | 'state'> {
  burning?: boolean;
}

export interface ShotRecord {
  from: string;
  /** A squad, a building or a cell. */
  to: string | Cell;
  /** False misses. */
  hit?: boolean;
  /** Without it, what its kind shoots. */
  kind?: 'arrow' | 'bolt' | 'stone' | 'cannon' | 'fire';
  /** When in the step: 0 to 1. */
  at?: number;
  /** Arrows burn. */
  fire?: boolean;
  /** Archers on a wall shoot. */
  fromWall?: boolean;
  /** The number of a ship's gun, and what it aims at. */
  gun?: number;
  part?: 'sail' | 'mast' | 'rudder';
}

export interface SkillRecord {
  /** The id of the squad that casts it. */
  commander: string;
  skill: ClassSkill | CrownSkill | (string & {});
  /** In place of the view's own. */
  name?: Name;
  targets?: string[];
  damage?: number;
  stunned?: string[];
  /** What is marked on the ground, and where. */
  area?: 'line' | 'circle' | (string & {});
  center?: Cell;
  /** Cells. */
  range?: number;
  /** 2 is a pet's second skill, a shield or a rally: it shows by what the targets gain. */
  slot?: 1 | 2;
  buff?: BuffRecord;
}

/** What squads gain, in per cent, and for how many steps. */
export interface BuffRecord {
  kind: 'shield' | (string & {});
  steps?: number;
  pct?: number;
}

export interface HitRecord {
  from: string;
  to: string;
  dmg?: number;
  /** It beats this kind. */
  counter?: boolean;
  /** How many times stronger that makes it. */
  mult?: number;
}

/** What happens on land in a step. An `importance` of 4 or 5 asks for a look from near. */
export type LandEvent = { importance?: number } & (
  | { kind: 'crit'; target: string }
  | { kind: 'dodge' | 'block' | 'commanderDown'; id: string }
  /** Lightning springs from a pet through its targets. */
  | { kind: 'chase'; id: string; targets: string[] }
  /** A squad gets back hit points. */
  | { kind: 'repair'; target: string; hp?: number }
  /** A squad runs, or with a `side` alone all of it. */
  | { kind: 'rout'; id?: string; side?: Side }
  /** Reinforcements: of a side, or of a team that attacks for the `wave`th time. */
  | { kind: 'wave'; side?: Side; units?: string[]; team?: string; wave?: number }
  /** A team takes the place. */
  | { kind: 'captured'; team: string }
  | { kind: 'ram'; gate: string; dmg?: number }
  | { kind: 'gateBroken' | 'wallBreach'; id: string }
  /** A ladder leans at the wall, and soldiers climb over it. */
  | { kind: 'ladderSet' | 'climbWall' | 'ladderUp'; unit: string; x?: number; y?: number }
  /** Squads and buildings catch fire, and burn. */
  | { kind: 'ignite' | 'burn'; id: string; dmg?: number }
  | { kind: 'buildingBroken'; id: string; by?: 'fire' | (string & {}) }
  /** Stones fall on a building. */
  | { kind: 'bombard'; target: string; dmg?: number }
  /** The archers on these walls shoot, or on all. */
  | { kind: 'wallVolley'; units?: string[] }
);

/** How a battle ends. */
export interface BattleEndRecord {
  battleId?: Id;
  /** Nobody has won without it. */
  winner?: Side | null;
  reason?: 'disbanded' | 'capture' | 'retreat' | (string & {});
  /** What became of the men of both sides. */
  stats?: Partial<Sides<BattleStats>>;
}

export interface BattleStats {
  start: number;
  standing?: number;
  losses?: number;
  wounded?: number;
  fled?: number;
}
