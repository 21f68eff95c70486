/** Routes and caravans as the host tells of them. */

import { CARTS, type CartKind } from '../../../art/war/carts/carts.ts';
import { clamp, type Point, type Polyline, polyline } from '../../../core/motion.ts';
import { isRecord, list, lookup, numeric, parseTime, record, text } from '../../../core/outside.ts';
import type { CityModel } from '../../../model/types.ts';
import type { CaravanRecord, CaravansRecord, RouteRecord } from '../../../records.ts';
import { readPath } from '../marches/track.ts';
import { lay, type Routes, type Way } from '../marches/way.ts';

export interface Route {
  id: string;
  kind: string;
  points: Point[];
  way: Way;
  /** As the server told it, there and back: timetables count its tiles, whatever streets the view has found. */
  there: Polyline;
  back: Polyline;
}

export interface Caravan {
  id: string;
  kind: CartKind;
  way: Way;
  /** From where it sets out to where it unloads. */
  road: Polyline;
  /** From the end of the way to its start, and without a load. */
  back: boolean;
  /** Epoch milliseconds. */
  departAt: number;
  /** Seconds between departures; 0 for a single one. */
  period: number;
  /** Tiles per second. */
  speed: number;
  units: number;
  /** Seconds at the far end. */
  unload: number;
  color: number;
}

const MOST_UNITS = 6;

/** What the load looks like. The first word found in an item's id counts. */
const CARGO = {
  ore: 0x8a7a6a,
  stone: 0x9a968c,
  wood: 0x9a6a3a,
  crystal: 0xb8d8f0,
  rice: 0xe8d8a0,
  fish: 0x8ab0c0,
  grain: 0xd8c070,
};
const CARGO_OF = { ox: 0xc8a878, elephant: 0xb8d8f0, horse: 0x9a6a3a, cart: 0x8ab0c0 };

export function cargoColor(cargo: unknown, kind: CartKind): number {
  const word = text(Array.isArray(cargo) ? cargo[0] : cargo);
  const found = Object.entries(CARGO).find(([name]) => word.includes(name));
  return lookup(CARGO, word, found?.[1] ?? CARGO_OF[kind]);
}

const OPEN: Routes = { tileAt: null, nudge: (point) => point };

/** Routes with a point that is no place are left out. */
export function readRoutes(feed: unknown, ground: Routes = OPEN): Route[] {
  return list(record<CaravansRecord>(feed).routes).flatMap((entry) => {
    const { id, kind, points: raw } = record<RouteRecord>(entry);
    const all = readPath(raw);
    if (all.length === 0 || all.length < list(raw).length) return [];
    const points = all.filter(({ x, y }, i) => i === 0 || x !== all[i - 1]!.x || y !== all[i - 1]!.y);
    const [there, back] = [polyline(points), polyline([...points].reverse())];
    return [{ id: text(id), kind: text(kind), points, way: lay(points, ground), there, back }];
  });
}

/** The caravans on these routes that can ever be seen. */
export function readCaravans(feed: unknown, routes: ReadonlyMap<string, Route>): Caravan[] {
  return list(record<CaravansRecord>(feed).caravans)
    .filter(isRecord<CaravanRecord>)
    .flatMap((raw) => {
      const route = routes.get(text(raw.route));
      const departAt = parseTime(raw.departAt);
      const speed = numeric(raw.tilesPerSec) ?? 0;
      const units = numeric(raw.units ?? 1);
      if (!route || speed <= 0 || units === undefined || Number.isNaN(departAt)) return [];
      const kind = Object.hasOwn(CARTS, text(raw.kind)) ? (raw.kind as CartKind) : 'ox';
      return {
        id: text(raw.id),
        kind,
        way: route.way,
        road: raw.back === true ? route.back : route.there,
        back: raw.back === true,
        departAt,
        period: numeric(raw.period) ?? 0,
        speed,
        units: clamp(Math.ceil(units), 1, MOST_UNITS),
        unload: Math.max(0, numeric(raw.unloadSeconds) ?? 60),
        color: cargoColor(raw.cargo, kind),
      };
    });
}

/** What no cart drives through, by its corner tiles. */
export interface Blocker {
  id: string;
  x0: number;
  y0: number;
  x1: number;
  y1: number;
}

const OPEN_KINDS = ['depot', 'warehouse', 'gate', 'market'];

export function blockersOf({ officials, plots }: Pick<CityModel, 'officials' | 'plots'>): Blocker[] {
  const around = (id: string, x: number, y: number, w: number, h: number) => ({
    id,
    x0: x,
    y0: y,
    x1: x + w - 1,
    y1: y + h - 1,
  });
  return [
    ...officials.filter(({ kind }) => !OPEN_KINDS.includes(kind)).map(({ id, x, y, w, h }) => around(id, x, y, w, h)),
    ...plots
      .filter(({ building }) => (numeric(building?.level) ?? 0) > 0)
      .map(({ id, x, y, w, h }) => around(id, x, y, w || 4, h || 4)),
  ];
}

/** The first building on a route. */
export function blockerOn(points: readonly Point[], blockers: readonly Blocker[]): Blocker | undefined {
  for (let i = 1; i < points.length; i++) {
    const [a, b] = [points[i - 1]!, points[i]!];
    // Only what lies in reach is looked at step by step.
    const near = blockers.filter(
      ({ x0, y0, x1, y1 }) =>
        Math.max(a.x, b.x) >= x0 &&
        Math.min(a.x, b.x) < x1 + 1 &&
        Math.max(a.y, b.y) >= y0 &&
        Math.min(a.y, b.y) < y1 + 1,
    );
    if (near.length === 0) continue;
    const steps = Math.max(1, Math.ceil(Math.max(Math.abs(b.x - a.x), Math.abs(b.y - a.y))));
    for (let k = 0; k <= steps; k++) {
      const x = Math.floor(a.x + ((b.x - a.x) * k) / steps);
      const y = Math.floor(a.y + ((b.y - a.y) * k) / steps);
      const hit = near.find(({ x0, y0, x1, y1 }) => x >= x0 && x <= x1 && y >= y0 && y <= y1);
      if (hit) return hit;
    }
  }
  return undefined;
}
