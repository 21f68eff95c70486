/*
 * Renders what the sound engine would play into samples and measures its loudness, so that the mix
 * can be tested without a speaker. `hear` sets the clock and the length, starts an engine on the
 * stubbed `AudioContext`, schedules effects by moving the clock, and then renders everything at
 * once. The tests compare music, ambience and effects with one another or with fixed limits. Time
 * and chance are both under the tests' control.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { files } from '../../../music/files.ts';
import { loudest, loudness } from '../../../music/loudness.ts';
import { MinStd } from '../../core/random.ts';
import type { SoundEffect } from '../../model/sounds.ts';
import { createSoundEngine, type SoundEngine } from './engine.ts';
import { ZONE_KINDS, zoneFor } from './zones.ts';

const RATE = 48_000;
/** Until then things fade in, and a battle has its opening. */
const LEAD = 4;
/** One wave comes from both speakers. */
const BOTH = 3;
/**
 * The level in LUFS that music should have; `beats` measures effects from it.
 */
const MUSIC = -24;

/** The moment at which the engine believes to be, in seconds. */
let now = 0;
/**
 * Length of the next recording without the lead. It has to be set before the engine opens its
 * context, since the constructor reads it.
 */
let seconds = 0;
/**
 * `hear` takes the newest from here to render it, as the engine keeps its context to itself.
 */
const opened: Recorder[] = [];
const sounds = new Map<string, AudioBuffer>();

/** Computes at once what the engine would play. A file is handed over by its address alone. */
class Recorder extends OfflineAudioContext {
  constructor() {
    super(1, (LEAD + seconds) * RATE, RATE);
    opened.push(this);
  }
  /**
   * An offline context's own clock doesn't move before rendering. The engine is shown `now`
   * instead, so what it schedules lands at the moment the test has set.
   */
  override get currentTime(): number {
    return now;
  }
  /**
   * An offline context counts as suspended until it renders.
   */
  override get state(): AudioContextState {
    return 'running';
  }
  override async decodeAudioData(bytes: ArrayBuffer): Promise<AudioBuffer> {
    // The bytes are the address as text, as `hear` hands them over, and lead to the sound decoded
    // beforehand.
    return sounds.get(new TextDecoder().decode(bytes))!;
  }
  override async resume(): Promise<void> {}
  async close(): Promise<void> {}
}

