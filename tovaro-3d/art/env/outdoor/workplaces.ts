/** The yards before the buildings of miners, woodcutters, fishers and farmers. The way to their doors stays free. */

import type { Point } from '../../../core/motion.ts';
import { finite, lookup, record } from '../../../core/outside.ts';
import type { Pieces } from '../../../core/pieces.ts';
import type { Quality } from '../../../core/quality.ts';
import { BOTH, range } from '../../../core/series.ts';
import { pyramid } from '../../../core/shapes.ts';
import type { ChunkSite } from '../../../model/chunk-site.ts';
import type { OfficialBuilding } from '../../../model/types.ts';
import { officialYaw } from '../../kit/facing.ts';
import { add, box, cyl } from '../../kit/prims.ts';
import { basket, fishBasket, logPile } from '../../props/goods.ts';
import { lampPost } from '../../props/lamp-posts.ts';
import type { Standing } from '../gatherings.ts';
import { buildJetty, jettyOf } from './jetty.ts';
import { type Land, type LandSite, landOf } from './land.ts';
import {
  ALONG_X,
  ALONG_Z,
  BAMBOO,
  BAMBOO_RAIL,
  CUT,
  DARK,
  IRON,
  LOG,
  ladder,
  oreHeap,
  pick,
  rock,
  sawhorse,
  stump,
  WOOD,
} from './tools.ts';

/** Things that stand together, around their own middle; the door is behind them, towards −z. */
interface Group {
  build(p: Pieces): void;
  /** Where they want to be, seen from the door, and how much room they need. */
  x: number;
  z: number;
  w: number;
  d: number;
}

const lamp = (side: number): Group => ({
  x: 1.7 * side,
  z: 0.9,
  w: 0.3,
  d: 0.3,
  build: (p) => lampPost(p, { x: 0, z: 0, kind: 'roadside', yaw: side > 0 ? Math.PI : 0 }),
});

const rails: Group = {
  x: -0.95,
  z: 2.4,
  w: 0.9,
  d: 3.6,
  build(p) {
    for (const i of range(9)) box(p, [0, 0.03, 0.4 * i - 1.6], [0.9, 0.05, 0.12], DARK);
    for (const side of BOTH) box(p, [0.3 * side, 0.08, 0], [0.05, 0.05, 3.6], IRON);
    const cart = p.frame([0, 0.1, 0.5]);
    box(cart, [0, 0.37, 0], [0.7, 0.4, 0.9], 0x6a4a30);
    for (const x of BOTH) for (const z of BOTH) cyl(cart, [0.3 * x, 0.1, 0.3 * z], [0.2, 0.05, 0.2], IRON, ALONG_X);
    for (const i of range(5)) {
      const at = [0.18 * ((i % 3) - 1), i > 2 ? 0.69 : 0.59, 0.3 * ((i % 2) - 0.5)] as const;
      rock(cart, at, [0.24, 0.2, 0.24], i % 2 ? 0x9a4a2a : 0x5a5650, i);
    }
  },
};

const heap = (side: number, ore: number): Group => ({
  x: 2.3 * side,
  z: 1.9,
  w: 0.9,
  d: 0.9,
  build: (p) => oreHeap(p, 0, 0, ore, 9),
});

/** Two saw a log into planks: one stands on either side, before the middle. */
const trestle: Group = {
  x: 4.1,
  z: 3,
  w: 2,
  d: 3,
  build(p) {
    for (const z of [-0.9, 0.9]) {
      for (const side of BOTH) cyl(p, [0.45 * side, 0.55, z], [0.08, 1.15, 0.08], WOOD, [0, 0, 0.18 * side]);
      box(p, [0, 1.08, z], [1.1, 0.1, 0.12], DARK);
    }
    cyl(p, [0, 1.3, 0], [0.36, 2.8, 0.36], LOG, ALONG_Z);
    box(p, [0, 1.5, 0.75], [0.5, 0.04, 0.9], CUT);
    box(p, [0.02, 1.1, 0], [0.02, 1.4, 0.18], 0xb8b8c0);
    for (const i of range(8))
      box(p, [0.25 * ((i % 4) - 1.5), 0.012, 0.4 * Math.floor(i / 4) - 0.2], [0.12, 0.02, 0.05], CUT, i);
  },
};

const planks: Group = {
  x: 2.6,
  z: 2.7,
  w: 0.4,
  d: 1.4,
  build(p) {
    for (const i of range(4)) box(p, [0, 0.03 + 0.06 * i, 0], [0.3, 0.06, 1.4], i % 2 ? 0xc8a070 : 0xd8b080, 0.1);
  },
};

