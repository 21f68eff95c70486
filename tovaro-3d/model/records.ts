/** What stands on the tiles of a map (buildings, plots, fields, stalls, nodes), as the host sends it. */

import { finite, isRecord, type Outside, record, sentId, text } from '../core/outside.ts';
import { MAX_SIDE } from './grid.ts';
import type { CityModel, Field, Named, Plot, PlotBuilding, TileRect } from './types.ts';

interface Located extends Outside, Named {
  x: number;
  y: number;
}

/** The lists that change while the map stays. */
export type Contents = Pick<CityModel, 'plots' | 'nodes' | 'fields' | 'stalls'>;

export function readContents(source: Outside, width: number, height: number): Contents {
  return {
    plots: rects(source, 'plots', width, height).map(normPlot),
    nodes: located(source, 'nodes').map(withKind),
    fields: rects(source, 'fields', width, height).map(normField),
    stalls: located(source, 'stalls').map(normStall),
  };
}

/** A list of records; an absent one is empty, anything else cannot be read. */
export function records(source: Outside, name: string): Outside[] {
  const value = source[name] ?? [];
  if (!Array.isArray(value)) throw new TypeError(`"${name}" is not a list`);
  return value.every(isRecord) ? value : value.filter(isRecord);
}

/** A coordinate that a map can have: counting tiles from one beyond all maps would never end. */
const isPlace = (value: unknown) => Math.abs(finite(value, Number.POSITIVE_INFINITY)) <= MAX_SIDE;

/** The records of a list that stand somewhere: one without a place would blacken the picture. */
export function located(source: Outside, name: string): Located[] {
  return records(source, name)
    .filter(({ x, y }) => isPlace(x) && isPlace(y))
    .map(
      (item) =>
        (typeof item.id === 'string' ? item : { ...item, id: text(item.id), sentId: sentId(item.id) }) as Located,
    );
}

/** Records that cover tiles, none larger than the map: builders walk over every tile of a thing. */
export function rects(source: Outside, name: string, width: number, height: number): (Located & TileRect)[] {
  return located(source, name).map((item) => {
    const w = Math.min(width, Math.max(0, finite(item.w, 1)));
    const h = Math.min(height, Math.max(0, finite(item.h, 1)));
    return w === item.w && h === item.h ? (item as Located & TileRect) : { ...item, w, h };
  });
}

export function withKind<T extends Outside>(item: T): T & { kind: string } {
  return typeof item.kind === 'string' ? (item as T & { kind: string }) : { ...item, kind: text(item.kind) };
}

/** A building that is "ready" shows as "done". */
export function normPlot<P extends Outside>(plot: P): P & Pick<Plot, 'building'> {
  const building: PlotBuilding | null = isRecord(plot.building) ? { ...plot.building } : null;
  if (building?.state === 'ready') building.state = 'done';
  return { ...plot, building };
}

/** A field's lease, split into who tends it and what grows on it. */
export function normField<F extends Outside>(field: F): F & Pick<Field, 'lessee' | 'crop'> {
  if (!('lease' in field)) return field;
  const lease = record(field.lease);
  const owner = lease.owner ? record(lease.owner) : null;
  const { seedId, ripeAt, thirsty, stage, kind, nextPickAt, picks } = lease;
  return {
    ...field,
    lessee: owner && { key: owner.key, petName: owner.petName, mine: owner.mine, until: lease.until },
    crop: seedId
      ? { seedId, readyAt: ripeAt, watered: !thirsty, stage, growth: progress(lease), kind, nextPickAt, picks }
      : null,
  };
}

/** The server counts grown minutes, the town the share of the whole. */
function progress({ growth, growMinutes }: Outside): unknown {
  const whole = finite(growMinutes, 0);
  return whole > 0 && typeof growth === 'number' ? growth / whole : growth;
}

export function normStall<S extends Outside>(stall: S): S & { owner: Outside | null } {
  const owner = isRecord(stall.owner) ? stall.owner : null;
  return { ...stall, owner: owner && { ...owner, until: owner.until ?? stall.until } };
}
