/** The ground of a chunk where it is dug for stone, and in the valley of crystals. */

import { chunkTiles, type GroundTiles, type TileSource } from '../ground-tiles.ts';
import { isCrystalValley } from './crystals.ts';
import { regionsOf } from './land.ts';
import { STEP, stoneOf } from './quarries.ts';

/**
 * Starts from the chunk's plain tiles, sinks and darkens those dug out by quarries, then recolours
 * the 'M' tiles of crystal valleys. Loops are clipped to the chunk, and tiles are indexed row by
 * row from its corner.
 */
export function landTiles(site: TileSource, low: boolean): GroundTiles {
  const tiles = chunkTiles(site, low);
  const { city, x0, y0, x1, y1 } = site;
  for (const quarry of stoneOf(city).quarries)
    for (let y = Math.max(y0, quarry.y0); y < Math.min(y1, quarry.y1); y++)
      for (let x = Math.max(x0, quarry.x0); x < Math.min(x1, quarry.x1); x++) {
        const level = quarry.level(x, y);
        if (level === 0) continue;
        const i = (y - y0) * (x1 - x0) + x - x0;
        // Made at the first dug tile, so chunks without one add no array.
        tiles.sunk ??= new Float32Array(tiles.mul.length);
        tiles.sunk[i] = STEP * level;
        tiles.mul[i]! *= 1 - 0.18 * level;
      }
  // Region bounds include their last tile, hence the + 1 that quarries do without.
  for (const region of regionsOf(city).filter(isCrystalValley))
    for (let y = Math.max(y0, region.y0); y < Math.min(y1, region.y1 + 1); y++)
      for (let x = Math.max(x0, region.x0); x < Math.min(x1, region.x1 + 1); x++)
        if (site.tileAt(x, y) === 'M') tiles.col[(y - y0) * (x1 - x0) + x - x0] = low ? 0x7e7a80 : 0xdcd6f2;
  return tiles;
}
