/** Places where nothing may grow: their chunks are built again when a new one appears. */

import type { Clearing } from '../../layers/live/api.ts';
import { chunksOver } from '../../model/chunks.ts';
import { onMap, outsideKey } from './chunks/versions.ts';
import type { CityContext } from './context.ts';
import { liveOf } from './live.ts';
import { CH } from './settings.ts';

/** Where something else than buildings needs room: wild points, camps, what the harbour has built. */
export const clearingsOf = (ctx: CityContext): Clearing[] => liveOf(ctx).flatMap((layer) => layer.clearings?.() ?? []);

/** No land is built farther from the map, in chunks: a broken server may name places without end. */
const AROUND = 8;

type Corners = [left: number, top: number, right: number, bottom: number];

/** Raises the version of every chunk that has something of these clearings. */
function renewChunks({ data: { city } }: CityContext, clearings: readonly Clearing[]): void {
  const keys = new Set<string>();
  for (const { x, y, r } of clearings) {
    const { x0, y0, x1, y1 } = chunksOver(city, { x0: x - r, y0: y - r, x1: x + r, y1: y + r });
    for (let cy = y0; cy <= y1; cy++) for (let cx = x0; cx <= x1; cx++) keys.add(`${cx},${cy}`);
    // Trees around the map make way, too.
    const [left, top, right, bottom] = [x - r, y - r, x + r, y + r].map((at) => Math.floor(at / CH)) as Corners;
    const last = { x: Math.min(right, city.width / CH + AROUND), y: Math.min(bottom, city.height / CH + AROUND) };
    for (let cy = Math.max(top, -AROUND); cy <= last.y; cy++)
      for (let cx = Math.max(left, -AROUND); cx <= last.x; cx++) if (!onMap(city, cx, cy)) keys.add(outsideKey(cx, cy));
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
