/** The city from afar: on the ground of each chunk a handful of blocks, with the names of its buildings. */

import { Group, Mesh, type Object3D, Sprite } from 'three';
import { farRoof } from '../../../art/buildings/officials/kit.ts';
import { clump, star } from '../../../art/env/leaves.ts';
import { chunkLights } from '../../../art/env/night-lights.ts';
import type { PlantKind } from '../../../art/env/plants.ts';
import type { Plant } from '../../../art/env/vegetation.ts';
import { styleOf } from '../../../art/env/yards/style.ts';
import { disposeTree } from '../../../core/dispose.ts';
import { JobQueue } from '../../../core/frame.ts';
import { placeRects, type Rect, screenRect } from '../../../core/label.ts';
import { approach, clamp, type Point } from '../../../core/motion.ts';
import { finite, isRecord, record } from '../../../core/outside.ts';
import { Pieces } from '../../../core/pieces.ts';
import { box, peak, pyramid } from '../../../core/shapes.ts';
import { type IsOpen, SIDE, slopes } from '../../../layers/dress/roads/ridges.ts';
import { tag } from '../../../model/chunk-site.ts';
import { idOf, signed } from '../../../model/pick-tile.ts';
import type { OfficialBuilding, Plot, Stall } from '../../../model/types.ts';
import { localName } from '../../../services/text/text.ts';
import { buildGround, edges } from '../chunks/ground.ts';
import { labelSprite } from '../chunks/label-sprite.ts';
import { type Land, treesOn } from '../chunks/nature.ts';
import { stallColor } from '../chunks/stalls.ts';
import { chunkKey, isBuildable, missingNeighbours, onMap, versionOf } from '../chunks/versions.ts';
import type { CityContext } from '../context.ts';
import { tagRects } from '../pets/tags.ts';
import { CH, groundHeight } from '../settings.ts';
import { landReader } from '../tiles.ts';

/** Greens by kind, and how wide and tall a crown of size 1 is; what is left out has leaves like a palm's. */
const CROWNS: Readonly<Partial<Record<PlantKind, readonly [greens: readonly number[], wide: number, tall: number]>>> = {
  broad: [[0x5c9a3c, 0x66a240, 0x54903a], 1.8, 1.9],
  durian: [[0x6a9a3e], 1.7, 1.9],
  mango: [[0x74a23c], 1.7, 1.9],
  bamboo: [[0x92a84c, 0x84a046], 1, 2.6],
};
const PALMS = [0x6fa83e, 0x5c9636, 0x7fb548];
/** Open grounds, besides large markets: they have a name but no house. */
const SQUARES = new Set(['festival_square', 'parade_ground', 'plaza', 'square']);
/** Height of a name plate, in tiles, and its letters in pixels of the plate's 64. */
const PLATE = 1.25;
const PLATE_FONT = 42;
/** From this distance on plates grow with it, so that a phone's user can read them, up to twice their size. */
const PLATE_FROM = 45;
/** One that shows gives way only where others cover more of it than this share of its sides. */
const PATIENT = 0.12;
/** So far from the middle of the picture, which reaches from −1 to 1, plates may reach. */
const EDGE = 0.98;
/** Within so many frames one whose place has left the picture fades. */
const LEAVING = 30;
/** Milliseconds a frame for chunks that are not there yet, and for those that have changed. */
const HURRY_MS = 16;
const BUDGET_MS = 4;
/** Outside the map the window reaches so many chunks to each side, on every tier. */
const WIDE = 3;
/** Chunks kept beyond the window, for when the camera returns. */
const SPARE = 8;

interface Block {
  x0: number;
  z0: number;
  x1: number;
  z1: number;
}

/** A dark door on the side that the door tile or the facing points to. */
function door(pieces: Pieces, { x0, z0, x1, z1 }: Block, tile: unknown, facing: unknown): void {
  const sideways = facing === 'east' || facing === 'west';
  const given = record<Point>(tile);
  const ax = finite(given.x, Number.NaN);
  const az = finite(given.y, Number.NaN);
  const known = Number.isFinite(ax) && Number.isFinite(az);
  const x = clamp(known ? ax + 0.5 : (x0 + x1) / 2, x0, x1);
  const z = clamp(known ? az + 0.5 : sideways ? (z0 + z1) / 2 : facing === 'north' ? z0 : z1, z0, z1);
  if ((z === z0 || z === z1) && !sideways) {
    pieces.place(box(), 0x4a2f1c, [x, 0.55, z + (z === z1 ? 0.04 : -0.04)], [0.9, 1.1, 0.1]);
    return;
  }
  const side = facing === 'east' ? x1 : facing === 'west' ? x0 : x;
  pieces.place(box(), 0x4a2f1c, [side + (side === x1 ? 0.04 : -0.04), 0.55, z], [0.1, 1.1, 0.9]);
}

