/** Farmland that nobody has leased: paddies, pineapples and orchards in blocks between dikes, and who lives there. */

import { cellHash, tileHash } from '../../../core/random.ts';
import { range } from '../../../core/series.ts';
import { plane } from '../../../core/shapes.ts';
import type { ChunkSite } from '../../../model/chunk-site.ts';
import type { CityModel } from '../../../model/types.ts';
import { glass } from '../../kit/place.ts';
import { add, box, cyl } from '../../kit/prims.ts';
import type { PlantKind } from '../plants.ts';
import { type Stir, stirrer } from '../stirring.ts';
import { buffalo, pineapple, rice, scarecrow } from './farm-shapes.ts';
import { type Land, regionAt } from './land.ts';
import { haystack } from './workplaces.ts';

/**
 * Dresses the farmland of a chunk tile by tile, then sets scarecrows and buffaloes on stands
 * picked from the same land. A crop belongs to a whole block of tiles, which the tree lookup and
 * the field builder both read, so trees come up just where the builder plants nothing. Canals,
 * ditches and the bands of the tile hash are tested in several functions, and these tests have to
 * agree, or things would stand in each other. Low quality thins out the plants and uses plain
 * colours for water.
 */
const DIKE = 0x8a6a44;
const RIPE_RICE = 0xffe28a;
/** Clumps of rice on a tile. */
const CLUMPS = { low: 1, medium: 2, high: 4 } as const;
/** Buffaloes graze where there is more farmland than this. */
const PASTURE = 120;

interface Block {
  /**
   * These two count blocks, not tiles.
   */
  x: number;
  y: number;
  /** What it grows: up to 0.6 rice, up to 0.8 pineapples, else fruit. */
  use: number;
}

const blockOf = (x: number, y: number): Block => {
  // A block is 4 tiles wide and 6 deep: tile 9, 13 falls into block 2, 2. Its tiles thus share one
  // crop.
  const [bx, by] = [Math.floor(x / 4), Math.floor(y / 6)];
  return { x: bx, y: by, use: cellHash(bx, by, 7) };
};

/**
 * The row is not part of the hash, so a stretch of 4 tiles has water in all canal rows or in none.
 * Those rows, such as 9 and 27, keep clear of the dikes at multiples of 6.
 */
const hasCanal = (x: number, y: number) => y % 18 === 9 && cellHash(Math.floor(x / 4), 0, 3) < 0.7;

/** The tree that stands on a tile of farmland, and its size. */
export function farmTree(
  city: CityModel,
  x: number,
  y: number,
  tile: string,
  low: boolean,
): [PlantKind, number] | null {
  const h = cellHash(x, y);
  if (tile === 'g') {
    if (h <= 0.988 || (low && h < 0.994) || regionAt(city, x, y)?.kind !== 'farm') return null;
    return ['palm', 0.8 + 0.4 * cellHash(y, x)];
  }
  // Trees take the tiles where both x and y are odd, one in four. The cheap tests go first, as
  // regionAt searches the regions.
  if (tile !== 'f' || x % 2 === 0 || y % 2 === 0 || hasCanal(x, y) || (low && cellHash(x, y, 5) < 0.5)) return null;
  const block = blockOf(x, y);
  if (block.use < 0.8 || regionAt(city, x, y)?.kind !== 'farm') return null;
  const kind = cellHash(block.x, block.y, 11);
  return [kind < 0.4 ? 'palm' : kind < 0.7 ? 'durian' : 'mango', 0.8 + 0.4 * h];
}

/**
 * Here the row is part of the hash, so each ditch row has its own gaps, in stretches of 6 tiles.
 */
const hasDitch = (x: number, y: number) => y % 12 === 5 && cellHash(Math.floor(x / 6), y, 3) < 0.65;

