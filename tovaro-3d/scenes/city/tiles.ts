/** Reading the city's tiles: as they are, and with the ground of laid-out markets resolved. */

import { finite, isRecord, list, record } from '../../core/outside.ts';
import { tileBeyond } from '../../model/surroundings.ts';
import { holds, rawTile } from '../../model/tiles.ts';
import type { CityModel, OfficialBuilding, TileBounds } from '../../model/types.ts';
import type { MarketLayout } from '../../records.ts';

export { rawTile } from '../../model/tiles.ts';

type TileReader = (x: number, y: number) => string;

interface Layout extends TileBounds {
  footprint: TileBounds;
}

function bounds(value: unknown): TileBounds | null {
  if (!isRecord<TileBounds>(value) || typeof value.x0 !== 'number') return null;
  const x0 = value.x0;
  const y0 = finite(value.y0, 0);
  return { x0, y0, x1: finite(value.x1, x0), y1: finite(value.y1, y0) };
}

/**
 * The tile reader of a scene. A market with a layout shows stone streets ("R"), rammed earth around them
 * ("k") and grass ("g") on the rest of its footprint.
 */
export function createTileReader(city: () => CityModel): TileReader {
  let officials: OfficialBuilding[] | null = null;
  let pavement: TileBounds[] = [];
  let layouts: Layout[] = [];

  function read(): void {
    if (city().officials === officials) return;
    officials = city().officials;
    pavement = [];
    layouts = [];
    for (const official of officials) {
      if (!isRecord<MarketLayout>(official.layout)) continue;
      const { gate, square, streets } = official.layout;
      const rects = [gate, square, ...list(streets).map((street) => record<{ rect: unknown }>(street).rect)]
        .map(bounds)
        .filter((rect) => rect !== null);
      if (rects.length === 0) continue;
      pavement.push(...rects);
      layouts.push({
        x0: Math.min(...rects.map((rect) => rect.x0)) - 2,
        y0: Math.min(...rects.map((rect) => rect.y0)) - 2,
        x1: Math.max(...rects.map((rect) => rect.x1)) + 2,
        y1: Math.max(...rects.map((rect) => rect.y1)) + 2,
        footprint: {
          x0: official.x,
          y0: official.y,
          x1: official.x + official.w - 1,
          y1: official.y + official.h - 1,
        },
      });
    }
  }

  function paved(x: number, y: number): boolean {
    read();
    return pavement.some((rect) => holds(rect, x, y));
  }

  function tileAt(x: number, y: number): string {
    const tile = rawTile(city(), x, y);
    if (tile !== 'O') return tile;
    read();
    if (layouts.length === 0) return tile;
    if (paved(x, y)) return 'R';
    for (const layout of layouts) {
      if (holds(layout, x, y)) return 'k';
      if (holds(layout.footprint, x, y)) return 'g';
    }
    return tile;
  }

  return tileAt;
}

/** Reads the land as one sees it, for the build of a chunk: outside the map it goes on. */
export function landReader(city: CityModel, tileAt: TileReader): TileReader {
  // Each tile is asked for by all its neighbours, too.
  const beyond = new Map<number, string>();
  return (x, y) => {
    const tile = tileAt(x, y);
    if (tile !== ' ') return tile;
    const key = y * 1e5 + x;
    let found = beyond.get(key);
    if (found === undefined) beyond.set(key, (found = tileBeyond(city, x, y)));
    return found;
  };
}
