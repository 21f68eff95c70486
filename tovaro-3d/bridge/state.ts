/** All that the bridge knows, in one record. Each concern is a file of functions over it. */

import type { Outside } from '../core/outside.ts';
import type { Quality } from '../core/quality.ts';
import type { Mode } from '../messages.ts';
import type { ChunkStore } from '../model/chunks.ts';
import type { SceneApi } from '../model/scene-api.ts';
import type { CityModel, MeRecord, PetRecord, ViewInsets } from '../model/types.ts';
import type { WarScene } from '../scenes/battle/api.ts';
import type { CityScene } from '../scenes/city/api.ts';
import type { RoomScene, RoomSpec } from '../scenes/interiors/api.ts';
import type { MarketData } from '../scenes/market/api.ts';
import type { SeaScene } from '../scenes/sea/api.ts';
import type { SeaSummary } from '../scenes/sea/summary.ts';
import type { Shipyard } from '../scenes/showcase/api.ts';
import type { TempleScene, TempleState } from '../scenes/temple/api.ts';
import type { SoundEngine } from '../services/audio/engine.ts';
import type { SoundEvents } from '../services/audio/march-sounds.ts';
import { startQuality } from '../services/quality.ts';
import type { Furnishing } from './rooms/furnishing.ts';
import type { SceneFactories } from './scenes.ts';
import type { BridgeMessage, Report } from './wire.ts';

/** The scene on screen, under its mode's name. There is never more than one. */
export interface LiveScene {
  world?: CityScene;
  sea?: SeaScene;
  temple?: TempleScene;
  room?: RoomScene;
  war?: WarScene;
  shipyard?: Shipyard;
}

/** A record that tells the server's time, with the local time at which it came. */
export interface Stamped {
  data: unknown;
  at: number;
}

/** The last copy of everything the host pushed; a scene that is built anew gets it all again. */
interface Records {
  city: CityModel | null;
  store: ChunkStore;
  /** The host streams the chunks by itself: nothing is asked for, nothing forgotten. */
  external: boolean;
  me: MeRecord | null;
  others: PetRecord[];
  seaPets: PetRecord[];

  lastWeather: unknown;
  lastHints: { id: string; icon: string }[];
  lastCaravans: { routes: unknown[]; caravans: unknown[] } | null;
  lastMarches: unknown;
  lastWild: unknown;
  lastCamp: Outside | null;
  lastCampSlots: unknown;
  lastYard: Outside | null;
  lastJobs: Outside[] | null;
  lastMines: unknown;
  lastBases: { iso: string; bases: unknown[] } | null;
  myNavy: unknown;
  treasureNear: boolean;
  perfHideList: string[];

  seaSum: SeaSummary | null;
  /** By their place, in the order in which each first came. */
  seaChunks: Map<string, Outside>;
  seaShips: Stamped | null;
  seaPirates: Stamped | null;
  seaFog: Outside[];
  seaDock: Outside[] | null;

  marketInit: MarketData;
  pendingTemple: TempleState | null;
}

interface Settings {
  quality: Quality;
  /** The low tier, for scenes that take a flag. */
  reduced: boolean;
  muted: boolean;
  paused: boolean;
  pickSelf: boolean;
  autoRefresh: boolean;
  autoInterior: boolean;
  debugTools: boolean;
  myKey: string;
  vp: ViewInsets;
}

/** Automatic quality: what it counts and what it has decided. Times are local ms. */
export interface AutoQuality {
  on: boolean;
  deviceScore: number | undefined;
  /** The tier it last settled on; a repeated `init` keeps it. */
  settled: Quality | undefined;
  /** The tier of the first automatic start, which it never exceeds. */
  start: Quality | undefined;
  low: number;
  good: number;
  /** Reports to pass over; the first after a change covers shader compilation. */
  skip: number;
  downAt: number;
  upAt: number;
  upFrom: Quality | undefined;
  upBanned: boolean;
}

/** What the host was told or asked last, and when. Local ms, but for mines, jobs and marches: server ms. */
interface Sent {
  /** Undefined until the first report. */
  district: string | null | undefined;
  tile: string;
  viewAt: number;
  camera: string;
  cameraAt: number;
  camView: string;
  night: number;
  nightAt: number;
  marches: string;
  marchesAt: number;
  campAt: number;
  minesAt: number;
  jobsAt: number;
  /** Chunk key → when it was last asked for. */
  chunks: Map<string, number>;
  window: string;
  windowAt: number;
  evictAt: number;
}

export interface MapRequest {
  size: number;
  askedAt: number;
  answeredAt: number;
}

export interface BridgeState extends Records, Settings {
  readonly root: HTMLElement;
  readonly sink: (report: Report) => void;
  readonly scenes: SceneFactories;
  readonly sound: SoundEngine;
  readonly events: SoundEvents;
  /** Carries out a command that the bridge gives itself. */
  readonly command: (message: BridgeMessage) => void;
  /** Ends timers and listeners. */
  readonly stop: () => void;

