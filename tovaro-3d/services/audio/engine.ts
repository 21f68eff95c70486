/**
 * The town's sound: one mixer for the life of the page. Music and ambience follow the place where the listener
 * is; effects are made on the spot; the host sets volumes and hears only when the platform holds sound back.
 */

import { clamp } from '../../core/motion.ts';
import { finite, lookup } from '../../core/outside.ts';
import type { BattleResult, Sound } from '../../model/sounds.ts';
import { enterZone, loadHeard, playFile, sting } from './background.ts';
import type { SoundContext, SoundState } from './context.ts';
import { SFX, SFX_GAIN } from './effects.ts';
import { type ReadFile, readFile, SoundFiles } from './files.ts';
import { applyVolumes } from './mixer.ts';
import { close, listen, openDesk, sleep, wake } from './output.ts';

export type { SoundState } from './context.ts';

interface SoundSettings {
  music?: unknown;
  sfx?: unknown;
  mute?: unknown;
  base?: unknown;
}

type Refusal = 'sting' | 'nofn' | 'mute' | 'paused' | 'noctx' | 'notRunning' | 'voices';

interface SoundCount {
  ok: number;
  drop: Partial<Record<Refusal, number>>;
}

interface SoundReport {
  music: number;
  mute: boolean;
  state: AudioContextState | 'none';
  zone: string;
  sfx: Record<string, SoundCount>;
  fileSfx: string[];
}

export interface SoundEngine {
  setZone(kind: string, night: boolean, nearSea: boolean): void;
  /** What goes on there is over: the next zone begins anew, even if it is the same. */
  endZone(): void;
  play(name: Sound, volume?: number): void;
  /** For the host's buttons, by whatever name it gives: never refused because too much else sounds. */
  ui(name: string, volume?: number): void;
  /** Twice a second: the zone's chance sounds. */
  tick(): void;
  set(settings: SoundSettings): void;
  get(): SoundReport;
  setPaused(paused: boolean): void;
  /** After `dispose`: it sounds again, as loud as before. */
  open(): void;
  dispose(): void;
}

/** Music that answers the name of an effect. */
const STING: Readonly<Record<BattleResult, string>> = { war_victory: 'war_win', war_defeat: 'war_lose' };
const STING_GUARD_MS = 2500;
/** These would sound into the sting. */
const AFTER_STING = new Set(['war_horn', 'march_drum', 'celebrate']);

/** More live nodes than this starve a phone's audio output, and it crackles. */
const VOICES = 6;
const VOICE_MS = 600;
const FILE_SFX_GAIN = 0.5;

/** So many names are counted; beyond them only those that can sound, so that a host's mistakes do not pile up. */
const MOST_COUNTED = 200;

/** Strokes that a pet repeats as long as it works. After a dozen the ear knows them, and they are half as loud. */
const STROKES = new Set(['pick', 'chop', 'hoe', 'hammer', 'saw', 'cast', 'reel', 'dig']);
const KNOWN_AFTER = 12;
/** After such a rest they are new again. */
const REST_MS = 20_000;

/** How loud the chance sounds of a place are. */
export const AFAR = 0.25;

const isBattle = (name: string) => name.startsWith('war_') || name.startsWith('march_');

/** Effects: who asked for them, and how many sound just now. */
interface Calls {
  counts: Map<string, SoundCount>;
  /** When each voice ends, in page milliseconds. */
  voices: { battle: number[]; general: number[] };
  strokes: { count: number; at: number };
}

interface Request {
  volume: number;
  /** Never refused because too much else sounds. */
  ui?: boolean;
}

/** What is left of a stroke's volume after those before it. */
function familiar(strokes: Calls['strokes']): number {
  const now = performance.now();
  if (now - strokes.at > REST_MS) strokes.count = 0;
  strokes.at = now;
  return 1 - 0.5 * Math.min(1, strokes.count++ / KNOWN_AFTER);
}

function refusal(s: SoundContext, name: string, pool: number[], ui: boolean): Refusal | null {
  if (!lookup(SFX, name, null)) return 'nofn';
  if (s.volumes.mute) return 'mute';
  if (s.paused) return 'paused';
  const desk = openDesk(s);
  if (!desk) return 'noctx';
  if (desk.context.state !== 'running') {
    wake(s);
    return 'notRunning';
  }
  while (pool.length > 0 && pool[0]! <= performance.now()) pool.shift();
  return !ui && pool.length >= VOICES ? 'voices' : null;
}

