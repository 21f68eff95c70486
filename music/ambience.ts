/** What a place sounds like when nobody plays: wind, water, insects, voices. Rings of noise, shaped by slow tides. */

import { MinStd, textHash } from '../tovaro-3d/core/random.ts';
import { ringOf } from './arrange.ts';
import { inRoom } from './room.ts';
import { around, filter, lay, noise, RATE, ringing, type Wave, wave } from './sound.ts';

const SECONDS = 24;

/** Something that comes and goes, from 0 to 1, and ends a round where it began. */
function tide(chance: MinStd, ...rounds: number[]): (turn: number) => number {
  // Each count must be a whole number, so that its sine stands at the same height at turn 0 and
  // turn 1. The sum of n sines stays between -n and n; divided by 2n it swings by at most 0.5
  // around the middle.
  const swings = rounds.map((count) => ({ count, start: chance.unit() }));
  return (turn) =>
    0.5 +
    swings.reduce((sum, { count, start }) => sum + Math.sin(2 * Math.PI * (count * turn + start)), 0) /
      (2 * swings.length);
}

/** Noise all the way round; `shape` gets it with the part of the round that has passed. */
function air(chance: MinStd, shape: (x: number, turn: number) => number): Wave {
  const ring = ringOf(SECONDS).map(noise(chance));
  return around(ring, (x, i) => shape(x, i / ring.length));
}

/**
 * Moves by equal ratios, not equal steps: from 260 to 620, half way is about 401 Hz, not 440.
 * Neither end may be zero.
 */
const eased = (from: number, to: number, part: number) => from * (to / from) ** part;

function wind(chance: MinStd, low: number, high: number, q: number): Wave {
  const gust = tide(chance, 1, 3, 4);
  const pitch = tide(chance, 2, 5);
  const body = filter(q);
  const grass = filter(0.8);
  return air(chance, (x, turn) => {
    const force = 0.35 + 0.65 * gust(turn);
    const voice = body(x, eased(low, high, 0.6 * gust(turn) + 0.4 * pitch(turn))).band;
    // With the force outside, the grass grows with the cube of it: 0.12 in a full gust, but only
    // about 0.005 at the least force of 0.35.
    return force * (voice + 0.12 * force ** 2 * grass(x, 2300).band);
  });
}

/** Each wave gathers, breaks and runs out over the sand. */
function surf(chance: MinStd, count: number, bright: number): Wave {
  const waves = Array.from({ length: count }, (_, i) => ({
    at: (i + 0.3 * chance.unit()) / count,
    force: 0.7 + 0.3 * chance.unit(),
  }));
  const water = filter(0.6);
  const foam = filter(0.7);
  const deep = filter(0.7);
  return air(chance, (x, turn) => {
    let swell = 0;
    let wash = 0;
    for (const { at, force } of waves) {
      // Seconds since this wave began. Adding 1 keeps the remainder positive for waves that start
      // later in the round, so their tails carry on across the seam.
      const since = ((turn - at + 1) % 1) * SECONDS;
      // Both halves meet at 1 when 2.4 seconds have passed. From there the swell fades, and when
      // the wave starts again after a full round it is far too small to hear.
      swell += force * (since < 2.4 ? Math.sin((Math.PI * since) / 4.8) ** 2 : Math.exp((2.4 - since) / 1.3));
      if (since > 2) wash += force * Math.min(1, (since - 2) / 0.7) * Math.exp((2 - since) / 1.9);
    }
    // Waves that overlap can push swell past 1. The limit keeps the pitch from rising beyond
    // bright, while the loudness may still grow.
    const roar = water(x, eased(260, bright, Math.min(1, swell))).low;
    return 0.5 * deep(x, 170).low + (0.15 + swell) * roar - 0.35 * wash * foam(x, 1.5 * bright).band;
  });
}

/** One cricket: a few pulses to a chirp, chirp after chirp, with a rest now and then. */
function cricket(ring: Wave, chance: MinStd, hz: number, pulses: number, every: number, force: number): void {
  // A whole number of chirps spreads evenly over the ring: 0.63 for every gives 38 chirps, one
  // each 0.632 seconds.
  const chirps = Math.round(SECONDS / every);
  const pulse = wave(0.022, (t) => Math.sin(2 * Math.PI * hz * t) * Math.sin((Math.PI * t) / 0.022) ** 2);
  const sings = tide(chance, 1, 2);
  const start = chance.unit();
  for (let i = 0; i < chirps; i++) {
    const level = force * Math.min(1, 2 * sings(i / chirps));
    for (let k = 0; k < pulses; k++)
      lay(
        ring,
        pulse,
        (((i + start) / chirps) * SECONDS + k * 0.031 + 0.01 * chance.unit()) * RATE,
        level * (0.7 + 0.1 * k),
      );
  }
}

/**
 * Two resonances in Hz for each shape of the mouth: the first goes to throat[0], the second, at
 * 0.6 of the level, to throat[1].
 */
const FORMANTS = [
  [730, 1100],
  [570, 850],
  [440, 1020],
  [300, 870],
  [530, 1840],
  [390, 2000],
  [660, 1700],
] as const;

