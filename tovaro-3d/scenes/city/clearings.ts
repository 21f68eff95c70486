/** Places where nothing may grow: their chunks are built again when a new one appears. */

import { isRecord, list } from '../../core/outside.ts';
import type { Clearing } from '../../layers/live/api.ts';
import type { CityContext } from './context.ts';

const CAMP_RADIUS = 4;

/** Where something else than buildings needs room: wild points, camps, what the harbour has built. */
export function clearingsOf({ layers: { mines, camp, harbour }, clearings: { field, wild } }: CityContext): Clearing[] {
  return [...[mines, camp, harbour].flatMap((layer) => layer.clearings()), ...field, ...wild];
}

/** Raises the version of every chunk that holds a corner of these clearings. */
export function renewChunks(ctx: CityContext, clearings: readonly Clearing[]): void {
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

/** The stationed armies or rebel camps have changed. */
export function setCampClear(ctx: CityContext, kind: 'field' | 'wild', records: unknown): void {
  const next: Clearing[] = [];
  for (const entry of list(records)) {
    if (!isRecord(entry)) continue;
    const [x, y] = [Number(entry.x), Number(entry.y)];
    if (Number.isFinite(x) && Number.isFinite(y)) next.push({ x: Math.floor(x), y: Math.floor(y), r: CAMP_RADIUS });
  }
  const known = new Set(ctx.clearings[kind].map(({ x, y }) => `${x},${y}`));
  const fresh = next.filter(({ x, y }) => !known.has(`${x},${y}`));
  const gone = known.size !== new Set(next.map(({ x, y }) => `${x},${y}`)).size;
  if (fresh.length === 0 && !gone) return;
  ctx.clearings[kind] = next;
  renewChunks(ctx, fresh);
}
