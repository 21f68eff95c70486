/** The chart's tiles, as far as they have arrived. */

import { finite, list, type Unread } from '../../../core/outside.ts';
import { set } from '../../../core/set.ts';
import type { TileBounds } from '../../../model/types.ts';
import type { ChunkRecord } from '../../../records.ts';

/** What a tile is. Everything above `shallow` stands in a ship's way. */
export const TILE = {
  unknown: 0,
  deep: 1,
  shallow: 2,
  pier: 3,
  beach: 4,
  grass: 5,
  forest: 6,
  rock: 7,
  path: 8,
  reef: 9,
  wreck: 10,
  mainland: 11,
  building: 12,
} as const;

/** The letter of each tile on the wire, by its code; "?" is one that has not arrived. */
export const TILE_LETTERS = '?D~Pb.TM=rxLO';

const CODES = new Uint8Array(128).fill(TILE.deep);
for (const [code, letter] of [...TILE_LETTERS].entries()) if (code > 0) CODES[letter.charCodeAt(0)] = code;

/** Reefs and wrecks lie in the water. */
export const isWater = (code: number): boolean => code <= TILE.shallow || code === TILE.reef || code === TILE.wreck;

/** Whether ships can sail there. What has not arrived counts as water. */
export const isOpen = (code: number): boolean => code <= TILE.shallow;

/** A chunk by its column and row. */
export interface ChunkAt {
  cx: number;
  cy: number;
}

export interface ChunkRows {
  x0: number;
  y0: number;
  /** Run-length coded: "24D8P" are 24 tiles of deep water and 8 of a pier. */
  rows: string[];
}

export interface SeaGrid {
  width: number;
  height: number;
  chunkSize: number;
  columns: number;
  rows: number;
  /** One code a tile, row by row. */
  tiles: Uint8Array;
  /** Keys of the chunks on the chart that have arrived. */
  have: Set<string>;
  /** Rises with every chunk that changes a tile. */
  version: number;
  /** The mainland goes on in the east; elsewhere the chart ends in deep water. */
  at(x: number, y: number): number;
  /** Tells the chunk's place, and where tiles are others now; null when all were known. */
  put(chunk: ChunkRows): ChunkAt & { changed: TileBounds | null };
}

export const chunkKey = (cx: number, cy: number): string => `${cx},${cy}`;

/** The tiles of a chunk, which may reach beyond the chart. */
export function chunkBounds({ chunkSize: size }: SeaGrid, { cx, cy }: ChunkAt): TileBounds {
  const [x0, y0] = [cx * size, cy * size];
  return { x0, y0, x1: x0 + size - 1, y1: y0 + size - 1 };
}

/** A chunk as the host sends it; its place is told in tiles, or in chunks. */
export function readChunk(source: Unread<ChunkRecord>, size: number): ChunkRows {
  return {
    x0: Math.floor(finite(source.x0, finite(source.cx, 0) * size)),
    y0: Math.floor(finite(source.y0, finite(source.cy, 0) * size)),
    rows: list(source.rows).map((row) => (typeof row === 'string' ? row : '')),
  };
}

export function createSeaGrid(width: number, height: number, chunkSize: number): SeaGrid {
  const tiles = new Uint8Array(width * height);
  const have = new Set<string>();
  const [columns, rows] = [Math.ceil(width / chunkSize), Math.ceil(height / chunkSize)];

  const changed: TileBounds = { x0: 0, y0: 0, x1: 0, y1: 0 };

  function writeRow(x0: number, y: number, text: string): void {
    let x = x0;
    let count = 0;
    for (let i = 0; i < text.length && x < width; i++) {
      const letter = text.charCodeAt(i);
      if (letter >= 48 && letter <= 57) {
        count = count * 10 + letter - 48;
        continue;
      }
      const code = CODES[letter] ?? TILE.deep;
      const end = Math.min(width, x + (count || 1));
      // What lies west of the chart is passed over.
      for (x = Math.max(x, Math.min(0, end)); x < end; x++) {
        const at = y * width + x;
        if (tiles[at] === code) continue;
        tiles[at] = code;
        changed.x0 = Math.min(changed.x0, x);
        changed.x1 = Math.max(changed.x1, x);
        changed.y0 = Math.min(changed.y0, y);
        changed.y1 = y;
      }
      count = 0;
    }
  }

  const grid: SeaGrid = {
    width,
    height,
    chunkSize,
    columns,
    rows,
    tiles,
    have,
    version: 0,
    at(x, y) {
      if (x >= width) return TILE.mainland;
      return x < 0 || y < 0 || y >= height ? TILE.deep : tiles[y * width + x]!;
    },
    put({ x0, y0, rows: lines }) {
      const [cx, cy] = [Math.floor(x0 / chunkSize), Math.floor(y0 / chunkSize)];
      set(changed, { x0: width, y0: height, x1: -1, y1: -1 });
      for (let j = Math.max(0, -y0); j < lines.length && y0 + j < height; j++) writeRow(x0, y0 + j, lines[j]!);
      const any = changed.x1 >= 0;
      if (any) grid.version++;
      if (cx >= 0 && cy >= 0 && cx < columns && cy < rows) have.add(chunkKey(cx, cy));
      return { cx, cy, changed: any ? { ...changed } : null };
    },
  };
  return grid;
}
