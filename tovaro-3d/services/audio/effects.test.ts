import { beforeAll, expect, test, vi } from 'vitest';
import { loudest, onPhone } from '../../../music/loudness.ts';
import { MinStd } from '../../core/random.ts';
import type { SoundEffect } from '../../model/sounds.ts';
import { SFX } from './effects.ts';
import { AFAR } from './engine.ts';
import { RENDER_RATE, renderEffect } from './render.ts';
import { ZONE_KINDS, zoneFor } from './zones.ts';

/** One sound under several names, as the town uses them. */
const TWINS = [
  ['chest', 'wreck_chest', 'open_chest', 'lift_chest'],
  ['coin', 'harvest'],
  ['door', 'door_open'],
  ['war_elephant', 'elephant_trumpet'],
  ['war_ram', 'siege_ram'],
  ['war_collapse', 'wall_collapse'],
  ['war_gate_break', 'gate_break'],
];

const waves = new Map<string, Float32Array>();
beforeAll(async () => {
  let chance: MinStd;
  const random = vi.spyOn(Math, 'random').mockImplementation(() => chance.unit());
  const computed = (Object.keys(SFX) as SoundEffect[]).map(async (name) => {
    // The same for each, so that a new effect changes nothing for the others.
    chance = new MinStd(1);
    return [name, await renderEffect(name)] as const;
  });
  for (const [name, wave] of await Promise.all(computed)) waves.set(name, wave);
  random.mockRestore();
});

const QUIET = 0.001;

/** The largest step straight out of silence; a click is such a step. */
function jump(wave: Float32Array): number {
  const breath = RENDER_RATE / 500;
  let silent = breath;
  let largest = 0;
  for (const sample of wave) {
    const size = Math.abs(sample);
    if (size > QUIET) {
      if (silent >= breath) largest = Math.max(largest, size);
      silent = 0;
    } else silent++;
  }
  return largest;
}

test('every effect sounds, none clips, and none starts or ends with a click', () => {
  expect(waves.size).toBe(101);
  const faults = [...waves].flatMap(([name, wave]) => {
    const peak = wave.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
    const tail = wave.subarray(-RENDER_RATE / 10).some((sample) => Math.abs(sample) > QUIET);
    const heard = peak > 0.03 && peak < 0.6;
    const clean = jump(wave) < 0.015 && jump(wave.slice().reverse()) < 0.015;
    return heard && clean && !tail ? [] : [{ name, peak, start: jump(wave), end: jump(wave.slice().reverse()), tail }];
  });
  expect(faults).toEqual([]);
});

/** Loudness and brightness, slot by slot: what tells two sounds apart at once. */
function shape(wave: Float32Array): number[] {
  const slot = RENDER_RATE / 40;
  const cells: number[] = [];
  for (let at = 0; at + slot <= wave.length; at += slot) {
    let power = 0;
    let crossings = 0;
    for (let i = at + 1; i < at + slot; i++) {
      power += wave[i]! ** 2;
      if (wave[i]! > 0 !== wave[i - 1]! > 0) crossings++;
    }
    const level = Math.max(0, 60 + 10 * Math.log10(power / slot + 1e-9)) / 60;
    cells.push(level, level * Math.log2(1 + crossings));
  }
  return cells;
}

test('no two recipes sound alike', () => {
  const shapes = [...waves].map(([name, wave]) => ({ name, cells: shape(wave) }));
  const alike: string[] = [];
  for (const a of shapes)
    for (const b of shapes) {
      if (a.name >= b.name || TWINS.some((names) => names.includes(a.name) && names.includes(b.name))) continue;
      let apart = 0;
      let size = 0;
      a.cells.forEach((cell, i) => {
        apart += Math.abs(cell - b.cells[i]!);
        size += Math.max(cell, b.cells[i]!);
      });
      if (apart / size < 0.06) alike.push(`${a.name} ${b.name}`);
    }
  expect(alike).toEqual([]);
});

/** In one channel; `balance.test.ts` holds it there. */
const MUSIC = -27;
const REWARDS = new Set(
  'level_up build_done chest teleport quest_ding reward foal_born celebrate horn_triumph'.split(' '),
);
const BY_CHANCE = new Set<string>(ZONE_KINDS.flatMap((kind) => zoneFor(kind, false, false).accent ?? []));

/** How far its loudest tenth of a second may stand over the music, when it is asked for at this volume. */
function placeOf(name: string): [from: number, to: number, volume: number] {
  if (REWARDS.has(name)) return [6, 9, 1];
  return BY_CHANCE.has(name) ? [-14, -8, AFAR] : [-3, 9, 1];
}
/** How much of a sound a phone's own speaker may swallow. */
const SWALLOWED = 8;

test('every effect has its place beside the music, also on a phone', () => {
  const rows = [...waves].map(([name, wave]) => {
    const [from, to, volume] = placeOf(name);
    // What follows is no louder.
    const start = wave.subarray(0, 3 * RENDER_RATE);
    const level = loudest(start);
    const lost = level - loudest(onPhone(start));
    const over = level + 20 * Math.log10(volume) - MUSIC;
    const wrong = over < from - 1 || over > to + 1 || lost > SWALLOWED;
    return { name, over, text: `${over.toFixed(1)} dB (${from} to ${to}); ${lost.toFixed(1)} dB  ${name}`, wrong };
  });
  rows.sort((a, b) => b.over - a.over);
  console.info(['over the music; lost on a phone', ...rows.map(({ text }) => text)].join('\n'));
  expect(rows.filter(({ wrong }) => wrong).map(({ text }) => text)).toEqual([]);
});
