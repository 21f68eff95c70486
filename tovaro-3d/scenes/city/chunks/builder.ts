/** Builds one chunk in small portions. The steps, and their order, stand in two tables. */

import { Mesh } from 'three';
import { chunkLights } from '../../../art/env/night-lights.ts';
import { townJoins } from '../../../art/kit/night-glow.ts';
import type { Grid } from '../../../core/cells.ts';
import { Pieces } from '../../../core/pieces.ts';
import { set } from '../../../core/set.ts';
import { tag, tagsOf } from '../../../model/chunk-site.ts';
import type { CityContext } from '../context.ts';
import { CH } from '../settings.ts';
import { landReader } from '../tiles.ts';
import { buildBuildings } from './buildings.ts';
import { type BuildStep, type Chunk, type ChunkBuild, ChunkGroup } from './chunk.ts';
import { buildFields } from './fields.ts';
import { buildGround } from './ground.ts';
import { buildNature, markKeepOff } from './nature.ts';
import { buildNodes } from './nodes.ts';
import { buildPlots } from './plots.ts';
import { buildPonds } from './ponds.ts';
import { disposeChunk } from './release.ts';
import { buildLegionSlots } from './slots.ts';
import { buildStalls } from './stalls.ts';
import { chunkKey, missingNeighbours, onMap } from './versions.ts';

/** The land, which goes on outside the map. */
const LAND: readonly (readonly [string, BuildStep])[] = [
  ['clearings', markKeepOff],
  ['ground', buildGround],
  ['nature', buildNature],
];

/** What stands on it. */
const TOWN: readonly (readonly [string, BuildStep])[] = [
  ['walls', buildWalls],
  ['officials', buildBuildings],
  ['plots', buildPlots],
  ['slots', buildLegionSlots],
  ['fields', buildFields],
  ['stalls', buildStalls],
  ['nodes', buildNodes],
  ['regions', (build) => build.ctx.layers.env.regions(build)],
  ['ponds', buildPonds],
  ['decor', (build) => build.ctx.layers.env.decorate(build)],
];

/** The town's outermost lamps shine on the land around it, too. */
const shine: BuildStep = (build) => build.ctx.layers.env.shine(build.group, chunkLights(build).lights, build);

function* buildWalls(build: ChunkBuild): Generator<void, void> {
  const { city, tileAt, x0, y0, x1, y1 } = build;
  for (const mesh of yield* build.ctx.layers.walls.build(city, tileAt, x0, y0, x1, y1)) build.group.add(mesh);
}

/** Turns all that the steps have placed into meshes. */
function* joinStatics({ chunk, group, pieces }: ChunkBuild): Generator<void, void> {
  const statics = yield* pieces.assemble();
  for (const child of [...statics.children]) group.add(child);
  chunk.occluders = chunk.occluders.concat(pieces.occluders);
  // What stands still has its matrix worked out once, not in every frame.
  group.updateMatrixWorld(true);
  for (const child of group.children) if (child instanceof Mesh && !tagsOf(child).dyn) child.matrixAutoUpdate = false;
  chunk.group.stirring = group.children.filter((child) => child.matrixAutoUpdate || child.children.length > 0);
}

function begin(ctx: CityContext, cx: number, cy: number, version: string, pieces: Pieces): ChunkBuild {
  const { city } = ctx.data;
  const group = new ChunkGroup();
  const anim: Chunk['anim'] = [];
  const chunk: Chunk = {
    key: chunkKey(cx, cy),
    cx,
    cy,
    version,
    group,
    shown: true,
    anim,
    occluders: [],
    deco: [],
    doors: [],
    pvpPlots: [],
    sites: [],
    pvpFields: [],
    spots: [],
    held: [],
    casters: null,
    casting: false,
    fallow: ctx.fallow.get(chunkKey(cx, cy)) ?? 0,
    missing: missingNeighbours(city, cx, cy),
    renewAt: Number.POSITIVE_INFINITY,
    whenShown: [],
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
    pieces,
    group,
    anim,
    keepOff: new Set(),
    trees: [],
  };
}

/** What chunks are built into, one after the other: a picture leaves out what lies in other squares of the grid. */
export function openScratch() {
  const grid: Grid = { x: 0, z: 0, side: CH / 4, across: 4 };
  return { grid, pieces: Pieces.joining(townJoins, grid) };
}

/**
 * Builds a chunk into `scratch`, which no other build may use meanwhile. A step that fails leaves the rest of the
 * chunk standing.
 */
export function* buildChunk(
  ctx: CityContext,
  cx: number,
  cy: number,
  version: string,
  scratch = openScratch(),
): Generator<void, Chunk> {
  const { grid, pieces } = scratch;
  pieces.clear();
  set(grid, { x: cx * CH, z: cy * CH });
  const build = begin(ctx, cx, cy, version, pieces);
  const { chunk, group, city, x0, y0 } = build;
  const land = { ...build, x1: x0 + CH, y1: y0 + CH, tileAt: landReader(city, ctx.tileAt) };
  const isTown = onMap(city, cx, cy);
  // Nobody can go there, and taps mean what lies behind.
  if (!isTown) tag(group, { noPick: true });
  let finished = false;
  function* run(steps: readonly (readonly [string, BuildStep])[], site: ChunkBuild): Generator<void, void> {
    for (const [name, step] of steps) {
      try {
        yield* step(site) ?? [];
      } catch (error) {
        ctx.guard.report(`chunk ${name}`, error);
      }
      yield;
    }
  }
  try {
    yield* run(LAND, land);
    if (isTown) yield* run(TOWN, build);
    else yield* run([['lamplight', shine]], { ...land, tileAt: ctx.tileAt });
    yield* run([['statics', joinStatics]], build);
    finished = true;
    return chunk;
  } finally {
    if (!finished) {
      for (const object of pieces.objects) group.add(object);
      disposeChunk(ctx, chunk);
    }
  }
}
