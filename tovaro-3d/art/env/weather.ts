/** The weather as the sky knows it. */

import { type Also, isRecord } from '../../core/outside.ts';
import type { WeatherRecord } from '../../records.ts';

interface Air {
  /** What hosts call it: the first row that knows their words counts. */
  words: RegExp;
  /** How grey the sky gets, and how wet the ground, each 0 to 1. */
  cloud: number;
  rainy: number;
  /** How far drops fall in a second, where there are any. */
  fall: number;
}

export const WEATHER = {
  storm: { words: /storm|thunder|雷/, cloud: 0.7, rainy: 1, fall: 26 },
  rain: { words: /rain|shower|雨/, cloud: 0.7, rainy: 1, fall: 18 },
  cloudy: { words: /cloud|overcast|阴|云/, cloud: 0.45, rainy: 0, fall: 0 },
  // Whatever else it is called.
  clear: { words: /^/, cloud: 0, rainy: 0, fall: 0 },
} satisfies Record<string, Air>;

export type Weather = keyof typeof WEATHER;

const KINDS = Object.keys(WEATHER) as Weather[];

/** Reads whatever the host calls its weather: a word, a sentence, or a record that holds one. */
export function weatherOf(raw: unknown): Weather {
  const named = isRecord<WeatherRecord & Also<'type' | 'weather'>>(raw) ? (raw.kind ?? raw.type ?? raw.weather) : raw;
  const words = typeof named === 'string' ? named.toLowerCase() : '';
  return KINDS.find((kind) => WEATHER[kind].words.test(words))!;
}
