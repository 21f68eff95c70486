/** What nature puts on a chunk's tiles: plants, rocks, peaks, reefs; and the timber of piers. */

import { gateRecords } from '../../../art/buildings/walls/layout.ts';
import { forestPatch } from '../../../art/env/forest.ts';
import { farmTree } from '../../../art/env/outdoor/farms.ts';
import { worksOf } from '../../../art/env/outdoor/works.ts';
import type { PlantKind } from '../../../art/env/plants.ts';
import type { Plant } from '../../../art/env/vegetation.ts';
import { finite, list, record } from '../../../core/outside.ts';
import { tileHash } from '../../../core/random.ts';
import { box, cylinder, peak, solid } from '../../../core/shapes.ts';
import { backyardOf } from '../../../layers/dress/yards/backyard.ts';
import type { PortBerth, PortRecord } from '../../../records.ts';
import { clearingsOf } from '../clearings.ts';
import { rawTile } from '../tiles.ts';
import type { ChunkBuild } from './chunk.ts';
import { edges, SIDES } from './ground.ts';
import { legionSlots } from './slots.ts';

const BARE_REGION = 'crystal_valley';

const keyOf = (x: number, y: number) => y * 100000 + x;

const FRUIT = new Set<PlantKind>(['banana', 'durian', 'mango']);

type Grown = Map<PlantKind, Plant[]>;

/** What decides about all that grows. */
export type Land = Pick<ChunkBuild, 'ctx' | 'city' | 'quality' | 'tileAt' | 'keepOff' | 'x0' | 'y0' | 'x1' | 'y1'>;

/** The tiles on which nothing may grow: plots, buildings, fields, stalls, nodes, clearings, the own pet's place. */
export function markKeepOff({ ctx, city, keepOff, x0, y0, x1, y1 }: Land): void {
  const { me } = ctx.data;
  const mark = (x: number, y: number, w: number, h: number, margin: number): void => {
    // Clipped first: a field as large as the map costs no more than the chunk.
    const left = Math.max(x0 - 1, Math.floor(x) - margin);
    const right = Math.min(x1, Math.ceil(x + w) + margin - 1);
    const top = Math.max(y0 - 1, Math.floor(y) - margin);
    const bottom = Math.min(y1, Math.ceil(y + h) + margin - 1);
    for (let ty = top; ty <= bottom; ty++) for (let tx = left; tx <= right; tx++) keepOff.add(keyOf(tx, ty));
  };
  for (const { x, y, w, h } of [...city.plots, ...city.fields]) mark(x, y, w || 1, h || 1, 2);
  // People work, learn and stand guard around these.
  for (const { x, y, w, h } of [...city.officials, ...gateRecords(city)]) mark(x, y, w || 1, h || 1, 3);
  for (const { x, y, w, h } of legionSlots(city)) mark(x, y, w, h, 1);
  const backyards = city.officials.filter(({ kind }) => kind === 'workshop').map((workshop) => backyardOf(workshop));
  for (const { x, y, w, h } of [...worksOf(city), ...backyards]) mark(x, y, w, h, 0);
  for (const { x, y, r } of clearingsOf(ctx)) mark(x - r, y - r, 2 * r + 1, 2 * r + 1, 0);
  const pos = me?.pet?.pos;
  if (pos && !pos.inside && Number.isFinite(pos.x) && Number.isFinite(pos.y))
    mark(Math.floor(pos.x!) - 2, Math.floor(pos.y!) - 2, 5, 5, 0);
  for (const { x, y } of city.stalls) mark(x, y, 1, 1, 1);
  for (const { x, y, kind } of city.nodes) mark(x, y, 1, 1, kind.includes('ranch') ? 3 : 1);
}

function nearRoad(build: Land, x: number, y: number): boolean {
  for (let dy = -1; dy <= 1; dy++)
    for (let dx = -1; dx <= 1; dx++) if (build.tileAt(x + dx, y + dy) === 'R') return true;
  return false;
}

function inBareRegion(build: Land, x: number, y: number): boolean {
  return build.city.regions.some(({ id, x0, y0, x1, y1 }) => {
    const holds = (p: number, from: unknown, to: unknown) => p >= finite(from, 1e9) && p <= finite(to, -1);
    return id === BARE_REGION && holds(x, x0, x1) && holds(y, y0, y1);
  });
}

