/** Builds one chunk in small portions. The steps, and their order, stand in one table. */

import { Group } from 'three';
import { disposeTree } from '../../core/dispose.ts';
import { Pieces } from '../../core/pieces.ts';
import type { CityContext } from '../context.ts';
import { reportOnce } from '../guard.ts';
import { CH } from '../settings.ts';
import { buildBuildings } from './buildings.ts';
import type { BuildStep, Chunk, ChunkBuild } from './chunk.ts';
import { buildDoors } from './doors.ts';
import { buildFields } from './fields.ts';
import { buildGround } from './ground.ts';
import { buildNature, keepOffTiles } from './nature.ts';
import { buildNodes } from './nodes.ts';
import { buildPlots } from './plots.ts';
import { buildPonds } from './ponds.ts';
import { buildLegionSlots } from './slots.ts';
import { buildStalls } from './stalls.ts';
import { chunkKey, missingNeighbours } from './versions.ts';

const STEPS: readonly (readonly [string, BuildStep])[] = [
  ['ground', buildGround],
  ['nature', buildNature],
  ['walls', buildWalls],
  ['officials', buildBuildings],
  ['plots', buildPlots],
  ['slots', buildLegionSlots],
  ['fields', buildFields],
  ['stalls', buildStalls],
  ['nodes', buildNodes],
  ['doors', buildDoors],
  ['regions', (build) => build.ctx.layers.env.regions(build)],
  ['ponds', buildPonds],
  ['decor', (build) => build.ctx.layers.env.decorate(build)],
];

function* buildWalls(build: ChunkBuild): Generator<void, void> {
  const { city, tileAt, x0, y0, x1, y1 } = build;
  for (const mesh of yield* build.ctx.layers.walls.build(city, tileAt, x0, y0, x1, y1)) build.group.add(mesh);
}

function begin(ctx: CityContext, cx: number, cy: number, version: string): ChunkBuild {
  const { city } = ctx.data;
  const group = new Group();
  const anim: Chunk['anim'] = [];
  const chunk: Chunk = {
    key: chunkKey(cx, cy),
    cx,
    cy,
    version,
    group,
    anim,
    occluders: [],
    deco: [],
    doors: [],
    doorMesh: null,
    pvpPlots: [],
    pvpFields: [],
    casters: null,
    casting: false,
    missing: missingNeighbours(city, cx, cy),
    wanted: true,
  };
  group.name = `chunk ${chunk.key}`;
  return {
    ctx,
    chunk,
    city,
    quality: ctx.quality,
    x0: cx * CH,
    y0: cy * CH,
    x1: Math.min(city.width, (cx + 1) * CH),
    y1: Math.min(city.height, (cy + 1) * CH),
    tileAt: ctx.tileAt,
    pieces: new Pieces(),
    group,
    anim,
    keepOff: new Set(),
  };
}

/** A step that fails leaves the rest of the chunk standing. */
export function* buildChunk(ctx: CityContext, cx: number, cy: number, version: string): Generator<void, Chunk> {
  const build = begin(ctx, cx, cy, version);
  let finished = false;
  try {
    build.keepOff = keepOffTiles(build);
    for (const [name, step] of STEPS) {
      try {
        yield* step(build) ?? [];
      } catch (error) {
        reportOnce(ctx, `chunk ${name}`, error);
      }
      yield;
    }
    const statics = build.pieces.build();
    for (const child of [...statics.children]) build.group.add(child);
    build.chunk.occluders = [...build.pieces.occluders];
    // Nothing in a chunk moves as a whole: its matrices are worked out once.
    build.group.updateMatrixWorld(true);
    finished = true;
    return build.chunk;
  } finally {
    if (!finished) disposeTree(build.group);
  }
}
