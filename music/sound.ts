/**
 * Waves, computed sample by sample. Everything that plays endlessly is a ring: what rings on behind its end is
 * heard at its start, so the seam cannot be told from any other place.
 */

import type { MinStd } from '../tovaro-3d/core/random.ts';

export const RATE = 48_000;

export type Wave = Float32Array<ArrayBuffer>;

export const samples = (seconds: number) => Math.round(seconds * RATE);

export function wave(seconds: number, next: (t: number) => number): Wave {
  const out = new Float32Array(samples(seconds));
  for (let i = 0; i < out.length; i++) out[i] = next(i / RATE);
  return out;
}

export interface Mode {
  hz: number;
  level: number;
  /** Until it has died away (by 60 dB). */
  seconds: number;
}

/** What was struck or plucked: each of its tones rings alone and dies in its own time. */
export function ringing(modes: readonly Mode[]): Wave {
  const out = new Float32Array(samples(Math.max(...modes.map((mode) => mode.seconds))));
  for (const { hz, level, seconds } of modes) {
    const fade = 10 ** (-3 / (seconds * RATE));
    const turn = (2 * Math.PI * hz) / RATE;
    const swing = 2 * fade * Math.cos(turn);
    const loss = fade * fade;
    const end = samples(seconds);
    let before = 0;
    let now = level * fade * Math.sin(turn);
    for (let i = 1; i < end; i++) {
      out[i]! += now;
      const next = swing * now - loss * before;
      before = now;
      now = next;
    }
  }
  return out;
}

export const noise = (chance: MinStd) => () => 2 * chance.unit() - 1;

export interface Bands {
  low: number;
  band: number;
  high: number;
}

/** One filter, three outputs; its frequency may change with every sample. */
export function filter(q = 0.7): (x: number, hz: number) => Bands {
  const bands = { low: 0, band: 0, high: 0 };
  let a = 0;
  let b = 0;
  return (x, hz) => {
    const g = Math.tan((Math.PI * hz) / RATE);
    bands.high = (x - (g + 1 / q) * a - b) / (1 + g * (g + 1 / q));
    bands.band = g * bands.high + a;
    bands.low = g * bands.band + b;
    a = g * bands.high + bands.band;
    b = g * bands.band + bands.low;
    return bands;
  };
}

/** Adds a wave to a ring; what does not fit comes round to the start. */
export function lay(ring: Wave, sound: Wave, at: number, level = 1): void {
  let i = ((Math.round(at) % ring.length) + ring.length) % ring.length;
  for (const sample of sound) {
    ring[i]! += level * sample;
    if (++i === ring.length) i = 0;
  }
}

/** Sends a ring through something that remembers: once to fill its memory, and once more to be heard. */
export function around(ring: Wave, step: (x: number, i: number) => number): Wave {
  ring.forEach(step);
  return ring.map(step);
}
