/**
 * The types of both directions, for web shells written in TypeScript: `QuilMethods` is what a host may call,
 * `HostMessage` what it gets back. docs/host-interface.md has an example of each.
 */

import type { Point } from './core/motion.ts';
import type { Outside } from './core/outside.ts';
import type { Quality } from './core/quality.ts';
import type { Lang, TileBounds } from './model/types.ts';

/** Every method takes its argument as a value or as its JSON text. */
export type Arg<T> = T | string | null;

/** The server's own records, whatever type the host has for them. */
type Records = Arg<object>;

/** Ids come back as they were sent. */
export type Id = string | number;

export interface InitSettings {
  /** The own pet's key. */
  myKey?: string;
  mode?: 'world' | 'temple';
  lang?: Lang;
  muted?: boolean;
  quality?: Quality | 'auto';
  /** How strong the phone is, 0 to 100; better than what a web view can find out by itself. */
  deviceScore?: number;
  /** Reduced motion: fixes the low tier. */
  reduced?: boolean;
  /** May the own pet be tapped? */
  pickSelf?: boolean;
  /** Ask for the changes around the camera every 20 s. */
  autoRefresh?: boolean;
  /** Open interiors, the temple and the sea by themselves as the own pet enters them. */
  autoInterior?: boolean;
  debugTools?: boolean;
}

export interface InitRecord extends InitSettings, Outside {
  /** A city or a sea summary may come in the same record. */
  city?: object;
  sea?: object;
  /** A city that the host has normalised itself. */
  parsed?: object;
}

export interface CameraCommand {
  cmd?: 'follow' | 'reset' | 'flyTo' | 'followMarch';
  x?: number;
  y?: number;
  /** Above 1 moves closer. */
  zoomBy?: number;
  /** Radians. */
  yaw?: number;
  pitch?: number;
  /** Tiles. */
  dist?: number;
  overview?: boolean;
  key?: Id;
  id?: Id;
  marchId?: Id;
  armyId?: Id;
  focus?: 'march';
  close?: boolean;
}

export interface FlyToCommand extends Point {
  /** Tiles. */
  dist?: number;
  id?: Id;
}

export interface InsetsCommand {
  top?: number;
  bottom?: number;
  left?: number;
  right?: number;
  /** Physical pixels. */
  unit?: 'px';
}

export interface PlayCommand {
  action: string;
  /** "me", "temple" or a pet's key. */
  target?: string;
  text?: string;
  id?: Id;
  level?: number;
  label?: string;
}

export interface AudioCommand {
  /** Volumes from 0 to 1. */
  music?: number;
  sfx?: number;
  mute?: boolean;
  /** The folder of the sound files. */
  base?: string;
}

export interface DebugCommand {
  /** An hour, "auto" or a name such as "dusk". */
  timeOfDay?: number | string | null;
  /** How dark it is to be, 0 to 1. */
  night?: number | string | null;
  motionProbe?: boolean;
  probeTrace?: string;
}

/** A piece that stands freely: metres from the middle of its floor, z towards the street, and degrees. */
export interface FreePiece {
  id: string;
  itemId: string;
  x: number;
  z: number;
  rot?: number;
  /** The footprint that the server reckons with; without it that of the model counts. */
  place?: { w: number; d: number; mount?: 'floor' | 'wall' | 'ceiling' };
  /** Comes back in `furnishTap`. */
  special?: boolean;
}

/** A piece on one of the home's numbered places. */
export interface SlotPiece {
  itemId: string;
  roomSlot: number;
  /** Degrees. */
  rotation?: number;
}

/** A rectangle on the floor, turned about its middle: metres and degrees. */
export interface FloorArea {
  id: string;
  x: number;
  z: number;
  w: number;
  d: number;
  rot?: number;
}

/** Where furniture may stand. What is left out follows from the level of the house. */
export interface FloorPlan {
  /** Width and depth. */
  W?: number;
  D?: number;
  /** The steps that places (metres) and headings (degrees) snap to. */
  grid?: number;
  rotStep?: number;
  /** What pieces keep from the walls, and how deep the way in stays free. */
  wallGap?: number;
  doorClear?: number;
  door?: { x: number; width: number };
  /** What belongs to the house; one may stand on a rug. */
  fixed?: (FloorArea & { rug?: boolean })[];
  /** What must stay free, and the code that says so. */
  keepout?: (FloorArea & { code?: string })[];
}

