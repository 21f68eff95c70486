/** What the land around a chunk is used for, so that nothing is put where something stands or somebody walks. */

import type { Outside } from '../../../core/outside.ts';
import type { ChunkSite } from '../../../model/chunk-site.ts';
import { holds, readBounds } from '../../../model/tiles.ts';
import type { TileBounds, TileRect } from '../../../model/types.ts';

export interface Region extends TileBounds {
  id: unknown;
  kind: unknown;
}

export interface Land {
  /** The regions that reach into the chunk, in the city's order. */
  regions: readonly Region[];
  regionAt(x: number, y: number): Region | undefined;
  /** Nothing stands on the tile; buildings and places to gather keep those around them too. */
  free(x: number, y: number): boolean;
  /** The same for all tiles of a rectangle around a point, on ground where nobody has a way. */
  open(x: number, z: number, w: number, d: number): boolean;
}

/** Beyond the chunk, things of its own may reach this far. */
const REACH = 12;
/** Ground without streets, houses and water. */
const WILD = 'gFMfcq';

export function regionsOf(regions: readonly Outside[]): Region[] {
  return regions.flatMap((region) => {
    const bounds = readBounds(region);
    return bounds ? [{ ...bounds, id: region.id, kind: region.kind }] : [];
  });
}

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
  const regions = regionsOf(city.regions).filter((r) => r.x1 >= x0 && r.x0 < x1 && r.y1 >= y0 && r.y0 < y1);
  const free = (x: number, y: number) => !taken.has(keyOf(x, y));
  return {
    regions,
    regionAt: (x, y) => regions.find((region) => holds(region, x, y)),
    free,
    open(x, z, w, d) {
      for (let ty = Math.floor(z - d / 2); ty < z + d / 2; ty++)
        for (let tx = Math.floor(x - w / 2); tx < x + w / 2; tx++)
          if (!free(tx, ty) || !WILD.includes(tileAt(tx, ty))) return false;
      return true;
    },
  };
}
