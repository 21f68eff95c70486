/** Which parts of the city are asked for, and which are forgotten again. */

import { clamp } from '../../core/motion.ts';
import { chunksOver, holdsTiles, mergeChunks } from '../../model/chunks.ts';
import { holds } from '../../model/tiles.ts';
import type { ChunkRequest, CityModel, TileBounds } from '../../model/types.ts';
import { send } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { due } from '../time.ts';
import { refreshCity } from './city-model.ts';

/** Before a chunk, or the same surroundings, are asked for again. */
const CHUNK_RETRY_MS = 10_000;
/** The town is built in squares of this many tiles; the server's chunks may be smaller or larger. */
const SQUARE = 32;
/** Squares around the camera's own. */
const RADIUS = 2;
const EVICT_MS = 3000;
/** So many requests at a time, or the town below would have to wait for all of them … */
const PART = 4;
const PART_MS = 750;
/** … and no more before they are answered, unless the host takes so long. */
const ANSWER_MS = 3000;
/** Before what has not come is asked for again. */
const ALL_RETRY_MS = 60_000;
/** The most the server gives at once. */
const MOST_CHUNKS = 16;

/** A city whose chunks the bridge looks after. */
function streamed(s: BridgeState): CityModel | null {
  return s.town.city?.chunked && !s.town.external ? s.town.city : null;
}

function chunkSize(city: CityModel): number {
  return city.chunkSize || 32;
}

function chunkKey(cx: number, cy: number): string {
  return `${cx},${cy}`;
}

const placeOf = (key: string) => key.split(',').map(Number) as [number, number];

/** The chunks that have something of the squares up to `reach` around a tile's own. */
function chunksAround(city: CityModel, x: number, y: number, reach: number): TileBounds {
  const [left, top] = [x, y].map((at) => (Math.floor(at / SQUARE) - reach) * SQUARE) as [number, number];
  const far = (2 * reach + 1) * SQUARE - 1;
  return chunksOver(city, { x0: left, y0: top, x1: left + far, y1: top + far });
}

/** Asks for the chunks around a tile that are missing, or for what has changed on those at hand that may be out of date. */
export function needChunks(s: BridgeState, x: number, y: number, isOld?: (key: string) => boolean): void {
  const city = streamed(s);
  if (!city) return;
  const window = chunksAround(city, x, y, s.live.world?.overviewOn() ? RADIUS + 1 : RADIUS);
  const { sent } = s;
  const now = Date.now();
  if (!isOld) {
    const around = [city.iso3, ...Object.values(window)].join();
    if (around === sent.window && !due(sent.windowAt, now, CHUNK_RETRY_MS)) return;
    sent.window = around;
    sent.windowAt = now;
  }
  const wanted = (column: number, row: number) => {
    const key = chunkKey(column, row);
    const held = s.town.store.get(key)?.hasTiles === true;
    return isOld ? held && isOld(key) : !held && due(sent.chunks.get(key) ?? 0, now, CHUNK_RETRY_MS);
  };
  request(s, city, blocks(window, wanted), !isOld);
}

/** Joins the wanted chunks of a window into few rectangles: runs of a row, grown downwards while they match. */
function blocks({ x0, y0, x1, y1 }: TileBounds, wanted: (x: number, y: number) => boolean): TileBounds[] {
  const found: TileBounds[] = [];
  for (let y = y0; y <= y1; y++)
    for (const [a, b] of runs(x0, x1, (x) => wanted(x, y))) {
      const above = found.find((block) => block.x0 === a && block.x1 === b && block.y1 === y - 1);
      if (above && (b - a + 1) * (y - above.y0 + 1) <= MOST_CHUNKS) above.y1 = y;
      else found.push({ x0: a, y0: y, x1: b, y1: y });
    }
  return found;
}

/** The first and last column of each run of wanted chunks, none longer than a request may be. */
function runs(x0: number, x1: number, wanted: (x: number) => boolean): [number, number][] {
  const found: [number, number][] = [];
  for (let x = x0; x <= x1; x++) {
    if (!wanted(x)) continue;
    const last = found.at(-1);
    if (last?.[1] === x - 1 && x - last[0] < MOST_CHUNKS) last[1] = x;
    else found.push([x, x]);
  }
  return found;
}

