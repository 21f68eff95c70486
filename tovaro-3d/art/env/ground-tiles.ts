/** Which ground each tile of a chunk shows: paving by district, mud at the water, yards by the state of plots. */

import { clamp } from '../../core/motion.ts';
import { lookup } from '../../core/outside.ts';
import { tileHash, valueNoise } from '../../core/random.ts';
import type { ChunkSite } from '../../model/chunk-site.ts';
import { districtKindAt } from '../../model/tiles.ts';
import type { CityModel, Plot } from '../../model/types.ts';
import { FOREST, forestPatch, ROCKS } from './forest.ts';
import { GK } from './ground-kinds.ts';

/** One chunk's tiles, row by row from its north-west corner. */
export interface GroundTiles {
  /**
   * What the ground's vertices carry in `aKind`: the kind of ground in the lowest four bits, above them those
   * that reach over the tile's west, east, north and south edge. 0 leaves the choice to the scene.
   */
  kind: Uint32Array;
  /** A 24-bit colour in place of the scene's, or −1. */
  col: Int32Array;
  /** A shade of the tile's own. */
  mul: Float32Array;
  /** How far below its level a tile has been dug; null where nobody digs. */
  sunk: Float32Array | null;
  /** Tint at a tile's corner as red, green and blue factors; the same three slots at every call. */
  macro(x: number, z: number): readonly [number, number, number];
}

/** What the tile rules ask of a chunk. */
export type TileSource = Pick<ChunkSite, 'city' | 'tileAt' | 'x0' | 'y0' | 'x1' | 'y1'>;

const KINDS: Readonly<Record<string, number>> = {
  q: GK.rock,
  r: GK.water,
  R: GK.brick,
  G: GK.brick,
  O: GK.flag,
  g: GK.grass,
  P: GK.grass,
  f: GK.farm,
  s: GK.water,
  w: GK.water,
  F: GK.forest,
  M: GK.rock,
  m: GK.rock,
  c: GK.sand,
  k: GK.market,
  p: GK.pier,
  b: GK.dirt,
};

/** Colours where no patterns are drawn; kinds without one keep the scene's colour of their tile. */
const PLAIN: Readonly<Record<number, number>> = {
  [GK.brick]: 0xb89a78,
  [GK.flag]: 0xc4b89e,
  [GK.dirt]: 0xb39a72,
  [GK.cobble]: 0xa89c88,
  [GK.mud]: 0x75664a,
  [GK.yard]: 0xc8b48a,
  [GK.lawn]: 0x82a650,
  [GK.grass]: 0x7aa04c,
  [GK.market]: 0xa88c62,
  [GK.pier]: 0x8a6a48,
};

/** Paving of roads by district; dirt is only for lanes of at most two tiles. */
const PAVING: Readonly<Record<string, number>> = {
  square: GK.flag,
  temple: GK.flag,
  crafts: GK.cobble,
  market: GK.cobble,
  depot: GK.cobble,
  residential: GK.dirt,
  manor: GK.dirt,
  farm: GK.dirt,
};

/** How light the street is under a gatehouse: as bright as before it, it would look like a plank that leans there. */
const PASSAGE = 0.55;

/** Ground that no curb, bank or frame parts from its neighbours. */
const SOFT: ReadonlySet<number> = new Set([GK.grass, GK.forest, GK.rock, GK.mud, GK.market]);

export function chunkTiles(site: TileSource, low: boolean): GroundTiles {
  const { x0, y0, x1, y1 } = site;
  const [width, height] = [Math.max(0, x1 - x0), Math.max(0, y1 - y0)];
  const wide = widerKinds(site, width + 2, height + 2);
  const kind = new Uint32Array(width * height);
  const col = new Int32Array(width * height).fill(-1);
  // Plain colours show their tiles, each in a shade of its own. Patterns run on, and so do their shades.
  const mul = new Float32Array(width * height).fill(1);
  for (let y = 0, i = 0; y < height; y++)
    for (let x = 0; x < width; x++, i++) {
      const at = (y + 1) * (width + 2) + x + 1;
      const k = wide[at]!;
      kind[i] = k;
      if (k > 0) col[i] = low ? (PLAIN[k] ?? -1) : 0xffffff;
      if (low && k !== GK.water) mul[i] = shadeAt(x0 + x, y0 + y);
      if (site.tileAt(x0 + x, y0 + y) === 'G') mul[i]! *= PASSAGE;
      if (low || !SOFT.has(k)) continue;
      for (const [side, step] of [-1, 1, -(width + 2), width + 2].entries())
        if (SOFT.has(wide[at + step]!)) kind[i]! += wide[at + step]! << (4 * side + 4);
    }
  return { kind, col, mul, sunk: null, macro: groundTint(low) };
}

