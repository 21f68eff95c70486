/** How high the ground stands: everything on land is placed by it. */

import { clamp, lerp, type Point } from '../../../core/motion.ts';
import type { TileBounds } from '../../../model/types.ts';
import { type SeaGrid, TILE } from '../chart/grid.ts';
import type { SeaIsland } from '../summary.ts';

/** By the tile's code; water has no entry. */
export const LAND_H: Readonly<Record<number, number>> = {
  [TILE.pier]: 0.5,
  [TILE.beach]: 0.22,
  [TILE.grass]: 0.45,
  [TILE.forest]: 0.5,
  [TILE.rock]: 0.68,
  [TILE.path]: 0.47,
  [TILE.mainland]: 0.75,
  [TILE.building]: 0.5,
};

/** Grass is as green as the town's, which lies in a warmer light. */
export const LAND_C: Readonly<Record<number, number>> = {
  [TILE.pier]: 0x8a6440,
  [TILE.beach]: 0xe3cf98,
  [TILE.grass]: 0x80ae4c,
  [TILE.forest]: 0x5a903c,
  [TILE.rock]: 0xa49c8e,
  [TILE.path]: 0xcdb27a,
  [TILE.mainland]: 0x88b04e,
  [TILE.building]: 0xa8a49a,
};

/** Where something stands on a tile that has no ground, such as a pet on a wreck. */
export const AFLOAT_H = 0.3;

const SEABED = -0.45;
/** Boats and people pass from the pier to the shore without a step. */
const PIER_FOOT = 0.3;
/** Lower than this is water. */
const SHORE = -0.4;
/** Where land and water meet, the ground lies below the deepest trough of the waves: no edge of it shows. */
const UNDER = -0.25;
/** Land of a single tile's width would vanish between such corners: it rises to this height at most in its middle. */
const SAND = 0.25;

function cellH(grid: SeaGrid, x: number, y: number): number {
  const code = grid.at(x, y);
  return code === TILE.pier ? PIER_FOOT : (LAND_H[code] ?? SEABED);
}

interface CornerGround {
  h: number;
  /** Water touches it. */
  wet: boolean;
}

/** The ground at a tile's north-western corner. */
export function cornerGround(grid: SeaGrid, x: number, y: number): CornerGround {
  const [a, b] = [cellH(grid, x - 1, y - 1), cellH(grid, x, y - 1)];
  const [c, d] = [cellH(grid, x - 1, y), cellH(grid, x, y)];
  const wet = Math.min(a, b, c, d) < SHORE;
  return { h: wet ? UNDER : (a + b + c + d) / 4, wet };
}

/** From each corner of a tile to the next, beginning in the north-west: its sides, and the neighbours there. */
export const SIDES = [
  [0, -1],
  [1, 0],
  [0, 1],
  [-1, 0],
] as const;

interface TileGround {
  /** Between its sides and in its middle it is not as even as its corners. */
  narrow: boolean;
  /** The heights of its sides' middles, and of its own. */
  sides: number[];
  middle: number;
}

/** What lies between the corners of a tile, which begin in the north-west. */
export function tileGround(grid: SeaGrid, x: number, y: number, corners: readonly CornerGround[]): TileGround {
  const sand = (i: number, j: number) => Math.min(SAND, cellH(grid, i, j));
  const own = sand(x, y);
  let narrow = corners.every(({ wet }) => wet);
  const sides = corners.map((corner, side) => {
    const next = corners[(side + 1) % 4]!;
    const [dx, dy] = SIDES[side]!;
    const other = sand(x + dx, y + dy);
    if (!corner.wet || !next.wet || Math.min(own, other) < SHORE) return (corner.h + next.h) / 2;
    // Land goes on there, though both ends lie under water.
    narrow = true;
    return (own + other) / 2;
  });
  return { narrow, sides, middle: narrow ? own : corners.reduce((sum, { h }) => sum + h / 4, 0) };
}

/** How high one stands at a place in the world. */
export function surfH(grid: SeaGrid, x: number, z: number): number {
  const [i, j] = [Math.floor(x), Math.floor(z)];
  if (grid.at(i, j) === TILE.pier) return LAND_H[TILE.pier]!;
  const corners = [cornerGround(grid, i, j), cornerGround(grid, i + 1, j)];
  corners.push(cornerGround(grid, i + 1, j + 1), cornerGround(grid, i, j + 1));
  const { sides, middle } = tileGround(grid, i, j, corners);
  // The quarter of the tile in which the place lies, from its corner to the tile's middle.
  const [right, down] = [x - i >= 0.5, z - j >= 0.5];
  const corner = corners[down ? (right ? 2 : 3) : right ? 1 : 0]!.h;
  const [u, v] = [2 * (right ? i + 1 - x : x - i), 2 * (down ? j + 1 - z : z - j)];
  return lerp(lerp(corner, sides[down ? 2 : 0]!, u), lerp(sides[right ? 1 : 3]!, middle, u), v);
}

/** The lowest ground in a rectangle of the world. */
export function surfMin(grid: SeaGrid, { x0, y0, x1, y1 }: TileBounds): number {
  let lowest = Number.POSITIVE_INFINITY;
  for (let i = 0; i < 25; i++)
    lowest = Math.min(lowest, surfH(grid, lerp(x0, x1, (i % 5) / 4), lerp(y0, y1, Math.floor(i / 5) / 4)));
  return lowest;
}

/** The nearest tile of a wanted kind, ring by ring. */
function tileNear(grid: SeaGrid, { x, y }: Point, wanted: (code: number) => boolean): Point | undefined {
  for (let r = 0; r < 20; r++)
    for (let dy = -r; dy <= r; dy++)
      for (let dx = -r; dx <= r; dx += Math.abs(dy) === r ? 1 : 2 * r)
        if (wanted(grid.at(x + dx, y + dy))) return { x: x + dx, y: y + dy };
  return undefined;
}

/** The tile on which an island's landmark stands. */
export function siteOf(grid: SeaGrid, { cx, cy, building: b }: SeaIsland): Point {
  if (b) return { x: b.x + b.w / 2 - 0.5, y: b.y + b.h / 2 - 0.5 };
  const middle = { x: clamp(cx, 0, grid.width - 1), y: clamp(cy, 0, grid.height - 1) };
  return tileNear(grid, middle, (code) => code === TILE.grass || code === TILE.path) ?? middle;
}
