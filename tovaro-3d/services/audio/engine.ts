/**
 * The town's sound: one mixer for the life of the page. Music and ambience follow the place where the listener
 * is; effects are made on the spot; the host sets volumes and hears only when the platform holds sound back.
 */

import { clamp } from '../../core/motion.ts';
import { finite, lookup } from '../../core/outside.ts';
import { SFX, SFX_GAIN } from './effects.ts';
import { type ReadFile, readFile, SoundFiles } from './files.ts';
import { FADE, Loop } from './loop.ts';
import { applyVolumes, createMixer, hold, type Mixer } from './mixer.ts';
import { type SoundZone, zoneFor } from './zones.ts';

export type SoundState = 'suspended' | 'running';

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
  play(name: string, volume?: number): void;
  /** Like `play`, for buttons and doors: never refused because too much else sounds. */
  ui(name: string, volume?: number): void;
  /** Twice a second: the zone's chance sounds. */
  tick(): void;
  set(settings: SoundSettings): void;
  get(): SoundReport;
  setPaused(paused: boolean): void;
  dispose(): void;
}

/** Music that answers the name of an effect. */
const STING: Readonly<Record<string, string>> = { war_victory: 'war_win', war_defeat: 'war_lose' };
const STING_GUARD_MS = 2500;
/** These would sound into the sting. */
const AFTER_STING = new Set(['war_horn', 'march_drum', 'celebrate']);

const AMB_MUL = 0.25;
const CROWD = 0.3;
const CITY_BED = 0.6;
const WAR_BED = 0.7;

/** More live nodes than this starve a phone's audio output, and it crackles. */
const VOICES = 6;
const VOICE_MS = 600;
const FILE_SFX_GAIN = 0.5;

/** So many names are counted; beyond them only those that can sound, so that a host's mistakes do not pile up. */
const MOST_COUNTED = 200;

/** A context needs a moment to start; only what is still silent after it is blocked. */
const BLOCKED_MS = 1500;
const ACCENT_DELAY_MS = 2500;

function openContext(): AudioContext | null {
  try {
    return new AudioContext({ latencyHint: 'playback' });
  } catch {
    try {
      return new AudioContext();
    } catch {
      return null;
    }
  }
}

const isBattle = (name: string) => name.startsWith('war_') || name.startsWith('march_');

