/** What stands on the tiles of a map (buildings, plots, fields, stalls, nodes), as the host sends it. */

import type { Point } from '../core/motion.ts';
import { finite, isRecord, record, sentId, text, type Unread } from '../core/outside.ts';
import type {
  BuildingRecord,
  CitySummary,
  FieldRecord,
  LeaseRecord,
  NodeRecord,
  OwnerRecord,
  PlotRecord,
  StallRecord,
} from '../records.ts';
import { MAX_SIDE } from './grid.ts';
import type { CityModel, Field, Named, Plot, Stall, TileRect } from './types.ts';

/** All lists of a city, by what their entries are. */
interface Lists extends Omit<CitySummary, 'city'> {
  baseNodes?: NodeRecord[];
}
type Source = Unread<Lists>;
type Entry<List extends keyof Lists> = Unread<NonNullable<Lists[List]> extends (infer One)[] ? One : never>;

type Located = Named & Point;

/** The lists that change while the map stays. */
export type Contents = Pick<CityModel, 'plots' | 'nodes' | 'fields' | 'stalls'>;

export function readContents(source: Source, width: number, height: number): Contents {
  return {
    plots: rects(source, 'plots', width, height).map(normPlot),
    nodes: located(source, 'nodes').map(withKind),
    fields: rects(source, 'fields', width, height).map(normField),
    stalls: located(source, 'stalls').map(normStall),
  };
}

/** A list of records; an absent one is empty, anything else cannot be read. */
export function records<N extends keyof Lists>(source: Source, name: N): Entry<N>[] {
  const value: unknown = source[name] ?? [];
  if (!Array.isArray(value)) throw new TypeError(`"${name}" is not a list`);
  return value.every(isRecord) ? value : value.filter(isRecord);
}

/** A coordinate that a map can have: counting tiles from one beyond all maps would never end. */
const isPlace = (value: unknown) => Math.abs(finite(value, Number.POSITIVE_INFINITY)) <= MAX_SIDE;

/** The records of a list that stand somewhere: one without a place would blacken the picture. */
export function located<N extends keyof Lists>(source: Source, name: N): (Entry<N> & Located)[] {
  const found: Unread<PlotRecord>[] = records(source, name);
  return found
    .filter(({ x, y }) => isPlace(x) && isPlace(y))
    .map(
      (item) =>
        (typeof item.id === 'string' ? item : { ...item, id: text(item.id), sentId: sentId(item.id) }) as Entry<N> &
          Located,
    );
}

/** Records that cover tiles, none larger than the map: builders walk over every tile of a thing. */
export function rects<N extends keyof Lists>(
  source: Source,
  name: N,
  width: number,
  height: number,
): (Entry<N> & Located & TileRect)[] {
  return located(source, name).map((item: Entry<N> & Located & Partial<TileRect>) => {
    const w = Math.min(width, Math.max(0, finite(item.w, 1)));
    const h = Math.min(height, Math.max(0, finite(item.h, 1)));
    return w === item.w && h === item.h ? (item as Entry<N> & Located & TileRect) : { ...item, w, h };
  });
}

export function withKind<T extends { kind?: unknown }>(item: T): T & { kind: string } {
  return typeof item.kind === 'string' ? (item as T & { kind: string }) : { ...item, kind: text(item.kind) };
}

/** A building that is "ready" shows as "done". */
export function normPlot<P extends Unread<PlotRecord>>(plot: P): P & Pick<Plot, 'building'> {
  const building = isRecord<BuildingRecord>(plot.building) ? plot.building : null;
  return { ...plot, building: building?.state === 'ready' ? { ...building, state: 'done' } : building };
}

/** A field's lease, split into who tends it and what grows on it. */
export function normField<F extends Unread<FieldRecord>>(field: F): F & Pick<Field, 'lessee' | 'crop'> {
  if (!('lease' in field)) return field;
  const lease = record<LeaseRecord>(field.lease);
  const owner = lease.owner ? record<LeaseRecord['owner']>(lease.owner) : null;
  const { seedId, ripeAt, thirsty, stage } = lease;
  return {
    ...field,
    lessee: owner && { key: owner.key, mine: owner.mine },
    crop: seedId ? { seedId, readyAt: ripeAt, watered: !thirsty, stage, growth: progress(lease) } : null,
  };
}

/** The server counts grown minutes, the town the share of the whole. */
function progress({ growth, growMinutes }: Unread<LeaseRecord>): unknown {
  const whole = finite(growMinutes, 0);
  return whole > 0 && typeof growth === 'number' ? growth / whole : growth;
}

export function normStall<S extends Unread<StallRecord>>(stall: S): S & Pick<Stall, 'owner'> {
  return { ...stall, owner: isRecord<OwnerRecord>(stall.owner) ? stall.owner : null };
}
