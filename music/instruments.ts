/** What is plucked or struck: guitar, dulcimer, xylophone, gongs and bells. Each note is a sum of fading tones. */

import type { MinStd } from '../tovaro-3d/core/random.ts';
import type { Note } from './score.ts';
import { type Mode, ringing, samples, type Wave } from './sound.ts';

/** A note as it is played: times in seconds, its pitch in Hz or, for drums, the stroke. */
export interface Played extends Note {
  hz: number;
}

export interface Sounding {
  at: number;
  sound: Wave;
}

export type Instrument = (notes: readonly Played[], chance: MinStd) => Sounding[];

/** An instrument whose notes do not know of one another. Hands are never quite on time, and chords roll upwards. */
export const each =
  (strike: (note: Played, chance: MinStd) => Wave, loose = 0.006): Instrument =>
  (notes, chance) => {
    let rolled = 0;
    return notes.map((note, i) => {
      rolled = note.at === notes[i - 1]?.at ? rolled + 0.014 : 0;
      const force = note.force * (0.9 + 0.2 * chance.unit());
      return { at: note.at + rolled + loose * (2 * chance.unit() - 1), sound: strike({ ...note, force }, chance) };
    });
  };

/** Rounds the first moment off, and stops the sound when the note ends, as a finger does. */
function shaped(sound: Wave, attack: number, held = Number.POSITIVE_INFINITY): Wave {
  const damped = 0.3;
  const rise = samples(attack);
  const stop = Math.min(sound.length, samples(held));
  const end = Math.min(sound.length, samples(held + damped));
  return sound.subarray(0, end).map((x, i) => {
    const start = i < rise ? Math.sin((Math.PI * i) / (2 * rise)) ** 2 : 1;
    const rest = i < stop ? 1 : (1 - (i - stop) / samples(damped)) ** 3;
    return x * start * rest;
  });
}

const bump = (hz: number, centre: number, width: number) => 1 / (1 + ((hz - centre) / width) ** 2);

/** The wooden box speaks best at three pitches of its own, and hardly at all below them. */
const box = (hz: number) =>
  (hz ** 2 / (hz ** 2 + 90 ** 2)) * (0.6 + bump(hz, 110, 30) + 0.7 * bump(hz, 215, 50) + 0.4 * bump(hz, 420, 110));

interface Strings {
  /** Where the string is touched, as a part of its length. */
  touch: number;
  /** Up to which frequency a strong touch wakes the string fully. */
  bright: number;
  /** How long a string at 220 Hz rings. */
  seconds: number;
  /** Two strings for each note, or one that swings in two directions: they drift apart by this many Hz. */
  apart: number;
  knock: number;
}

const strings = ({ touch, bright, seconds, apart, knock }: Strings): Instrument =>
  each(({ hz: f, length, force }, chance) => {
    const place = touch * (0.9 + 0.2 * chance.unit());
    const modes: Mode[] = [110, 215, 420].map((hz) => ({ hz, level: knock * force, seconds: 0.09 }));
    for (let n = 1; n * f < 8000; n++) {
      const hz = n * f * Math.sqrt(1 + 5e-5 * n * n);
      const level = (force * box(hz) * Math.sin(Math.PI * n * place)) / n / (1 + (hz / (bright * (0.4 + force))) ** 2);
      if (Math.abs(level) < 0.001) continue;
      const fade = (seconds * (220 / f) ** 0.5) / (1 + hz / 1800);
      modes.push(
        { hz: hz - apart / 2, level: 0.7 * level, seconds: 0.7 * fade },
        { hz: hz + apart / 2, level: 0.3 * level, seconds: 1.4 * fade },
      );
    }
    return shaped(ringing(modes), 0.002, length);
  });

export const guitar = strings({ touch: 0.22, bright: 2300, seconds: 4, apart: 0.3, knock: 0.05 });
/** Hammers on pairs of thin strings: the khim. */
export const khim = strings({ touch: 0.11, bright: 3200, seconds: 3.2, apart: 0.9, knock: 0.02 });

type Tones = readonly (readonly [ratio: number, level: number, seconds: number])[];

/** A body whose tones are no multiples of its pitch. Small ones die sooner, and a soft stroke wakes fewer tones. */
const body = (tones: Tones, attack: number, loose?: number): Instrument =>
  each(({ hz, force }) => {
    const heard = tones.filter(([ratio]) => ratio * hz < 9000);
    const modes = heard.map(([ratio, level, seconds]) => ({
      hz: ratio * hz,
      level: level * force ** (1 + 0.4 * Math.log2(Math.max(1, ratio))),
      seconds: seconds * (520 / hz) ** 0.5,
    }));
    return shaped(ringing(modes), attack);
  }, loose);

/** Bars of hardwood under soft mallets: the ranat. */
export const ranat = body(
  [
    [1, 1, 0.7],
    [0.52, 0.12, 0.08],
    [3.94, 0.22, 0.16],
    [9.3, 0.05, 0.05],
  ],
  0.001,
);

/** The small tuned gongs that stand in a circle around their player. */
export const khong = body(
  [
    [1, 1, 2],
    [1.004, 0.4, 2.4],
    [2.01, 0.4, 1.1],
    [2.94, 0.18, 0.6],
    [4.17, 0.1, 0.35],
    [5.9, 0.05, 0.2],
  ],
  0.003,
);

export const gong = body(
  [
    [1, 1, 3.2],
    [1.008, 0.7, 3],
    [1.51, 0.35, 2.2],
    [2.02, 0.6, 2.2],
    [2.63, 0.35, 1.6],
    [3.41, 0.25, 1.3],
    [4.72, 0.16, 0.9],
    [6.31, 0.08, 0.6],
  ],
  0.012,
);

export const bell = body(
  [
    [1, 1, 3.4],
    [1.002, 0.5, 3],
    [2.76, 0.2, 1.3],
    [5.4, 0.06, 0.5],
  ],
  0.002,
);
