/** Small cities drawn tile by tile, for the turntable and the tests. */

import { finish } from '../../../core/frame.ts';
import { parseCity } from '../../../model/city.ts';
import type { CityModel } from '../../../model/types.ts';
import type { WallKit } from '../api.ts';
import type { TileAt } from './layout.ts';

export interface Sample {
  city: CityModel;
  tileAt: TileAt;
}

export function sampleWalls(rows: readonly string[], gates: readonly object[] = [], officials: readonly object[] = []) {
  const [height, width] = [rows.length, rows[0]!.length];
  const city = parseCity({ city: { width, height, tiles: rows }, gates, officials });
  const tileAt: TileAt = (x, y) => city.grid[y]?.[x] ?? ' ';
  return { city, tileAt };
}

/** The walls of a part of the city, by default of all of it. */
export function buildWalls(kit: WallKit, { city, tileAt }: Sample, x0 = 0, y0 = 0, x1 = city.width, y1 = city.height) {
  return finish(kit.build(city, tileAt, x0, y0, x1, y1));
}