function official(ctx: CityContext, pieces: Pieces, record: OfficialBuilding): void {
  const { x, y, w, h, kind } = record;
  const [cx, cz] = [x + w / 2, y + h / 2];
  const open = SQUARES.has(kind) || (kind === 'market' && w * h > 60);
  if (kind === 'pagoda') {
    const d = 0.8 * Math.min(w, h);
    pieces.place(peak(), ctx.palette.white, [cx, 2.5, cz], [d, 5, d]);
  } else if (!open) {
    const inset = w >= 3 && h >= 3 ? 0.5 : 0.1;
    const [bw, bd] = [w - 2 * inset, h - 2 * inset];
    const wall = clamp(0.9 + 0.8 * finite(record.floors, 1), 1.2, 4.5);
    pieces.place(box(), ctx.palette.white, [cx, wall / 2, cz], [bw, wall, bd]);
    const high = Math.min(2.6, 0.32 * Math.min(bw, bd));
    const [eaves, ridge] = farRoof(kind);
    pieces.place(pyramid(), eaves, [cx, wall + high / 2, cz], [0.98 * bw, high, 0.98 * bd]);
    // The upper part of the same roof, a little wider, so that the two never fight for a pixel.
    const [top, k] = [0.62 * high, 0.65];
    if (ridge !== eaves) pieces.place(pyramid(), ridge, [cx, wall + high - top / 2, cz], [k * bw, top, k * bd]);
    const block = { x0: x + inset, z0: y + inset, x1: x + w - inset, z1: y + h - inset };
    if (bw >= 1.5 && bd >= 1.5) door(pieces, block, record.door, record.facing);
  }
  const name = localName(record.name);
  if (name === '' || w * h < 4) return;
  const plate = labelSprite(name, name.length > 4 ? 3 : 2, PLATE_FONT);
  plate.scale.multiplyScalar(PLATE);
  plate.userData.area = w * h;
  tag(plate, { sign: signed('official', idOf(record), { x: cx, z: cz }) });
  // Over the lights of the streets, which would wash out its letters.
  plate.renderOrder = 4;
  const at = open && isRecord<Point>(record.door) ? record.door : null;
  plate.position.set(at ? finite(at.x, cx) + 0.5 : cx, open ? 2.5 : 6.5, at ? finite(at.y, cz) + 0.5 : cz);
  pieces.attach(plate);
}

function plot(pieces: Pieces, record: Plot): void {
  const level = finite(record.building?.level, 0);
  const rising = record.building?.state === 'building';
  if (level < 1 && !rising) return;
  const { x, y, w = 4, h = 4 } = record;
  const s = Math.min(w, h) * Math.min(0.9, 0.5 + 0.1 * Math.max(level, 1));
  const [cx, cz] = [x + w / 2, y + h / 2];
  if (level < 1) {
    pieces.place(box(), 0xb89a6a, [cx, 0.4, cz], [s, 0.8, s]);
    return;
  }
  const wall = 0.8 + 0.45 * level;
  const style = styleOf(record, level);
  pieces.place(box(), style.wall3, [cx, wall / 2, cz], [s, wall, s]);
  pieces.place(pyramid(), style.roof, [cx, wall + 0.175 * s, cz], [0.98 * s, 0.35 * s, 0.98 * s]);
  const block = { x0: cx - s / 2, z0: cz - s / 2, x1: cx + s / 2, z1: cz + s / 2 };
  door(pieces, block, record.door, record.facing);
}

function stall(pieces: Pieces, record: Stall): void {
  const { x, y } = record;
  pieces.place(box(), 0x8a5a36, [x + 0.5, 0.3, y + 0.5], [0.7, 0.6, 0.5]);
  pieces.place(box(), stallColor(record, 0xd9c39a), [x + 0.5, 0.95, y + 0.5], [0.86, 0.12, 0.8]);
}

/** Hills as one sees them from near. What has not arrived counts as more of them. */
function hills(tileAt: Land['tileAt'], pieces: Pieces, x0: number, y0: number): void {
  const isOpen: IsOpen = (x, y) => ' m'.includes(tileAt(x, y));
  const hasHills = (bx: number, by: number) => {
    for (let y = by; y < by + SIDE; y++) for (let x = bx; x < bx + SIDE; x++) if (tileAt(x, y) === 'm') return true;
    return false;
  };
  for (let y = y0; y < y0 + CH; y += SIDE)
    for (let x = x0; x < x0 + CH; x += SIDE)
      if (hasHills(x, y))
        for (const row of slopes(isOpen, x, y))
          for (const { facets } of row) for (const [corners, rock] of facets) pieces.polygon(corners, rock);
}

