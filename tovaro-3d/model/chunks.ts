/** A large city comes in squares of tiles. They are kept beside the model, which shows what they hold. */

import { clamp, type Point } from '../core/motion.ts';
import { finite, record, sameData, text, type Unread } from '../core/outside.ts';
import { set } from '../core/set.ts';
import type { ChunkRecord } from '../records.ts';
import { type Legend, readLegend, writeOut } from './grid.ts';
import { type Contents, readContents } from './records.ts';
import type { CityModel, TileBounds, TileRect } from './types.ts';

interface ChunkEntry extends Contents {
  tilesHash: string;
  /** Whether the grid shows the chunk's tiles as the server has them. */
  hasTiles: boolean;
  /** The contents as received: an equal text means that nothing has changed. */
  raw: string;
}

/** The chunks at hand by key ("3,5"), in the order in which they first came. */
export type ChunkStore = Map<string, ChunkEntry>;

const CHUNK = 32;

/**
 * The city with a batch of chunks merged in, and the store brought up to date. A chunk without `rows` only tells what
 * stands on its tiles now. A batch that cannot be read throws and changes neither. When no chunk of the batch has
 * changed, the city comes back as it is. An empty batch takes the contents from the store afresh.
 */
export function mergeChunks(city: CityModel, batch: readonly unknown[], store: ChunkStore): CityModel {
  const legend = readLegend(city.legend);
  const changed: ChunkStore = new Map();
  let { grid, ver } = city;
  const raise = (key: string) => {
    if (ver === city.ver) ver = { ...ver };
    ver[key] = (ver[key] ?? 0) + 1;
  };
  for (const value of batch) {
    const chunk = record<ChunkRecord>(value);
    const key = `${whole(chunk, 'cx')},${whole(chunk, 'cy')}`;
    const known = changed.get(key) ?? store.get(key);
    const { rows, plots, nodes, fields, stalls } = chunk;
    const raw = JSON.stringify([plots ?? [], nodes ?? [], fields ?? [], stalls ?? []]);
    const tilesHash = text(chunk.tilesHash ?? known?.tilesHash);
    const newTiles = tilesHash !== '' && tilesHash !== known?.tilesHash;
    const hasRows = Array.isArray(rows);
    if (known && !hasRows && !newTiles && raw === known.raw) continue;

    if (hasRows) {
      const before = grid;
      grid = [...grid];
      writeRows(grid, chunk, rows, legend, city);
      for (const beside of chunksAround(city, before, grid)) if (beside !== key) raise(beside);
    }
    const contents = readContents(chunk, city.width, city.height);
    const stood = city.chunked ? stoodOn(city, chunk, known) : (known ?? ownOf(city, key));
    if (stood) for (const beside of chunksBeside(city, stood, contents)) if (beside !== key) raise(beside);
    changed.set(key, {
      tilesHash,
      hasTiles: hasRows || (known?.hasTiles === true && !(newTiles && known.tilesHash !== '')),
      raw,
      ...contents,
    });
    raise(key);
  }
  if (batch.length > 0 && changed.size === 0) return city;
  for (const [key, entry] of changed) store.set(key, entry);
  return { ...city, grid, ver, ...gather(city, store) };
}

const NOTHING: Contents = { plots: [], nodes: [], fields: [], stalls: [] };

/** What its neighbours were built beside; null where they missed its tiles, too, and look for what has just arrived. */
function stoodOn(city: CityModel, chunk: Unread<ChunkRecord>, known: ChunkEntry | undefined): Contents | null {
  if (known) return known.hasTiles ? known : null;
  // One comes back to land whose things were forgotten when it was left.
  return holdsTiles(city, whole(chunk, 'cx'), whole(chunk, 'cy')) ? NOTHING : null;
}

/** How far away another tile can matter: a gatehouse goes by both ends of the wall that it stands in. */
const AROUND = 12;

/** The chunks around tiles that have become others: kerbs, walls and gates go by their neighbours, here and there. */
function chunksAround(city: CityModel, before: readonly string[], after: readonly string[]): string[] {
  const box = { x0: Number.POSITIVE_INFINITY, y0: Number.POSITIVE_INFINITY, x1: -1, y1: -1 };
  for (const [y, row] of after.entries()) {
    const old = before[y]!;
    if (row === old) continue;
    for (let x = 0; x < old.length; x++) {
      // What has just arrived is looked for by those who missed it.
      if (row[x] === old[x] || old[x] === ' ') continue;
      set(box, { x0: Math.min(box.x0, x), x1: Math.max(box.x1, x), y0: Math.min(box.y0, y), y1: y });
    }
  }
  if (box.x1 < 0) return [];
  return chunksOn(city, { x0: box.x0 - AROUND, y0: box.y0 - AROUND, x1: box.x1 + AROUND, y1: box.y1 + AROUND });
}

/** The keys of the server's chunks that hold a stretch of tiles. */
function chunksOn(city: CityModel, tiles: TileBounds): string[] {
  const { x0, y0, x1, y1 } = chunksOver(city, tiles);
  const keys: string[] = [];
  for (let cy = y0; cy <= y1; cy++) for (let cx = x0; cx <= x1; cx++) keys.push(`${cx},${cy}`);
  return keys;
}

/** So far around a thing no trees grow, and the light from its windows falls. */
const BESIDE = 2;

