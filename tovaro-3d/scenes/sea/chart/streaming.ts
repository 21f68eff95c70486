/** Asks for the tiles that are missing, nearest to the camera first, and takes them in. */

import type { Unread } from '../../../core/outside.ts';
import type { TileBounds } from '../../../model/types.ts';
import type { ChunkRecord } from '../../../records.ts';
import type { SeaContext } from '../context.ts';
import { type ChunkAt, type ChunkRows, chunkKey, readChunk, TILE } from './grid.ts';
import { recallChart, rememberChart } from './memory.ts';

const EVERY_MS = 400;
/** Before a chunk is asked for again. */
const RETRY_MS = 10_000;
/** The server gives 4 × 4 chunks at once. */
const BLOCK = 4;
const MOST_REQUESTS = 4;
/** Without any chunk for so long, the host is told. */
const PATIENCE_MS = 12_000;
/** A chart is written down once no more of it has come for a while. */
const SAVE_MS = 1500;

interface Streaming {
  take(chunks: readonly Unread<ChunkRecord>[]): void;
  update(): void;
  /** Keeps a whole chart for the next visit, if any of it is new. */
  save(): void;
}

/** `changed` hears where tiles are others than before. */
export function createStreaming(ctx: SeaContext, changed: (area: TileBounds) => void): Streaming {
  const { grid, summary, opts } = ctx;
  const { chunkSize: size, columns, rows, have } = grid;
  const kept = new Map<string, ChunkRows>();
  const asked = new Map<string, number>();
  let last = Number.NEGATIVE_INFINITY;
  /** Without counting pauses, in which nobody asks. */
  let waited = 0;
  let saveAt = Number.POSITIVE_INFINITY;
  let complained = false;

  const isComplete = () => have.size >= columns * rows;

  function add(chunk: ChunkRows): void {
    // It renews what stands there, and says nothing about the tiles.
    if (chunk.rows.length === 0) return;
    const { cx, cy, changed: area } = grid.put(chunk);
    const key = chunkKey(cx, cy);
    if (have.has(key)) kept.set(key, chunk);
    if (area) changed(area);
  }

  /** The chunks to ask for, those nearest to the camera first. */
  function wanted(now: number): ChunkAt[] {
    const [x, y] = [Math.floor(ctx.target.x / size), Math.floor(ctx.target.z / size)];
    const missing: (ChunkAt & { away: number })[] = [];
    for (let cy = 0; cy < rows; cy++)
      for (let cx = 0; cx < columns; cx++) {
        const key = chunkKey(cx, cy);
        if (have.has(key) || now - (asked.get(key) ?? Number.NEGATIVE_INFINITY) < RETRY_MS) continue;
        missing.push({ cx, cy, away: Math.hypot(cx - x, cy - y) });
      }
    return missing.sort((a, b) => a.away - b.away);
  }

  function ask(now: number): void {
    const requests: TileBounds[] = [];
    for (const { cx, cy } of wanted(now)) {
      if (requests.length === MOST_REQUESTS) break;
      if (asked.get(chunkKey(cx, cy)) === now) continue;
      const [bx, by] = [cx - (cx % BLOCK), cy - (cy % BLOCK)];
      for (let y = by; y < by + BLOCK; y++) for (let x = bx; x < bx + BLOCK; x++) asked.set(chunkKey(x, y), now);
      requests.push({
        x0: bx * size,
        y0: by * size,
        x1: Math.min(grid.width, (bx + BLOCK) * size) - 1,
        y1: Math.min(grid.height, (by + BLOCK) * size) - 1,
      });
    }
    if (requests.length > 0) opts.onNeedChunks?.(requests);
  }

  function save(): void {
    if (saveAt === Number.POSITIVE_INFINITY) return;
    saveAt = Number.POSITIVE_INFINITY;
    // With a hole it would be kept for good.
    if (isComplete() && !grid.tiles.includes(TILE.unknown)) rememberChart(summary, kept.values());
  }

  for (const chunk of recallChart(summary)) add(chunk);
  // Only whole charts are kept: one with a hole was cut into other chunks, and nobody would ask for what is missing.
  if (grid.tiles.includes(TILE.unknown)) have.clear();

  return {
    take(chunks) {
      for (const chunk of chunks) add(readChunk(chunk, size));
      saveAt = performance.now() + SAVE_MS;
    },
    update() {
      const now = performance.now();
      if (now - last > EVERY_MS) {
        waited += Math.min(now - last, 2 * EVERY_MS);
        last = now;
        if (!isComplete()) ask(now);
        if (have.size === 0 && !complained && waited > PATIENCE_MS) {
          complained = true;
          opts.onError?.('SEA_NO_CHUNKS');
        }
      }
      if (now > saveAt) save();
    },
    save,
  };
}