  mode: Mode;
  live: LiveScene;
  /** Counts mode switches, so that a build waiting for its frame can tell whether it is still wanted. */
  switchTok: number;
  buildWaits: boolean;

  /** Server clock minus local clock, in ms. */
  skew: number;

  roomSpec: RoomSpec | null;
  /** Functions of the open building that are announced, but not there yet. */
  roomSoon: string[];
  /** The building that the bridge entered by itself, after the own pet. */
  autoInside: string | null;
  furnishing: Furnishing | null;
  /** The bridge sailed out by itself. */
  seaAuto: boolean;

  warFrom: 'world' | 'sea';
  warNaval: boolean;
  /** Only the battle's own close command may leave it. */
  warExit: boolean;
  warZone: string | null;
  yardFrom: 'world' | 'sea';
  /** The ships of the showcase, and the one shown last. */
  yardShip: Outside | null;

  lookOverride: Outside | null;
  lastMeLookRev: string | undefined;
  lastLookKey: string;
  meLv: { key: string; level: number };

  auto: AutoQuality;
  /** When the last command came that interrupts the picture, on the page's clock. */
  uiEventAt: number;
  cover: HTMLElement | null;
  coverTimer: number;
  relabelAt: number | null;

  sent: Sent;
  mapWant: MapRequest | null;
  /** The march picked last, which is then heard. */
  selMarch: { id: string; at: number } | null;
  /** Where the city's camera looks, once it has told; sound follows it. */
  ear: { x: number; y: number; at: number } | null;
  /** The kind of the sound spot nearby. */
  sevNear: string | null;
  /** The records that the sound events were given last. */
  sevMarch: unknown;
  sevCar: unknown;
}

type Given = 'root' | 'sink' | 'scenes' | 'sound' | 'events' | 'command' | 'stop';

export function createState(given: Pick<BridgeState, Given>): BridgeState {
  return { ...given, ...noRecords(), ...defaults(), ...nothingOpen(), ...nothingSent() };
}

function noRecords(): Records {
  return {
    city: null,
    store: new Map(),
    external: false,
    me: null,
    others: [],
    seaPets: [],
    lastWeather: null,
    lastHints: [],
    lastCaravans: null,
    lastMarches: null,
    lastWild: null,
    lastCamp: null,
    lastCampSlots: null,
    lastYard: null,
    lastJobs: null,
    lastMines: null,
    lastBases: null,
    myNavy: null,
    treasureNear: false,
    perfHideList: [],
    seaSum: null,
    seaChunks: new Map(),
    seaShips: null,
    seaPirates: null,
    seaFog: [],
    seaDock: null,
    marketInit: { stalls: [] },
    pendingTemple: null,
  };
}

function defaults(): Settings & Pick<BridgeState, 'auto' | 'uiEventAt' | 'skew'> {
  return {
    quality: startQuality().q,
    reduced: false,
    muted: false,
    paused: false,
    pickSelf: false,
    autoRefresh: true,
    autoInterior: true,
    debugTools: false,
    myKey: '',
    vp: { top: 0, bottom: 0, left: 0, right: 0 },
    skew: 0,
    uiEventAt: 0,
    auto: {
      on: true,
      deviceScore: undefined,
      settled: undefined,
      start: undefined,
      low: 0,
      good: 0,
      skip: 1,
      downAt: 0,
      upAt: 0,
      upFrom: undefined,
      upBanned: false,
    },
  };
}

function nothingOpen() {
  return {
    mode: 'world',
    live: {},
    switchTok: 0,
    buildWaits: false,
    roomSpec: null,
    roomSoon: [],
    autoInside: null,
    furnishing: null,
    seaAuto: false,
    warFrom: 'world',
    warNaval: false,
    warExit: false,
    warZone: null,
    yardFrom: 'world',
    yardShip: null,
    lookOverride: null,
    lastMeLookRev: undefined,
    lastLookKey: '',
    meLv: { key: '', level: 0 },
    cover: null,
    coverTimer: 0,
    relabelAt: null,
  } satisfies Partial<BridgeState>;
}

function nothingSent() {
  return {
    sent: {
      district: undefined,
      tile: '',
      viewAt: 0,
      camera: '',
      cameraAt: 0,
      camView: '',
      night: -1,
      nightAt: 0,
      marches: '',
      marchesAt: 0,
      campAt: 0,
      minesAt: 0,
      jobsAt: 0,
      chunks: new Map(),
      window: '',
      windowAt: 0,
      evictAt: 0,
    },
    mapWant: null,
    selMarch: null,
    ear: null,
    sevNear: null,
    sevMarch: null,
    sevCar: null,
  } satisfies Partial<BridgeState>;
}

/** Whatever scene is on screen, for what all scenes can do. */
export function liveScene(s: BridgeState): SceneApi | undefined {
  return s.live[s.mode];
}
