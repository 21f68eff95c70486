/** The sea: its chart, and who sails there. */

import type { Point } from '../core/motion.ts';
import type { Id, Name, Path, TileBounds, Time } from './basics.ts';
import type { JobRecord } from './country.ts';
import type { PetShip } from './pets.ts';

/** A ring around the middle of the sea. */
export interface SeaZoneRecord {
  /** What lies in "sea_near" shows from afar, too. */
  id: Id;
  name: Name;
  center: Point;
  ring: [inner: number, outer: number];
  locked?: boolean;
}

export interface IslandRecord {
  id: Id;
  name: Name;
  kind: 'rainforest' | 'lighthouse' | 'pirate_cove' | (string & {});
  /** Its middle tile. */
  cx: number;
  cy: number;
  bounds: TileBounds;
  /** The id of its zone. */
  zone: Id;
  /** A tile on shore, and the one beside it where boats stop. */
  landing?: LandingRecord;
  /** The lighthouse. */
  building?: IslandBuilding;
  /** Its name shows under the clouds, too. */
  discovered?: boolean;
}

export interface LandingRecord extends Point {
  boatX: number;
  boatY: number;
}

export interface IslandBuilding extends Point {
  w: number;
  h: number;
  door?: Point;
}

export interface SeaPlaceRecord extends Point {
  id: Id;
  zone: Id;
}

export interface PortRecord extends Point {
  /** Without a pier there is nothing to see of the port. */
  pier: TileBounds;
  berths?: PortBerth[];
}

/** Where a boat lies. */
export interface PortBerth extends Point {
  id: Id;
  kind: 'player' | 'cargo';
  w?: number;
  h?: number;
}

/** A sea chart; its tiles come with `chunks`. */
export interface SeaRecord {
  serverNow?: Time;
  /** Opens a chart that you have told before also while the own pet is in town. */
  open?: boolean;
  sea: ChartRecord;
  zones?: SeaZoneRecord[];
  islands?: IslandRecord[];
  fishingSpots?: SeaPlaceRecord[];
  wrecks?: SeaPlaceRecord[];
  /** What can be gathered on the islands. */
  nodes?: SeaNodeRecord[];
  port?: PortRecord;
  /** A pirate stands at the cove, a keeper at the lighthouse. */
  pirate?: boolean;
  lighthouse?: boolean;
  /** These may come along, or with methods of their own. */
  boats?: BoatRecord[] | object[];
  jobs?: JobRecord[];
}

export interface ChartRecord {
  /** The city's code. */
  city: string;
  /** The chart's own name: the city's code followed by "~sea". */
  scene: string;
  /** Tiles. */
  width: number;
  height: number;
  /** The side of a chunk, 32 without it. */
  chunkSize?: number;
  /** Another text means other tiles. */
  tilesHash?: string;
}

export interface SeaNodeRecord extends Point {
  id: Id;
  kind: string;
  /** The id of its island. */
  region?: Id;
}

export interface SeaShipsRecord {
  serverNow?: Time;
  ships: SeaShipRecord[];
  cargo?: CargoRecord;
}

/** When the next cargo ship comes: the board at the port tells. */
export interface CargoRecord {
  inPort?: boolean;
  nextArriveAt?: Time;
  everyMinutes?: number;
  stayMinutes?: number;
}

export interface SeaShipRecord extends Point {
  id: Id;
  /** "cargo" is the cargo ship, all others are fishing boats. */
  kind?: 'cargo' | (string & {});
  name?: Name;
  state?: 'sailing' | 'arriving' | 'leaving' | 'fishing' | 'docked';
  /** Degrees: 0 is east, 90 south. */
  heading?: number;
  /** Where it sails, and when: without these it never moves. */
  path?: Path;
  legStart?: Time;
  legEnd?: Time;
  /** Of a cargo ship in port. */
  berthId?: Id;
  arriveAt?: Time;
  departAt?: Time;
}

export interface PiratesRecord {
  serverNow?: Time;
  fleets: PirateFleetRecord[];
}

export interface PirateFleetRecord extends Point {
  id: Id;
  name?: Name;
  level?: number;
  ships: { kind: 'pirate_sloop' | 'pirate_brig' | (string & {}) }[];
  heading?: number;
  path?: Path;
  legStart?: Time;
  legEnd?: Time;
}

/** Where the clouds have gone, in addition to what was told before. */
export interface FogRecord {
  /** Squares of 16 × 16 tiles: column + 40 × row. */
  lit?: number[];
  /** The ids of islands whose names show. */
  islands?: Id[];
  /** Takes all clouds away. */
  off?: boolean;
}

export interface BoatsRecord {
  serverNow?: Time;
  boats: BoatRecord[];
}

/** A boat at its mooring. */
export interface BoatRecord {
  /** Its pet. */
  key: string;
  petName?: Name;
  ship?: PetShip;
  /** The id of a berth of the port; without one it takes a free place. */
  berth?: Id;
  mine?: boolean;
  /** It is out with its pet, and not at the pier. */
  atSea?: boolean;
}

/** The own fleet. */
export interface NavyRecord {
  serverNow?: Time;
  fleet: FleetRecord | null;
  /** Without them the last ones stay. */
  ships?: NavyShipRecord[];
}

export interface FleetRecord {
  /** In "port" its ships lie at the berths of the shipyard. Any other word than this and "battle" shows it on the chart. */
  state: 'port' | 'battle' | 'sailing' | (string & {});
  at?: Point;
  sail?: VoyageRecord | null;
  formation?: 'wedge' | 'line' | 'column';
}

export interface VoyageRecord {
  path: Path;
  departAt: Time;
  arriveAt: Time;
}

export interface NavyShipRecord {
  /** Comes back in taps. */
  id?: Id;
  kind: ShipKind;
  /** The id of a berth of the shipyard. Without one it shows at sea only. */
  berth?: Id;
  /** It is lost, and does not sail with the others. */
  sunk?: boolean;
}

export type ShipKind = 'skiff' | 'ballista_ship' | 'warship' | 'flagship';

/** Shows ships one by one. */
export interface ShowcaseRecord {
  op?: 'show' | 'next' | 'prev' | 'reset' | 'close';
  /** Which can be paged through; all without them. A `name` replaces the view's own. */
  ships?: (ShipKind | { kind: ShipKind; name?: Name })[];
  /** The one to begin with. */
  kind?: ShipKind;
}
