/** The piers along the coasts, and which of the players' boats are moored where. All chunks agree on them. */

import { clamp, type Point } from '../../../core/motion.ts';
import { sameData, text } from '../../../core/outside.ts';
import { rawTile } from '../../../model/tiles.ts';
import type { CityModel, OfficialBuilding } from '../../../model/types.ts';
import type { BoatKind } from '../boats.ts';
import { type Region, regionsOf } from './land.ts';

export interface Pier {
  /** Its root on the beach. */
  x: number;
  y: number;
  /** Towards the sea. */
  dx: number;
  dy: number;
  /** How many tiles it reaches out. */
  length: number;
}

/** The order in which a pier looks for the sea. */
const WAYS = [
  [-1, 0],
  [0, 1],
  [1, 0],
  [0, -1],
] as const;

const LONGEST = 6;
/** A harbour's pier makes do with a shorter stretch of sea than others. */
const SHORT = 3;
const LONG = 4;

const seaFrom = (city: CityModel, x: number, y: number, dx: number, dy: number): number => {
  let run = 0;
  while (run <= LONGEST && rawTile(city, x + (run + 1) * dx, y + (run + 1) * dy) === 's') run++;
  return run;
};

/** Room that others need on the water: squares of `r` tiles around their middle one. */
export type Berths = readonly (Point & { r: number })[];

function pierFrom(city: CityModel, x: number, y: number): Pier | null {
  if (rawTile(city, x, y) !== 'c') return null;
  for (const [dx, dy] of WAYS) {
    const run = seaFrom(city, x, y, dx, dy);
    if (run >= SHORT) return { x, y, dx, dy, length: Math.min(run, LONGEST) };
  }
  return null;
}

/** How far boats reach on both sides of a pier. */
const BESIDE = 3;

/** Whether boats can lie here without touching the town's own pier, its ships, or those at the next pier. */
function hasRoom(city: CityModel, { x, y, dx, dy, length }: Pier, others: readonly Pier[], berths: Berths): boolean {
  for (let k = 0; k <= length; k++)
    for (let side = -BESIDE; side <= BESIDE; side++)
      if (rawTile(city, x + k * dx + side * dy, y + k * dy + side * dx) === 'p') return false;
  const [mx, my] = [x + (length / 2) * dx, y + (length / 2) * dy];
  const near = (p: Point, r: number) => Math.max(Math.abs(p.x - mx), Math.abs(p.y - my)) < r + BESIDE + 1;
  return !berths.some((berth) => near(berth, berth.r)) && !others.some((other) => near(other, BESIDE));
}

const isHarbour = ({ kind, workshop, id }: OfficialBuilding) =>
  /fish_market|fisher_hut|dock|harbor/.test(kind) || workshop === 'shipyard' || id === 'shipyard';

function pierOf(
  city: CityModel,
  { x, y, w, h }: OfficialBuilding,
  others: readonly Pier[],
  berths: Berths,
): Pier | null {
  const [cx, cy] = [x + w / 2, y + h / 2];
  const away = ({ x0, y0, x1, y1 }: Region) => Math.hypot(cx - clamp(cx, x0, x1), cy - clamp(cy, y0, y1));
  const coasts = regionsOf(city).filter(({ kind }) => kind === 'coast');
  const [first] = coasts;
  if (!first) return null;
  const coast = coasts.reduce((best, next) => (away(next) < away(best) ? next : best), first);
  const { x0, y0, x1, y1 } = coast;
  const wide = x1 - x0 > y1 - y0;
  // A region may reach far beyond the map.
  const from = Math.max(0, (wide ? y0 : x0) - 1);
  const to = Math.min((wide ? city.height : city.width) - 1, (wide ? y1 : x1) + 1);
  const along = Math.round(wide ? clamp(cx, x0, x1) : clamp(cy, y0, y1));
  for (let k = 0; k <= 8; k++)
    for (const at of k ? [along + k, along - k] : [along])
      for (let across = from; across <= to; across++) {
        const pier = wide ? pierFrom(city, at, across) : pierFrom(city, across, at);
        if (pier && hasRoom(city, pier, others, berths)) return pier;
      }
  return null;
}

export interface Mooring {
  kind: BoatKind;
  name: unknown;
  x: number;
  z: number;
  /** Turns the bow out to sea. */
  yaw: number;
}

interface Harbour {
  piers: readonly Pier[];
  boats: readonly Mooring[];
}

