/** Keeps a whole chart on the device, so that the next visit needs none of its tiles. */

import { isRecord, list } from '../../../core/outside.ts';
import type { ChunkRecord } from '../../../records.ts';
import { forgetOthers, recall, remember } from '../../../services/storage.ts';
import type { SeaSummary } from '../summary.ts';
import { type ChunkRows, readChunk } from './grid.ts';

const PREFIX = 'quil-sea-chunks:';
/** The keys of the charts that were visited last, the latest first, line by line. */
const VISITED = 'quil-sea-visited';
/** Each takes a hundred kilobytes of the few megabytes that a phone has, for explored waters and for the app itself. */
const MOST = 5;

/** Null for a chart that does not tell which tiles it has: another one could not be told from it. */
function keyOf({ iso3, tilesHash }: SeaSummary): string | null {
  return tilesHash === '' ? null : `${PREFIX}${iso3}:${tilesHash}`;
}

/** Nobody will ask for older charts of the same city again. */
function forgetOlder(key: string, { iso3 }: SeaSummary): void {
  const others = (recall(VISITED) ?? '').split('\n').filter((other) => !other.startsWith(`${PREFIX}${iso3}:`));
  const visited = [key, ...others].slice(0, MOST);
  forgetOthers(PREFIX, visited);
  remember(VISITED, visited.join('\n'));
}

/** What is there of a chart that is opened now. */
export function recallChart(summary: SeaSummary): ChunkRows[] {
  const key = keyOf(summary);
  if (key === null) return [];
  forgetOlder(key, summary);
  const kept = recall(key);
  if (kept === null) return [];
  try {
    return list(JSON.parse(kept))
      .filter(isRecord<ChunkRecord>)
      .map((chunk) => readChunk(chunk, summary.chunkSize));
  } catch {
    return [];
  }
}

export function rememberChart(summary: SeaSummary, chunks: Iterable<ChunkRows>): void {
  const key = keyOf(summary);
  if (key !== null) remember(key, JSON.stringify([...chunks]));
}
