/** What the land around a chunk is used for, so that nothing is put where something stands or somebody walks. */

import type { ChunkSite } from '../../../model/chunk-site.ts';
import { holds, readBounds } from '../../../model/tiles.ts';
import type { CityModel, TileBounds, TileRect } from '../../../model/types.ts';
import { worksOf } from './works.ts';

export interface Region extends TileBounds {
  id: unknown;
  kind: unknown;
}

export interface Land {
  /** The regions that reach into the chunk, in the city's order. */
  regions: readonly Region[];
  regionAt(x: number, y: number): Region | undefined;
  /** Nothing stands on the tile, and nobody works there; buildings and places to gather keep those around them too. */
  free(x: number, y: number): boolean;
  /** Nothing stands on the tiles of a rectangle around a point, and nobody has a way there. */
  open(x: number, z: number, w: number, d: number): boolean;
}

/** Beyond the chunk, things of its own may reach this far. */
const REACH = 12;
/** Ground without streets, houses and water. */
export const WILD = 'gFMfcq';

/** Read once per city: every tile of the land asks. */
const known = new WeakMap<CityModel['regions'], readonly Region[]>();

export function regionsOf({ regions }: CityModel): readonly Region[] {
  let read = known.get(regions);
  if (!read) {
    read = regions.flatMap((region) => {
      const bounds = readBounds(region);
      return bounds ? [{ ...bounds, id: region.id, kind: region.kind }] : [];
    });
    known.set(regions, read);
  }
  return read;
}

/** The first region that holds a tile decides about it. */
export const regionAt = (city: CityModel, x: number, y: number) =>
  regionsOf(city).find((region) => holds(region, x, y));

export type LandSite = Pick<ChunkSite, 'city' | 'x0' | 'y0' | 'x1' | 'y1' | 'tileAt'>;

export function landOf({ city, x0, y0, x1, y1, tileAt }: LandSite): Land {
  const taken = new Set<number>();
  const keyOf = (x: number, y: number) => (y - y0 + REACH) * 4096 + x - x0 + REACH;
  const mark = ({ x, y, w = 1, h = 1 }: Partial<TileRect> & { x: number; y: number }, margin: number): void => {
    // Clipped first: a field as large as the map costs no more than the chunk.
    const right = Math.min(x1 + REACH, x + w + margin);
    const bottom = Math.min(y1 + REACH, y + h + margin);
    for (let ty = Math.max(y0 - REACH, Math.floor(y - margin)); ty < bottom; ty++)
      for (let tx = Math.max(x0 - REACH, Math.floor(x - margin)); tx < right; tx++) taken.add(keyOf(tx, ty));
  };
  for (const thing of [...city.fields, ...city.plots]) mark(thing, 0);
  for (const { x, y } of city.stalls) mark({ x, y }, 0);
  for (const thing of city.officials) mark(thing, 1);
  for (const { x, y } of city.nodes) mark({ x, y }, 1);
  const regions = regionsOf(city).filter((r) => r.x1 >= x0 && r.x0 < x1 && r.y1 >= y0 && r.y0 < y1);
  const works = worksOf(city).filter(
    (work) => work.x + work.w > x0 && work.x < x1 && work.y + work.h > y0 && work.y < y1,
  );
  const unused = (x: number, y: number) => !taken.has(keyOf(x, y));
  return {
    regions,
    regionAt: (x, y) => regions.find((region) => holds(region, x, y)),
    free: (x, y) =>
      unused(x, y) && !works.some((work) => x >= work.x && x < work.x + work.w && y >= work.y && y < work.y + work.h),
    open(x, z, w, d) {
      for (let ty = Math.floor(z - d / 2); ty < z + d / 2; ty++)
        for (let tx = Math.floor(x - w / 2); tx < x + w / 2; tx++)
          if (!unused(tx, ty) || !WILD.includes(tileAt(tx, ty))) return false;
      return true;
    },
  };
}
