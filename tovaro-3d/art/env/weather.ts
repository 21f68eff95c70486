/** The weather as the sky knows it. */

import { isRecord } from '../../core/outside.ts';

export type Weather = 'clear' | 'cloudy' | 'rain' | 'storm';

const WORDS: readonly (readonly [Weather, RegExp])[] = [
  ['storm', /storm|thunder|雷/],
  ['rain', /rain|shower|雨/],
  ['cloudy', /cloud|overcast|阴|云/],
];

/** Reads whatever the host calls its weather: a word, a sentence, or a record that holds one. */
export function weatherOf(raw: unknown): Weather {
  const named = isRecord(raw) ? (raw.kind ?? raw.type ?? raw.weather) : raw;
  const words = typeof named === 'string' ? named.toLowerCase() : '';
  return WORDS.find(([, pattern]) => pattern.test(words))?.[0] ?? 'clear';
}
