/** After a lost connection: what has changed meanwhile on the chunks at hand. */

import { set } from '../../core/set.ts';
import { mergeChunks } from '../../model/chunks.ts';
import type { BridgeState } from '../state.ts';
import { due } from '../time.ts';
import { needChunks } from './chunks.ts';
import { refreshCity } from './city-model.ts';

const RETRY_MS = 10_000;

/**
 * From now on what is known of the chunks may be out of date. Those without tiles have never been seen, and are asked
 * for whole when one comes there.
 */
export function outdate(s: BridgeState): void {
  const { city, store, external } = s.town;
  if (!city || external) return;
  const known = store.size;
  for (const [key, { hasTiles }] of store) if (!hasTiles) store.delete(key);
  set(s.sent, { missed: new Set(store.keys()), missedAt: 0 });
  if (store.size < known) refreshCity(s, mergeChunks(city, [], store));
}

/** Asks for it around a place, again and again until the host has told. */
export function needMissed(s: BridgeState, x: number, y: number): void {
  const { sent } = s;
  const now = Date.now();
  if (sent.missed.size === 0 || !due(sent.missedAt, now, RETRY_MS)) return;
  sent.missedAt = now;
  needChunks(s, x, y, (key) => sent.missed.has(key));
}
