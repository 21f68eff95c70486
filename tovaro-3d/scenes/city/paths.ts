/** Where pets can walk: tiles that block, the thick walls, and move paths that would cross one. */

import type { Standing } from '../../art/env/gatherings.ts';
import { underFace } from '../../art/env/outdoor/quarries.ts';
import { groundOf, type Streets } from '../../art/env/standing.ts';
import { Kept } from '../../core/kept.ts';
import { clamp, type Point } from '../../core/motion.ts';
import { pastThings } from '../../layers/live/marches/bypass.ts';
import { centerOnRoads, type Pair } from '../../layers/live/marches/roads.ts';
import { stampOf } from '../../model/chunks.ts';
import { posAtSmooth } from '../../model/pets.ts';
import { BLOCKED } from '../../model/tiles.ts';
import type { CityModel, MeRecord, PetTask } from '../../model/types.ts';
import type { CityContext } from './context.ts';
import { rawTile } from './tiles.ts';

/** How far walkers keep from a wall that is thicker than its tile. */
const WALL_GAP = 0.32;

/** Whether a tile can be walked on; tiles not yet received can. */
export function walkableAt(ctx: CityContext, x: number, y: number): boolean {
  const { city } = ctx.data;
  if (x < 0 || y < 0 || x >= city.width || y >= city.height) return false;
  if (ctx.layers.env.dug(city, x, y) > 0 || underFace(city, x, y)) return false;
  return !BLOCKED.includes(rawTile(city, x, y));
}

const wallAt = (city: CityModel, x: number, y: number): number => (rawTile(city, x, y) === 'W' ? WALL_GAP : 0);

/** Moves a place off the wall it passes, without a step at corners. */
export function keepOffWall(city: CityModel, at: Point): void {
  const x0 = Math.floor(at.x);
  const y0 = Math.floor(at.y);
  let ox = 0;
  let oy = 0;
  for (let y = y0; y < y0 + 2; y++)
    for (let x = x0; x < x0 + 2; x++) {
      const weight = (1 - Math.abs(at.x - x)) * (1 - Math.abs(at.y - y));
      if (weight === 0) continue;
      ox += weight * (wallAt(city, x - 1, y) - wallAt(city, x + 1, y));
      oy += weight * (wallAt(city, x, y - 1) - wallAt(city, x, y + 1));
    }
  at.x += ox;
  at.y += oy;
}

/** The place where one passes who would pass here. */
export function wallNudge<P extends Point>(city: CityModel, p: P): P {
  const at = { ...p };
  keepOffWall(city, at);
  return at;
}

/** How far a pet that walks reaches to each side. */
export const PET = 0.35;

/** The last camps, the yards beside them, and both in one list: whoever keeps it sees by it that something has changed. */
let around: readonly [camps: readonly Standing[], yards: readonly Standing[], all: readonly Standing[]] = [[], [], []];

function standingOf({ mines, dress }: CityContext['layers']): readonly Standing[] {
  const [camps, yards] = [mines.standing(), dress.standing()];
  if (camps !== around[0] || yards !== around[1]) around = [camps, yards, [...camps, ...yards]];
  return around[2];
}

/** The streets as they are now, with all that stands there. */
export const streetsOf = ({ data, tileAt, quality, layers }: CityContext): Streets => ({
  city: data.city,
  tileAt,
  quality,
  camps: standingOf(layers),
});

/** How far beside a walk the ground decides how it is led. */
const BESIDE = 16;

/** Another one with every change of the city, of a chunk around a path, and of what stands in camps there. */
function groundAround({ city, camps = [] }: Streets, path: readonly Pair[]): string {
  let [x0, y0, x1, y1] = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY, 0, 0];
  for (const [x, y] of path) {
    x0 = Math.min(x0, x - BESIDE);
    y0 = Math.min(y0, y - BESIDE);
    x1 = Math.max(x1, x + BESIDE);
    y1 = Math.max(y1, y + BESIDE);
  }
  let ground = stampOf(city, { x0, y0, x1, y1 });
  for (const { x, z } of camps) if (x > x0 && x < x1 && z > y0 && z < y1) ground += `,${x} ${z}`;
  return ground;
}

/**
 * Hosts tell of all pets again and again: each walk is looked for once, and anew when the ground around it changes. As
 * many as may walk at once: with fewer, each would be forgotten by the time its pet is told of again. False while
 * ground is missing that decides.
 */
const ways = new Kept<Point[] | false>(3000);

/** A path on the middle of its roads, or as it is where that is best, past whatever stands there. */
function wayAlong(ctx: CityContext, path: readonly Pair[]): Point[] | false {
  const { city } = ctx.data;
  const streets = streetsOf(ctx);
  return ways.get([city.iso3, ctx.quality, groundAround(streets, path), ...path].join(), () => {
    const moved = centerOnRoads(
      path,
      groundOf(streets, (x, y) => rawTile(city, x, y)),
    );
    return (
      moved !== null && [
        ...pastThings(
          moved.map(([x, y]) => ({ x, y })),
          PET,
          streets,
        ),
      ]
    );
  });
}

/** The walk of a task as it is shown, and what it was looked for in. */
interface Laid {
  city: CityModel;
  camps: readonly Standing[];
  yards: readonly Standing[];
  /** The walk as it leads past all of this; null while the city lacks the ground. */
  next: PetTask | null;
  /** The one that the pet is on, until it is where both lead alike. */
  walk: PetTask | null;
}

const laid = new WeakMap<PetTask, Laid>();

/** Whoever is where two walks part would jump aside. */
function parts(a: PetTask, b: PetTask, now: number): boolean {
  const [p, q] = [posAtSmooth(a, null, now), posAtSmooth(b, null, now)];
  return p !== null && q !== null && Math.hypot(p.x - q.x, p.y - q.y) > 0.3;
}

/**
 * A pet's task with its path on the middle of the roads, past whatever stands there: the server's run along kerbs and
 * the sides of gates, and it knows of no lamps. Yards and camps show only when somebody comes near.
 */
export function onRoads(ctx: CityContext, task: PetTask | null | undefined): PetTask | null | undefined {
  if (task?.kind !== 'move' || !task.path) return task;
  const { city } = ctx.data;
  const camps = ctx.layers.mines.standing();
  const yards = ctx.layers.dress.standing();
  let known = laid.get(task);
  const isDone = known && (known.next ? known.camps === camps && known.yards === yards : known.city === city);
  if (!known || !isDone) {
    const path = wayAlong(
      ctx,
      task.path.map(({ x, y }) => [x, y] as const),
    );
    known = { city, camps, yards, next: path ? { ...task, path } : null, walk: known?.walk ?? null };
    laid.set(task, known);
  }
  const { next, walk } = known;
  if (next && next !== walk && !(walk && parts(walk, next, ctx.now))) known.walk = next;
  return known.walk ?? task;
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