function dryingRack(p: Pieces, x: number): void {
  for (const side of BOTH)
    for (const lean of BOTH) cyl(p, [x, 0.5, 0.55 * side + 0.12 * lean], [0.05, 1.1, 0.05], WOOD, [-0.25 * lean, 0, 0]);
  cyl(p, [x, 1, 0], [0.04, 1.3, 0.04], DARK, ALONG_Z);
  for (const i of range(5)) {
    const z = 0.25 * i - 0.5;
    box(p, [x, 0.82, z], [0.04, 0.3, 0.1], 0xb8b0a0);
    box(p, [x, 0.66, z], [0.02, 0.06, 0.12], 0x9a9488);
  }
}

const fishing = (side: number): readonly Group[] => [
  {
    x: 2.75 * side,
    z: 1.5,
    w: 1.3,
    d: 1.4,
    build: (p) => BOTH.map((x) => dryingRack(p, 0.5 * x)),
  },
  {
    x: -2 * side,
    z: 1.6,
    w: 1.3,
    d: 0.2,
    build(p) {
      for (const x of BOTH) cyl(p, [0.6 * x, 0.8, 0], [0.05, 1.6, 0.05], WOOD);
      for (const i of range(6)) box(p, [0, 0.6 + 0.16 * i, 0], [1.2, 0.012, 0.012], 0x4a4a3a);
      for (const i of range(8)) box(p, [0.16 * i - 0.56, 1, 0], [0.012, 0.8, 0.012], 0x4a4a3a);
    },
  },
  {
    x: 1.5 * side,
    z: 2.8,
    w: 0.9,
    d: 0.6,
    build(p) {
      fishBasket(p, [-0.2, 0, -0.12]);
      fishBasket(p, [0.2, 0, 0.15]);
    },
  },
  { x: -1.3 * side, z: 2.4, w: 0.3, d: 0.3, build: (p) => fishBasket(p, [0, 0, 0], 1.1) },
];

export function haystack(p: Pieces, size: number): void {
  cyl(p, [0, size / 2, 0], [size, size, size], 0xd8b860);
  add(p, pyramid(), [0, 1.28 * size, 0], [1.06 * size, 0.64 * size, 1.06 * size], 0xc8a850);
}

const granary: Group = {
  x: 3.6,
  z: 1.9,
  w: 2.4,
  d: 2.2,
  build(p) {
    for (const x of BOTH) for (const z of BOTH) cyl(p, [0.9 * x, 0.45, 0.7 * z], [0.14, 0.9, 0.14], DARK);
    box(p, [0, 1.39, 0], [2, 0.9, 1.6], 0xa07a4a);
    box(p, [0, 0.92, 0], [2.2, 0.08, 1.8], WOOD);
    add(p, pyramid(), [0, 2.28, 0], [2.6, 0.9, 2.2], 0xc4a45a);
    box(p, [0, 1.3, 0.81], [0.5, 0.6, 0.02], DARK);
    ladder(p, [0, 0, 1.25], 1.05, 0.35);
  },
};

const hay: Group = {
  x: -3.6,
  z: 2.4,
  w: 3.6,
  d: 2,
  build(p) {
    for (const i of range(3)) haystack(p.frame([1 - 1.1 * i, 0, 0.5 * (i % 2) - 0.5]), 0.9);
    for (const i of range(8)) cyl(p, [0.5 * i - 1.75, 0.35, 0.9], [0.04, 0.7, 0.04], BAMBOO);
    for (const y of [0.25, 0.55]) cyl(p, [0, y, 0.9], [0.025, 3.6, 0.025], BAMBOO_RAIL, ALONG_X);
  },
};

const YARDS: Readonly<Record<string, readonly Group[]>> = {
  mine_cave: [
    ...BOTH.map(lamp),
    rails,
    heap(1, 0x7e4630),
    heap(-1, 0x2a2826),
    { x: -2.3, z: 3, w: 0.4, d: 0.4, build: (p) => basket(p, [0, 0, 0], 0x5a5650) },
    { x: 1.7, z: 2.7, w: 0.4, d: 0.4, build: (p) => pick(p, 0, 0, 2.4) },
  ],
  lumber_hut: [
    { x: -2.2, z: 1.3, w: 0.9, d: 1.4, build: (p) => logPile(p, [0, 0, 0], 0.2, 6) },
    { x: -2.3, z: 2.9, w: 0.9, d: 1.4, build: (p) => logPile(p, [0, 0, 0], -0.1, 5) },
    { x: 2.3, z: 1.2, w: 1.4, d: 0.8, build: (p) => sawhorse(p, 0, 0, 0.4) },
    trestle,
    planks,
    { x: 1.6, z: 2.8, w: 0.8, d: 0.8, build: (p) => stump(p, 0, 0) },
  ],
  fisher_hut: fishing(-1),
  fish_market: fishing(1),
  farm_office: [granary, hay],
};

