/** What the records of a battle are made of. */

import { clamp } from '../../../core/motion.ts';
import { finite, isRecord, list, lookup, numeric, record, text, type Unread } from '../../../core/outside.ts';
import type { CaptureRecord as OutsideCapture, Sides, TallyRecord, WindRecord } from '../../../records.ts';
import type { CaptureRecord, Cell, Forces, Side, Tally } from '../records.ts';

export const SIDES = ['a', 'b'] as const;

export const readSide = (value: unknown): Side => (value === 'b' ? 'b' : 'a');
export const maybeSide = (value: unknown): Side | undefined => SIDES.find((side) => side === value);

/** An id or word; undefined when there is none. */
export const word = (value: unknown): string | undefined => text(value) || undefined;

/** Far beyond any field: a place further out would only blind the camera. */
const FAR = 200;

export function readCell(value: unknown): Cell | undefined {
  const [x, y] = list(value).map(numeric);
  return x === undefined || y === undefined ? undefined : [clamp(x, -FAR, FAR), clamp(y, -FAR, FAR)];
}

/** A list of ids; one id alone counts as a list of it. */
export function ids(value: unknown): string[] {
  const all = Array.isArray(value) ? value : [value];
  return [...new Set(all.map((id) => text(id)).filter(Boolean))];
}

export const level = (value: unknown): number => clamp(Math.round(numeric(value) ?? 1), 1, 3);
export const whole = (value: unknown, fallback: number, low: number, high: number): number =>
  clamp(Math.round(numeric(value) ?? fallback), low, high);

/** The records of a list that `read` can make something of. */
export const readEach = <T extends { id: string }, R>(value: unknown, read: (entry: Unread<R>) => T | undefined): T[] =>
  list(value)
    .filter(isRecord<R>)
    .map(read)
    .filter((one): one is T => Boolean(one?.id));

/** Reads a list of new things: a second one with the same id is dropped. */
export function readAll<T extends { id: string }, R>(value: unknown, read: (entry: Unread<R>) => T | undefined): T[] {
  const known = new Map<string, T>();
  for (const one of readEach(value, read)) if (!known.has(one.id)) known.set(one.id, one);
  return [...known.values()];
}

/** The fields of a record that are there, each through its reader; one that cannot be read is as good as absent. */
export function present<T extends object, R>(
  value: Unread<R>,
  readers: { [K in keyof T & keyof Unread<R>]?: (value: unknown) => T[K] },
): T {
  const found: Partial<T> = {};
  for (const name of Object.keys(readers) as (keyof T & keyof Unread<R>)[]) {
    if (!Object.hasOwn(value, name) || value[name] === undefined) continue;
    const one = readers[name]!(value[name]);
    if (one !== undefined) found[name] = one;
  }
  return found as T;
}

export const flag = (value: unknown): boolean | undefined => (typeof value === 'boolean' ? value : undefined);
/** An id, or null for none. */
export const idOrNull = (value: unknown): string | null => text(value) || null;

/** Men at the start and now; null unless both sides are told. */
export function readForces(value: unknown): Forces | null {
  const sides = record<Sides<TallyRecord>>(value);
  const [a, b] = SIDES.map((side) => {
    const { start, alive, routed } = record<TallyRecord>(sides[side]);
    const told = { start: numeric(start), alive: numeric(alive), routed: numeric(routed) };
    return told.start === undefined || told.alive === undefined ? null : (told as Tally);
  });
  return a && b ? { a, b } : null;
}

export function readCapture(value: unknown): CaptureRecord | null {
  if (!isRecord<OutsideCapture>(value)) return null;
  return present<CaptureRecord, OutsideCapture>(value, {
    holder: idOrNull,
    by: idOrNull,
    progress: numeric,
    need: numeric,
  });
}

export function perSide<T>(value: unknown, read: (value: unknown) => T | undefined): Partial<Record<Side, T>> {
  return present<Partial<Sides<T>>, Sides<T>>(record<Sides<T>>(value), { a: read, b: read });
}

export function readWind(value: unknown): { dir: number; force: number } | undefined {
  const { dir, force } = record<WindRecord>(value);
  const towards = finite(dir);
  return towards === undefined ? undefined : { dir: towards, force: clamp(numeric(force) ?? 1, 0, 3) };
}

export const readLook = (value: unknown) =>
  lookup({ ok: 'ok', damaged: 'damaged', broken: 'broken' } as const, value, undefined);
