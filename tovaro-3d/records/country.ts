/** What lives in the country around and on its roads: armies, rebels, caravans, camps, jobs and places in the wild. */

import type { Point } from '../core/motion.ts';
import type {
  Emblem,
  Facing,
  Id,
  LegionRecord,
  Name,
  OwnerRecord,
  Path,
  PetColor,
  TileBounds,
  Time,
} from './basics.ts';
import type { LookRecord } from './pets.ts';

export type SoldierKind = 'recruit' | 'infantry' | 'archer' | 'cavalry_horse' | 'cavalry_elephant' | 'engineer';
export type EngineKind = 'catapult' | 'ram' | 'ladder' | 'tower_cart' | 'cannon';

export interface MarchesRecord {
  serverNow?: Time;
  iso3?: string;
  /** Armies on the road. */
  marches?: MarchRecord[];
  /** Armies that camp in the field. */
  field?: FieldArmyRecord[];
  battling?: FighterRecord[];
  /** Rebel camps, as in `wild`. */
  wild?: WildCampRecord[];
}

/** Where a pet fights: "In battle" stands over the place. */
export interface FighterRecord extends Point {
  petName?: Name;
}

/** An army, wherever it is. */
interface ArmyRecord extends Equipment {
  armyId?: Id;
  armyName?: Name;
  mine?: boolean;
  /** Shown on the host's map as a friend's, as all armies of the own legion are. */
  ally?: boolean;
  /** What its soldiers are; foot soldiers without it. */
  kind?: SoldierKind | EngineKind | (string & {});
  /** 1 to 3. */
  level?: number;
  /** Without men nobody walks behind the general. */
  men?: number;
  menMax?: number;
  owner?: OwnerRecord & { legion?: LegionRecord | null };
  /** In place of the owner's name. */
  ownerName?: Name;
  /** The pet that leads it, if not its owner: it is not in town meanwhile. */
  leaderKey?: string;
  /** The pet at its head. Without one a soldier carries the flag. */
  general?: GeneralRecord | null;
  /** In place of those of the owner's legion. */
  teamColor?: string;
  emblem?: Emblem;
}

/** How good a squad's armour is, and its weapons, if they differ. */
export interface Equipment {
  quality?: Grade;
  weaponQuality?: Grade;
}

export type Grade = 'common' | 'fine' | 'rare' | 'epic';

/** A pet; with neither `color` nor `look` an officer in gold. */
export interface GeneralRecord {
  name?: Name;
  color?: PetColor;
  /** Or as your server has it. */
  look?: LookRecord | object;
}

export interface MarchRecord extends ArmyRecord {
  id: Id;
  dir: 'out' | 'back';
  men: number;
  path: Path;
  departAt: Time;
  arriveAt: Time;
  /** How an army comes home: its flag down and its ranks loose, unless it has won. */
  result?: 'win' | 'lose' | 'retreat';
  /** Men on stretchers, and a cart for them. */
  wounded?: number;
  /** An army that has won brings a cart of it home. */
  loot?: unknown;
  /** Tells apart the armies of one pet that march to one place; `followMarch` finds them by it, too. */
  battleId?: Id;
  /** The pet runs after its army. Without it, it walks at the head at once. */
  leaderPath?: { path: Path; departAt: Time; arriveAt: Time };
}

export interface FieldArmyRecord extends ArmyRecord, Point {
  armyId: Id;
}

export interface WildRecord {
  serverNow?: Time;
  iso3?: string;
  camps: WildCampRecord[];
}

/** A camp of rebels. */
export interface WildCampRecord extends Point {
  id: Id;
  /** 1 to 10. */
  level?: number;
  /** "In battle" stands over a camp that is attacked, and who has lost runs. */
  state?: 'fighting' | 'routed' | (string & {});
  /** Who sits around the fire; foot soldiers without it. */
  units?: WildUnitRecord[];
  /** The player attacks it: it is drawn before others. */
  mine?: boolean;
}

export interface WildUnitRecord {
  kind: SoldierKind | (string & {});
  men?: number;
}

export interface CaravansRecord {
  serverNow?: Time;
  iso3?: string;
  /** Without them the last ones stay. */
  routes?: RouteRecord[];
  caravans?: CaravanRecord[];
}

export interface RouteRecord {
  id: Id;
  points: Path;
  /** Which crates stand where it is loaded. */
  kind?: CaravanKind;
}