/** All that shows of a chunk's things where another chunk may be, and on which tiles. */
function outlines({ plots, fields, nodes, stalls }: Contents): Map<string, TileBounds> {
  const all = new Map<string, TileBounds>();
  const add = ({ x, y, w = 1, h = 1 }: Point & Partial<TileRect>, far: number, ...look: unknown[]) =>
    all.set([x, y, w, h, far, ...look].join(), { x0: x - far, y0: y - far, x1: x + w - 1 + far, y1: y + h - 1 + far });
  for (const plot of plots) {
    const level = plot.building?.level ?? 0;
    add(plot, BESIDE, level);
    // The ground of a yard tells whether it is somebody's.
    add(plot, 0, plot.zone, Boolean(plot.owner || level));
  }
  for (const field of fields) add(field, BESIDE);
  for (const node of nodes) add(node, BESIDE, node.kind);
  for (const stall of stalls) add(stall, BESIDE, Boolean(stall.owner ?? stall.npc));
  return all;
}

/** The chunks that see something of what has come, gone or changed: a plot may lie across a border. */
function chunksBeside(city: CityModel, before: Contents, after: Contents): Set<string> {
  const [old, now] = [outlines(before), outlines(after)];
  const changed = [...old, ...now].filter(([look]) => old.has(look) !== now.has(look));
  return new Set(changed.flatMap(([, place]) => chunksOn(city, place)));
}

/** The city after its summary came once more: what has arrived since the first one stays. */
export function renewCity(city: CityModel, summary: CityModel, store: ChunkStore): CityModel {
  const grid = summary.chunked || summary.grid.length === 0 ? city.grid : summary.grid;
  return restamped(city, mergeChunks({ ...summary, grid }, [], store));
}

/**
 * The changed city with a new stamp, by which every chunk is built again. Where nothing differs the city comes back
 * as it was: hosts repeat their records.
 */
export function restamped(city: CityModel, changed: CityModel): CityModel {
  const fields = Object.keys({ ...city, ...changed }) as (keyof CityModel)[];
  const same = fields.every((field) => field === 'ver' || sameData(city[field], changed[field]));
  return same ? city : { ...changed, ver: { ...city.ver, '*': Date.now() } };
}

/** The server's chunks that hold a stretch of tiles, by column and row. Its edges belong to it, here and there. */
export function chunksOver({ chunkSize = CHUNK, width, height }: CityModel, tiles: TileBounds): TileBounds {
  const chunkOf = (tile: number, side: number) => Math.floor(clamp(tile, 0, side - 1) / chunkSize);
  const { x0, y0, x1, y1 } = tiles;
  return { x0: chunkOf(x0, width), y0: chunkOf(y0, height), x1: chunkOf(x1, width), y1: chunkOf(y1, height) };
}

/** Another text tells that something may have changed on a stretch of tiles, whatever size the server's chunks have. */
export function stampOf(city: CityModel, tiles: TileBounds): string {
  const { ver } = city;
  const { x0, y0, x1, y1 } = chunksOver(city, tiles);
  let stamp = `${ver['*'] ?? 0}`;
  for (let y = y0; y <= y1; y++) for (let x = x0; x <= x1; x++) stamp += `:${ver[`${x},${y}`] ?? 0}`;
  return stamp;
}

/** Whether the grid shows tiles of a chunk, also when its entry has been dropped from the store. */
export function holdsTiles(city: CityModel, cx: number, cy: number): boolean {
  const size = city.chunkSize ?? CHUNK;
  const rows = city.grid.slice(cy * size, (cy + 1) * size);
  return rows.some((row) => row.slice(cx * size, (cx + 1) * size).trim() !== '');
}

const keyAt = ({ chunkSize = CHUNK }: CityModel, { x, y }: Point) =>
  `${Math.floor(x / chunkSize)},${Math.floor(y / chunkSize)}`;

/** What a city that came whole has in one of its chunks. */
function ownOf(city: CityModel, key: string): Contents {
  const here = <T extends Point>(items: T[]) => items.filter((item) => keyAt(city, item) === key);
  return { plots: here(city.plots), nodes: here(city.nodes), fields: here(city.fields), stalls: here(city.stalls) };
}

/** The contents of all chunks. A city that came whole keeps its own wherever no chunk has replaced them. */
function gather(city: CityModel, store: ChunkStore): Contents {
  const chunks = [...store.values()];
  const own = <T extends Point>(items: T[]) =>
    city.chunked ? [] : items.filter((item) => !store.has(keyAt(city, item)));
  return {
    plots: [...own(city.plots), ...chunks.flatMap((chunk) => chunk.plots)],
    nodes: [...(city.baseNodes ?? own(city.nodes)), ...chunks.flatMap((chunk) => chunk.nodes)],
    fields: [...own(city.fields), ...chunks.flatMap((chunk) => chunk.fields)],
    stalls: [...own(city.stalls), ...chunks.flatMap((chunk) => chunk.stalls)],
  };
}

function writeRows(grid: string[], chunk: Unread<ChunkRecord>, rows: unknown[], legend: Legend, city: CityModel): void {
  const size = city.chunkSize ?? CHUNK;
  const x0 = finite(chunk.x0, whole(chunk, 'cx') * size);
  const y0 = finite(chunk.y0, whole(chunk, 'cy') * size);
  const room = city.width - x0;
  if (x0 < 0 || room <= 0) return;
  rows.forEach((runs, i) => {
    const row = grid[y0 + i];
    if (row === undefined) return;
    const tiles = writeOut(text(runs), room, legend);
    grid[y0 + i] = row.slice(0, x0).padEnd(x0) + tiles + row.slice(x0 + tiles.length);
  });
}

function whole(chunk: Unread<ChunkRecord>, name: 'cx' | 'cy'): number {
  const value = chunk[name];
  if (!Number.isInteger(value)) throw new TypeError(`a chunk's "${name}" is not a whole number`);
  return value as number;
}