/** Where the ground steps down to water one would see the country below the town. */
function banks({ x0, y0, x1, y1, tileAt }: Omit<Land, 'keepOff'>, pieces: Pieces): void {
  for (let y = y0; y < y1; y++)
    for (let x = x0; x < x1; x++) {
      const t = tileAt(x, y);
      if (groundHeight(t) < 0) edges({ pieces, tileAt }, x, y, t);
    }
}

/** Crowns alone: from above nobody sees what they stand on. */
function tree(pieces: Pieces, kind: PlantKind, { x, z, s, r }: Plant): void {
  const pick = (greens: readonly number[]) => greens[Math.floor(100 * r) % greens.length]!;
  const crown = CROWNS[kind];
  if (!crown) {
    const reach = (kind === 'banana' ? 0.9 : 1.3) * s;
    pieces.place(star(), pick(PALMS), [x, (kind === 'banana' ? 1.2 : 2.6) * s, z], reach, r);
    return;
  }
  const [greens, wide, tall] = crown;
  pieces.place(clump(false), pick(greens), [x, 0.55 * tall * s, z], [wide * s, tall * s, wide * s], r);
}

/**
 * Builds a chunk as seen from afar, a job in small portions; `pieces` is scratch. The ground is that of the town from
 * near, with its patterns and its lamplight.
 */
export function* buildLite(ctx: CityContext, cx: number, cy: number, pieces = new Pieces()): Generator<void, Group> {
  const { city } = ctx.data;
  const version = lookOf(ctx, cx, cy);
  const [x0, y0] = [cx * CH, cy * CH];
  const [x1, y1] = [Math.min(city.width, x0 + CH), Math.min(city.height, y0 + CH)];
  const inside = ({ x, y }: { x: number; y: number }) => x >= x0 && x < x1 && y >= y0 && y < y1;
  const site = { ctx, city, quality: ctx.quality, tileAt: ctx.tileAt, x0, y0, x1, y1 };
  const land = { ...site, x1: x0 + CH, y1: y0 + CH, tileAt: landReader(city, ctx.tileAt) };
  const isTown = onMap(city, cx, cy);
  const group = new Group();
  yield* buildGround({ ...land, group });
  pieces.clear();
  hills(land.tileAt, pieces, x0, y0);
  yield;
  banks(land, pieces);
  yield;
  for (const [kind, plant] of yield* treesOn({ ...land, keepOff: new Set() })) tree(pieces, kind, plant);
  yield;
  for (const entry of city.officials) if (entry.kind !== 'gate' && inside(entry)) official(ctx, pieces, entry);
  for (const entry of city.plots) if (inside(entry)) plot(pieces, entry);
  for (const entry of city.stalls) if (inside(entry)) stall(pieces, entry);
  for (const { x, y, kind } of city.teleports.filter(inside))
    pieces.place(box(), kind === 'main' ? 0xe8c25a : 0x8fd0e8, [x + 0.5, 0.05, y + 0.5], [1.6, 0.06, 1.6]);
  yield;
  const blocks = yield* pieces.assemble();
  for (const block of [...blocks.children]) group.add(block);
  const walls = isTown && ctx.layers.walls.buildLite(city, ctx.tileAt, x0, y0, x1, y1);
  if (walls) group.add(walls);
  yield;
  const lit = { ...land, tileAt: ctx.tileAt };
  ctx.layers.env.shine(group, chunkLights(lit).lights, lit);
  for (const child of group.children) if (child instanceof Mesh) tag(child, { noPick: true });
  group.userData.version = version;
  // Gates and wall ends at the edge look different once the neighbour is there.
  group.userData.missing = walls ? missingNeighbours(city, cx, cy) : 0;
  return group;
}

/** Another town's chunks may have come as often as this one's. From above nobody sees a few trees return. */
function lookOf({ data: { city }, fallow }: CityContext, cx: number, cy: number): string {
  const key = chunkKey(cx, cy);
  return `${city.iso3} ${versionOf(city, key)} ${fallow.get(key) ?? 0}`;
}

function upToDate(ctx: CityContext, { userData }: Group, cx: number, cy: number): boolean {
  const { city } = ctx.data;
  if (userData.version !== lookOf(ctx, cx, cy)) return false;
  const missing = Number(userData.missing);
  return missing === 0 || (missing & ~missingNeighbours(city, cx, cy)) === 0;
}

/** Hands what stands in some of the simple chunks to the town's common buffers. */
export function showSimple(ctx: CityContext, groups: readonly Group[]): void {
  let listed = 0;
  const isListed = (child: Object3D) => !(child instanceof Mesh) || child === ctx.far[listed++];
  if (groups.every(({ children }) => children.every(isListed)) && listed === ctx.far.length) return;
  ctx.far = groups.flatMap(({ children }) => children.filter((child) => child instanceof Mesh));
}

