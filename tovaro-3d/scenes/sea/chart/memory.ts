/** Keeps a whole chart on the device, so that the next visit needs none of its tiles. */

import { isRecord, list } from '../../../core/outside.ts';
import { forgetOthers, recall, remember } from '../../../services/storage.ts';
import type { SeaSummary } from '../summary.ts';
import { type ChunkRows, readChunk } from './grid.ts';

const PREFIX = 'quil-sea-chunks:';

/** Null for a chart that does not tell which tiles it has: another one could not be told from it. */
function keyOf({ iso3, tilesHash }: SeaSummary): string | null {
  return tilesHash === '' ? null : `${PREFIX}${iso3}:${tilesHash}`;
}

export function recallChart(summary: SeaSummary): ChunkRows[] {
  const key = keyOf(summary);
  const kept = key === null ? null : recall(key);
  if (kept === null) return [];
  try {
    return list(JSON.parse(kept))
      .filter(isRecord)
      .map((chunk) => readChunk(chunk, summary.chunkSize));
  } catch {
    return [];
  }
}

/** Older charts of the city are forgotten: nobody will ask for them again. */
export function rememberChart(summary: SeaSummary, chunks: Iterable<ChunkRows>): void {
  const key = keyOf(summary);
  if (key === null) return;
  forgetOthers(`${PREFIX}${summary.iso3}:`, key);
  remember(key, JSON.stringify([...chunks]));
}
