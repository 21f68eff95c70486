/**
 * What stands on which tile of the city wall: where gates open, where towers rise and which side is outside.
 * All of it is read from the tiles, so every layer that asks gets the same answer.
 */

import { finite, text } from '../../../core/outside.ts';
import type { CityModel, OfficialBuilding } from '../../../model/types.ts';
import { PIER_TILES, TOWER_EVERY } from './sizes.ts';

export type TileAt = (x: number, y: number) => string;
export type Axis = 'x' | 'z';

/** The passage through the wall at a gate, between its two piers. */
export interface GateOpening {
  id: string;
  /** The way the wall runs. */
  axis: Axis;
  /** The wall's row of tiles, or its column when it runs along z. */
  line: number;
  /** The first and the last open tile along the wall. */
  a: number;
  b: number;
  /** The middle, in the world. */
  cx: number;
  cz: number;
}

/** An opening grows at most this far beyond its gate's record. */
const REACH = 8;
/** One longer than this has no wall at its ends, and shrinks back to the record. */
const LONGEST = 11;

export const isWall = (tile: string): boolean => tile === 'W' || tile === 'G';

interface GateRecord {
  id: string;
  x: number;
  y: number;
  w: number;
  h: number;
}

/** Every gate once, though some cities list them among the officials too. */
export function gateRecords(city: CityModel): GateRecord[] {
  const gates = new Map<string, GateRecord>();
  const sources: (CityModel['gates'][number] | OfficialBuilding)[] = [
    ...city.gates,
    ...city.officials.filter(({ kind }) => kind === 'gate'),
  ];
  for (const source of sources) {
    const id = text(source.id);
    const x = finite(source.x);
    const y = finite(source.y);
    if (x === undefined || y === undefined || gates.has(id)) continue;
    const size = (name: 'w' | 'h', most: number) => Math.max(1, Math.min(most, finite(source[name], 1)));
    gates.set(id, { id, x, y, w: size('w', city.width), h: size('h', city.height) });
  }
  return [...gates.values()];
}

export function gatesOf(city: CityModel, tileAt: TileAt): GateOpening[] {
  return gateRecords(city).map(({ id, x, y, w, h }) => {
    const beside = isWall(tileAt(x - 1, y)) || isWall(tileAt(x + w, y));
    const across = isWall(tileAt(x, y - 1)) || isWall(tileAt(x, y + h));
    const axis: Axis = beside || (w > h && !across) ? 'x' : 'z';
    const [line, from, size] = axis === 'x' ? [y, x, w] : [x, y, h];
    const open = (at: number) => {
      const tile = axis === 'x' ? tileAt(at, line) : tileAt(line, at);
      return tile !== 'W' && tile !== ' ';
    };
    const last = from + size - 1;
    let [a, b] = [from, last];
    while (a > from - REACH && open(a - 1)) a--;
    while (b < last + REACH && open(b + 1)) b++;
    if (b - a + 1 > LONGEST) [a, b] = [from, last];
    const [along, middle] = [(a + b + 1) / 2, line + 0.5];
    return { id, axis, line, a, b, cx: axis === 'x' ? along : middle, cz: axis === 'x' ? middle : along };
  });
}

export const tileKey = (x: number, y: number): number => y * 100000 + x;

/** The wall tiles on which gatehouses stand instead of a wall. */
export function pierTiles(openings: readonly GateOpening[]): Set<number> {
  const tiles = new Set<number>();
  for (const { axis, line, a, b } of openings)
    for (let i = 1; i <= PIER_TILES; i++)
      for (const at of [a - i, b + i]) tiles.add(axis === 'x' ? tileKey(at, line) : tileKey(line, at));
  return tiles;
}

export interface Centre {
  x: number;
  z: number;
}

/**
 * The middle of the city's gates, or of the map. The records alone decide: the walls of one city must agree on
 * their outside whatever has arrived of it.
 */
export function cityCentre(city: CityModel): Centre {
  const all = gateRecords(city);
  const own = new Set(city.gates.map(({ id }) => text(id)));
  const listed = all.filter(({ id }) => own.has(id));
  const gates = listed.length >= 2 ? listed : all;
  if (gates.length < 2) return { x: city.width / 2, z: city.height / 2 };
  const mean = (middle: (gate: GateRecord) => number) =>
    gates.reduce((sum, gate) => sum + middle(gate), 0) / gates.length;
  return { x: mean(({ x, w }) => x + w / 2), z: mean(({ y, h }) => y + h / 2) };
}

/** The side of a place, along one axis, that faces away from the city's centre. */
export const outward = (at: number, centre: number): 1 | -1 => (at >= centre ? 1 : -1);

/** Where the wall goes on from this tile: along one axis, around a corner, or nowhere. */
export function wallRun(tileAt: TileAt, x: number, y: number): Axis | 'corner' | null {
  const alongX = isWall(tileAt(x - 1, y)) || isWall(tileAt(x + 1, y));
  const alongZ = isWall(tileAt(x, y - 1)) || isWall(tileAt(x, y + 1));
  if (alongX && alongZ) return 'corner';
  return alongX ? 'x' : alongZ ? 'z' : null;
}

/** Towers need a straight, unbroken wall for four tiles to either side. */
export function hasTower(tileAt: TileAt, piers: ReadonlySet<number>, x: number, y: number, axis: Axis): boolean {
  if ((axis === 'x' ? x : y) % TOWER_EVERY !== TOWER_EVERY / 2) return false;
  const [dx, dy] = axis === 'x' ? [1, 0] : [0, 1];
  for (let d = -4; d <= 4; d++) {
    const [tx, ty] = [x + d * dx, y + d * dy];
    if (tileAt(tx, ty) !== 'W' || piers.has(tileKey(tx, ty))) return false;
    if (d !== 0 && (isWall(tileAt(tx + dy, ty + dx)) || isWall(tileAt(tx - dy, ty - dx)))) return false;
  }
  return true;
}