export type CaravanKind = 'ox' | 'elephant' | 'horse' | 'cart';

export interface CaravanRecord {
  id: Id;
  /** The id of its route. */
  route: Id;
  kind?: CaravanKind;
  /** 1 to 6 carts. */
  units?: number;
  /** What it carries: an item's id. */
  cargo?: string | string[];
  /** It drives the route from its end to its start, and empty. */
  back?: boolean;
  departAt: Time;
  /** Seconds from one journey to the next; without it there is only one. */
  period?: number;
  tilesPerSec: number;
  /** How long it stands at the end, 60 without it. */
  unloadSeconds?: number;
}

/** The district where players have barracks. */
export interface CampRecord {
  bounds: TileBounds;
  /** Soldiers drill before it. */
  office?: OfficeRecord;
}

export interface OfficeRecord extends Point {
  id: Id;
  w: number;
  h: number;
  door?: Point;
}

export interface CampSlotsRecord {
  serverNow?: Time;
  iso3?: string;
  slots: CampSlotRecord[];
  /** If the city's summary did not bring it. */
  camp?: CampRecord;
}

export interface CampSlotRecord extends Point {
  id: Id;
  /** Tiles, 4 without them. */
  w?: number;
  h?: number;
  /** East without it. */
  facing?: Facing;
  /** 1 to 5; 0 is an empty place. */
  level: number;
  /** A scaffold stands there. */
  building?: boolean;
  /** A golden ring lies around the own barracks. */
  mine?: boolean;
  owner?: OwnerRecord | null;
  legion?: LegionRecord | null;
}

export interface JobsRecord {
  serverNow?: Time;
  iso3?: string;
  jobs: JobRecord[];
}

/** A board with a sign and a bar over the place where somebody works. */
export interface JobRecord extends Point {
  id: Id;
  kind: JobKind | (string & {});
  /** Another sign than that of its `kind`; what is unknown has a cogwheel. */
  icon?: JobKind | (string & {});
  startedAt?: Time;
  endsAt?: Time;
  /** From 0 to 1, for jobs without times. */
  progress?: number;
  mine?: boolean;
  /** "THA~sea" for a job at sea. */
  scene?: string;
}

export type JobKind = 'gather' | 'craft' | 'build' | 'school' | 'farm';

/** The answer to `needMines`. */
export interface MinesRecord {
  serverNow?: Time;
  iso3?: string;
  mines: MineRecord[];
  /** Only what lies there is replaced. */
  box?: [x0: number, y0: number, x1: number, y1: number];
}

/** A place in the wild that players and legions fight for. */
export interface MineRecord extends Point {
  id: Id;
  kind: 'mine' | 'cave' | 'crystal' | 'lumber' | 'farm' | 'orchard' | 'fishing';
  /** 1 to 20; each five have a model of their own. */
  level?: number;
  /** That model, if it does not follow from the level. */
  band?: 1 | 2 | 3 | 4;
  name?: Name;
  /** Who holds it: a flag and a name. Without one it is unclaimed. */
  owner?: MineOwnerRecord | null;
  /** The player or his legion holds it: its plate is green, and what it yields rises from it. */
  mine?: boolean;
  /** Who guards it, with their tents. */
  garrison?: { kind: 'garrison' | 'militia' | 'rebel' } | null;
  /** "battle" draws a red ring; with "counter" rebels gather to take it back. */
  state?: 'battle' | 'counter' | (string & {});
  /** When the rebels come. */
  counterAt?: Time;
  /** "Full" stands on its plate. */
  stashFull?: boolean;
  /** Another time is another harvest, which rises from the place. */
  lastHarvestAt?: Time | null;
  /** How much of which item: `{ iron_ore: 3 }`. */
  lastHarvest?: Record<string, number> | null;
}

export interface MineOwnerRecord {
  kind: 'player' | 'legion' | 'rebel' | 'pirate';
  name?: Name;
  color?: string;
  emblem?: Emblem;
}

export interface LegionBasesRecord {
  serverNow?: Time;
  /** The city's code; the open one without it. */
  city?: string;
  bases: LegionBaseRecord[];
}

export interface LegionBaseRecord {
  /** 1 is the slot "L01" of the district "legion". */
  slot: number | string;
  /** How large the camp is, from 12 tiles on. */
  size?: number;
  legion?: LegionRecord;
}
