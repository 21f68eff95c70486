/**
 * The records of the host's server, with the fields that the view reads. Methods take any record: name these types
 * where the compiler is to check yours.
 */

import type { Point } from './core/motion.ts';
import type { Lang, TileBounds } from './model/types.ts';

/** Ids come back as they were sent. */
export type Id = string | number;

export type Side = 'a' | 'b';

/** Column and row of a battlefield. */
export type Cell = readonly [x: number, y: number];

/** A text, or one for each language. */
export type Name = string | { [L in Lang]?: string };

/** ISO 8601 in server time, or milliseconds since 1970. */
export type Time = string | number;

export type Path = (Point | [x: number, y: number])[];

/** What a pet does. Without `path` it stays where it is. */
export interface TaskRecord {
  /** "move" for all that leads along a path. */
  kind: string;
  /** What it looks like at work: "mine", "fish", "sail" … */
  activity?: string;
  startedAt?: Time;
  endsAt?: Time;
  path?: Path;
  detail?: object;
}

export interface PetPosition extends Partial<Point> {
  /** The city's code, or the chart's `scene` for a pet at sea. */
  scene?: string;
  /** The official building that it is in. */
  inside?: Id | null;
  /** Of a pet at sea: its ship, and where that waits while the pet is ashore. */
  sea?: { mode?: 'sail' | 'land'; ship?: 'boat' | 'big_ship' | 'galleon'; boat?: Point };
}

export interface PetState {
  key: string;
  /** The own pet's; others have a `petName`. */
  name?: Name;
  petName?: Name;
  level?: number;
  /** "gold", "mint" … or "#e07040". */
  color?: string;
  look?: object;
  pos?: PetPosition;
  task?: TaskRecord | null;
}

export interface MarchRecord {
  id: Id;
  armyId?: Id;
  armyName?: Name;
  mine?: boolean;
  ally?: boolean;
  dir: 'out' | 'back';
  /** The kind of its soldiers: "infantry", "archer", "catapult" … */
  kind?: string;
  /** 1 to 3. */
  level?: number;
  /** Without men nobody walks behind the general. */
  men: number;
  menMax?: number;
  path: Path;
  departAt: Time;
  arriveAt: Time;
  owner?: { key: string; petName?: Name; legion?: { name?: Name; color?: string; emblem?: string } };
  /** The pet at its head. */
  general?: { name?: Name; color?: string; look?: object };
}

/** A ring around the middle of the sea. */
export interface SeaZoneRecord {
  /** What lies in "sea_near" shows from afar, too. */
  id: string;
  name: Name;
  center: Point;
  ring: [inner: number, outer: number];
  locked?: boolean;
}

export interface IslandRecord {
  id: string;
  name: Name;
  kind: 'rainforest' | 'lighthouse' | 'pirate_cove' | (string & {});
  /** Its middle tile. */
  cx: number;
  cy: number;
  bounds: TileBounds;
  /** The id of its zone. */
  zone: string;
  /** A tile on shore, and the one beside it where boats stop. */
  landing?: { x: number; y: number; boatX: number; boatY: number };
  /** The lighthouse. */
  building?: { x: number; y: number; w: number; h: number; door?: Point };
  /** Its name shows under the clouds, too. */
  discovered?: boolean;
}

export interface SeaPlaceRecord extends Point {
  id: Id;
  zone: string;
}

export interface PortRecord extends Point {
  /** Without a pier there is nothing to see of the port. */
  pier: TileBounds;
  berths?: { id: string; kind: 'player' | 'cargo'; x: number; y: number; w?: number; h?: number }[];
}

/** A sea chart; its tiles come with `chunks`. */
export interface SeaRecord {
  serverNow?: Time;
  /** Opens a chart that you have told before also while the own pet is in town. */
  open?: boolean;
  sea: {
    /** The city's code. */
    city: string;
    /** The chart's own name: the city's code followed by "~sea". */
    scene: string;
    width: number;
    height: number;
    chunkSize?: number;
    /** Another text means other tiles. */
    tilesHash?: string;
  };
  zones?: SeaZoneRecord[];
  islands?: IslandRecord[];
  fishingSpots?: SeaPlaceRecord[];
  wrecks?: SeaPlaceRecord[];
  /** What can be gathered on the islands; `region` is the island's id. */
  nodes?: (Point & { id: Id; kind: string; region?: string })[];
  port?: PortRecord;
  /** A pirate stands at the cove, a keeper at the lighthouse. */
  pirate?: boolean;
  lighthouse?: boolean;
  boats?: object[];
}

export interface SeaShipRecord extends Point {
  id: string;
  /** "cargo" is the cargo ship, all others are fishing boats. */
  kind?: string;
  name?: Name;
  state?: 'sailing' | 'arriving' | 'leaving' | 'fishing' | 'docked';
  /** Degrees: 0 is east, 90 south. */
  heading?: number;
  path?: Path;
  legStart?: Time;
  legEnd?: Time;
  /** Of a cargo ship in port. */
  berthId?: string;
  arriveAt?: Time;
  departAt?: Time;
}

export interface PirateFleetRecord extends Point {
  id: string;
  name?: Name;
  level?: number;
  ships: { kind: string }[];
  heading?: number;
  path?: Path;
  legStart?: Time;
  legEnd?: Time;
}

export interface NavyRecord {
  serverNow?: Time;
  fleet: {
    /** Any other word than "port" and "battle" shows the fleet on the chart. */
    state: 'port' | 'battle' | 'sailing' | (string & {});
    at?: Point;
    sail?: { path: Path; departAt: Time; arriveAt: Time };
    formation?: 'wedge' | 'line' | 'column';
  } | null;
  ships?: { id?: Id; kind: ShipKind; berth?: string; sunk?: boolean }[];
}

export type ShipKind = 'skiff' | 'ballista_ship' | 'warship' | 'flagship';

/** A ship of a battle. Later records need only what has changed. */
export interface WarShipRecord {
  id: string;
  side?: Side;
  kind?: ShipKind;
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
  | { kind: 'shoreBombard'; ships?: { kind: ShipKind }[]; target?: { buildings: string[] }; seconds?: number }
  | { kind: 'landing'; units: string[]; boats?: number; seconds?: number };

/** What can be done in rooms: the `functions` of buildings, and what a tap in there answers. */
export type RoomFunction =
  | ('claim_plot' | 'buy_plot' | 'land_prices' | 'starter' | 'leaderboard' | 'teleport' | 'exit' | 'overview')
  | ('rent_apartment' | 'rest' | 'storage' | 'worship' | 'visit' | 'trade' | 'shop' | 'shop_buy' | 'shop_sell')
  | ('chat' | 'orders' | 'learn' | 'medicine' | 'heal' | 'inbox' | 'mail' | 'locker' | 'board' | 'ads' | 'festival')
  | ('craft' | 'repair' | 'big_ship' | 'shipping' | 'buy_local' | 'fish_trade' | 'market' | 'bait' | 'cave' | 'lamp')
  | ('farm' | 'weather' | 'stable' | 'mount' | 'feed' | 'mounts' | 'mount_feed' | 'mount_train' | 'mount_breed')
  | ('depot_take' | 'depot_store' | 'caravan_send')
  | ('troops_hire' | 'troops_gear' | 'troops_form' | 'troops_heal' | 'troops_siege' | 'troops_upkeep')
  | ('legion_manage' | 'legion_members' | 'legion_log' | 'legion_troops' | 'legion_siege' | 'legion_storage')
  | ('legion_train' | 'legion_camp');