export interface FurnishCommand {
  /** Begins and ends furnishing. */
  on?: boolean;
  /** All pieces of the house, as the server has them now. Those for the yard among them go there. */
  items?: FreePiece[] | SlotPiece[];
  room?: FloorPlan;
  /** Only an empty list of its own empties the yard. */
  yard?: { items?: FreePiece[]; room?: FloorPlan };
  /** What the player takes from the store; null puts it back. */
  hold?: string | { itemId: string; place?: FreePiece['place'] } | null;
  /** Where the held piece is to stand, if its id does not say it. */
  area?: 'yard';
  /** The id of a free piece; null chooses none. */
  select?: string | null;
  /** The number of a place, or the id of a free piece, "hold" for the held one, true for the chosen one. */
  rotate?: number | string | true;
  /** Degrees, for free pieces; 45 without it. */
  by?: number;
  /** The number of a place, or the id of a free piece. */
  remove?: number | string;
  /** Puts everything back to where the last list had it. */
  cancel?: true;
  /** The headings that pieces on numbered places go through, in degrees. */
  rotations?: number[];
}

// The records of your server, with the fields that the view reads. Methods take any record: name these types where you
// want the compiler to check yours.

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

export interface QuilMethods {
  init(settings?: Arg<InitRecord | InitSettings>): void;
  chunks(chunks?: Records): void;
  me(me?: Arg<{ serverNow?: Time; pet: PetState | null }> | Records): void;
  pets(pets?: Arg<{ serverNow?: Time; scene?: string; pets: PetState[] }> | Records): void;
  time(serverNow?: Time | { serverNow: Time }): void;
  setLang(lang?: Lang | { lang: Lang } | null): void;
  setDict(dict?: Records): void;

  sea(summary?: Arg<SeaRecord> | Records): void;
  seaShips(ships?: Arg<{ serverNow?: Time; ships: SeaShipRecord[] }> | Records): void;
  seaPirates(fleets?: Arg<{ serverNow?: Time; fleets: PirateFleetRecord[] }> | Records): void;
  seaFog(fog?: Records): void;
  navy(navy?: Arg<NavyRecord> | Records): void;
  boats(boats?: Records): void;

  marches(marches?: Arg<{ serverNow?: Time; marches: MarchRecord[] }> | Records): void;
  wild(camps?: Records): void;
  caravans(caravans?: Records): void;
  campSlots(slots?: Records): void;
  jobs(jobs?: Records): void;
  mines(mines?: Records): void;
  legionBases(bases?: Records): void;
  weather(weather?: Records): void;
  treasure(treasure?: Records): void;

  hint(hints?: Arg<Outside | { id: Id; icon?: string }[]>): void;
  highlight(ids?: Arg<Id[] | { ids: Id[] }>): void;
  marker(tile?: Arg<Point>): void;
  gain(items?: Records): void;

  room(spec?: Records): void;
  furnish(command?: Arg<FurnishCommand>): void;
  market(market?: Records): void;
  temple(state?: Records): void;
  war(command?: Records): void;
  warStep(steps?: Records): void;
  warEnd(result?: Records): void;
  shipyard(command?: Records): void;

  camera(command?: Arg<CameraCommand>): void;
  flyTo(tile?: Arg<FlyToCommand>): void;
  focusMine(mine?: Id | Arg<{ id: Id; dist?: number }>): void;
  viewport(insets?: Arg<InsetsCommand>): void;
  mapSnapshot(options?: Arg<{ size?: number }>): void;
  pause(): void;
  resume(): void;

  play(command?: Arg<PlayCommand>): void;
  fx(effect?: Records): void;
  petReact(kind?: Arg<{ kind: string; ms?: number }>): void;
  petBubble(text?: Arg<{ text: string; ms?: number }>): void;
  petSay(text?: Arg<{ text: string; ms?: number }>): void;
  petLook(look?: Records): void;
  petPortrait(options?: Arg<{ size?: number; look?: Outside }>): void;

