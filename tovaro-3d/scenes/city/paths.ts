/** Where pets can walk: tiles that block, the thick walls, and move paths that would cross one. */

import { underFace } from '../../art/env/outdoor/quarries.ts';
import type { Streets } from '../../art/env/standing.ts';
import { Kept } from '../../core/kept.ts';
import { clamp, type Point } from '../../core/motion.ts';
import { lookup } from '../../core/outside.ts';
import { pastThings } from '../../layers/live/marches/bypass.ts';
import { centerOnRoads, type Pair } from '../../layers/live/marches/roads.ts';
import { BLOCKED } from '../../model/tiles.ts';
import type { CityModel, MeRecord, PetTask } from '../../model/types.ts';
import type { CityContext } from './context.ts';
import { rawTile } from './tiles.ts';

const BLOCK_NAMES = new Set(['wall', 'water', 'sea', 'mountain']);
/** How far walkers keep from a wall that is thicker than its tile. */
const WALL_GAP = 0.32;

/** Whether a tile can be walked on; tiles not yet received can. */
export function walkableAt(ctx: CityContext, x: number, y: number): boolean {
  const { city } = ctx.data;
  if (x < 0 || y < 0 || x >= city.width || y >= city.height) return false;
  if (ctx.layers.env.dug(city, x, y) > 0 || underFace(city, x, y)) return false;
  const tile = rawTile(city, x, y);
  if (tile === ' ') return true;
  const name = city.legend && lookup(city.legend, tile, undefined);
  return name === undefined ? !BLOCKED.includes(tile) : !BLOCK_NAMES.has(name);
}

function wallOffset(city: CityModel, x: number, y: number, dx: number, dy: number): number {
  const wall = (tx: number, ty: number) => (rawTile(city, tx, ty) === 'W' ? WALL_GAP : 0);
  return wall(x - dx, y - dy) - wall(x + dx, y + dy);
}

/** Moves a position off the wall it passes, without a step at corners. */
export function wallNudge<P extends Point>(city: CityModel, p: P): P {
  const [x0, y0] = [Math.floor(p.x), Math.floor(p.y)];
  const [fx, fy] = [p.x - x0, p.y - y0];
  let [ox, oy] = [0, 0];
  for (let j = 0; j < 2; j++)
    for (let i = 0; i < 2; i++) {
      const weight = (i ? fx : 1 - fx) * (j ? fy : 1 - fy);
      if (weight === 0) continue;
      ox += weight * wallOffset(city, x0 + i, y0 + j, 1, 0);
      oy += weight * wallOffset(city, x0 + i, y0 + j, 0, 1);
    }
  return ox === 0 && oy === 0 ? p : { ...p, x: p.x + ox, y: p.y + oy };
}

/** Walks whose ground has not come yet are laid again every so many frames. */
const RETRY = 15;

/** How far a pet that walks reaches to each side. */
export const PET = 0.35;

/** The streets as they are now, with all that stands there. */
export const streetsOf = ({ data, tileAt, quality }: CityContext): Streets => ({ city: data.city, tileAt, quality });

/** Each walk on the middle of its roads, or as it is where that is best; null while ground is missing that decides. */
const laid = new WeakMap<PetTask, PetTask | null>();

/** Hosts tell of all pets again and again: each walk is led past what stands there once, and when ground arrives. */
const walks = new Kept<Point[]>(100);

function pastThingsOn(ctx: CityContext, path: readonly Pair[]): Point[] {
  const { iso3, ver } = ctx.data.city;
  return walks.get([iso3, ctx.quality, Object.keys(ver).length, ...path].join(), () => [
    ...pastThings(
      path.map(([x, y]) => ({ x, y })),
      PET,
      streetsOf(ctx),
    ),
  ]);
}

/**
 * A pet's task with its path on the middle of the roads, past whatever stands there: the server's run along kerbs and
 * the sides of gates, and it knows of no lamps.
 */
export function onRoads(ctx: CityContext, task: PetTask | null | undefined): PetTask | null | undefined {
  if (task?.kind !== 'move' || !task.path) return task;
  const known = laid.get(task);
  if (known || (known === null && ctx.tick % RETRY > 0)) return known ?? task;
  const pairs = task.path.map(({ x, y }) => [x, y] as const);
  const moved = centerOnRoads(pairs, (x, y) => rawTile(ctx.data.city, x, y));
  const path = moved && pastThingsOn(ctx, moved);
  const next = path && { ...task, path };
  laid.set(task, next);
  return next ?? task;
}

/** The part of a segment, as shares of its length, that lies over the map; null when none does. */
function clipToMap(city: CityModel, a: Point, b: Point): [number, number] | null {
  let [from, to] = [0, 1];
  for (const [p, d, size] of [
    [a.x, b.x - a.x, city.width],
    [a.y, b.y - a.y, city.height],
  ] as const) {
    if (d === 0) {
      if (p < -1 || p > size) return null;
      continue;
    }
    const [t0, t1] = [(-1 - p) / d, (size - p) / d];
    from = Math.max(from, Math.min(t0, t1));
    to = Math.min(to, Math.max(t0, t1));
  }
  return from <= to ? [from, to] : null;
}

/** Reports an own move path that crosses a wall, once per task. */
export function createPathCheck(ctx: CityContext): (me: MeRecord | null) => void {
  let seen = '';
  return (me) => {
    const task = me?.pet?.task;
    const path = task?.path;
    if (task?.kind !== 'move' || !Array.isArray(path) || path.length < 2) return;
    const id = task.id ?? '';
    const key = `${id}:${path.length}`;
    if (key === seen) return;
    seen = key;
    const { city } = ctx.data;
    for (let i = 1; i < path.length; i++) {
      const [a, b] = [path[i - 1]!, path[i]!];
      const gap = Math.max(Math.abs(b.x - a.x), Math.abs(b.y - a.y));
      const n = Math.ceil(2 * gap);
      // A point far outside the map must not cost a step for each tile of the way there.
      const part = Number.isSafeInteger(n) ? clipToMap(city, a, b) : null;
      if (!part) continue;
      const last = clamp(Math.ceil(part[1] * n), 0, n - 1);
      for (let j = Math.max(1, Math.floor(part[0] * n)); j <= last; j++) {
        const x = Math.floor(a.x + ((b.x - a.x) * j) / n + 0.5);
        const y = Math.floor(a.y + ((b.y - a.y) * j) / n + 0.5);
        if (!'W#'.includes(rawTile(city, x, y))) continue;
        ctx.opts.onError?.(`PATH_CROSSES_WALL:${id}:${a.x},${a.y}->${b.x},${b.y}@${x},${y}:gap${gap}`);
        return;
      }
    }
  };
}
