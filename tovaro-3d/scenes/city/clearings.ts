/** Places where nothing may grow: their chunks are built again when one appears, and later when it has gone. */

import type { Clearing } from '../../layers/live/api.ts';
import { chunksOver } from '../../model/chunks.ts';
import type { CityModel } from '../../model/types.ts';
import { chunkKey, onMap, outsideKey } from './chunks/versions.ts';
import type { CityContext } from './context.ts';
import { liveOf } from './live.ts';
import { CH } from './settings.ts';

/** Where something else than buildings needs room: wild points, camps, what the harbour has built. */
export const clearingsOf = (ctx: CityContext): Clearing[] => liveOf(ctx).flatMap((layer) => layer.clearings?.() ?? []);

/** No land is built farther from the map, in chunks: a broken server may name places without end. */
const AROUND = 8;

type Corners = [left: number, top: number, right: number, bottom: number];

/** The town's chunks that have something of a clearing, on the map and around it. */
function* chunksWith(
  { x, y, r }: Clearing,
  { width, height }: CityModel,
): Generator<readonly [cx: number, cy: number]> {
  const [left, top, right, bottom] = [x - r, y - r, x + r, y + r].map((at) => Math.floor(at / CH)) as Corners;
  const last = { x: Math.min(right, width / CH + AROUND), y: Math.min(bottom, height / CH + AROUND) };
  for (let cy = Math.max(top, -AROUND); cy <= last.y; cy++)
    for (let cx = Math.max(left, -AROUND); cx <= last.x; cx++) yield [cx, cy];
}

/** Raises the version of every chunk that has something of these clearings. */
function renewChunks({ data: { city } }: CityContext, clearings: readonly Clearing[]): void {
  const keys = new Set<string>();
  for (const clearing of clearings) {
    const { x, y, r } = clearing;
    const { x0, y0, x1, y1 } = chunksOver(city, { x0: x - r, y0: y - r, x1: x + r, y1: y + r });
    for (let cy = y0; cy <= y1; cy++) for (let cx = x0; cx <= x1; cx++) keys.add(`${cx},${cy}`);
    // Trees around the map make way, too.
    for (const [cx, cy] of chunksWith(clearing, city)) if (!onMap(city, cx, cy)) keys.add(outsideKey(cx, cy));
  }
  for (const key of keys) city.ver[key] = (city.ver[key] ?? 0) + 1;
}

/** Lets the land grow over again. Nobody should see trees spring up, so its chunks wait until they are far or out of sight. */
function giveUp({ data: { city }, fallow }: CityContext, clearings: readonly Clearing[]): void {
  const keys = new Set<string>();
  for (const clearing of clearings) for (const [cx, cy] of chunksWith(clearing, city)) keys.add(chunkKey(cx, cy));
  for (const key of keys) fallow.set(key, (fallow.get(key) ?? 0) + 1);
}

const keyOf = ({ x, y }: Clearing) => `${x},${y}`;

/** Those that reach farther than all that the others have at the same place. */
function without(some: readonly Clearing[], others: readonly Clearing[]): Clearing[] {
  const reach = new Map<string, number>();
  const reachAt = (one: Clearing) => reach.get(keyOf(one)) ?? Number.NEGATIVE_INFINITY;
  for (const one of others) reach.set(keyOf(one), Math.max(one.r, reachAt(one)));
  return some.filter((one) => one.r > reachAt(one));
}

/** Tells a layer something new, clears the ground for what it brings, and gives up what has gone. */
export function settle(ctx: CityContext, layer: { clearings(): Clearing[] }, tell: () => void): void {
  const before = layer.clearings();
  tell();
  const after = layer.clearings();
  renewChunks(ctx, without(after, before));
  giveUp(ctx, without(before, after));
}
