/** All that the bridge knows: a record for each concern. Each concern's functions are files over it. */

import type { Quality } from '../core/quality.ts';
import type { Mode } from '../messages.ts';
import type { SceneApi } from '../model/scene-api.ts';
import type { ViewInsets } from '../model/types.ts';
import type { Id } from '../records.ts';
import type { WarScene } from '../scenes/battle/api.ts';
import type { CityScene } from '../scenes/city/api.ts';
import type { RoomScene } from '../scenes/interiors/api.ts';
import type { SeaScene } from '../scenes/sea/api.ts';
import type { Shipyard } from '../scenes/showcase/api.ts';
import type { TempleScene } from '../scenes/temple/api.ts';
import type { SoundEngine } from '../services/audio/engine.ts';
import type { SoundEvents } from '../services/audio/march-sounds.ts';
import { quietSkew } from '../services/clock.ts';
import { startQuality } from '../services/quality.ts';
import { newBattle, newIndoors, newPets, newSea, newShowcase, newTown } from './records.ts';
import type { SceneFactories } from './scenes.ts';
import type { Report } from './wire.ts';

/** The scene on screen, under its mode's name. There is never more than one. */
interface LiveScene {
  world?: CityScene;
  sea?: SeaScene;
  temple?: TempleScene;
  room?: RoomScene;
  war?: WarScene;
  shipyard?: Shipyard;
}

/** What the bridge is made with. */
interface Given {
  readonly root: HTMLElement;
  readonly sink: (report: Report) => void;
  readonly scenes: SceneFactories;
  readonly sound: SoundEngine;
  readonly events: SoundEvents;
  /** Draws everything on another tier, as if the host had asked for it. */
  readonly changeTier: (tier: Quality) => void;
}

const newSettings = () => ({
  quality: startQuality().q,
  muted: false,
  paused: false,
  pickSelf: false,
  autoRefresh: true,
  autoInterior: true,
  debugTools: false,
  myKey: '',
  insets: { top: 0, bottom: 0, left: 0, right: 0 } as ViewInsets,
  /** Classes of things that are hidden, to find out what they cost. */
  hidden: [] as string[],
});

/** A scene that gives way to the next one, and what hides it meanwhile. */
const newSwitching = () => ({
  /** Counts mode switches, so that a build waiting for its frame can tell whether it is still wanted. */
  token: 0,
  buildWaits: false,
  /** The host has closed the view: late answers of its server build nothing, only another `init` does. */
  isClosed: false,
  /** What the host asked of a town that was still to be built. */
  waiting: [] as (() => void)[],
  /** The tier in which the scene on screen was built. */
  tier: null as Quality | null,
  /** What hides the scene since it was opened. */
  card: null as HTMLElement | null,
  /** The city's last picture, and the timer that looks whether the city stands behind it. */
  cover: null as HTMLElement | null,
  coverTimer: 0,
  relabelTimer: 0,
  /** The scene whose words are of another language, or out of date. */
  oldWords: undefined as SceneApi | undefined,
});

/** Automatic quality: what it counts and what it has decided. Times are local ms. */
const newAutoQuality = () => ({
  on: true,
  deviceScore: undefined as number | undefined,
  /** The tier it last settled on; a repeated `init` keeps it. */
  settled: undefined as Quality | undefined,
  /** The tier of the first automatic start, which it never exceeds. */
  start: undefined as Quality | undefined,
  low: 0,
  good: 0,
  /** Reports to pass over; the first after a change covers shader compilation. */
  skip: 1,
  /** When it last changed the tier, and whether full pictures have been fast enough since. */
  changedAt: 0,
  wasFast: false,
  /** How slow it was before the last step down; 0 once it has been good since. */
  downFps: 0,
  /** Whether the last change went up. */
  isTrial: false,
  upBanned: false,
  /** When the last command came that interrupts the picture, on the page's clock. */
  interruptedAt: 0,
});

interface MapRequest {
  size: number;
  askedAt: number;
  answeredAt: number;
}

/** What the host was told or asked last, and when. Local ms, but for mines, jobs and marches: server ms. */
export const newSent = () => ({
  /** Undefined until the first report. */
  district: undefined as Id | null | undefined,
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
  /** The chart that was last asked for, for the own pet's voyage. */
  sea: '',
  /** Chart → when it was last asked for. */
  charts: new Map<string, number>(),
  minesAt: 0,
  jobsAt: 0,
  /** Chunk key → when it was last asked for. */
  chunks: new Map<string, number>(),
  /** Chunks whose changes have been missed, until the host tells of them. */
  missed: new Set<string>(),
  missedAt: 0,
  window: '',
  windowAt: 0,
  /** When a part of the whole city was last asked for. */
  allAt: 0,
  evictAt: 0,
  /** Faults of the city's records, each told once. */
  faults: new Set<string>(),
  /** A picture of the whole city that is still to be finished. */
  map: null as MapRequest | null,
});

/** Where the listener is, and what is near. */
const newHearing = () => ({
  /** Where the city's camera looks, once it has told. */
  ear: null as { x: number; y: number; at: number } | null,
  /** The march picked last, which is then heard. */
  picked: null as { id: string; at: number } | null,
  /** The kind of the sound spot nearby. */
  spot: null as string | null,
  /** The records that the sound events were given last. */
  marches: null as unknown,
  caravans: null as unknown,
});

/** The server's clock. */
const newTime = () => ({
  /** Server time minus local time, in ms. */
  skew: quietSkew(),
  /** The server times that were measured last. */
  told: [] as number[],
  /** What answers tell of → the server's time in the last one, and when that came on the page's clock. */
  latest: new Map<string, { server: number; at: number }>(),
});

const newRecords = () => ({
  settings: newSettings(),
  town: newTown(),
  pets: newPets(),
  sea: newSea(),
  indoors: newIndoors(),
  battle: newBattle(),
  showcase: newShowcase(),
  switching: newSwitching(),
  auto: newAutoQuality(),
  sent: newSent(),
  time: newTime(),
  hearing: newHearing(),
});

export interface BridgeState extends Given, Readonly<ReturnType<typeof newRecords>> {
  mode: Mode;
  live: LiveScene;
  /** Ends the timers. */
  stop: () => void;
}

export function createState(given: Given): BridgeState {
  return { ...given, ...newRecords(), mode: 'world', live: {}, stop: () => {} };
}

/** Whatever scene is on screen, for what all scenes can do. */
export function liveScene(s: BridgeState): SceneApi | undefined {
  return s.live[s.mode];
}

/** For scenes that take a flag instead of a tier. */
export function reduced({ settings }: BridgeState): boolean {
  return settings.quality === 'low';
}
