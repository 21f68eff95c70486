/** The server's ways to write down a tile grid, read into one text per map row with one character per tile. */

import { finite, isRecord, lookup, type Unread } from '../core/outside.ts';
import type { TileRect } from './types.ts';

/** The town's characters by the names that a server's legend uses. */
const CODE: Readonly<Record<string, string>> = {
  deep: 's',
  shallow: 'w',
  reef: 'r',
  wreck: 's',
  beach: 'c',
  rock: 'q',
  path: 'R',
  mainland: 'F',
  seapier: 'p',
  pier: 'c',
  wall: 'W',
  gate: 'G',
  road: 'R',
  official: 'O',
  plot: 'P',
  grass: 'g',
  farm: 'f',
  forest: 'F',
  mine: 'M',
  coast: 'c',
  sea: 's',
  water: 'w',
  mountain: 'm',
  bridge: 'b',
};

/** No map is larger, whatever its record says: a short text must not be able to fill the memory. */
export const MAX_SIDE = 4096;

/** The characters (code points) of a server that mean another character here. */
export type Legend = ReadonlyMap<number, number>;

export function readLegend(legend: unknown): Legend {
  const changes = new Map<number, number>();
  if (isRecord(legend))
    for (const [from, name] of Object.entries(legend)) {
      const to = lookup(CODE, name, from);
      if (to !== from && [...from].length === 1) changes.set(from.codePointAt(0)!, to.charCodeAt(0));
    }
  return changes;
}

/**
 * Writes out a run-length text ("3g2w" is "gggww") in the town's own writing, `limit` characters at most.
 * Digits that no character follows stay as they are.
 */
export function writeOut(runs: string, limit: number, legend: Legend): string {
  return writeRows([runs], limit, legend)[0]!;
}

const utf16 = new TextDecoder('utf-16le');
let codes = new Uint16Array(MAX_SIDE);

/**
 * Each row in the town's own writing; with a limit the rows are run-length texts. A large map has half a
 * million tiles: joining them from small texts takes ten times as long as writing their codes.
 */
function writeRows(rows: readonly string[], limit: number | null, legend: Legend): string[] {
  let at = 0;
  const ends = rows.map((row) => {
    const room = at + (limit ?? row.length);
    if (room > codes.length) {
      const larger = new Uint16Array(room * 2);
      larger.set(codes.subarray(0, at));
      codes = larger;
    }
    at = writeRow(row, at, room, legend, limit !== null);
    return at;
  });
  const all = utf16.decode(codes.subarray(0, at));
  return ends.map((end, i) => all.slice(ends[i - 1] ?? 0, end));
}

/** Writes a row's codes from `at` up to `room` at most; gives the end. */
function writeRow(row: string, at: number, room: number, legend: Legend, packed: boolean): number {
  const out = codes;
  let count = -1;
  let start = 0;
  let last = -1;
  let tile = 0;
  for (let i = 0; i < row.length && at < room; i++) {
    const code = row.codePointAt(i)!;
    if (packed && code >= 48 && code <= 57) {
      count = Math.min(room, Math.max(0, count) * 10 + code - 48);
      continue;
    }
    if (code > 0xffff) i++;
    if (code !== last) {
      last = code;
      // What does not fit into one character would push the rest of the row to the east.
      tile = legend.get(code) ?? (code > 0xffff ? 63 : code);
    }
    const end = count < 0 ? at + 1 : Math.min(room, at + count);
    while (at < end) out[at++] = tile;
    count = -1;
    start = i + 1;
  }
  if (count >= 0) for (let i = start; i < row.length && at < room; i++) out[at++] = row.charCodeAt(i);
  return at;
}

/** The rows of a grid in any of the server's forms; no rows for anything else. */
export function parseGrid(tiles: unknown, legend: unknown, width: number, height: number): string[] {
  if (isRecord<{ rows: unknown; legend: unknown }>(tiles)) {
    const { rows } = tiles;
    if (!Array.isArray(rows)) return [];
    return writeRows(rows.slice(0, MAX_SIDE).map(asText), width || MAX_SIDE, readLegend(tiles.legend ?? legend));
  }
  const changes = readLegend(legend);
  let rows: string[] = [];
  if (typeof tiles === 'string') {
    const packed = tiles.startsWith('rle:');
    const flat = packed ? writeOut(tiles.slice(4), width * height, changes) : tiles;
    rows = Array.from({ length: height }, (_, y) => flat.slice(y * width, (y + 1) * width));
    if (packed) return rows;
  } else if (Array.isArray(tiles)) {
    rows = typeof tiles[0] === 'string' ? tiles.map(asText) : paint(tiles, width, height);
  }
  return changes.size === 0 ? rows : writeRows(rows, null, changes);
}

interface PaintedRect extends TileRect {
  type: string;
}

/** A map of grass with rectangles on it, later ones over earlier ones. */
function paint(rects: unknown[], width: number, height: number): string[] {
  const rows = Array.from({ length: height }, () => CODE.grass!.repeat(width));
  for (const rect of rects) {
    if (!isRecord<PaintedRect>(rect)) continue;
    const [x0, x1] = span(rect, 'x', 'w', width);
    const [y0, y1] = span(rect, 'y', 'h', height);
    if (x1 <= x0) continue;
    const tiles = lookup(CODE, rect.type, CODE.grass!).repeat(x1 - x0);
    for (let y = y0; y < y1; y++) rows[y] = rows[y]!.slice(0, x0) + tiles + rows[y]!.slice(x1);
  }
  return rows;
}

/** The cells a rectangle covers along one axis of the map. */
function span(rect: Unread<PaintedRect>, at: 'x' | 'y', size: 'w' | 'h', limit: number): [from: number, to: number] {
  const from = finite(rect[at], limit);
  const to = from + finite(rect[size], 1);
  return [Math.max(0, Math.ceil(from)), Math.min(limit, Math.ceil(to))];
}

function asText(row: unknown): string {
  return typeof row === 'string' ? row : '';
}