/** The kind and the colour of wide open land, by the character of its tiles; −1 leaves the colour to the scene. */
export function openGround(tile: string, low: boolean): readonly [kind: number, colour: number] {
  const kind = lookup(KINDS, tile, GK.none);
  return [kind, low ? (PLAIN[kind] ?? -1) : 0xffffff];
}

/** The kinds of the chunk's tiles and of one more all around. */
function widerKinds(site: TileSource, width: number, height: number): Uint8Array {
  const [left, top] = [site.x0 - 1, site.y0 - 1];
  const kinds = new Uint8Array(width * height);
  const plots = plotsByTile(site.city, left, top, width, height);
  for (let i = 0; i < kinds.length; i++) {
    const [x, y] = [left + (i % width), top + Math.floor(i / width)];
    const tile = site.tileAt(x, y);
    const plot = tile === 'R' ? undefined : plots.get(i);
    kinds[i] = plot ? plotGround(plot) : tileGround(site, tile, x, y);
  }
  return kinds;
}

/** The plot on each tile of a rectangle, by the tile's number in it; later plots lie on top. */
function plotsByTile(city: CityModel, left: number, top: number, width: number, height: number): Map<number, Plot> {
  const found = new Map<number, Plot>();
  for (const plot of city.plots) {
    const right = Math.min(left + width, plot.x + plot.w);
    const bottom = Math.min(top + height, plot.y + plot.h);
    for (let y = Math.max(top, Math.floor(plot.y)); y < bottom; y++)
      for (let x = Math.max(left, Math.floor(plot.x)); x < right; x++) found.set((y - top) * width + x - left, plot);
  }
  return found;
}

function plotGround(plot: Plot): number {
  if (plot.zone === 'commercial') return GK.flag;
  return Number(plot.building?.level ?? 0) > 0 || plot.owner ? GK.yard : GK.lawn;
}

function tileGround(site: TileSource, tile: string, x: number, y: number): number {
  if (tile === 'R') return roadGround(site, x, y);
  if (tile === 'g') return besideWater(site, x, y) ? GK.mud : GK.grass;
  if (tile === 'F') {
    const patch = forestPatch(x, y);
    // A pond's water is drawn by the scene, in the middle of a clearing.
    return patch === FOREST ? GK.forest : patch === ROCKS ? GK.rock : GK.grass;
  }
  return lookup(KINDS, tile, GK.none);
}

function roadGround(site: TileSource, x: number, y: number): number {
  const { width, height } = site.city;
  // A street that leads out of the map goes on as it is there.
  const district = districtKindAt(site.city, clamp(x, 0, width - 1), clamp(y, 0, height - 1));
  const paving = lookup(PAVING, district, GK.brick);
  return paving === GK.dirt && roadWidth(site, x, y) > 2 ? GK.brick : paving;
}

function roadWidth({ tileAt }: TileSource, x: number, y: number): number {
  const run = (dx: number, dy: number): number => {
    let length = 1;
    for (const way of [-1, 1])
      for (let step = 1; step <= 3 && tileAt(x + way * step * dx, y + way * step * dy) === 'R'; step++) length++;
    return length;
  };
  return Math.min(run(1, 0), run(0, 1));
}

function besideWater({ tileAt }: TileSource, x: number, y: number): boolean {
  for (let v = y - 1; v <= y + 1; v++)
    for (let u = x - 1; u <= x + 1; u++) {
      const tile = tileAt(u, v);
      if (tile === 'w' || tile === 's') return true;
    }
  return false;
}

const broad = (x: number, z: number) => tileHash(x, z, 41);
const fine = (x: number, z: number) => tileHash(x, z, 42);
const warmth = (x: number, z: number) => tileHash(x, z, 43);
const factors: [number, number, number] = [1, 1, 1];

/** How light the ground is at a corner of tiles, by colour. The list is the same at every call. */
const groundTint = (low: boolean) => (low ? macroAt : shadedMacroAt);

/** Lighter and darker, warmer and colder stretches of land, dozens of tiles across. */
function macroAt(x: number, z: number): readonly [number, number, number] {
  const v = 0.86 + 0.28 * (0.7 * valueNoise(x / 12, z / 12, broad) + 0.3 * valueNoise(x / 4, z / 4, fine));
  const w = valueNoise(x / 30, z / 30, warmth) - 0.5;
  factors[0] = v * (1 + 0.07 * w);
  factors[1] = v;
  factors[2] = v * (1 - 0.08 * w);
  return factors;
}

function shadeAt(x: number, y: number): number {
  return 0.93 + 0.14 * tileHash(x, y, 31);
}

function shadedMacroAt(x: number, z: number): readonly [number, number, number] {
  const shade = shadeAt(x, z);
  macroAt(x, z);
  for (let c = 0; c < 3; c++) factors[c]! *= shade;
  return factors;
}
