/** The city wall of brick with its towers and gatehouses, built chunk by chunk from the city's tiles. */

import { type Material, Matrix4, Mesh } from 'three';
import type { Quality } from '../../../core/quality.ts';
import { intHash } from '../../../core/random.ts';
import { box } from '../../../core/shapes.ts';
import { Triangles } from '../../../core/triangles.ts';
import { type MeshTags, tag } from '../../../model/chunk-site.ts';
import type { CityModel } from '../../../model/types.ts';
import { setClock } from '../../kit/moving.ts';
import type { WallKit } from '../api.ts';
import { gatehouse } from './gatehouse.ts';
import {
  type Centre,
  cityCentre,
  type GateOpening,
  gatesOf,
  hasTower,
  isWall,
  outward,
  pierTiles,
  type TileAt,
  tileKey,
  wallRun,
} from './layout.ts';
import { liteCorner, liteGate, liteStretch } from './lite.ts';
import { Masonry } from './masonry.ts';
import { dark, flutterMaterial, liteMaterial, pickMaterial, wallMaterial } from './materials.ts';
import { cornerTower, stretch, wallTower } from './stretches.ts';
import { openWorks, type WallPalette, type Works } from './works.ts';

interface Tile {
  x: number;
  y: number;
  gate: boolean;
}

/** What of the wall lies in a chunk, with what decides how it looks. */
interface Survey {
  tiles: Tile[];
  /**
   * Keys of the pier tiles of all the city's gates, since a pier can lie in this chunk while the
   * middle of its gate lies in the next one.
   */
  piers: Set<number>;
  /** Gates whose middle lies in the chunk: each is built once. */
  gates: GateOpening[];
  centre: Centre;
}

/**
 * Takes the tiles from x0 and y0 up to, but without, x1 and y1, so that neighbouring chunks share
 * neither a tile nor a gate. Null means there is nothing to build; a gate's middle alone is enough
 * to go on, as it may lie over tiles that are no wall.
 */
function survey(city: CityModel, tileAt: TileAt, x0: number, y0: number, x1: number, y1: number): Survey | null {
  const tiles: Tile[] = [];
  for (let y = y0; y < y1; y++)
    for (let x = x0; x < x1; x++) {
      const tile = tileAt(x, y);
      if (isWall(tile)) tiles.push({ x, y, gate: tile === 'G' });
    }
  const openings = gatesOf(city, tileAt);
  const gates = openings.filter(({ cx, cz }) => cx >= x0 && cx < x1 && cz >= y0 && cz < y1);
  if (tiles.length === 0 && gates.length === 0) return null;
  return { tiles, piers: pierTiles(openings), gates, centre: cityCentre(city) };
}

function buildTile(works: Works, tileAt: TileAt, { piers, centre }: Survey, x: number, y: number): void {
  const [cx, cz] = [x + 0.5, y + 0.5];
  const [outX, outZ] = [outward(cx, centre.x), outward(cz, centre.z)];
  const tint = 0.93 + (0.12 * intHash(x, y)) / 2 ** 32;
  // A lone wall tile has no run and is built as if it ran along x.
  const run = wallRun(tileAt, x, y) ?? 'x';
  if (run === 'corner') {
    works.walls.corner(cx, cz, outX, outZ);
    cornerTower(works, tint);
    return;
  }
  const along = run === 'x';
  // The outside lies across the run, so a wall along x takes its side from z. With the centre at z
  // = 8, a tile in row 2 has its middle at 2.5 and gets -1, so its front looks towards smaller z.
  works.walls.frame(cx, cz, run, along ? outZ : outX);
  if (hasTower(tileAt, piers, x, y, run)) wallTower(works, tint, along ? x : y);
  else {
    const [dx, dy] = along ? [1, 0] : [0, 1];
    // The lower neighbour comes first, as u grows with x or y in this frame.
    stretch(works, tint, isWall(tileAt(x - dx, y - dy)), isWall(tileAt(x + dx, y + dy)));
  }
}

const place = new Matrix4();

