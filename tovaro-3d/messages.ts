/**
 * The types of both directions, for web shells written in TypeScript: `QuilMethods` is what a host may call,
 * `HostMessage` what it gets back. docs/host-interface.md has an example of each.
 */

import type { Point } from './core/motion.ts';
import type { Outside } from './core/outside.ts';
import type { Quality } from './core/quality.ts';
import type {
  Cell,
  CitySummary,
  FloorPlan,
  FreePiece,
  HintRecord,
  Id,
  Lang,
  MarchesRecord,
  MeRecord,
  NavyRecord,
  PetsRecord,
  PiratesRecord,
  SeaRecord,
  SeaShipsRecord,
  Side,
  SlotPiece,
  TileBounds,
  Time,
} from './records.ts';

/** Every method takes its argument as a value or as its JSON text. */
export type Arg<T> = T | string | null;

/** The server's own records, whatever type the host has for them. */
type Records = Arg<object>;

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

/** The settings, and with them what the server tells of a city or its sea, whatever types it has for that. */
export interface InitRecord extends InitSettings, Partial<Record<keyof CitySummary | keyof SeaRecord, unknown>> {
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

export interface FurnishCommand {
  /** With a list: one that is older than the last changes nothing. */
  serverNow?: Time;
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
  /** The id of the free piece that the server has refused; true means the one that was not answered for longest. */
  cancel?: string | number | true;
  /** With `cancel`: the place in the refused `furnishMove`. Then a no that comes twice counts once. */
  at?: { x: number; z: number; rot: number };
  /** The headings that pieces on numbered places go through, in degrees. */
  rotations?: number[];
}

export interface QuilMethods {
  init(settings?: Arg<InitRecord | InitSettings | CitySummary | SeaRecord>): void;
  /** `ChunksRecord`. */
  chunks(chunks?: Records): void;
  me(me?: Arg<MeRecord> | Records): void;
  pets(pets?: Arg<PetsRecord> | Records): void;
  time(serverNow?: Time | { serverNow: Time }): void;
  setLang(lang?: Lang | { lang: Lang } | null): void;
  setDict(dict?: Records): void;

  sea(summary?: Arg<SeaRecord> | Records): void;
  seaShips(ships?: Arg<SeaShipsRecord> | Records): void;
  seaPirates(fleets?: Arg<PiratesRecord> | Records): void;
  /** `FogRecord`. */
  seaFog(fog?: Records): void;
  navy(navy?: Arg<NavyRecord> | Records): void;
  /** `BoatsRecord`. */
  boats(boats?: Records): void;

  marches(marches?: Arg<MarchesRecord> | Records): void;
  /** `WildRecord`. */
  wild(camps?: Records): void;
  /** `CaravansRecord`. */
  caravans(caravans?: Records): void;
  /** `CampSlotsRecord`. */
  campSlots(slots?: Records): void;
  /** `JobsRecord`. */
  jobs(jobs?: Records): void;
  /** `MinesRecord`. */
  mines(mines?: Records): void;
  /** `LegionBasesRecord`. */
  legionBases(bases?: Records): void;
  /** `WeatherRecord`, or its word. */
  weather(weather?: Records): void;
  /** `TreasureRecord`. */
  treasure(treasure?: Records): void;

  hint(hints?: Arg<Outside | HintRecord[]>): void;
  highlight(ids?: Arg<Id[] | { ids: Id[] }>): void;
  marker(tile?: Arg<Point>): void;
  /** A list of `GainRecord`. */
  gain(items?: Records): void;

  /** `RoomRecord` or `HomeRecord`. */
  room(spec?: Records): void;
  furnish(command?: Arg<FurnishCommand>): void;
  /** `MarketRecord`. */
  market(market?: Records): void;
  /** `TempleRecord`. */
  temple(state?: Records): void;
  /** `BattleRecord` to open a battle, then `WarCommand`. */
  war(command?: Records): void;
  /** `StepRecord`, or a list of them. */
  warStep(steps?: Records): void;
  /** `BattleEndRecord`. */
  warEnd(result?: Records): void;
  /** `ShowcaseRecord`. */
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
  /** `LookRecord`. */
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
  /** The tile, outdoors. */
  x?: number;
  y?: number;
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
  with?: Id[];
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
  | ({ type: 'furnishMove'; id: Id } & Placed & FurnishVerdict)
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
      id?: Id | null;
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

/** What a web page posts to the view in its frame: a method, and its argument. */
export type WindowCall = {
  [name in keyof QuilMethods]: { quil: [name, ...Parameters<QuilMethods[name]>] };
}[keyof QuilMethods];

/** What that page hears. */
export type WindowMessage = HostMessage & { source: 'world3d' };