beforeAll(async () => {
  const decoder = new OfflineAudioContext(1, 1, RATE);
  const load = async (url: string) => {
    sounds.set(url, await decoder.decodeAudioData(await (await fetch(`/${url}`)).arrayBuffer()));
  };
  await Promise.all([...files.keys()].map((name) => load(`audio/${name}.m4a`)));
});
beforeEach(() => {
  // A new generator with the same seed for each test, so no result depends on which tests ran
  // before.
  const chance = new MinStd(1);
  vi.spyOn(Math, 'random').mockImplementation(() => chance.unit());
  // The same clock in milliseconds, so that the engine's two ways of telling time agree.
  vi.spyOn(performance, 'now').mockImplementation(() => 1000 * now);
  vi.stubGlobal('AudioContext', Recorder);
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

/** What leaves the speaker after the lead. `later` plays at moments of its choice. */
async function hear(
  length: number,
  start: (engine: SoundEngine) => void,
  later: readonly (readonly [at: number, name: SoundEffect, volume: number])[] = [],
): Promise<Float32Array> {
  [now, seconds] = [0, length];
  const engine = createSoundEngine(undefined, async (url) => new TextEncoder().encode(url).buffer);
  // Loading goes through promises, so a timer has to pass before the loops have their sounds.
  // Effects and rendering come after it.
  start(engine);
  // The files come in between.
  await new Promise((resolve) => setTimeout(resolve));
  for (const [at, name, volume] of later) {
    now = LEAD + at;
    engine.play(name, volume);
  }
  // Rendering waits until all is scheduled, as it runs through the whole length at once.
  const sound = await opened.pop()!.startRendering();
  engine.dispose();
  return sound.getChannelData(0).subarray(LEAD * RATE);
}

test('music is as loud everywhere, and the life of a place is heard under it', async () => {
  const measured = new Map<string, number>();
  const rows: string[] = [];
  const wrong: string[] = [];
  for (const kind of [...ZONE_KINDS, 'town', 'night', 'night by the sea']) {
    const place = [kind, kind.startsWith('night'), kind.endsWith('sea')] as const;
    const zone = zoneFor(...place);
    /** Many places share their files. */
    const part = async (files: unknown, volumes: object) => {
      const key = JSON.stringify(files);
      // `set` returns nothing, so `??` goes on to `setZone`. The volumes are in place before the
      // zone starts to play.
      const play = (engine: SoundEngine) => engine.set(volumes) ?? engine.setZone(...place);
      if (!measured.has(key)) measured.set(key, BOTH + loudness(await hear(12, play)));
      return measured.get(key)!;
    };
    const music = await part(zone.music, { sfx: 0 });
    // Positive when the ambience is softer: music at -24 and ambience at -35 give 11. A place
    // without ambience has nothing to compare.
    const under = zone.amb.length > 0 ? music - (await part(zone.amb, { music: 0 })) : null;
    const row = `${kind}: ${music.toFixed(1)} LUFS, ${under?.toFixed(1) ?? 'none'}`;
    rows.push(row);
    // Music may lie between -25 and -23 LUFS, and ambience 8 to 14 below it. Misses are collected,
    // so one run shows all places that are off.
    const right = Math.abs(music - MUSIC) <= 1 && (under === null || Math.abs(under - 11) <= 3);
    if (!right) wrong.push(row);
  }
  console.info(['music, and how far the life of the place lies under it', ...rows].join('\n'));
  expect(wrong).toEqual([]);
});

const WEAPONS = ['war_clash', 'war_arrows', 'war_bow', 'war_hooves', 'war_impact', 'war_charge', 'war_block'] as const;
const SIEGE = [
  'war_arrow_hit',
  'war_rock',
  'war_ram',
  'war_cannon',
  'war_clash',
  'war_explode',
  'war_gate_break',
] as const;

test('a fight leaves its music to be heard', async () => {
  const names = [...WEAPONS, ...SIEGE];
  // Six strokes a second for ten seconds, the last at 9.83. The 14 names take turns, and
  // `war_clash` is in both lists, so it comes twice a round.
  const score = Array.from({ length: 60 }, (_, i) => [i / 6, names[i % names.length]!, 0.7] as const);
  const enter = (engine: SoundEngine) => engine.setZone('war_battle', false, false);
  const whole = BOTH + loudness(await hear(10, enter, score));
  const weapons = BOTH + loudness(await hear(10, (engine) => engine.set({ music: 0 }) ?? enter(engine), score));
  console.info(`a fight: ${whole.toFixed(1)} LUFS, without its music ${weapons.toFixed(1)}`);
  expect(whole).toBeLessThan(-19.5);
  expect(weapons).toBeLessThan(-21);
});

/** How loud each is at its moment, beside the music. Noise makes some louder than others. */
async function beats(name: SoundEffect, volume: number, moments: readonly number[]): Promise<number[]> {
  const score = moments.map((at) => [at, name, volume] as const);
  const wave = await hear(moments.at(-1)! + 1, (engine) => engine.set({ music: 0 }), score);
  // Looks at the half second from each moment on, so moments closer together would be measured
  // into one another. A result of 0 means as loud as the music's target, and -6 means 6 dB below
  // it.
  return moments.map((at) => BOTH + loudest(wave.subarray(at * RATE, (at + 0.5) * RATE)) - MUSIC);
}
const mean = (all: readonly number[]) => all.reduce((sum, level) => sum + level, 0) / all.length;
const twice = (count: number) => Array.from({ length: count }, (_, i) => i / 2);

test("the own pet's steps lie under the music, on every ground", async () => {
  const levels: [ground: string, level: number][] = [];
  for (const ground of ['step_stone', 'step_dirt', 'step_grass', 'step_wood', 'step_sand'] as const)
    levels.push([ground, mean(await beats(ground, 0.45, twice(16)))]);
  console.info(levels.map(([ground, level]) => `${ground}: ${level.toFixed(1)} dB`).join('\n'));
  expect(levels.filter(([, level]) => level < -6.5 || level > -2.5)).toEqual([]);
});

test('the strokes of a pet at work step back when one knows them, and none is like the last', async () => {
  // Strokes every half second up to 11.5, then one at 34 after a rest of 22.5 seconds. `known`
  // holds those from second 6 on.
  const levels = await beats('hammer', 0.75, [...twice(24), 34]);
  const known = levels.slice(12, 24);
  // Chance makes each some 1.5 dB louder or softer.
  expect(mean(levels.slice(0, 3)) - mean(known)).toBeGreaterThan(2.5);
  expect(Math.max(...known) - Math.min(...known)).toBeGreaterThan(1);
  // After a rest it is new.
  expect(levels[24]! - mean(known)).toBeGreaterThan(2);
});

test('all that is loud at once stays below -3 dBFS, also when the host asks for all there is', async () => {
  const loud = ['level_up', 'build_done', 'chest', 'celebrate', 'war_explode', 'war_gate_break'] as const;
  for (const volumes of [{}, { music: 1, sfx: 1 }]) {
    const wave = await hear(
      4,
      (engine) => engine.set(volumes) ?? engine.setZone('market', false, false),
      loud.map((name) => [0, name, 1]),
    );
    // The largest sample, up or down, in decibels of full scale; -3 is an amplitude of about 0.71.
    const peak = 20 * Math.log10(wave.reduce((most, x) => Math.max(most, Math.abs(x)), 0));
    console.info(`all at once: ${peak.toFixed(1)} dBFS`);
    expect(peak).toBeLessThan(-3);
  }
});