function request(
  s: SoundContext,
  { counts, voices, strokes }: Calls,
  name: string,
  { volume, ui = false }: Request,
): void {
  let loudness = clamp(finite(volume, 0), 0, 1);
  // Nobody would hear it, and an envelope cannot rise to nothing.
  if (loudness === 0) return;
  const piece = lookup(STING, name, null);
  if (piece) {
    sting(s, piece);
    return;
  }
  const count = counts.get(name) ?? { ok: 0, drop: {} };
  if (counts.size < MOST_COUNTED || lookup(SFX, name, null)) counts.set(name, count);
  const pool = isBattle(name) ? voices.battle : voices.general;
  const recording = isBattle(name) ? undefined : s.recorded.get(name);
  const hushed = AFTER_STING.has(name) && !recording && performance.now() - s.stungAt < STING_GUARD_MS;
  const reason = hushed ? 'sting' : refusal(s, name, pool, ui);
  if (reason) {
    count.drop[reason] = (count.drop[reason] ?? 0) + 1;
    return;
  }
  count.ok++;
  if (!ui) {
    pool.push(performance.now() + VOICE_MS);
    if (STROKES.has(name)) loudness *= familiar(strokes);
  }
  const { context, mixer } = s.desk!;
  const at = context.currentTime + 0.01;
  if (recording) playFile(recording, mixer.effects, loudness * FILE_SFX_GAIN, at);
  else lookup(SFX, name, null)?.(mixer.effects, at, loudness * lookup(SFX_GAIN, name, 1));
}

function chance(s: SoundContext, calls: Calls): void {
  const accents = s.zone?.accent;
  if (!accents || s.desk?.context.state !== 'running' || performance.now() < s.nextAccent) return;
  s.nextAccent = performance.now() + 32_000 + Math.random() * 40_000;
  const accent = typeof accents === 'string' ? accents : accents[Math.floor(Math.random() * accents.length)]!;
  request(s, calls, accent, { volume: AFAR });
}

function adjust(s: SoundContext, { music, sfx, mute, base }: SoundSettings): void {
  const { volumes } = s;
  volumes.music = clamp(finite(music, volumes.music), 0, 1);
  volumes.sfx = clamp(finite(sfx, volumes.sfx), 0, 1);
  if (typeof mute === 'boolean') volumes.mute = mute;
  // What the old folder lacked may be in the new one; loops that already play go on.
  if (typeof base === 'string' && base !== '') s.files.setBase(base);
  if (!volumes.mute) openDesk(s);
  if (s.desk) applyVolumes(s.desk.mixer, volumes, 0.3);
  loadHeard(s);
  if (!volumes.mute) wake(s);
}

export function createSoundEngine(onState?: (state: SoundState) => void, read: ReadFile = readFile): SoundEngine {
  const s: SoundContext = {
    desk: null,
    dead: false,
    paused: false,
    volumes: { music: 0.5, sfx: 0.7, mute: false },
    listeners: new AbortController(),
    onOpen: () => loadHeard(s),
    onState,
    told: null,
    doubt: 0,
    files: new SoundFiles(read),
    recorded: new Map(),
    asked: false,
    place: '',
    zone: null,
    music: null,
    ambience: new Map(),
    result: null,
    stungAt: Number.NEGATIVE_INFINITY,
    nextAccent: 0,
  };
  const calls: Calls = { counts: new Map(), voices: { battle: [], general: [] }, strokes: { count: 0, at: 0 } };
  listen(s);
  return {
    setZone: (kind, night, nearSea) => enterZone(s, kind, night, nearSea),
    endZone: () => {
      s.place = '';
    },
    tick: () => chance(s, calls),
    set: (settings) => adjust(s, settings),
    play: (name, volume = 1) => request(s, calls, name, { volume }),
    ui: (name, volume = 1) => request(s, calls, name, { volume, ui: true }),
    get: () => ({
      music: s.volumes.music,
      mute: s.volumes.mute,
      state: s.desk?.context.state ?? 'none',
      zone: s.place,
      sfx: Object.fromEntries(calls.counts),
      fileSfx: [...s.recorded.keys()],
    }),
    setPaused: (on) => {
      s.paused = on;
      if (on) sleep(s);
      else wake(s);
    },
    open: () => listen(s),
    dispose: () => close(s),
  };
}