/** The tree that a draw from 0 to 1 stands for; forests have more broad-leaved ones than gardens. */
function tree(q: number, palms: number, broad: number): PlantKind {
  if (q < palms) return 'palm';
  if (q < broad) return 'broad';
  return q < 0.88 ? 'banana' : 'bamboo';
}

/** What the tile grows, and how large; nothing for most tiles. */
function growth(build: Land, x: number, y: number, t: string): [PlantKind, number] | null {
  const { quality } = build;
  const [low, high] = [quality === 'low', quality === 'high'];
  const hv = tileHash(x, y, 0);
  const q = tileHash(x, y, 1);
  if (t === 'c') return hv < (low ? 0.025 : 0.07) ? ['palm', 1.1] : null;
  if (t === 'F') {
    const patch = forestPatch(x, y);
    if (patch === 0) return hv < (low ? 0.08 : high ? 0.32 : 0.15) ? [tree(q, 0.3, 0.75), 1] : null;
    if (patch !== 1) return null;
    if (hv < 0.05) return ['bush', 1];
    if (hv < 0.09) return ['flowers', 1];
    return hv < 0.3 && SIDES.some(([dx, dy]) => forestPatch(x + dx, y + dy) === 3) ? ['bush', 0.6] : null;
  }
  const farmed = farmTree(build.city, x, y, t, low);
  if (farmed) return farmed;
  if (t !== 'g' || low) return null;
  const wet = SIDES.some(([dx, dy]) => 'ws'.includes(build.tileAt(x + dx, y + dy)));
  if (hv < (wet ? (high ? 0.22 : 0.12) : 0.03)) return [tree(q, 0.35, 0.7), wet ? 0.8 + 0.5 * q : 1];
  return high && hv < (wet ? 0.26 : 0.034) ? ['bush', 1] : null;
}

/** The plant on a tile, if one grows there. */
function sprout(land: Land, x: number, y: number, t: string): [PlantKind, Plant] | null {
  const found = growth(land, x, y, t);
  if (!found) return null;
  const [kind, factor] = found;
  if (land.keepOff.has(keyOf(x, y)) || inBareRegion(land, x, y)) return null;
  if (kind !== 'bush' && kind !== 'flowers' && nearRoad(land, x, y)) return null;
  const spot: Plant = {
    x: x + 0.5 + 0.6 * (tileHash(x, y, 2) - 0.5),
    z: y + 0.5 + 0.6 * (tileHash(x, y, 3) - 0.5),
    s: (0.7 + 0.7 * tileHash(x, y, 4)) * factor,
    r: 6.28 * tileHash(x, y, 5),
  };
  return [kind, spot];
}

/** The trees of a chunk, for whoever draws them in another way. */
export function* treesOn(land: Land): Generator<void, [PlantKind, Plant][]> {
  const trees: [PlantKind, Plant][] = [];
  markKeepOff(land);
  for (let y = land.y0; y < land.y1; y++) {
    for (let x = land.x0; x < land.x1; x++) {
      const found = sprout(land, x, y, land.tileAt(x, y));
      if (found && found[0] !== 'bush' && found[0] !== 'flowers') trees.push(found);
    }
    if (y % 8 === 7) yield;
  }
  return trees;
}

/** Outside the map nothing can be tapped. */
const isReached = ({ city }: ChunkBuild, x: number, y: number) => rawTile(city, x, y) !== ' ';

function plant(build: ChunkBuild, grown: Grown, x: number, y: number, t: string): void {
  const found = sprout(build, x, y, t);
  if (!found) return;
  const [kind, spot] = found;
  add(grown, kind, spot);
  if (kind === 'flowers' || !isReached(build, x, y)) return;
  const small = kind === 'bush';
  build.chunk.deco.push({
    x: spot.x,
    z: spot.z,
    k: FRUIT.has(kind) ? 'fruit' : 'tree',
    r: (small ? 0.5 : 0.6) * spot.s,
    h: (small ? 0.9 : 3) * spot.s,
    plant: spot.s,
  });
}

function add(grown: Grown, kind: PlantKind, spot: Plant): void {
  const known = grown.get(kind);
  if (known) known.push(spot);
  else grown.set(kind, [spot]);
}