/** Plain blocks on the tiles, so that taps find the tile and not the ornament above the next one. */
function pickBlocks(blocks: Triangles, tiles: readonly Tile[]): void {
  const block = (x: number, y: number, z: number, wide: number, high: number) =>
    blocks.add(box(), place.makeScale(wide, high, wide).setPosition(x + 0.5, y + high / 2, z + 0.5));
  for (const { x, y, gate } of tiles) {
    // A gate gets a block one tile wide up to 2.4 and another from there to 3.3, which is 1.8 wide
    // and so overhangs the tile by 0.4 on each side.
    block(x, 0, y, 1, gate ? 2.4 : 1.6);
    if (gate) block(x, 2.4, y, 1.8, 0.9);
  }
}

export function createCityWallKit(quality: Quality, palette: WallPalette): WallKit {
  // The writers serve every chunk: growing new ones takes longer than filling them.
  const works = openWorks(palette, quality === 'low');
  const { walls, flutter, brick, roof } = works;
  const blocks = new Triangles({ plain: true });
  const lite = new Masonry(false);
  const parts: readonly [Triangles, Material, MeshTags][] = [
    [walls.triangles, wallMaterial, { merged: true, noPick: true, perfCat: 'walls', citywall: true }],
    [flutter, flutterMaterial, { merged: true, noPick: true, perfCat: 'walls' }],
    [blocks, pickMaterial, { merged: true }],
  ];

  return {
    // Works in steps, so that the caller can pause between them. The shared writers are cleared at
    // the start and filled until the end, so one build must be finished before the same kit begins
    // another.
    *build(city, tileAt, x0, y0, x1, y1) {
      const found = survey(city, tileAt, x0, y0, x1, y1);
      if (!found) return [];
      const { tiles, piers, gates, centre } = found;
      for (const [triangles] of parts) triangles.clear();
      for (const [i, { x, y, gate }] of tiles.entries()) {
        // Gate and pier tiles are left to the gatehouse, which another chunk may build.
        if (!gate && !piers.has(tileKey(x, y))) buildTile(works, tileAt, found, x, y);
        // Skipped tiles count too, so the pauses come after the 8th, 16th and 24th tile whatever
        // stands there.
        if (i % 8 === 7) yield;
      }
      for (const gate of gates) {
        const { axis, cx, cz } = gate;
        walls.frame(cx, cz, axis, axis === 'x' ? outward(cz, centre.z) : outward(cx, centre.x));
        gatehouse(works, gate);
        yield;
      }
      pickBlocks(blocks, tiles);
      // A part without triangles gets no mesh: a chunk with a gate's middle but no wall tile has
      // no blocks, for example.
      return parts
        .filter(([triangles]) => triangles.indices > 0)
        .map(([triangles, material, tags]) => tag(new Mesh(triangles.geometry(), material), tags));
    },

    buildLite(city, tileAt, x0, y0, x1, y1) {
      const found = survey(city, tileAt, x0, y0, x1, y1);
      if (!found) return null;
      const { tiles, piers, gates, centre } = found;
      lite.triangles.clear();
      for (const { x, y, gate } of tiles) {
        if (gate || piers.has(tileKey(x, y))) continue;
        const [cx, cz] = [x + 0.5, y + 0.5];
        if (wallRun(tileAt, x, y) === 'corner')
          liteCorner(lite.corner(cx, cz, outward(cx, centre.x), outward(cz, centre.z)), brick.colour, roof);
        else liteStretch(lite.frame(cx, cz, 'x', 1), brick.colour, tileAt, x, y);
      }
      // The side can be fixed at 1, as these gatehouses look the same from inside and outside.
      for (const gate of gates) liteGate(lite.frame(gate.cx, gate.cz, gate.axis, 1), roof, gate);
      // Nothing is drawn when all the chunk's wall tiles are gates or piers and the gate's middle
      // lies in another chunk.
      return lite.triangles.indices > 0 ? new Mesh(lite.triangles.geometry(), liteMaterial) : null;
    },

    update(seconds, night) {
      setClock(seconds);
      dark.uNight.value = night;
    },

    // The materials are the page's; the meshes belong to their chunks.
    dispose() {},
  };
}
