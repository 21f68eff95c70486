/** Places where nothing may grow: their chunks are built again when a new one appears. */

import type { Clearing } from '../../layers/live/api.ts';
import { chunksOver } from '../../model/chunks.ts';
import { onMap, outsideKey } from './chunks/versions.ts';
import type { CityContext } from './context.ts';
import { liveOf } from './live.ts';
import { CH } from './settings.ts';

/** Where something else than buildings needs room: wild points, camps, what the harbour has built. */
export const clearingsOf = (ctx: CityContext): Clearing[] => liveOf(ctx).flatMap((layer) => layer.clearings?.() ?? []);

type Corners = [left: number, top: number, right: number, bottom: number];

/** Raises the version of every chunk that has something of these clearings. */
function renewChunks({ data: { city } }: CityContext, clearings: readonly Clearing[]): void {
  const keys = new Set<string>();
  for (const { x, y, r } of clearings) {
    const { x0, y0, x1, y1 } = chunksOver(city, { x0: x - r, y0: y - r, x1: x + r, y1: y + r });
    for (let cy = y0; cy <= y1; cy++) for (let cx = x0; cx <= x1; cx++) keys.add(`${cx},${cy}`);
    // Trees around the map make way, too.
    const [left, top, right, bottom] = [x - r, y - r, x + r, y + r].map((at) => Math.floor(at / CH)) as Corners;
    for (let cy = top; cy <= bottom; cy++)
      for (let cx = left; cx <= right; cx++) if (!onMap(city, cx, cy)) keys.add(outsideKey(cx, cy));
  }
  for (const key of keys) city.ver[key] = (city.ver[key] ?? 0) + 1;
}

/** Tells a layer something new, and clears the ground for what it brings. */
export function settle(ctx: CityContext, layer: { clearings(): Clearing[] }, tell: () => void): void {
  const keyOf = ({ x, y, r }: Clearing) => `${x},${y},${r}`;
  const before = new Set(layer.clearings().map(keyOf));
  tell();
  renewChunks(
    ctx,
    layer.clearings().filter((clearing) => !before.has(keyOf(clearing))),
  );
}
