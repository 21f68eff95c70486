/** Where people have made room for their work outdoors: nothing grows there, and nothing lies about. */

import type { Point } from '../../../core/motion.ts';
import { finite, record } from '../../../core/outside.ts';
import type { CityModel, TileRect } from '../../../model/types.ts';
import { jettyOf } from './jetty.ts';
import { FACE, stoneOf } from './quarries.ts';

const YARDS = new Set(['mine_cave', 'lumber_hut', 'fisher_hut', 'fish_market', 'farm_office']);
/** How far a yard reaches around its door. */
const REACH = 4;

export const isCrystalMine = ({ id }: { id: string }) => id.includes('crystal');

/** The origin of the adit beside a mine. It opens towards +z, and a track leads out of it. */
export const aditPlace = (mine: TileRect & { id: string }): readonly [number, number] =>
  isCrystalMine(mine) ? [mine.x - 3, mine.y + 1.5] : [mine.x + (mine.w || 3) + 2.5, mine.y + 1];

export const TRACK = 10;

const known = new WeakMap<CityModel, readonly TileRect[]>();

export function worksOf(city: CityModel): readonly TileRect[] {
  let works = known.get(city);
  if (works) return works;
  const faces = stoneOf(city).quarries.map(({ x0, x1, y0 }) => ({
    x: x0 - 1,
    y: y0 - FACE - 1,
    w: x1 - x0 + 2,
    h: FACE + 1,
  }));
  const yards = city.officials.flatMap((official) => {
    const rects: TileRect[] = [];
    const { x, y } = record<Point>(official.door);
    if (YARDS.has(official.kind) && finite(x) !== undefined && finite(y) !== undefined)
      rects.push({ x: Number(x) - REACH, y: Number(y) - REACH, w: 2 * REACH + 1, h: 2 * REACH + 1 });
    const jetty = jettyOf(city, official);
    if (jetty) {
      const { x, z, dx, dz } = jetty;
      rects.push({ x: x - 1 + Math.min(0, dx), y: z - 1 + Math.min(0, dz), w: Math.abs(dx) + 2, h: Math.abs(dz) + 2 });
    }
    if (official.kind === 'mine_cave') {
      const [ax, az] = aditPlace(official);
      rects.push({ x: ax - 3, y: az - 3, w: 6, h: 6 });
      if (isCrystalMine(official)) rects.push({ x: official.x - 9, y: official.y + 5, w: 4, h: 3 });
      else rects.push({ x: ax - 1, y: az, w: 3, h: TRACK + 1 });
    }
    return rects;
  });
  known.set(city, (works = [...faces, ...yards]));
  return works;
}