export function createSoundEngine(onState?: (state: SoundState) => void, read: ReadFile = readFile): SoundEngine {
  const vol = { music: 0.5, sfx: 0.7, mute: false };
  const files = new SoundFiles(read);
  const recorded = new Map<string, AudioBuffer>();
  const counts = new Map<string, SoundCount>();
  const voices = { battle: [] as number[], general: [] as number[] };
  const ambience = new Map<string, Loop>();
  const listeners = new AbortController();
  let music: Loop | null = null;
  /** What the music of the last battle's result sounds through. */
  let result: GainNode | null = null;
  let desk: { context: AudioContext; mixer: Mixer } | null = null;
  /** No sound can be had, or the engine is disposed: no context is ever opened again. */
  let dead = false;
  let paused = false;
  let zoneKey = '';
  let zone: SoundZone | null = null;
  let nextAccent = 0;
  let lastSting = Number.NEGATIVE_INFINITY;
  let replaced = false;
  let told: SoundState | null = null;
  let doubt = 0;

  function ensure(): typeof desk {
    if (desk || dead) return desk;
    const context = openContext();
    if (!context) {
      dead = true;
      return null;
    }
    const mixer = createMixer(context);
    desk = { context, mixer };
    applyVolumes(mixer, vol, 0.01);
    if (paused || document.hidden) sleep();
    context.addEventListener('statechange', report, { signal: listeners.signal });
    report();
    load();
    return desk;
  }

  function sleep(): void {
    desk?.context.suspend().catch(() => {});
  }

  /** Not only when suspended: a suspension asked for a moment ago may not show yet. */
  function wake(): void {
    if (!desk || paused || document.hidden) return;
    desk.context.resume().catch(() => {});
    report();
  }

  function tell(state: SoundState): void {
    told = state;
    onState?.(state);
  }

  /** The host hears of silence that the platform imposes, never of its own mute or pause. */
  function report(): void {
    if (desk?.context.state === 'running' && told === 'suspended') tell('running');
    if (desk?.context.state !== 'suspended' || told === 'suspended' || doubt) return;
    doubt = window.setTimeout(() => {
      doubt = 0;
      const blocked = desk?.context.state === 'suspended' && !paused && !vol.mute && !document.hidden;
      if (blocked && told !== 'suspended') tell('suspended');
    }, BLOCKED_MS);
  }

  /** Reads the files that can be heard now. The others may never be needed, and phones pay for them. */
  function load(): void {
    if (!desk || vol.mute) return;
    const { context } = desk;
    const heard = vol.sfx > 0 ? [...ambience.values()] : [];
    if (music && vol.music > 0) heard.unshift(music);
    for (const loop of heard)
      if (!loop.playing) files.load(context, loop.name).then((sound) => desk && loop.begin(sound));
    files.keep(heard.map((loop) => loop.name));
    if (replaced || vol.sfx === 0) return;
    replaced = true;
    files.replacements(context, (effect, sound) => recorded.set(effect, sound)).catch(() => {});
  }

  function playFile(sound: AudioBuffer, out: AudioNode, level: number, at = 0): void {
    const gain = new GainNode(out.context, { gain: level });
    gain.connect(out);
    const source = new AudioBufferSourceNode(out.context, { buffer: sound });
    source.connect(gain);
    source.onended = () => gain.disconnect();
    source.start(at);
  }

  function sting(name: string): void {
    if (vol.mute || paused || !ensure()) return;
    lastSting = performance.now();
    const { context, mixer } = desk!;
    let out = mixer.music;
    if (name !== 'war_start') {
      music?.leave();
      music = null;
      out = result = new GainNode(context);
      result.connect(mixer.music);
    }
    if (vol.music === 0) return;
    files.load(context, name).then((sound) => {
      if (sound && desk) playFile(sound, out, 1);
    });
  }

  function setZone(kind: string, night: boolean, nearSea: boolean): void {
    const key = `${kind}|${Number(night)}|${Number(nearSea)}`;
    if (key === zoneKey) return;
    const wasBattle = zoneKey.startsWith('war_battle');
    zoneKey = key;
    if (kind === 'war_battle' && !wasBattle) sting('war_start');
    zone = zoneFor(kind, night, nearSea);
    if (!ensure()) return;
    const { context, mixer } = desk!;
    const now = context.currentTime;
    const inBattle = kind.startsWith('war_');
    hold(mixer.bed.gain, now).linearRampToValueAtTime(inBattle ? WAR_BED : CITY_BED, now + FADE);
    if (inBattle && result) {
      // In town the last battle's result may play to its end; under the next battle it may not.
      hold(result.gain, now).linearRampToValueAtTime(0, now + FADE);
      result = null;
    }

    if (music?.name !== zone.music) {
      music?.leave();
      music = new Loop(zone.music, mixer.music, 1);
    }
    const wanted = new Map(zone.amb.map(([name, level]) => [name, level * AMB_MUL * (name === 'crowd' ? CROWD : 1)]));
    for (const [name, loop] of ambience) {
      if (wanted.has(name)) continue;
      loop.leave();
      ambience.delete(name);
    }
    for (const [name, level] of wanted) {
      const loop = ambience.get(name);
      if (loop) loop.setLevel(level);
      else ambience.set(name, new Loop(name, mixer.ambience, level));
    }
    load();
    nextAccent = Math.max(nextAccent, performance.now() + ACCENT_DELAY_MS);
  }

  function refusal(name: string, pool: number[], isUi: boolean): Refusal | null {
    if (!lookup(SFX, name, null)) return 'nofn';
    if (vol.mute) return 'mute';
    if (paused) return 'paused';
    if (!ensure()) return 'noctx';
    if (desk!.context.state !== 'running') {
      wake();
      return 'notRunning';
    }
    while (pool.length > 0 && pool[0]! <= performance.now()) pool.shift();
    return !isUi && pool.length >= VOICES ? 'voices' : null;
  }

  function request(name: string, volume: number, isUi: boolean, bus: 'effects' | 'ambience' = 'effects'): void {
    const loudness = clamp(finite(volume, 0), 0, 1);
    // Nobody would hear it, and an envelope cannot rise to nothing.
    if (loudness === 0) return;
    const piece = lookup(STING, name, null);
    if (piece) {
      sting(piece);
      return;
    }
    const count = counts.get(name) ?? { ok: 0, drop: {} };
    if (counts.size < MOST_COUNTED || lookup(SFX, name, null)) counts.set(name, count);
    const pool = isBattle(name) ? voices.battle : voices.general;
    const recording = isBattle(name) ? undefined : recorded.get(name);
    const hushed = AFTER_STING.has(name) && !recording && performance.now() - lastSting < STING_GUARD_MS;
    const reason = hushed ? 'sting' : refusal(name, pool, isUi);
    if (reason) {
      count.drop[reason] = (count.drop[reason] ?? 0) + 1;
      return;
    }
    count.ok++;
    if (!isUi) pool.push(performance.now() + VOICE_MS);
    const { context, mixer } = desk!;
    const at = context.currentTime + 0.01;
    if (recording) playFile(recording, mixer[bus], loudness * FILE_SFX_GAIN, at);
    else SFX[name]!(mixer[bus], at, loudness * lookup(SFX_GAIN, name, 1));
  }

  function tick(): void {
    const accents = zone?.accent;
    if (!accents || desk?.context.state !== 'running' || performance.now() < nextAccent) return;
    nextAccent = performance.now() + 32_000 + Math.random() * 40_000;
    const accent = typeof accents === 'string' ? accents : accents[Math.floor(Math.random() * accents.length)]!;
    request(accent, accent === 'bird' ? 0.2 : 0.4, false, 'ambience');
  }

  function set({ music: musicVolume, sfx, mute, base }: SoundSettings): void {
    vol.music = clamp(finite(musicVolume, vol.music), 0, 1);
    vol.sfx = clamp(finite(sfx, vol.sfx), 0, 1);
    if (typeof mute === 'boolean') vol.mute = mute;
    // What the old folder lacked may be in the new one; loops that already play go on.
    if (typeof base === 'string' && base !== '') files.setBase(base);
    if (!vol.mute) ensure();
    if (desk) applyVolumes(desk.mixer, vol, 0.3);
    load();
    if (!vol.mute) wake();
  }

  // A mouse frees sound as it goes down, a finger only as it lifts.
  for (const type of ['pointerdown', 'pointerup', 'touchend', 'click', 'keydown'])
    window.addEventListener(type, wake, { passive: true, signal: listeners.signal });
  document.addEventListener('visibilitychange', () => (document.hidden ? sleep() : wake()), {
    signal: listeners.signal,
  });

  return {
    setZone,
    endZone: () => {
      zoneKey = '';
    },
    tick,
    set,
    play: (name, volume = 1) => request(name, volume, false),
    ui: (name, volume = 1) => request(name, volume, true),
    get: () => ({
      music: vol.music,
      mute: vol.mute,
      state: desk?.context.state ?? 'none',
      zone: zoneKey,
      sfx: Object.fromEntries(counts),
      fileSfx: [...recorded.keys()],
    }),
    setPaused: (on) => {
      paused = on;
      if (on) sleep();
      else wake();
    },
    dispose: () => {
      dead = true;
      listeners.abort();
      clearTimeout(doubt);
      desk?.context.close().catch(() => {});
      desk = null;
    },
  };
}
