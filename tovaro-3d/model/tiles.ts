/** What the map says of a place: its tile, and the district around it. */

import { finite, list, record, text } from '../core/outside.ts';
import type { CityModel, TileBounds } from './types.ts';

/** The raw character; a blank outside the map and where nothing has arrived. */
export function rawTile(city: CityModel, x: number, y: number): string {
  return city.grid[y]?.[x] ?? ' ';
}

/** Where nobody can stand: on the wall, in water and in the sea, among mountains. */
export const BLOCKED = 'Wwsm';

/** The edges belong to it. */
export function holds(bounds: TileBounds, x: number, y: number): boolean {
  return x >= bounds.x0 && x <= bounds.x1 && y >= bounds.y0 && y <= bounds.y1;
}

/** Null unless all four corners are numbers. */
export function readBounds(value: unknown): TileBounds | null {
  const { x0, y0, x1, y1 } = record<TileBounds>(value);
  const known = [x0, y0, x1, y1].every((edge) => finite(edge) !== undefined);
  return known ? ({ x0, y0, x1, y1 } as TileBounds) : null;
}

type District = CityModel['districts'][number];

interface Area {
  district: District;
  bounds: TileBounds;
}

/** Read once per city: every tile of every road asks. */
const areas = new WeakMap<readonly District[], Area[]>();

/** The first district with a rectangle that holds the place. */
export function districtAt({ districts }: CityModel, x: number, y: number): District | undefined {
  let known = areas.get(districts);
  if (!known) {
    known = districts.flatMap((district) =>
      list(district.bounds).flatMap((value) => {
        const bounds = readBounds(value);
        return bounds ? [{ district, bounds }] : [];
      }),
    );
    areas.set(districts, known);
  }
  return known.find(({ bounds }) => holds(bounds, x, y))?.district;
}

/** What kind of district a place lies in; some say it by their ids alone. */
export function districtKindAt(city: CityModel, x: number, y: number): string {
  const district = districtAt(city, x, y);
  return text(district?.kind) || text(district?.id);
}
