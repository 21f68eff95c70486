/** Places where nothing may grow: their chunks are built again when a new one appears. */

import type { Clearing } from '../../layers/live/api.ts';
import type { CityContext } from './context.ts';
import { liveOf } from './live.ts';

/** Where something else than buildings needs room: wild points, camps, what the harbour has built. */
export const clearingsOf = (ctx: CityContext): Clearing[] => liveOf(ctx).flatMap((layer) => layer.clearings?.() ?? []);

/** Raises the version of every chunk that holds a corner of these clearings. */
function renewChunks(ctx: CityContext, clearings: readonly Clearing[]): void {
  const { city } = ctx.data;
  const size = city.chunkSize || 32;
  const keys = new Set<string>();
  for (const { x, y, r } of clearings)
    for (const dx of [-r, r])
      for (const dy of [-r, r]) keys.add(`${Math.floor((x + dx) / size)},${Math.floor((y + dy) / size)}`);
  city.ver ??= {};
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