interface Spot {
  group: Group;
  x: number;
  z: number;
  yaw: number;
}

const hasYard = ({ kind }: OfficialBuilding, quality: Quality): boolean =>
  Object.hasOwn(YARDS, kind) && (kind !== 'farm_office' || quality !== 'low');

/** Beside the house is room for what finds none before it. */
function* choices({ x, z, w }: Group, house: number): Generator<readonly [number, number]> {
  yield [x, z];
  yield [-x, z];
  const aside = house / 2 + 1.2 + w / 2;
  for (const back of [-1.5, -3.5]) for (const side of BOTH) yield [side * Math.sign(x) * aside, back];
}

function layYard(land: Land, official: OfficialBuilding): Spot[] {
  const door = record<Point>(official.door);
  const yaw = officialYaw(official.facing);
  const [sin, cos] = [Math.round(Math.sin(yaw)), Math.round(Math.cos(yaw))];
  const house = sin ? official.h : official.w;
  const spots: (Spot & { at: readonly [number, number] })[] = [];
  for (const group of lookup(YARDS, official.kind, [])) {
    const place = ([x, z]: readonly [number, number]) => ({
      x: finite(door.x, 0) + 0.5 + x * cos + (z + 0.2) * sin,
      z: finite(door.y, 0) + 0.5 - x * sin + (z + 0.2) * cos,
    });
    const fits = (at: readonly [number, number]): boolean => {
      const { x, z } = place(at);
      const apart = ({ at: [ox, oz], group: other }: (typeof spots)[number]) =>
        2 * Math.abs(at[0] - ox) >= group.w + other.w || 2 * Math.abs(at[1] - oz) >= group.d + other.d;
      return (
        land.open(x, z, ...(sin ? ([group.d, group.w] as const) : ([group.w, group.d] as const))) && spots.every(apart)
      );
    };
    const at = [...choices(group, house)].find(fits);
    if (at) spots.push({ group, yaw, at, ...place(at) });
  }
  return spots;
}

function yardOf({ city, tileAt }: Pick<LandSite, 'city' | 'tileAt'>, hut: OfficialBuilding): Spot[] {
  const { x, y, w, h } = hut;
  return layYard(landOf({ city, tileAt, x0: x, y0: y, x1: x + w, y1: y + h }), hut);
}

/** Where logs are sawn at a woodcutters' hut: the middle of the trestle, and its turn. */
export const sawPlace = (city: LandSite['city'], tileAt: LandSite['tileAt'], hut: OfficialBuilding): Spot | undefined =>
  yardOf({ city, tileAt }, hut).find(({ group }) => group === trestle);

/** A yard reaches no farther from its door. */
const REACH = 12;

/** What stands in the yards on these tiles, long things as a row of circles. */
export function* standingAtWork(site: LandSite & Pick<ChunkSite, 'quality'>): Generator<Standing> {
  const { x0, y0, x1, y1 } = site;
  for (const official of site.city.officials) {
    const door = record<Point>(official.door);
    const [x, y] = [finite(door.x, Number.NaN), finite(door.y, Number.NaN)];
    if (!(x >= x0 - REACH && x < x1 + REACH && y >= y0 - REACH && y < y1 + REACH)) continue;
    if (!hasYard(official, site.quality)) continue;
    for (const { group, x, z, yaw } of yardOf(site, official)) {
      const r = Math.min(group.w, group.d) / 2;
      const long = Math.max(group.w, group.d) / 2 - r;
      const turn = group.d > group.w ? yaw : yaw + Math.PI / 2;
      const count = Math.ceil(long / r) + 1;
      for (const i of range(count)) {
        const along = count > 1 ? long * ((2 * i) / (count - 1) - 1) : 0;
        const at = { x: x + along * Math.sin(turn), z: z + along * Math.cos(turn), r };
        if (at.x >= x0 && at.x < x1 && at.z >= y0 && at.z < y1) yield at;
      }
    }
  }
}

export function* dressWorkplaces(site: ChunkSite, land: Land): Generator<void, void> {
  const { city, pieces, x0, y0, x1, y1 } = site;
  for (const official of city.officials) {
    const door = record<Point>(official.door);
    const [x, y] = [finite(door.x, Number.NaN), finite(door.y, Number.NaN)];
    // The chunk that holds the door builds all of the yard.
    if (!(x >= x0 && x < x1 && y >= y0 && y < y1)) continue;
    if (!hasYard(official, site.quality)) continue;
    const jetty = jettyOf(city, official);
    if (jetty) buildJetty(pieces, jetty);
    for (const spot of layYard(land, official)) {
      spot.group.build(pieces.frame([spot.x, 0, spot.z], spot.yaw));
      yield;
    }
  }
}
