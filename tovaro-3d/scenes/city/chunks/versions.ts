/** Which chunks there are, what has arrived of them, and when they have to be built again. */

import type { CityModel } from '../../../model/types.ts';
import { CH } from '../settings.ts';

export function chunkKey(cx: number, cy: number): string {
  return `${cx},${cy}`;
}

/** The text that changes whenever the chunk has to be built again. */
export function versionOf(city: CityModel, key: string): string {
  const ver = city.ver ?? {};
  return `${ver['*'] ?? 0}:${ver[key] ?? 0}`;
}

export function onMap(city: CityModel, cx: number, cy: number): boolean {
  return cx >= 0 && cy >= 0 && cx * CH < city.width && cy * CH < city.height;
}

/** Has the chunk's data arrived? Its middle tile tells. */
export function hasArrived(city: CityModel, cx: number, cy: number): boolean {
  const y = Math.min(city.height - 1, cy * CH + CH / 2);
  const x = Math.min(city.width - 1, cx * CH + CH / 2);
  return (city.grid[y]?.[x] ?? ' ') !== ' ';
}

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
