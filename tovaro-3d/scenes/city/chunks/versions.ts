/**
 * Which chunks there are, what has arrived of them, and when they have to be built again. The city is always built in
 * squares of the same size; the server's chunks may be smaller or larger.
 */

import type { Spot } from '../../../core/motion.ts';
import { chunksOver, stampOf } from '../../../model/chunks.ts';
import { edgeBeside, SWING } from '../../../model/surroundings.ts';
import { rawTile } from '../../../model/tiles.ts';
import type { CityModel } from '../../../model/types.ts';
import { CH } from '../settings.ts';

export function chunkKey(cx: number, cy: number): string {
  return `${cx},${cy}`;
}

const tilesOf = (cx: number, cy: number) => ({
  x0: cx * CH,
  y0: cy * CH,
  x1: cx * CH + CH - 1,
  y1: cy * CH + CH - 1,
});

/** The land of a chunk outside the map: what it follows from, and whether all of that has arrived. */
interface Outside {
  edge: string;
  arrived: boolean;
}

/** Every frame asks for all chunks around the view. */
const known = new WeakMap<CityModel['grid'], Map<string, Outside>>();

function outsideOf(city: CityModel, cx: number, cy: number): Outside {
  let all = known.get(city.grid);
  if (!all) known.set(city.grid, (all = new Map()));
  const key = chunkKey(cx, cy);
  let found = all.get(key);
  if (!found) {
    const tiles = tilesOf(cx, cy);
    const arrived = onMap(city, 0, 0) && !edgeBeside(city, tiles).includes(' ');
    all.set(key, (found = { edge: edgeBeside(city, tiles, SWING), arrived }));
  }
  return found;
}

/** Under this name the city counts the clearings of a chunk outside the map: the server's may have other sizes. */
export const outsideKey = (cx: number, cy: number) => `outside ${chunkKey(cx, cy)}`;

/** The text that changes whenever the chunk has to be built again. */
export function versionOf(city: CityModel, key: string): string {
  const [cx, cy] = key.split(',').map(Number) as [number, number];
  if (onMap(city, cx, cy)) return stampOf(city, tilesOf(cx, cy));
  const { edge } = outsideOf(city, cx, cy);
  // What stands on the map changes nothing there, but for clearings; its light can wait for the next build.
  return `${edge} ${city.ver[outsideKey(cx, cy)] ?? 0}`;
}

export function onMap(city: CityModel, cx: number, cy: number): boolean {
  return cx >= 0 && cy >= 0 && cx * CH < city.width && cy * CH < city.height;
}

/** Has all of the chunk's data arrived? The middle of what each of the server's chunks has of it tells. */
export function hasArrived(city: CityModel, cx: number, cy: number): boolean {
  // Outside the map goes on what has arrived of its edge.
  if (!onMap(city, cx, cy)) return outsideOf(city, cx, cy).arrived;
  const { chunkSize = CH, width, height } = city;
  const sent = chunksOver(city, tilesOf(cx, cy));
  const middle = (from: number, chunk: number, side: number) =>
    Math.floor((Math.max(from, chunk * chunkSize) + Math.min(from + CH, (chunk + 1) * chunkSize, side)) / 2);
  for (let row = sent.y0; row <= sent.y1; row++)
    for (let column = sent.x0; column <= sent.x1; column++)
      if (rawTile(city, middle(cx * CH, column, width), middle(cy * CH, row, height)) === ' ') return false;
  return true;
}

/** Without ground under it a town would hang in the air. One that never gets any stands all the same. */
export const isBuildable = (city: CityModel, cx: number, cy: number): boolean =>
  hasArrived(city, cx, cy) || (!city.chunked && onMap(city, cx, cy));

/** A bit for each of the eight neighbours on the map that has not arrived. */
export function missingNeighbours(city: CityModel, cx: number, cy: number): number {
  let bits = 0;
  let bit = 1;
  for (let dy = -1; dy <= 1; dy++)
    for (let dx = -1; dx <= 1; dx++) {
      if (dx === 0 && dy === 0) continue;
      if (onMap(city, cx + dx, cy + dy) && !hasArrived(city, cx + dx, cy + dy)) bits |= bit;
      bit <<= 1;
    }
  return bits;
}

/** Has the land around a place arrived? */
export function hasLand(city: CityModel, { x, z }: Spot): boolean {
  const [cx, cy] = [Math.floor(x / CH), Math.floor(z / CH)];
  return hasArrived(city, cx, cy) && missingNeighbours(city, cx, cy) === 0;
}
