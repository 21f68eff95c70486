/** A piece of town from a few lines of text or rectangles, for the gallery and for tests. */

import { BufferAttribute, BufferGeometry, Group, type Material, Mesh } from 'three';
import { linearRgb, type Outside } from '../../core/outside.ts';
import { Pieces } from '../../core/pieces.ts';
import type { Quality } from '../../core/quality.ts';
import { type ChunkSite, tag } from '../../model/chunk-site.ts';
import { adoptCity } from '../../model/city.ts';
import { parseGrid } from '../../model/grid.ts';
import { rawTile } from '../../model/tiles.ts';
import type { CityModel } from '../../model/types.ts';
import type { GroundTiles } from './ground-tiles.ts';
import { CHUNK_TILES } from './light-map.ts';

/** A city of this many tiles a side; the grid is one text per row, or rectangles on a map of grass. */
export function sampleCity(side: number, grid: unknown, records: Outside = {}): CityModel {
  return adoptCity({
    iso3: 'SMP',
    width: side,
    height: side,
    grid: parseGrid(grid, undefined, side, side),
    ...records,
  });
}

/** One of the city's chunks, by its column and row, ready to be built on. */
export function sampleSite(city: CityModel, column = 0, row = 0, quality: Quality = 'high'): ChunkSite {
  const [x0, y0] = [column * CHUNK_TILES, row * CHUNK_TILES];
  return {
    x0,
    y0,
    x1: Math.min(city.width, x0 + CHUNK_TILES),
    y1: Math.min(city.height, y0 + CHUNK_TILES),
    city,
    quality,
    tileAt: (x, y) => rawTile(city, x, y),
    pieces: new Pieces(),
    group: new Group(),
    anim: [],
  };
}

/** The chunk's ground as bare as it can be: a square per tile, at the height and in the colour of its character. */
export function sampleGround(
  site: ChunkSite,
  tiles: GroundTiles,
  material: Material,
  look: (tile: string) => { height: number; colour: number },
): Mesh {
  const position: number[] = [];
  const normal: number[] = [];
  const color: number[] = [];
  const kind: number[] = [];
  for (let y = site.y0, i = 0; y < site.y1; y++)
    for (let x = site.x0; x < site.x1; x++, i++) {
      const { height, colour } = look(site.tileAt(x, y));
      const rgb = linearRgb(tiles.col[i]! < 0 ? colour : tiles.col[i]!);
      for (const corner of [0, 2, 1, 1, 2, 3]) {
        const [cx, cz] = [x + (corner & 1), y + (corner >> 1)];
        position.push(cx, height - (tiles.sunk?.[i] ?? 0), cz);
        normal.push(0, 1, 0);
        color.push(...tiles.macro(cx, cz).map((tint, c) => tint * tiles.mul[i]! * rgb[c]!));
        kind.push(tiles.kind[i]!);
      }
    }
  const geometry = new BufferGeometry();
  const attributes = { position, normal, color, aKind: kind };
  for (const [name, values] of Object.entries(attributes))
    geometry.setAttribute(name, new BufferAttribute(Float32Array.from(values), name === 'aKind' ? 1 : 3));
  return tag(new Mesh(geometry, material), { ground: true });
}
