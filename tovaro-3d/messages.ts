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
  city?: Outside;
  sea?: Outside;
  /** A city that the host has normalised itself. */
  parsed?: Outside;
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

type Records = Arg<Outside | Outside[]>;

export interface QuilMethods {
  init(settings?: Arg<InitRecord>): void;
  chunks(chunks?: Records): void;
  me(me?: Arg<Outside>): void;
  pets(pets?: Records): void;
  time(serverNow?: string | { serverNow: string }): void;
  setLang(lang?: Lang | Arg<{ lang: Lang }>): void;
  setDict(dict?: Arg<Outside>): void;

  sea(summary?: Arg<Outside>): void;
  seaShips(ships?: Records): void;
  seaPirates(fleets?: Records): void;
  seaFog(fog?: Arg<Outside>): void;
  navy(navy?: Arg<Outside>): void;
  boats(boats?: Records): void;

  marches(marches?: Records): void;
  wild(camps?: Records): void;
  caravans(caravans?: Arg<Outside>): void;
  campSlots(slots?: Records): void;
  jobs(jobs?: Records): void;
  mines(mines?: Records): void;
  legionBases(bases?: Records): void;
  weather(weather?: Arg<Outside>): void;
  treasure(treasure?: Arg<Outside>): void;

  hint(hints?: Arg<Outside | { id: Id; icon?: string }[]>): void;
  highlight(ids?: Arg<Id[] | { ids: Id[] }>): void;
  marker(tile?: Arg<Point>): void;
  gain(items?: Records): void;

  room(spec?: Arg<Outside>): void;
  furnish(command?: Arg<Outside>): void;
  market(market?: Arg<Outside>): void;
  temple(state?: Arg<Outside>): void;
  war(command?: Arg<Outside>): void;
  warStep(steps?: Records): void;
  warEnd(result?: Arg<Outside>): void;
  shipyard(command?: Arg<Outside>): void;

  camera(command?: Arg<CameraCommand>): void;
  flyTo(tile?: Arg<FlyToCommand>): void;
  focusMine(mine?: Id | Arg<{ id: Id; dist?: number }>): void;
  viewport(insets?: Arg<InsetsCommand>): void;
  mapSnapshot(options?: Arg<{ size?: number }>): void;
  pause(): void;
  resume(): void;

  play(command?: Arg<PlayCommand>): void;
  fx(effect?: Arg<Outside>): void;
  petReact(kind?: Arg<{ kind: string; ms?: number }>): void;
  petBubble(text?: Arg<{ text: string; ms?: number }>): void;
  petSay(text?: Arg<{ text: string; ms?: number }>): void;
  petLook(look?: Arg<Outside>): void;
  petPortrait(options?: Arg<{ size?: number; look?: Outside }>): void;

  audio(settings?: Arg<AudioCommand>): void;
  setMuted(muted?: boolean | string): void;
  sfx(name?: Arg<{ name: string; volume?: number }>): void;

  /** A tier or "auto", or the JSON text of a record with it as `value`. Anything else counts as "auto". */
  setQuality(tier?: string): void;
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

/** What the scenes with a channel of their own answer; the fields are those of the channel. */
export interface ChannelMessage extends Outside {
  type:
    | 'warReady'
    | 'warUnits'
    | 'warSkill'
    | 'warPlace'
    | 'warUnplace'
    | 'warTap'
    | 'warAttack'
    | 'warMove'
    | 'warSelect'
    | 'warCapture'
    | 'warStepDone'
    | 'warIntroDone'
    | 'warDone'
    | 'furnishTap'
    | 'furnishChanged'
    | 'furnishPlace'
    | 'furnishMove'
    | 'stallFocus'
    | 'stallItem'
    | 'stallRent'
    | 'marketStreet'
    | 'shipyard'
    | 'motionProbe';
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
  | ChannelMessage;
