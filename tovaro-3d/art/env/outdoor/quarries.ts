/**
 * The city's stone quarries: how far each reaches, how deep it is dug, and where its people work. It all follows from
 * the map, so everybody who asks gets the same answer, whether a quarry has been drawn or not.
 */

import { sameData } from '../../../core/outside.ts';
import { holds, rawTile, readBounds } from '../../../model/tiles.ts';
import type { CityModel, ResourceNode, TileBounds } from '../../../model/types.ts';

/** How far the floor of a pit lies below the next. */
export const STEP = 0.7;

type Place = readonly [x: number, z: number];

export interface Quarry {
  /** Names it for as long as the land stays as it is: its north-west corner. */
  key: string;
  /** Where its stone is gathered. */
  nodes: readonly ResourceNode[];
  /** A rectangle of rock; x1 and y1 lie outside. The face stands along its north edge. */
  x0: number;
  y0: number;
  x1: number;
  y1: number;
  /** How many steps a tile is dug down, up to 3. */
  level(x: number, y: number): number;
  /** The nearest place for a thing that wants to stand here, so that whoever gathers has room. */
  free(x: number, z: number): Place;
  /** Where people work, in tiles of the world; heights below 0 lie in the pit. */
  crew: {
    sled: { x: number; y: number; z: number; yaw: number };
    /** Before the block in the dressing yard, and east of it. */
    masons: readonly [Place, Place];
    /** At the face. */
    pick: { x: number; y: number; z: number };
    /** The ends of the way along the pit's south rim. */
    barrow: readonly [Place, Place];
  };
}

/** Farther from its node no quarry reaches, and it has no more tiles than this. */
const REACH = 13;
const MOST = 700;
const SIDE = 2 * REACH + 1;
/** How far the rock face reaches beyond the quarry. */
export const FACE = 3;
/** What a face of rock may stand on. */
const WILD = 'gFMmq ';

/** The bounds of all rock around a node, both corners included. */
function rockAround(city: CityModel, x: number, y: number): TileBounds {
  const seen = new Uint8Array(SIDE * SIDE);
  const found = { x0: x, y0: y, x1: x, y1: y };
  const stack = [x, y];
  for (let count = 0; stack.length > 0 && count < MOST; ) {
    const ty = stack.pop()!;
    const tx = stack.pop()!;
    if (Math.abs(tx - x) > REACH || Math.abs(ty - y) > REACH) continue;
    const at = (ty - y + REACH) * SIDE + tx - x + REACH;
    if (seen[at] || rawTile(city, tx, ty) !== 'M') continue;
    seen[at] = 1;
    count++;
    found.x0 = Math.min(found.x0, tx);
    found.y0 = Math.min(found.y0, ty);
    found.x1 = Math.max(found.x1, tx);
    found.y1 = Math.max(found.y1, ty);
    stack.push(tx + 1, ty, tx - 1, ty, tx, ty + 1, tx, ty - 1);
  }
  return found;
}

/** The share of a rectangle's tiles that one of these characters stands on. */
function share(city: CityModel, { x0, y0, x1, y1 }: TileBounds, tiles: string): number {
  let n = 0;
  for (let y = y0; y <= y1; y++) for (let x = x0; x <= x1; x++) if (tiles.includes(rawTile(city, x, y))) n++;
  return n / ((x1 - x0 + 1) * (y1 - y0 + 1));
}

/** Gives up those edges with the most road and grass, until all that is left is rock. */
function trimmed(city: CityModel, all: TileBounds): TileBounds | null {
  let area = all;
  while (share(city, area, 'M') < 1) {
    const { x0, y0, x1, y1 } = area;
    if (x1 - x0 < 4 || y1 - y0 < 3) return null;
    const edges: [TileBounds, TileBounds][] = [
      [
        { ...area, x1: x0 },
        { ...area, x0: x0 + 1 },
      ],
      [
        { ...area, x0: x1 },
        { ...area, x1: x1 - 1 },
      ],
      [
        { ...area, y1: y0 },
        { ...area, y0: y0 + 1 },
      ],
      [
        { ...area, y0: y1 },
        { ...area, y1: y1 - 1 },
      ],
    ];
    const rock = edges.map(([edge]) => share(city, edge, 'M'));
    area = edges[rock.indexOf(Math.min(...rock))]![1];
  }
  return area;
}

/** Null where no large quarry fits, "later" while a part of its land has not arrived. */
function areaOf(city: CityModel, node: ResourceNode): TileBounds | null | 'later' {
  const [x, y] = [Math.floor(node.x), Math.floor(node.y)];
  if (rawTile(city, x, y) !== 'M') return null;
  const all = rockAround(city, x, y);
  const around = {
    x0: Math.max(0, all.x0 - 1),
    y0: Math.max(0, all.y0 - FACE),
    x1: Math.min(city.width - 1, all.x1 + 1),
    y1: Math.min(city.height - 1, all.y1 + 1),
  };
  if (share(city, around, ' ') > 0) return 'later';
  const area = trimmed(city, all);
  if (!area) return null;
  // Where a road or a house lies behind the quarry, the face stands on its own first rows.
  const behind = { ...area, y0: area.y0 - FACE, y1: area.y0 - 1 };
  const y0 = share(city, behind, WILD) < 1 ? area.y0 + FACE : area.y0;
  return area.y1 - y0 < 3 ? null : { ...area, y0 };
}