/** A few words that nobody understands; every syllable has its own melody, as in Thai. */
function words(chance: MinStd, hz: number): Wave {
  const syllables = Array.from({ length: 3 + Math.floor(6 * chance.unit()) }, () => ({
    mouth: FORMANTS[Math.floor(FORMANTS.length * chance.unit())]!,
    seconds: 0.13 + 0.13 * chance.unit(),
    from: 0.9 + 0.25 * chance.unit(),
    to: 0.85 + 0.3 * chance.unit(),
  }));
  const throat = [filter(7), filter(9)];
  const hiss = noise(chance);
  // These three carry over from sample to sample, so the times must come in rising order. Adding
  // up the phase lets the pitch glide without a jump.
  let index = 0;
  let start = 0;
  let phase = 0;
  return wave(
    syllables.reduce((sum, { seconds }) => sum + seconds, 0),
    (t) => {
      if (t - start > syllables[index]!.seconds && index < syllables.length - 1) start += syllables[index++]!.seconds;
      const { mouth, seconds, from, to } = syllables[index]!;
      // Rounding may let t run a little past the last syllable. Without this limit the sine below
      // would turn negative, and its power of 0.7 would be NaN.
      const part = Math.min(1, (t - start) / seconds);
      phase = (phase + (hz * (from + (to - from) * part)) / RATE) % 1;
      const source = 1 - 2 * phase + 0.15 * hiss();
      // Shut at both ends of a syllable, which hides the leap of the filters to the next mouth.
      const open = Math.sin(Math.PI * part) ** 0.7;
      return open * (throat[0]!(source, mouth[0]).band + 0.6 * throat[1]!(source, mouth[1]).band);
    },
  );
}

const makers: Readonly<Record<string, (chance: MinStd) => Wave>> = {
  wind_field: (chance) => wind(chance, 260, 620, 0.9),

  mountain_wind: (chance) => {
    const ring = wind(chance, 260, 560, 4);
    lay(ring, wind(chance, 120, 240, 0.8), 0, 0.5);
    return ring;
  },

  waves: (chance) => surf(chance, 4, 1900),

  night_waves: (chance) => {
    const ring = surf(chance, 3, 900);
    const shore = ringOf(SECONDS);
    cricket(shore, chance, 3150, 3, 0.8, 1);
    lay(ring, shore, 0, 0.012);
    return ring;
  },

  insects: (chance) => {
    const calm = filter();
    const ring = air(chance, (x) => 0.05 * calm(x, 500).low);
    for (const [hz, pulses, every, force] of [
      [2950, 3, 0.63, 1],
      [3240, 4, 0.81, 0.7],
      [3480, 2, 0.47, 0.5],
      [2710, 3, 0.95, 0.5],
      [3900, 12, 1.6, 0.2],
    ] as const)
      cricket(ring, chance, hz, pulses, every, 0.12 * force);
    lay(ring, inRoom(ring, { seconds: 0.8, size: 2, hz: 4000 }), 0, 0.5);
    return ring;
  },

  crowd: (chance) => {
    const ring = ringOf(SECONDS);
    for (let person = 0; person < 28; person++) {
      const hz = person % 2 ? 105 + 45 * chance.unit() : 185 + 70 * chance.unit();
      const near = 0.3 + 0.7 * chance.unit() ** 2;
      // The body adds the length of each phrase and this step a pause of 0.4 to 2.4 seconds, so
      // the phrases of one person follow one another.
      for (let at = 3 * chance.unit(); at < SECONDS; at += 0.4 + 2 * chance.unit()) {
        const said = words(chance, hz);
        lay(ring, said, at * RATE, near);
        at += said.length / RATE;
      }
    }
    lay(ring, inRoom(ring, { seconds: 0.7, size: 1.8, hz: 2500 }), 0, 0.6);
    return ring;
  },

  /** A quiet house: air, and the muffled town behind the wall. */
  room_tone: (chance) => {
    const near = filter();
    const town = filter(1.2);
    const passes = tide(chance, 1, 2, 5);
    return air(chance, (x, turn) => 0.5 * near(x, 240).low + (0.3 + 0.4 * passes(turn)) * town(x, 560).band);
  },

  /** The hill breathes, and drops fall into pools; they ring in the key of the songs. */
  cave: (chance) => {
    const breath = tide(chance, 1, 2);
    const pipes = [filter(18), filter(18), filter(0.7)];
    const ring = air(chance, (x, turn) => {
      const hum = pipes[0]!(x, 131).band + 0.7 * pipes[1]!(x, 196).band;
      return (0.6 + 0.4 * breath(turn)) * 0.05 * hum + 0.06 * pipes[2]!(x, 600).band;
    });
    // Drops get a ring of their own, so that the long room answers them alone and not the hum.
    const drops = ringOf(SECONDS);
    // Each drop has a seventeenth of the round, about 1.41 seconds, and starts within the first
    // 80% of it, so neighbours start at least 0.28 seconds apart.
    for (let i = 0; i < 17; i++) {
      const hz = [523, 587, 784, 880, 1047, 1175, 1568][Math.floor(7 * chance.unit())]!;
      const drop = ringing([
        { hz, level: 0.5, seconds: 0.35 },
        { hz: 1.5 * hz, level: 0.2, seconds: 0.12 },
      ]);
      lay(drops, drop, ((i + 0.8 * chance.unit()) / 17) * drops.length, 0.3 + 0.7 * chance.unit());
    }
    lay(ring, drops, 0, 0.4);
    lay(ring, inRoom(drops, { seconds: 3.5, size: 2.3, hz: 3000 }), 0, 1.2);
    return ring;
  },
};

/**
 * Each call makes a new MinStd from the name, so a place comes out the same every time, and a new
 * name changes its sound. Adding 1 keeps the seed off 0, where such a generator would stick.
 */
export const ambience: Readonly<Record<string, () => Wave>> = Object.fromEntries(
  Object.entries(makers).map(([name, make]) => [name, () => make(new MinStd(1 + (textHash(name) % 2_000_000_000)))]),
);
