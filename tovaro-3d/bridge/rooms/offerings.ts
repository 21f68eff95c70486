/** The day's offerings in the temple, and which action adds to them. */

import { isRecord, list, lookup, numeric, record } from '../../core/outside.ts';
import type { OfferingCount, TempleOfferings, TempleRecord } from '../../records.ts';
import type { TempleState } from '../../scenes/temple/api.ts';

/** Action → what it lays on the altar. */
const COUNT: Readonly<Record<string, keyof TempleState>> = {
  incense: 'incense',
  candle: 'candles',
  flower: 'flowers',
  gold_leaf: 'goldLeaf',
};

function countsBy(read: (name: keyof TempleState, action: string) => unknown): TempleState {
  const state: TempleState = { incense: 0, candles: 0, flowers: 0, goldLeaf: 0 };
  for (const [action, name] of Object.entries(COUNT))
    state[name] = Math.max(0, Math.floor(numeric(read(name, action)) ?? 0));
  return state;
}

export function readTempleState(value: unknown): TempleState {
  const source = record<TempleOfferings>(value);
  return countsBy((name) => source[name]);
}

/** The counts in the server's record of the temple. */
export function templeCounts(value: unknown): TempleState {
  const actions = list(record<TempleRecord>(value).actions).filter(isRecord<OfferingCount>);
  return countsBy((_, action) => actions.find(({ id }) => id === action)?.usedToday);
}

/** The offerings after one more action; null for one that offers nothing. */
export function withOffering(state: TempleState | null, action: string): TempleState | null {
  const name = lookup(COUNT, action, null);
  const counts = state ?? countsBy(() => 0);
  return name && { ...counts, [name]: counts[name] + 1 };
}
