/** Skins, cymbals and wood. Their notes are strokes: the digit of the score picks one. */

import type { MinStd } from '../tovaro-3d/core/random.ts';
import { each, type Instrument, type Played } from './instruments.ts';
import { filter, noise, RATE, ringing, type Wave, wave } from './sound.ts';

type Stroke = (force: number, chance: MinStd) => Wave;

interface Skin {
  hz: number;
  seconds: number;
  /** The hand or stick on the skin, against its tone. */
  slap: number;
}

/** A skin is tightest in the moment of the stroke: its pitch falls at once. */
const skin =
  ({ hz, seconds, slap }: Skin): Stroke =>
  (force, chance) => {
    const hiss = noise(chance);
    const dull = filter();
    let turn = 0;
    return wave(seconds, (t) => {
      turn += (2 * Math.PI * hz * (1 + 0.35 * force * Math.exp(-t / 0.025))) / RATE;
      const fade = 1000 ** (-t / seconds);
      const rise = Math.min(1, t / 0.002);
      const rim = Math.sin(1.59 * turn) + 0.7 * Math.sin(2.14 * turn) + 0.5 * Math.sin(2.92 * turn);
      const tone = Math.sin(turn) + 0.5 * rim * Math.exp((-9 * t) / seconds);
      const hit = dull(hiss(), 12 * hz).low * Math.exp(-t / 0.012);
      return force * rise * (fade * tone + slap * (0.5 + force) * hit);
    });
  };

/** Thick little cymbals: "ching" rings on, "chap" is held shut. */
const cymbal =
  (seconds: number): Stroke =>
  (force, chance) =>
    ringing(
      [2890, 2935, 4310, 4380, 6150].map((hz, i) => ({
        hz: hz * (1 + 0.002 * chance.unit()),
        level: (force * (i < 2 ? 1 : 0.5)) / (1 + i),
        seconds: seconds / (1 + 0.4 * i),
      })),
    );

const click =
  (hz: number): Stroke =>
  (force) =>
    ringing([
      { hz, level: force, seconds: 0.09 },
      { hz: 2.4 * hz, level: 0.3 * force, seconds: 0.05 },
    ]);

/** Seeds in a gourd. */
const shake: Stroke = (force, chance) => {
  const hiss = noise(chance);
  const gourd = filter(1.5);
  return wave(0.12, (t) => force * gourd(hiss(), 3600).band * Math.min(1, t / 0.015) * Math.exp(-t / 0.025));
};

const kit = (...strokes: Stroke[]): Instrument =>
  each(({ pitch, force }: Played, chance) => strokes[pitch - 1]!(force, chance), 0.004);

/** 1 rings, 2 is shut. */
export const ching = kit(cymbal(1.5), cymbal(0.12));
/** A hand drum: 1 open, 2 at the edge, 3 muffled. */
export const thon = kit(
  skin({ hz: 98, seconds: 0.5, slap: 0.25 }),
  skin({ hz: 205, seconds: 0.22, slap: 0.5 }),
  skin({ hz: 130, seconds: 0.12, slap: 0.5 }),
);
/** The great drums of an army: 1 and 2 on the skins, 3 on the rim. */
export const klong = kit(
  skin({ hz: 82, seconds: 0.9, slap: 0.6 }),
  skin({ hz: 123, seconds: 0.6, slap: 0.7 }),
  click(620),
);
/** A pair of long drums that answer each other: 1 low, 2 high, 3 and 4 the same, struck short. */
export const khaek = kit(
  skin({ hz: 150, seconds: 0.35, slap: 0.5 }),
  skin({ hz: 245, seconds: 0.25, slap: 0.6 }),
  skin({ hz: 175, seconds: 0.1, slap: 0.8 }),
  skin({ hz: 300, seconds: 0.08, slap: 0.9 }),
);
/** 1 and 2 are blocks of wood, 3 is a gourd of seeds. */
export const taps = kit(click(880), click(660), shake);
