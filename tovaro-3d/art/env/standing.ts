/**
 * What stands about on streets and squares, and how much room it takes. No server knows of these things, since their
 * places follow from the tiles: whoever moves through the town asks here, and goes round them.
 */

import type { ChunkSite } from '../../model/chunk-site.ts';
import { stampOf } from '../../model/chunks.ts';
import { BLOCKED } from '../../model/tiles.ts';
import type { CityModel } from '../../model/types.ts';
import type { PostKind } from '../props/lamp-posts.ts';
import { GATHERING, gathersAt, type Standing, sceneRoom } from './gatherings.ts';
import { fillerLanterns, tileLamps } from './lamp-places.ts';
import { LightList } from './light-list.ts';
import { CHUNK_TILES } from './light-map.ts';
import { scarecrowsOf } from './outdoor/farms.ts';
import { landOf, WILD } from './outdoor/land.ts';
import { standingAtWork } from './outdoor/workplaces.ts';
import { plazaThings } from './plaza.ts';

/** The town as those see it who walk through it, with what stands in camps and yards. */
export type Streets = Pick<ChunkSite, 'city' | 'tileAt' | 'quality'> & { camps?: readonly Standing[] };

const POSTS: Readonly<Record<PostKind, number>> = { street: 0.1, roadside: 0.1, lantern: 0.15, plaza: 0.2 };
/** Nothing fills a larger circle. */
const WIDEST = 3;

function* standingIn(streets: Streets, x0: number, y0: number): Generator<Standing> {
  const { city, tileAt } = streets;
  const site = {
    ...streets,
    x0,
    y0,
    x1: Math.min(x0 + CHUNK_TILES, city.width),
    y1: Math.min(y0 + CHUNK_TILES, city.height),
  };
  const lamps = new LightList(site);
  tileLamps(lamps, 1);
  fillerLanterns(lamps);
  for (const { x, z, kind } of lamps.posts) yield { x, z, r: POSTS[kind] };
  yield* plazaThings(site);
  // Its arms reach out, and whoever stands right behind it wears its hat.
  const land = landOf(site);
  if (land.regions.some(({ kind }) => kind === 'farm'))
    for (const [x, y] of scarecrowsOf(site, land)) yield { x: x + 0.5, z: y + 0.5, r: 1.3 };
  yield* standingAtWork(site);
  const first = (from: number) => Math.max(GATHERING, Math.ceil(from / GATHERING) * GATHERING);
  for (let gz = first(y0); gz < site.y1; gz += GATHERING)
    for (let gx = first(x0); gx < site.x1; gx += GATHERING)
      if (gathersAt(city, tileAt, gx, gz)) yield sceneRoom(gx, gz);
}

interface Known {
  city: CityModel;
  /** Changes with all tiles that decide about it. */
  stamp: string;
  things: readonly Standing[];
  /** The tiles on which they stand. */
  taken: ReadonlySet<number>;
}

const tileKey = (x: number, y: number) => y * 100_000 + x;

function tilesUnder(things: readonly Standing[]): Set<number> {
  const out = new Set<number>();
  for (const one of things)
    for (let y = Math.floor(one.z - one.r); y <= one.z + one.r; y++)
      for (let x = Math.floor(one.x - one.r); x <= one.x + one.r; x++)
        if (meets(one, x + 0.5, y + 0.5, 0.3)) out.add(tileKey(x, y));
  return out;
}

const towns = new WeakMap<CityModel['officials'], Map<string, Known>>();

/** Each chunk is looked through once: the town is a new record whenever anything arrives anywhere. */
function chunkOf(streets: Streets, cx: number, cy: number): Known {
  const { city, quality } = streets;
  let town = towns.get(city.officials);
  if (!town) {
    town = new Map();
    towns.set(city.officials, town);
  }
  const key = `${cx},${cy},${quality}`;
  let chunk = town.get(key);
  if (chunk?.city === city) return chunk;
  const [x0, y0] = [cx * CHUNK_TILES, cy * CHUNK_TILES];
  const [x1, y1] = [x0 + 2 * CHUNK_TILES - 1, y0 + 2 * CHUNK_TILES - 1];
  const stamp = stampOf(city, { x0: x0 - CHUNK_TILES, y0: y0 - CHUNK_TILES, x1, y1 });
  if (chunk?.stamp === stamp) chunk.city = city;
  else {
    const things = [...standingIn(streets, x0, y0)];
    chunk = { city, stamp, things, taken: tilesUnder(things) };
    town.set(key, chunk);
  }
  return chunk;
}

/** Whether it reaches nearer than `room` to a place in the world. */
export const meets = (one: Standing, x: number, z: number, room: number): boolean =>
  (one.x - x) ** 2 + (one.z - z) ** 2 < (one.r + room) ** 2;

/** The chunks whose things may reach nearer than `room` to a place in the world. */
function chunksAround(streets: Streets, x: number, z: number, room: number): Known[] {
  const { width, height } = streets.city;
  const chunk = (at: number, size: number) => Math.floor(Math.max(0, Math.min(at, size - 1)) / CHUNK_TILES);
  const far = WIDEST + room;
  const out: Known[] = [];
  for (let cy = chunk(z - far, height); cy <= chunk(z + far, height); cy++)
    for (let cx = chunk(x - far, width); cx <= chunk(x + far, width); cx++) out.push(chunkOf(streets, cx, cy));
  return out;
}

/** What reaches nearer than `room` to a place in the world. */
export function standingAt(streets: Streets, x: number, z: number, room: number): Standing[] {
  const found = (streets.camps ?? []).filter((one) => meets(one, x, z, room));
  for (const { things } of chunksAround(streets, x, z, room))
    for (const one of things) if (meets(one, x, z, room)) found.push(one);
  return found;
}

/** Where one walks: on the pavement, beside it, or not at all. */
type Footing = 'paved' | 'soft' | 'closed';

const THROUGH = new Set(['gate', 'market', 'square']);

export function footingAt({ city, tileAt }: Streets, x: number, y: number): Footing {
  const tile = tileAt(x, y) || ' ';
  if (tile === 'P' || BLOCKED.includes(tile)) return 'closed';
  if (!'ROGkbp'.includes(tile)) return 'soft';
  // The ground of a building is official, too.
  const isBuilt = (o: CityModel['officials'][number]) =>
    x >= o.x && x < o.x + o.w && y >= o.y && y < o.y + o.h && !THROUGH.has(o.kind);
  return tile === 'O' && city.officials.some(isBuilt) ? 'closed' : 'paved';
}

/**
 * The tiles for those who look for the middle of a way: open ground on which something stands is as closed as a plot.
 * Camps come and go, and nobody's way moves for them.
 */
export const groundOf =
  (streets: Streets, tileAt = streets.tileAt): Streets['tileAt'] =>
  (x, y) => {
    const tile = tileAt(x, y);
    if (!WILD.includes(tile || ' ')) return tile;
    return chunksAround(streets, x, y, 1).some(({ taken }) => taken.has(tileKey(x, y))) ? 'P' : tile;
  };