/** Where scarecrows and buffaloes could stand in a chunk: a few tiles of its farmland, the scarecrows first. */
function* standsOf({ x0, y0, x1, y1, tileAt, quality }: FarmSite, land: Land): Generator<[number, number]> {
  for (let y = y0; y < y1; y++)
    for (let x = x0; x < x1; x++) {
      const h = cellHash(x, y);
      if (h <= 0.975 || land.regionAt(x, y)?.kind !== 'farm' || !land.free(x, y)) continue;
      const tile = tileAt(x, y);
      // Above 0.988 farmTree may plant a palm on grass, so stands end there.
      if (tile === 'g' && h <= 0.988 && !hasDitch(x, y)) yield [x, y];
      if (tile !== 'f' || h <= 0.985 || hasCanal(x, y)) continue;
      const { use } = blockOf(x, y);
      // With low quality farmTile leaves pineapple tiles with an odd x + y bare, and no stand is
      // offered on them either.
      if (quality !== 'low' || use < 0.6 || use >= 0.8 || (x + y) % 2 === 0) yield [x, y];
    }
}

type FarmSite = Pick<ChunkSite, 'x0' | 'y0' | 'x1' | 'y1' | 'tileAt' | 'quality'>;

const SCARECROWS = 3;

/**
 * Gives the places where dressFarms puts its scarecrows, provided that site and land are the same.
 */
export const scarecrowsOf = (site: FarmSite, land: Land): [x: number, y: number][] =>
  [...standsOf(site, land)].slice(0, SCARECROWS);

export function* dressFarms(site: ChunkSite, land: Land): Generator<void, void> {
  const { city, x0, y0, x1, y1, tileAt, quality } = site;
  const stir = stirrer(site);
  const spots = [...standsOf(site, land)];
  let area = 0;
  // A field that overlaps the chunk counts in full: 10 by 10 tiles add 100 even if one column
  // reaches in.
  for (const { x, y, w, h, crop } of city.fields)
    if (crop && x + w > x0 && x < x1 && y + h > y0 && y < y1) area += w * h;
  for (let y = y0; y < y1; y++) {
    for (let x = x0; x < x1; x++) {
      if (land.regionAt(x, y)?.kind !== 'farm') continue;
      // Counted before the test for free ground, so that built or leased tiles still add to the
      // pasture's area.
      area++;
      if (!land.free(x, y)) continue;
      const tile = tileAt(x, y);
      if (tile === 'f') farmTile(site, stir, x, y);
      else if (tile === 'g') meadowTile(site, stir, x, y);
      if (quality !== 'low' && (tile === 'f' || tile === 'g')) stack(site, land, x, y);
    }
    yield;
  }
  for (const [x, y] of spots.slice(0, SCARECROWS)) stir(scarecrow(), [x + 0.5, 0, y + 0.5], 1, 6 * cellHash(x, y));
  if (area <= PASTURE) return;
  for (const i of range(2)) {
    // Stands left over by the scarecrows come first. The hashed place instead of a missing one can
    // lie 24 tiles right and 23 down from the corner, so it relies on a chunk larger than that.
    const [x, y] = spots[SCARECROWS + i] ?? [
      x0 + 4 + 9 * i + Math.floor(12 * cellHash(x0, y0, i)),
      y0 + 6 + Math.floor(18 * cellHash(y0, x0, i)),
    ];
    // The hashed place has not been tested yet; where it is taken or not farm ground, that buffalo
    // is left out.
    if (land.free(x, y) && 'fg'.includes(tileAt(x, y)))
      stir(buffalo(), [x + 0.5, 0, y + 0.5], 0.85, 6 * cellHash(x, y));
  }
}