const MOST_BOATS = 24;
/** How far boats reach behind and before their middle, and how far beside a pier it lies. */
const REACH = { boat: [1.3, 1.95, 1.4], big_ship: [2.7, 3.85, 2.1] } as const;
/** Between one's bow and the next one's stern. */
const GAP = 0.3;
/** Here, seen from the pier's root, the water begins to carry them. */
const AFLOAT = 1.1;
/** Farther beyond a pier's end none begins. */
const BEYOND = 2;

type Boat = CityModel['boats'][number];

/** Lays boats at the piers in their order; null for those that find no place. */
function layAt(city: CityModel, piers: readonly Pier[], fleet: readonly Boat[]): (Mooring | null)[] {
  /** How far each side of each pier is taken. */
  const taken = piers.map((): [number, number] => [AFLOAT, AFLOAT]);
  return fleet.map((boat, i) => {
    const at = i % piers.length;
    const side = Math.floor(i / piers.length) % 2;
    const { x, y, dx, dy, length } = piers[at]!;
    const from = taken[at]![side]!;
    const kind = text(boat.ship ?? boat.kind).includes('big') ? 'big_ship' : 'boat';
    const [stern, bow, off] = REACH[kind];
    const to = from + stern + bow;
    const across = side ? -off : off;
    const [ax, az] = dx ? [0, 1] : [1, 0];
    const place = (along: number) => ({
      x: x + 0.5 + dx * along + across * ax,
      z: y + 0.5 + dy * along + across * az,
    });
    const afloat = [from, (from + to) / 2, to].every((along) => {
      const { x, z } = place(along);
      return rawTile(city, Math.floor(x), Math.floor(z)) === 's';
    });
    if (from > length + BEYOND || !afloat) return null;
    taken[at]![side] = to + GAP;
    return { kind, name: boat.petName, ...place(from + stern), yaw: Math.atan2(dx, dy) };
  });
}

/**
 * Everybody sees all boats at the same places, and nobody moves up when another one sails. Where there are more boats
 * than places the player's own takes the last.
 */
function moor(city: CityModel, piers: readonly Pier[]): Mooring[] {
  if (piers.length === 0) return [];
  const nameOf = (boat: Boat) => text(boat.key) || text(boat.petName);
  const order = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0);
  const all = [...city.boats].sort((a, b) => order(nameOf(a), nameOf(b)));
  const own = all.find(({ mine }) => mine === true);
  let fleet = all.slice(0, MOST_BOATS);
  let moorings = layAt(city, piers, fleet);
  for (let last = fleet.length - 1; own && last >= 0 && !moorings[fleet.indexOf(own)]; last--) {
    if (!moorings[last]) continue;
    fleet = [...fleet.slice(0, last), own];
    moorings = layAt(city, piers, fleet);
  }
  return moorings.flatMap((mooring, i) => (mooring && !(fleet[i]!.atSea ?? fleet[i]!.out) ? [mooring] : []));
}

const known = new WeakMap<CityModel, Harbour & { berths: Berths }>();

/** The piers of all that lives from the sea, with the boats of those who are not out on it. */
export function harbourOf(city: CityModel, berths: Berths): Harbour {
  let harbour = known.get(city);
  if (!harbour || !sameData(harbour.berths, berths)) {
    const piers: Pier[] = [];
    for (const official of city.officials) {
      const pier = isHarbour(official) && pierOf(city, official, piers, berths);
      if (pier) piers.push(pier);
    }
    known.set(city, (harbour = { piers, boats: moor(city, piers), berths }));
  }
  return harbour;
}

/** The pier that has its root on this tile of a coast: every 24 tiles there is one, away from those of the harbours. */
export function coastPier(city: CityModel, piers: readonly Pier[], berths: Berths, x: number, y: number): Pier | null {
  const way = WAYS.find(([dx, dy]) => rawTile(city, x + dx, y + dy) === 's');
  if (!way || rawTile(city, x, y) !== 'c') return null;
  const [dx, dy] = way;
  if ((dx ? y : x) % 24 !== 7) return null;
  if (piers.some((pier) => Math.abs(pier.x - x) + Math.abs(pier.y - y) < 8)) return null;
  const run = seaFrom(city, x, y, dx, dy);
  const pier = { x, y, dx, dy, length: Math.min(run, LONGEST) };
  return run >= LONG && hasRoom(city, pier, piers, berths) ? pier : null;
}
