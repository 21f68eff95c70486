/** The town's records in the messages that a server answers with. */

import { textHash } from '../../tovaro-3d/core/random.ts';
import type { Pet } from './people.ts';
import { iso, type Spot, type Town } from './records.ts';
import { type Bounds, holds, LEGEND } from './tiles.ts';

/**
 * Side of a chunk in tiles, for town and sea alike. Clients learn it as `chunkSize`.
 */
export const CHUNK = 32;

/** What a client is told on entry; tiles and their contents follow in chunks. */
export function summary(town: Town, now: number): object {
  // `camp` and `shipyard` are left out of the message when they are null, not sent as null.
  const { iso3, name, map, regions, boats, teleports, gates, districts, officials, camp, shipyard, jobs } = town;
  return {
    serverNow: iso(now),
    city: { iso3, name, theme: 'thai', width: map.width, height: map.height, chunkSize: CHUNK, legend: LEGEND },
    regions,
    boats,
    teleports,
    gates,
    districts,
    officials,
    ...(camp && { camp }),
    ...(shipyard && { shipyard }),
    jobs,
  };
}

/**
 * The chunk must begin on the map, or its size would not be positive. Chunks at the right and
 * lower edges may be smaller: at a height of 728, the row `cy` = 22 starts at 704 and is 24 tiles
 * high.
 */
export function chunkAt(town: Town, cx: number, cy: number, withTiles: boolean): object {
  const { map } = town;
  const x0 = cx * CHUNK;
  const y0 = cy * CHUNK;
  const w = Math.min(CHUNK, map.width - x0);
  const h = Math.min(CHUNK, map.height - y0);
  const area = { x0, y0, x1: x0 + w - 1, y1: y0 + h - 1 };
  // A record belongs to the chunk that holds its top-left tile, even if it reaches into the next
  // one, so no two chunks repeat it.
  const within = <R extends Spot>(list: R[]) => list.filter(({ x, y }) => holds(area, x, y));
  // The rows are coded even when they are not sent, because the hash is taken from their text. A
  // change to the coding therefore changes the hashes too.
  const rows = Array.from({ length: h }, (_, i) => map.runs(x0, y0 + i, w));
  return {
    cx,
    cy,
    x0,
    y0,
    w,
    h,
    tilesHash: textHash(rows.join('\n')).toString(16),
    ...(withTiles && { rows }),
    plots: within(town.plots),
    fields: within(town.fields),
    stalls: within(town.stalls),
    nodes: within(town.nodes),
  };
}

/** The chunks that an inclusive tile rectangle touches. */
export function chunksIn(town: Town, request: Bounds, withTiles: boolean, now: number) {
  // Each corner is moved onto the map by itself, so a request wholly outside still answers with
  // chunks at the edge.
  const { x0, y0, x1, y1 } = town.map.clip(request);
  const chunks: object[] = [];
  // Both ends are inclusive: x from 30 to 64 touches the chunks 0, 1 and 2, as the last one starts
  // at 64.
  for (let cy = Math.floor(y0 / CHUNK); cy * CHUNK <= y1; cy++)
    for (let cx = Math.floor(x0 / CHUNK); cx * CHUNK <= x1; cx++) chunks.push(chunkAt(town, cx, cy, withTiles));
  return { serverNow: iso(now), iso3: town.iso3, chunks };
}

export function meRecord(me: Pet, now: number): object {
  // The pet's name goes out as `name` instead of `petName`. Its other fields are passed on as they
  // are, except that `queue` is always empty.
  const { petName, ...pet } = me;
  return { serverNow: iso(now), legion: me.legion ?? null, pet: { ...pet, name: petName, queue: [] } };
}

/**
 * Records at sea carry this same text as their scene, so build it here only.
 */
export const seaScene = (town: Town): string => `${town.iso3}~sea`;

/** What a client is told when it sails out. */
export function seaSummary(town: Town, now: number): object {
  // The map goes out as its size alone and the router not at all. Whatever else the sea holds is
  // sent, so a field added there reaches the client.
  const { map, router: _, ...sea } = town.sea;
  const { width, height } = map;
  const chart = { city: town.iso3, scene: seaScene(town), width, height, chunkSize: CHUNK, tilesHash: 'sample-1' };
  return { serverNow: iso(now), sea: chart, ...sea, pirate: true, lighthouse: true, boats: town.boats };
}

/** The chunks of the sea chart that an inclusive tile rectangle touches. */
export function seaChunksIn(town: Town, request: Bounds, now: number): object {
  const { map } = town.sea;
  const { x0, y0, x1, y1 } = map.clip(request);
  const chunks: object[] = [];
  for (let cy = Math.floor(y0 / CHUNK); cy * CHUNK <= y1; cy++)
    for (let cx = Math.floor(x0 / CHUNK); cx * CHUNK <= x1; cx++) {
      const at = { x0: cx * CHUNK, y0: cy * CHUNK };
      // Cuts the chunk at the edge of the chart, which has its own size, apart from the town's
      // map.
      const size = { w: Math.min(CHUNK, map.width - at.x0), h: Math.min(CHUNK, map.height - at.y0) };
      const rows = Array.from({ length: size.h }, (_, i) => map.runs(at.x0, at.y0 + i, size.w));
      // Sea chunks carry their rows every time, with neither a hash nor records.
      chunks.push({ cx, cy, ...at, ...size, rows });
    }
  return { serverNow: iso(now), scene: seaScene(town), chunks };
}
