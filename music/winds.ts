/** What sounds as long as there is breath: a whistle, the bamboo flute and the mouth organ. */

import type { MinStd } from '../tovaro-3d/core/random.ts';
import type { Instrument, Played } from './instruments.ts';
import { filter, noise, RATE, type Wave, wave } from './sound.ts';

interface Breath {
  /** The octave, the twelfth and so on, against the tone itself. */
  overtones: readonly number[];
  /** How much air is heard beside the tone. */
  air: number;
  attack: number;
}

const RELEASE = 0.16;

/** Notes that follow one another without a rest are one breath: the pitch glides, and the tongue only brushes it. */
function phrases(notes: readonly Played[]): Played[][] {
  const out: Played[][] = [];
  let end = Number.NEGATIVE_INFINITY;
  for (const note of notes) {
    if (note.at - end > 0.01) out.push([]);
    out.at(-1)!.push(note);
    end = note.at + note.length;
  }
  return out;
}

function blow(phrase: readonly Played[], { overtones, air, attack }: Breath, chance: MinStd): Wave {
  const start = phrase[0]!.at;
  const end = phrase.at(-1)!.at + phrase.at(-1)!.length - start;
  const hiss = noise(chance);
  const mouth = filter(5);
  const lips = filter();
  let index = 0;
  let note = phrase[0]!;
  let hz = 0.97 * note.hz;
  let force = 0;
  let turn = 0;
  let tremble = 0;
  return wave(end + RELEASE, (t) => {
    const next = phrase[index + 1];
    if (next && t >= next.at - start) [note, index] = [next, index + 1];
    const since = t - (note.at - start);
    hz += (note.hz - hz) * (1 - Math.exp(-1 / (0.007 * RATE)));
    // Long notes begin straight and start to tremble after a while; a phrase swells to its middle.
    const depth = Math.min(1, Math.max(0, (since - 0.25) / 0.5));
    tremble += (2 * Math.PI * (4.9 + 0.3 * Math.sin(t))) / RATE;
    const swell = 0.8 + 0.2 * Math.sin((Math.PI * t) / end);
    const tongue = index > 0 && since < 0.05 ? 0.65 + 7 * since : 1;
    const wanted = t < end ? note.force * swell * tongue * (1 + 0.08 * depth * Math.sin(tremble)) : 0;
    force += (wanted - force) * (1 - Math.exp(-1 / ((t < end ? attack : RELEASE / 8) * RATE)));
    turn += (2 * Math.PI * hz * (1 + 0.007 * depth * Math.sin(tremble))) / RATE;
    const tone = overtones.reduce((sum, level, i) => sum + level * force * Math.sin((i + 2) * turn), Math.sin(turn));
    const puff = hiss();
    return force * (tone + air * (mouth(puff, hz).band + 0.6 * lips(puff, 2800).band));
  });
}

const blown =
  (breath: Breath): Instrument =>
  (notes, chance) =>
    phrases(notes).map((phrase) => ({ at: phrase[0]!.at, sound: blow(phrase, breath, chance) }));

export const whistle = blown({ overtones: [0.12, 0.05], air: 0.1, attack: 0.03 });
/** Bamboo, lower and with more air: the khlui. */
export const khlui = blown({ overtones: [0.3, 0.2, 0.06, 0.04], air: 0.14, attack: 0.045 });

/** Bamboo pipes with a tongue of brass each, all on one breath: the khaen. Its chords are given as notes at once. */
export const khaen: Instrument = (notes, chance) =>
  notes.map((note) => {
    const levels = Array.from({ length: 8 }, (_, i) => Math.exp((-(i + 1) * note.hz) / 1100) / (i + 1));
    const start = 2 * Math.PI * chance.unit();
    const end = note.length + 0.12;
    const sound = wave(end, (t) => {
      const turn = start + 2 * Math.PI * note.hz * t;
      const open = Math.min(1, t / 0.06) * Math.min(1, (end - t) / 0.12);
      const breath = 0.85 + 0.15 * Math.sin(2 * Math.PI * 0.6 * (note.at + t));
      return note.force * open * breath * levels.reduce((sum, level, i) => sum + level * Math.sin((i + 1) * turn), 0);
    });
    return { at: note.at, sound };
  });