function farmTile({ pieces, quality }: ChunkSite, stir: Stir, x: number, y: number): void {
  const low = quality === 'low';
  const water = low ? 0x4f8aa0 : glass(0x5a9ab0, 0.78);
  // Returns before the dikes are laid, so the water runs through them.
  if (hasCanal(x, y)) {
    add(pieces, plane(true), [x + 0.5, 0.05, y + 0.5], [1.02, 1, 0.42], water);
    return;
  }
  // A block lays only its dikes at low x and low y; the next blocks close the other two sides.
  if (x % 4 === 0) box(pieces, [x + 0.06, 0.07, y + 0.5], [0.12, 0.14, 1], DIKE);
  if (y % 6 === 0) box(pieces, [x + 0.5, 0.07, y + 0.06], [1, 0.14, 0.12], DIKE);
  const block = blockOf(x, y);
  if (block.use < 0.6) {
    add(pieces, plane(true), [x + 0.5, 0.03, y + 0.5], [1, 1, 1], water);
    // Hashed by block, so a paddy ripens as a whole.
    const tint = cellHash(block.x, block.y, 9) < 0.35 ? RIPE_RICE : 0xffffff;
    const n = CLUMPS[quality];
    for (const k of range(n)) {
      const ox = n === 1 ? 0.5 : 0.25 + 0.5 * (k % 2);
      // Two clumps stand on the diagonal, at 0.25, 0.25 and 0.75, 0.75; four fill the corners,
      // with k = 2 at 0.25, 0.75.
      const oz = n === 1 ? 0.5 : 0.25 + 0.5 * (n === 2 ? k : k >> 1);
      const at = [x + ox + 0.12 * (cellHash(x, y, k) - 0.5), 0.03, y + oz] as const;
      stir(rice(), at, 0.9 + 0.35 * cellHash(y, x, k), 6 * cellHash(x, y, k + 9), tint);
    }
  } else if (block.use < 0.8) {
    if (low && (x + y) % 2) return;
    for (const k of range(2)) {
      const at = [x + 0.3 + 0.4 * k, 0, y + 0.5 + 0.2 * (cellHash(x, y, k) - 0.5)] as const;
      stir(pineapple(), at, 0.9 + 0.3 * cellHash(x, y, k + 3), 6 * cellHash(y, x, k));
    }
  }
}

/** What grows on a tile of grass between the fields. */
function meadowTile({ pieces, quality }: ChunkSite, stir: Stir, x: number, y: number): void {
  const low = quality === 'low';
  const h = cellHash(x, y);
  if (hasDitch(x, y)) {
    const water = low ? 0x4f8aa0 : glass(0x5a9ab0, 0.78);
    add(pieces, plane(true), [x + 0.5, 0.045, y + 0.5], [1.02, 1, 0.38], water);
    for (const z of [-0.24, 0.24]) box(pieces, [x + 0.5, 0.05, y + 0.5 + z], [1.02, 0.08, 0.08], DIKE);
    return;
  }
  // The band ends at 0.975, where the stands of standsOf begin, so no scarecrow lands among these.
  if (h > 0.955 && h <= 0.975 && (!low || h >= 0.965))
    for (const k of range(4)) {
      const at = [x + 0.28 + 0.44 * (k % 2), 0, y + 0.28 + 0.44 * (k >> 1)] as const;
      stir(pineapple(), at, 0.85 + 0.3 * cellHash(x, y, k), 6 * cellHash(y, x, k));
    }
}

/** Straw on every second tile at most, and never beside what is leased. */
function stack({ pieces, x0, y0 }: ChunkSite, { free }: Land, x: number, y: number): void {
  if ((x - x0) % 2 || (y - y0) % 2 || tileHash(x, y, 91) > 0.035) return;
  // The tile and its eight neighbours must all be free.
  for (let dy = -1; dy <= 1; dy++) for (let dx = -1; dx <= 1; dx++) if (!free(x + dx, y + dy)) return;
  const p = pieces.frame([x + 0.5, 0, y + 0.5]);
  haystack(p, 0.8);
  if (tileHash(x, y, 92) < 0.5) cyl(p, [0.75, 0.25, 0.2], [0.5, 0.5, 0.5], 0xd0b058);
}