export function request(s: BridgeState, city: CityModel, found: TileBounds[], tiles: boolean): void {
  if (found.length === 0) return;
  const size = chunkSize(city);
  const now = Date.now();
  const requests = found.map(({ x0, y0, x1, y1 }): ChunkRequest => {
    if (tiles) for (let y = y0; y <= y1; y++) for (let x = x0; x <= x1; x++) s.sent.chunks.set(chunkKey(x, y), now);
    return { x0: x0 * size, y0: y0 * size, x1: x1 * size + size - 1, y1: y1 * size + size - 1, tiles };
  });
  send(s, { type: 'needChunks', iso3: city.iso3, requests });
}

/** Every part of the city whose tiles have never come, row by row. */
export function missingBlocks(city: CityModel): TileBounds[] {
  const size = chunkSize(city);
  const right = Math.ceil(city.width / size) - 1;
  const found: TileBounds[] = [];
  for (let y = 0; y < Math.ceil(city.height / size); y++)
    for (const [a, b] of runs(0, right, (x) => !holdsTiles(city, x, y))) found.push({ x0: a, y0: y, x1: b, y1: y });
  return found;
}

/** From above one sees more than those squares: asks for the ground there that has never come, the nearest first. */
export function needAll(s: BridgeState, x: number, y: number): void {
  const city = streamed(s);
  const { world } = s.live;
  const now = Date.now();
  if (!city || !world?.overviewOn() || !due(s.sent.allAt, now, PART_MS)) return;
  const asked = s.sent.chunks;
  const isOwed = ([key, at]: [string, number]) =>
    !due(at, now, ANSWER_MS) && !s.town.store.has(key) && !holdsTiles(city, ...placeOf(key));
  // Some chunks have just come into view, or the host leaves them out: the rest does not wait for these.
  if ([...asked].filter(isOwed).length >= MOST_CHUNKS) return;
  s.sent.allAt = now;
  // The picture's farthest corner, which a wide one has farther out.
  const { clientWidth, clientHeight } = s.root;
  const reach = world.getCamera().dist * (1 + clientWidth / clientHeight / 2);
  const seen = chunksOver(city, { x0: x - reach, y0: y - reach, x1: x + reach, y1: y + reach });
  const missing = blocks(
    seen,
    (cx, cy) => due(asked.get(chunkKey(cx, cy)) ?? 0, now, ALL_RETRY_MS) && !holdsTiles(city, cx, cy),
  );
  const [column, row] = [x, y].map((at) => at / chunkSize(city)) as [number, number];
  const far = ({ x0, y0, x1, y1 }: TileBounds) =>
    Math.hypot(column - clamp(column, x0, x1 + 1), row - clamp(row, y0, y1 + 1));
  // Some land never has tiles: what was never asked for goes before it.
  const unasked = missing.filter(({ x0, y0 }) => !asked.has(chunkKey(x0, y0)));
  const next = unasked.length > 0 ? unasked : missing;
  request(s, city, next.sort((a, b) => far(a) - far(b)).slice(0, PART), true);
}

/** Forgets what stands in chunks far from the camera and from every march that is followed. */
export function evictFar(s: BridgeState, x: number, y: number): void {
  const city = streamed(s);
  const now = Date.now();
  if (!city || !due(s.sent.evictAt, now, EVICT_MS)) return;
  s.sent.evictAt = now;
  const { world } = s.live;
  const keep = [
    chunksAround(city, x, y, RADIUS + (world?.overviewOn() ? 4 : 3)),
    ...(world?.marchSpots() ?? []).map((spot) => chunksAround(city, spot.x, spot.y, RADIUS)),
  ];
  const far = [...s.town.store.keys()].filter((key) => {
    // What has just come stays a while: `needAll` sees by it that the host has answered.
    if (!due(s.sent.chunks.get(key) ?? 0, now, ANSWER_MS)) return false;
    const [cx, cy] = placeOf(key);
    return !keep.some((around) => holds(around, cx, cy));
  });
  if (far.length === 0) return;
  for (const key of far) {
    s.town.store.delete(key);
    const [cx, cy] = placeOf(key);
    // Land that came without tiles would be asked for again at once from high above, before all the rest.
    if (holdsTiles(city, cx, cy)) s.sent.chunks.delete(key);
  }
  refreshCity(s, mergeChunks(city, [], s.town.store));
}

export function forgetChunks(s: BridgeState): void {
  s.town.store.clear();
  s.sent.chunks.clear();
  s.sent.window = '';
}