  audio(settings?: Arg<AudioCommand>): void;
  setMuted(muted?: boolean | string): void;
  sfx(name?: Arg<{ name: string; volume?: number }>): void;

  setQuality(tier?: Quality | 'auto'): void;
  autoQuality(on?: boolean | string): void;
  perf(hidden?: Arg<{ hide: string[] }>): void;
  debug(command?: Arg<DebugCommand>): void;
  dispose(): void;
}

/** The page global `Quil`. */
export type QuilApi = QuilMethods & { readonly version: string };

export type Mode = 'world' | 'sea' | 'temple' | 'room' | 'war' | 'shipyard';

export interface ReadyMessage {
  type: 'ready';
  webgl: boolean;
  version: string;
  protocol: number;
  gpu: { renderer: string; maxTextureSize: number; webgl2: boolean; parallelShaderCompile: boolean } | null;
  suggestedQuality: Quality;
}

/** What a tap met: "ground", "me", "pet", "building", "plot", "node", "func" … with the fields of that kind. */
export interface TapTarget extends Outside {
  kind: string;
}

/** Asks for the chunks that a rectangle of tiles covers; `tiles` false asks only for what changes on them. */
export interface NeedChunksMessage extends TileBounds {
  type: 'needChunks';
  tiles: boolean;
  iso3: string;
  sea?: true;
}

export interface MarchPos extends Point {
  id: Id;
  armyId: Id | null;
  name: string | null;
  kind: string | null;
  mine: boolean;
  ally: boolean;
  dir: string;
  arriveAt: unknown;
  /** The way that is left, from where the march is now. */
  path: [x: number, y: number][];
}

type FlyToAnswer =
  | { ok: true; id?: Id; marchId?: Id; armyId?: Id | null; x: number; y: number }
  | { ok: false; reason: 'NOT_MARCHING' | 'NO_PATH'; marchId?: Id; armyId?: Id };

type FocusMineAnswer = { ok: true; id?: Id; x: number; y: number } | { ok: false; id: Id; reason: 'NOT_FOUND' };

export type Side = 'a' | 'b';

/** Column and row of a battlefield. */
export type Cell = readonly [x: number, y: number];

export interface UnitReport {
  id: string;
  side: Side;
  mine: boolean;
  kind: string;
  /** 1 to 3. */
  level: number;
  /** As the host sent it. */
  general: unknown;
  hp: number;
  hpMax: number;
  men: number;
  menMax: number;
  state: string;
  /** The player leads it. */
  manual: boolean;
  stance: string;
  goal: Cell | null;
  dead: boolean;
  /** Null while it waits for its place. */
  cell: Cell | null;
  selected: boolean;
  team: string | null;
}

export type WarTapTarget =
  { kind: 'cell'; cell: Cell } | { kind: 'unit' | 'building'; id: string; cell: Cell; side: Side };

/** In battles with ships a tap also tells which one it met. */
type ShipTap = {
  kind?: 'ship' | 'sea';
  cell?: readonly number[];
  shipId?: string | null;
  mine?: boolean | null;
  selectedShip?: string | null;
};

/** What a battle answers. */
export type WarMessage =
  | { type: 'warReady'; id: unknown }
  | { type: 'warUnits'; units: UnitReport[] }
  | {
      type: 'warSkill';
      unitId: string;
      ok: boolean;
      reason?: string;
      /** A step has brought the cast. */
      cast?: true;
      rage?: number;
      rageMax?: number;
      cooldownMs?: number;
    }
  | { type: 'warPlace'; unitId: string; cell: Cell; swapWith?: string }
  | { type: 'warUnplace'; unitId: string }
  | ({ type: 'warTap'; target: WarTapTarget } & ShipTap)
  | { type: 'warAttack'; unitId: string; targetId: string }
  | { type: 'warMove'; unitId: string; cell: Cell }
  | { type: 'warSelect'; unitId: string | null }
  | { type: 'warCapture'; holder: string | null; by: string | null; progress: number; steps?: number; need?: number }
  | { type: 'warStepDone'; n: number }
  | { type: 'warIntroDone' }
  | { type: 'warDone'; winner: Side | null };