function planQuarry(area: TileBounds, nodes: readonly ResourceNode[], all: readonly ResourceNode[]): Quarry {
  const { x0, y0 } = area;
  const [x1, y1] = [area.x1 + 1, area.y1 + 1];
  const [width, middle] = [x1 - x0, (x0 + x1) / 2];
  const south = Math.min(y1 - 1, y0 + 3);
  const within = all.filter(({ x, y }) => holds(area, x, y));
  const level = (x: number, y: number): number => {
    if (x <= x0 || x >= x1 - 1 || y < y0 || y >= south) return 0;
    if (within.some((node) => Math.abs(node.x - x) <= 1 && Math.abs(node.y - y) <= 1)) return 0;
    return Math.min(3, south - y, x - x0, x1 - 1 - x);
  };
  const busy = (x: number, z: number) => within.some((node) => Math.hypot(node.x + 0.5 - x, node.y + 0.5 - z) < 1.3);
  const free = (x: number, z: number): Place => {
    const [dx, dz] = ASIDE.find(([dx, dz]) => !busy(x + dx, z + dz)) ?? [0, 0];
    return [x + dx, z + dz];
  };
  const inPit = ([x, z]: Place) => ({ x, y: -STEP * level(Math.floor(x), Math.floor(z)), z });
  const yard = free(middle + 0.05 * width, y1 - 1.3);
  // Before the derrick in the east.
  const end = Math.min(middle + 1.4, x1 - 4.5);
  return {
    key: `${x0},${y0}`,
    nodes,
    x0,
    y0,
    x1,
    y1,
    level,
    free,
    crew: {
      sled: { ...inPit(free(middle - 0.3, y0 + 2)), yaw: 0.25 },
      masons: [inYard(yard, -0.05, 0.78), inYard(yard, 0.95, 0)],
      pick: inPit(free(middle - 0.25 * width, y0 + 0.75)),
      barrow: [
        [Math.max(x0 + 0.7, end - 2.8), south + 0.75],
        [end, south + 0.75],
      ],
    },
  };
}

const ASIDE = [
  [0, 0],
  [0.8, 0],
  [-0.8, 0],
  [0, 0.8],
  [0, -0.8],
  [1.4, 0.6],
  [-1.4, 0.6],
] as const;

/** The turn of the yard where blocks are dressed. */
export const YARD_TURN = 0.1;

function inYard([x, z]: Place, dx: number, dz: number): Place {
  const [sin, cos] = [Math.sin(YARD_TURN), Math.cos(YARD_TURN)];
  return [x + dx * cos + dz * sin, z - dx * sin + dz * cos];
}

const overlap = (a: TileBounds, b: TileBounds) => a.x0 <= b.x1 && b.x0 <= a.x1 && a.y0 <= b.y1 && b.y0 <= a.y1;

interface Stone {
  quarries: readonly Quarry[];
  /** Where stone is cut at a single face. */
  faces: readonly ResourceNode[];
}

function findStone(city: CityModel): Stone {
  const mines = city.regions.flatMap((region) => (region.kind === 'mine' ? (readBounds(region) ?? []) : []));
  const lands: { area: TileBounds; nodes: ResourceNode[] }[] = [];
  const faces: ResourceNode[] = [];
  for (const node of city.nodes) {
    if (node.kind !== 'stone_quarry') continue;
    // Mines have single faces, except for the quarry where everybody starts.
    const single = !node.id.startsWith('starter_') && mines.some((mine) => holds(mine, node.x, node.y));
    const area = single ? null : areaOf(city, node);
    if (area === 'later') continue;
    const other = area && lands.find((land) => overlap(land.area, area));
    if (!area || (other && !sameData(other.area, area))) faces.push(node);
    else if (other) other.nodes.push(node);
    else lands.push({ area, nodes: [node] });
  }
  return { quarries: lands.map(({ area, nodes }) => planQuarry(area, nodes, city.nodes)), faces };
}

const known = new WeakMap<CityModel, Stone>();

/** All quarries whose land has arrived. */
export function stoneOf(city: CityModel): Stone {
  let stone = known.get(city);
  if (!stone) known.set(city, (stone = findStone(city)));
  return stone;
}

/** The quarry on whose ground a tile lies. */
export const quarryAt = (city: CityModel, x: number, y: number) =>
  stoneOf(city).quarries.find(({ x0, y0, x1, y1 }) => x >= x0 && x < x1 && y >= y0 && y < y1);

/** Whether a tile lies under the face of a quarry; its blocks reach a little beyond both ends. */
export const underFace = (city: CityModel, x: number, y: number): boolean =>
  stoneOf(city).quarries.some(({ x0, y0, x1 }) => x >= x0 - 1 && x <= x1 && y >= y0 - FACE && y < y0);

/** How far below the ground a tile's floor lies. */
export const pitDepth = (city: CityModel, x: number, y: number) => STEP * (quarryAt(city, x, y)?.level(x, y) ?? 0);
