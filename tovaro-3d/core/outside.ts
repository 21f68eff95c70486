/** Reading values that come from the host: each is taken once, at the door, and trusted behind it. */

import { Color } from 'three';
import { lerp, type Point } from './motion.ts';

export type Outside = Record<string, unknown>;

/**
 * A record of which only the names of its fields are known: the compiler sees a typo, and each is still to be read.
 * Of several kinds it has the fields of all.
 */
export type Unread<T> = { readonly [Field in T extends object ? keyof T : never]?: unknown };

/** Fields that other servers name so, too: they are read, and asked of nobody. */
export type Also<Names extends string> = { [Name in Names]?: unknown };

/**
 * A record's own fields, or an empty record for anything that is none (lists included). No field can be read without
 * the record's type.
 */
export function record<T = never>(value: unknown): Unread<T> {
  return isRecord<T>(value) ? value : {};
}

export function isRecord<T = never>(value: unknown): value is Unread<T> & object {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/**
 * A list's entries. Who builds something of each says how many are enough, far more than any town has: a broken
 * server may send them without end.
 */
export function list(value: unknown, most?: number): unknown[] {
  if (!Array.isArray(value)) return [];
  return most !== undefined && value.length > most ? value.slice(0, most) : value;
}

/** The value when it is a finite number, else the fallback. Texts are no numbers. */
export function finite(value: unknown, fallback: number): number;
export function finite(value: unknown, fallback?: undefined): number | undefined;
export function finite(value: unknown, fallback?: number): number | undefined {
  return typeof value === 'number' && Number.isFinite(value) ? value : fallback;
}

/** A finite number, also one that comes as text. */
export function numeric(value: unknown): number | undefined {
  return finite(typeof value === 'string' && value.trim() !== '' ? Number(value) : value);
}

/** A place, told as a record or as a pair; null for what is none. */
export function parsePoint(value: unknown): Point | null {
  const { x, y } = Array.isArray(value) ? { x: value[0], y: value[1] } : record<Point>(value);
  const at = { x: numeric(x), y: numeric(y) };
  return at.x === undefined || at.y === undefined ? null : (at as Point);
}

/** No way through a town or a sea has more places: a broken server may send one without end. */
const LONGEST_PATH = 5000;

/** The places of a path; what is none is left out. */
export const parsePath = (value: unknown): Point[] =>
  list(value, LONGEST_PATH)
    .map(parsePoint)
    .filter((at) => at !== null);

/** An id or word as text; numbers count, anything else gives the fallback. */
export function text(value: unknown, fallback = ''): string {
  if (typeof value === 'string') return value;
  return typeof value === 'number' && Number.isFinite(value) ? String(value) : fallback;
}

/** An id as the host sent it, so that it knows it again; null for what is none. */
export function sentId(value: unknown): string | number | null {
  return text(value) === '' ? null : (value as string | number);
}

const WITHOUT_ZONE = /^(\d{4}-\d\d-\d\d)[T ](\d\d:\d\d(:\d\d(\.\d+)?)?)$/;

/**
 * A time in epoch milliseconds, given as such or as a date-time text; NaN when unreadable. A text that names no zone
 * means the same moment on every phone.
 */
export function parseTime(value: unknown): number {
  // What no date can hold cannot be written as a clock time either.
  if (typeof value === 'number') return new Date(value).getTime();
  return typeof value === 'string' ? Date.parse(value.replace(WITHOUT_ZONE, '$1T$2Z')) : Number.NaN;
}

/** Whether two values hold the same data, as the host would write it down. */
export function sameData(a: unknown, b: unknown): boolean {
  return a === b || JSON.stringify(a) === JSON.stringify(b);
}

/** A 24-bit colour from a number or from six hex digits with or without "#". */
export function parseColor(value: unknown, fallback: number): number {
  if (typeof value === 'number') return Number.isFinite(value) ? value & 0xffffff : fallback;
  const digits = typeof value === 'string' ? /^#?([0-9a-f]{6})$/i.exec(value.trim()) : null;
  return digits ? Number.parseInt(digits[1]!, 16) : fallback;
}

/** A 24-bit colour as canvases take it. */
export const cssColor = (hex: number): string => `#${hex.toString(16).padStart(6, '0')}`;

/** Signs that turn the direction of writing, maybe of all that follows a name. */
const TURNS = /[\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;
const nameIn = (value: unknown): string => (typeof value === 'string' ? value.replace(TURNS, '').trim() : '');

/** A name that is a text, or a record with one text per language; `langs` are tried in order, then any. */
export function localText(value: unknown, langs: readonly string[], fallback = ''): string {
  if (typeof value === 'string') return nameIn(value);
  if (typeof value === 'number') return String(value);
  const names = record<Outside>(value);
  for (const lang of langs) {
    const name = nameIn(lookup(names, lang, undefined));
    if (name) return name;
  }
  return Object.values(names).map(nameIn).find(Boolean) ?? fallback;
}

/** The table's own entry for a word from outside: "constructor" finds nothing. */
export function lookup<T, F>(table: Readonly<Record<string, T>>, word: unknown, fallback: F): T | F {
  const key = typeof word === 'number' ? String(word) : word;
  return typeof key === 'string' && Object.hasOwn(table, key) ? table[key]! : fallback;
}

/** A word that a table has a row for: "constructor" is none. */
export function known<K extends string, F>(table: Readonly<Record<K, unknown>>, word: unknown, fallback: F): K | F {
  return typeof word === 'string' && Object.hasOwn(table, word) ? (word as K) : fallback;
}

const linearCache = new Map<number, readonly [number, number, number]>();
const scratch = new Color();

/** The linear-light channels of a 24-bit colour, as vertex colours and shaders want them. */
export function linearRgb(hex: number): readonly [number, number, number] {
  let rgb = linearCache.get(hex);
  if (!rgb) {
    scratch.setHex(hex);
    rgb = [scratch.r, scratch.g, scratch.b];
    linearCache.set(hex, rgb);
  }
  return rgb;
}

/** A colour on its way to another, in linear light. */
export function mixedRgb(from: number, to: number, share: number): [red: number, green: number, blue: number] {
  const [[r, g, b], goal] = [linearRgb(from), linearRgb(to)];
  return [lerp(r, goal[0], share), lerp(g, goal[1], share), lerp(b, goal[2], share)];
}