/** What the market street answers. */
export type MarketMessage =
  | { type: 'stallFocus'; stallId: Id | null; vacant: boolean; npc?: boolean; rentable?: boolean }
  | { type: 'stallItem'; stallId: Id; itemId: string; listingId?: Id | null }
  | { type: 'stallRent'; stallId: Id }
  | { type: 'marketStreet'; street: string };

export interface ShipyardMessage {
  type: 'shipyard';
  kind: string;
  index: number;
  count: number;
  name: string;
}

/** Whether a piece may stand where it is; `with` has the ids of what is in its way. */
export interface FurnishVerdict {
  ok: boolean;
  code?: 'OUT_OF_ROOM' | 'BLOCKS_DOOR' | 'BLOCKS_PATH' | 'OVERLAP' | (string & {});
  with?: string[];
}

interface Placed {
  itemId: string;
  x: number;
  z: number;
  rot: number;
  /** Missing in the house. */
  area?: 'yard';
}

export type FurnishMessage =
  /** Pieces that have no place in this home come along: those that a list only named have no `roomSlot`. */
  | { type: 'furnishChanged'; items: (Pick<SlotPiece, 'itemId'> & Partial<SlotPiece>)[] }
  | ({ type: 'furnishPlace' } & Placed & FurnishVerdict)
  | ({ type: 'furnishMove'; id: string } & Placed & FurnishVerdict)
  | {
      type: 'furnishTap';
      /** "place" while furnishing, "view" at other times; missing when a piece was put on an empty numbered place. */
      mode?: 'place' | 'view';
      /** Null where nothing stands. */
      itemId: string | null;
      /** The numbered place; null for pieces that stand freely. */
      roomSlot?: number | null;
      /** What stood on the numbered place before. */
      replaced?: string;
      /** Of free pieces only. */
      id?: string | null;
      x?: number;
      z?: number;
      rot?: number;
      special?: true;
      area?: 'yard';
    };

/** What other scenes with a channel of their own answer; the fields are those of the channel. */
export interface ChannelMessage extends Outside {
  type: 'motionProbe';
}

export type HostMessage =
  | ReadyMessage
  | { type: 'tap'; target: TapTarget }
  | NeedChunksMessage
  | { type: 'needSea'; iso3: string; scene: string }
  | ({ type: 'needCamp'; iso3: string } & TileBounds)
  | { type: 'needMines' | 'needJobs'; iso3: string }
  | { type: 'mode'; mode: Mode; inside?: string | null }
  | { type: 'view'; x: number; y: number; follow: boolean }
  | { type: 'camera'; x: number; y: number; yaw: number }
  | { type: 'camView'; custom: boolean; mode: Mode }
  | { type: 'district'; id: Id | null; name: unknown }
  | { type: 'night'; value: number }
  | { type: 'fps'; value: number }
  | { type: 'quality'; value: Quality; auto: true; reason: string; fps?: number }
  | { type: 'animDone'; target: string; action: string; id?: unknown }
  | { type: 'houseDone'; plotId: string; level: number; name: string; mine: boolean }
  | { type: 'overview3d'; on: boolean }
  | { type: 'petTap' }
  | { type: 'petPortrait'; image: string; size: number; rev: string; error?: string }
  | {
      type: 'mapSnapshot';
      iso3: string;
      width: number;
      height: number;
      scale: number;
      image: string;
      complete: boolean;
    }
  | { type: 'marchPos'; iso3: string; list: MarchPos[] }
  | ({ type: 'focusMine' } & FocusMineAnswer)
  | ({ type: 'flyTo' } & FlyToAnswer)
  | { type: 'lang'; lang: Lang; changed: boolean }
  | { type: 'dict'; count: number; lang: Lang }
  | { type: 'audio'; state: 'suspended' | 'running' }
  | { type: 'error'; message: string; code: string }
  | { type: 'debug'; state: Outside }
  | WarMessage
  | MarketMessage
  | ShipyardMessage
  | FurnishMessage
  | ChannelMessage;