/** Half a name says nothing: a plate stays whole at the picture's edge. Says whether its place is still in the picture. */
function keepWhole({ center }: Sprite, rect: Rect): boolean {
  const { width, height } = rect;
  const [x, y] = [rect.x + center.x * width, rect.y + center.y * height];
  const [side, end] = [Math.max(0, EDGE - width / 2), EDGE - height / 2];
  rect.x = clamp(x, -side, side) - width / 2;
  rect.y = clamp(y, -end, end) - height / 2;
  center.set((x - rect.x) / width, (y - rect.y) / height);
  return Math.max(Math.abs(x), Math.abs(y)) < 1;
}

interface LiteChunks {
  update(x: number, z: number, tooFar: boolean, dt?: number): void;
  dispose(): void;
}

export function createLite(ctx: CityContext): LiteChunks {
  const { lite } = ctx;
  // One chunk is built at a time, so all share the buffers that they are written into.
  const scratch = new Pieces();
  const queue = new JobQueue();

  function* build(cx: number, cy: number): Generator<void, void> {
    const next = yield* buildLite(ctx, cx, cy, scratch);
    const key = chunkKey(cx, cy);
    drop(key);
    lite.set(key, next);
    ctx.scene.add(next);
  }

  const list = () =>
    showSimple(
      ctx,
      [...lite.values()].filter(({ visible }) => visible),
    );

  /** As large as can be read. Those that would cover the pet's name or a larger building's are left out. */
  function showPlates(dt: number): void {
    const fade = (plate: Sprite, goal: number) => {
      plate.material.opacity += (goal - plate.material.opacity) * approach(6, dt);
      plate.visible = plate.material.opacity > 0.02;
    };
    const height = PLATE * clamp(ctx.cam.dist / PLATE_FROM, 1, 2);
    const plates = [...lite.values()]
      .flatMap((group) => (group.visible ? group.children : []))
      .filter((child) => child instanceof Sprite)
      .sort((a, b) => b.userData.area - a.userData.area);
    const seen = plates.flatMap((plate) => {
      const { scale, material } = plate;
      if (scale.y !== height) scale.set((scale.x / scale.y) * height, height, 1);
      const rect = screenRect(plate, ctx.camera);
      if (!rect) return [];
      if (!keepWhole(plate, rect)) {
        // One that has not been in the picture of late would flash up at its edge.
        if (!(ctx.tick - plate.userData.seenAt < LEAVING)) material.opacity = 0;
        fade(plate, 0);
        return [];
      }
      plate.userData.seenAt = ctx.tick;
      const less = material.opacity > 0.5 ? PATIENT : 0;
      const { x, y, width: w, height: h } = rect;
      return [{ plate, x: x + (less * w) / 2, y: y + (less * h) / 2, width: (1 - less) * w, height: (1 - less) * h }];
    });
    const names = tagRects(ctx);
    const places = placeRects([...names, ...seen]).slice(names.length);
    for (const [i, { plate }] of seen.entries()) fade(plate, places[i] ? 1 : 0);
  }

  function drop(key: string): void {
    const group = lite.get(key);
    if (!group) return;
    ctx.layers.env.release(group);
    disposeTree(group);
    lite.delete(key);
  }

  return {
    update(x, z, tooFar, dt = Number.POSITIVE_INFINITY) {
      if (tooFar) {
        for (const group of lite.values()) group.visible = false;
        list();
        return;
      }
      const { city } = ctx.data;
      const r = ctx.tier.overviewRadius;
      // Who sees a small map whole sees much of the land around it, too.
      const wide = Math.max(r, WIDE);
      const [tx, ty] = [Math.floor(x / CH), Math.floor(z / CH)];
      const wanted = new Set<string>();
      let bare = false;
      queue.keepRunning();
      for (let cy = ty - wide; cy <= ty + wide; cy++)
        for (let cx = tx - wide; cx <= tx + wide; cx++) {
          if (onMap(city, cx, cy) && Math.max(Math.abs(cx - tx), Math.abs(cy - ty)) > r) continue;
          if (!isBuildable(city, cx, cy)) continue;
          const key = chunkKey(cx, cy);
          wanted.add(key);
          const old = lite.get(key);
          if (old && upToDate(ctx, old, cx, cy)) continue;
          bare ||= !old;
          queue.add(key, Math.hypot((cx + 0.5) * CH - x, (cy + 0.5) * CH - z), () => build(cx, cy));
        }
      queue.run(bare ? HURRY_MS : BUDGET_MS);
      const most = Math.max((2 * r + 1) ** 2, wanted.size) + SPARE;
      for (const [key, group] of [...lite]) {
        group.visible = wanted.has(key);
        if (!group.visible && lite.size > most) drop(key);
      }
      list();
      showPlates(dt);
    },
    dispose() {
      queue.clear();
      for (const key of [...lite.keys()]) drop(key);
    },
  };
}