/** Rocks and timber that belong to one kind of tile. */
function stones(build: ChunkBuild, x: number, y: number, t: string): void {
  const { pieces, ctx } = build;
  if (t === 'm') {
    // Outside the map the hills hide them: without those, rows of crags would reach to the horizon.
    if (!isReached(build, x, y)) return;
    // Low and broad: the crags at the foot of the hills that rise behind them.
    const h = 0.7 + ((31 * x + 17 * y) % 9) / 6;
    pieces.place(peak(), ctx.palette.tile.m!, [x + 0.5, h / 2, y + 0.5], [2.4, h, 2.4], (5 * x + 3 * y) % 6);
  } else if (t === 'r' && tileHash(x, y, 8) < 0.55) {
    const s = 0.35 + 0.5 * tileHash(x, y, 9);
    pieces.place(solid(12), 0x5e5a50, [x + 0.5, -0.1, y + 0.5], [s, 0.7 * s, s], (7 * x + y) % 6);
  } else if (t === 'q' && tileHash(x, y, 10) < 0.5) {
    const s = 0.5 + 0.7 * tileHash(x, y, 11);
    const at = [
      x + 0.5 + 0.4 * (tileHash(x, y, 12) - 0.5),
      0.3 * s,
      y + 0.5 + 0.4 * (tileHash(x, y, 13) - 0.5),
    ] as const;
    pieces.place(solid(12), 0x7d7464, at, [1.3 * s, 0.8 * s, 1.1 * s], (5 * x + 3 * y) % 6);
    if (isReached(build, x, y)) build.chunk.deco.push({ x: x + 0.5, z: y + 0.5, k: 'rock', r: 1.2 * s, h: 0.8 * s });
  } else if (t === 'p' && (x + y) % 2 === 0) {
    pieces.place(box(), 0x5a4026, [x + 0.15, -0.2, y + 0.15], [0.14, 0.7, 0.14]);
  }
}

/** Mooring bollards on the berths of a prepared harbour; cargo berths have a yellow ring. */
function bollards({ pieces, city, x0, y0, x1, y1 }: ChunkBuild): void {
  for (const entry of list(record<PortRecord>(city.sea?.port).berths)) {
    const { x, y, kind } = record<PortBerth>(entry);
    if (typeof x !== 'number' || typeof y !== 'number' || x < x0 || x >= x1 || y < y0 || y >= y1) continue;
    const cargo = kind === 'cargo';
    const b = cargo ? 0.32 : 0.2;
    pieces.place(cylinder(8), 0x3a3a3a, [x + 0.5, 0.45, y + 0.5], [b, 0.7, b]);
    if (cargo) pieces.place(cylinder(8), 0xe8c040, [x + 0.5, 0.62, y + 0.5], [0.4, 0.06, 0.4]);
  }
}

/** Warm spots of sunlight on the forest floor. */
function dapples(build: ChunkBuild): void {
  const { quality, x0, y0, x1, y1 } = build;
  if (quality === 'low') return;
  const share = quality === 'high' ? 0.14 : 0.08;
  const spots: Plant[] = [];
  for (let y = y0; y < y1; y++)
    for (let x = x0; x < x1; x++) {
      if (build.tileAt(x, y) !== 'F' || tileHash(x, y, 7) >= share) continue;
      if (forestPatch(x, y) !== 0 || build.keepOff.has(keyOf(x, y))) continue;
      spots.push({
        x: x + 0.5 + 0.8 * (tileHash(x, y, 8) - 0.5),
        z: y + 0.5 + 0.8 * (tileHash(x, y, 9) - 0.5),
        s: 0.9 + 1.3 * tileHash(x, y, 10),
        r: 6.28 * tileHash(x, y, 11),
      });
    }
  const mesh = build.ctx.layers.vegetation.dapples(spots);
  if (mesh) build.group.add(mesh);
}

export function* buildNature(build: ChunkBuild): Generator<void, void> {
  const { x0, y0, x1, y1 } = build;
  const grown: Grown = new Map();
  for (let y = y0; y < y1; y++) {
    for (let x = x0; x < x1; x++) {
      const t = build.tileAt(x, y);
      if (t === ' ') continue;
      edges(build, x, y, t);
      plant(build, grown, x, y, t);
      stones(build, x, y, t);
    }
    if (y % 4 === 3) yield;
  }
  bollards(build);
  const { vegetation } = build.ctx.layers;
  for (const kind of Object.keys(vegetation.geos) as PlantKind[]) vegetation.plant(build, kind, grown.get(kind) ?? []);
  yield;
  dapples(build);
}
