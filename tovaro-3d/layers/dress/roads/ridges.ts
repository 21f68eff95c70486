/**
 * Rolling hills where the map has mountains: one surface of large facets that rises from the edge of the mountains and
 * hides most of the crags inside them. It stays on mountain tiles, away from whatever was built there.
 */

import { landOf } from '../../../art/env/outdoor/land.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { hash1, valueNoise } from '../../../core/random.ts';
import { solid } from '../../../core/shapes.ts';
import { tileBeyond } from '../../../model/surroundings.ts';
import type { Clearing } from '../../live/api.ts';
import type { DressFrame, DressKit, DressPart } from '../api.ts';
import type { Answer, DressPlace, Ground } from '../scenery.ts';

interface RidgeStats {
  blocks: number;
}

/** Tells whether a tile belongs to the open mountains. */
export type IsOpen = (x: number, y: number) => boolean;

/** The hills are made in blocks of so many tiles. */
export const SIDE = 16;
const RANGE = 60;
/** The facets' corners lie so many tiles apart. */
const STEP = 2;
/** How high a corner rises by the number of steps to the edge of the mountains. */
const RISE = [0, 2.3, 4, 4.8] as const;
const DEEPEST = RISE.length - 1;
const MARGIN = DEEPEST * STEP;

const ROCK = [0x8a7f70, 0x7a7064, 0x968a76, 0x6e665c, 0x8f846a] as const;
const GREEN = [0x5e8a3e, 0x4f7d3a] as const;

/** Which tiles belong to the open mountains; null while some of the land around a block has not arrived. */
function mountains({ city, tileAt }: Ground, x0: number, y0: number, clearings: readonly Clearing[]): IsOpen | null {
  const side = SIDE + 2 * MARGIN;
  const open = new Uint8Array(side * side);
  const keyOf = (x: number, y: number) => (y - y0 + MARGIN) * side + x - x0 + MARGIN;
  for (let y = y0 - MARGIN; y < y0 + SIDE + MARGIN; y++)
    for (let x = x0 - MARGIN; x < x0 + SIDE + MARGIN; x++) {
      const known = tileAt(x, y);
      const tile = known === ' ' ? tileBeyond(city, x, y) : known;
      if (tile === ' ') return null;
      if (tile === 'm') open[keyOf(x, y)] = 1;
    }
  if (!open.includes(1)) return () => false;
  const land = landOf({ city, x0, y0, x1: x0 + SIDE, y1: y0 + SIDE, tileAt });
  const cleared = (x: number, y: number) =>
    clearings.some((one) => Math.max(Math.abs(one.x - x), Math.abs(one.y - y)) <= one.r);
  // Once for each tile: every corner of the surface asks for all those around it.
  for (let y = y0 - MARGIN; y < y0 + SIDE + MARGIN; y++)
    for (let x = x0 - MARGIN; x < x0 + SIDE + MARGIN; x++) {
      const key = keyOf(x, y);
      if (open[key] === 1 && (!land.free(x, y) || cleared(x, y))) open[key] = 0;
    }
  return (x, y) => open[keyOf(x, y)] === 1;
}

/** A corner of the surface, and how many steps it lies within the mountains. */
interface Corner {
  at: Vec3;
  depth: number;
}

/** The ground of a block and what lies `MARGIN` tiles around it, in squares between the corners. */
const SQUARES = (SIDE + 2 * MARGIN) / STEP;

/** Which squares lie within the mountains. */
function openSquares(isOpen: IsOpen, x0: number, y0: number): boolean[] {
  return Array.from({ length: SQUARES ** 2 }, (_, i) => {
    const [x, y] = [x0 - MARGIN + STEP * (i % SQUARES), y0 - MARGIN + STEP * Math.floor(i / SQUARES)];
    for (let v = y; v < y + STEP; v++) for (let u = x; u < x + STEP; u++) if (!isOpen(u, v)) return false;
    return true;
  });
}

/** Looks at the outermost of the squares up to `r` steps around a corner: the others have been looked at before. */
function ringIsOpen(open: readonly boolean[], i: number, j: number, r: number): boolean {
  const [left, top, last] = [i + DEEPEST - r, j + DEEPEST - r, 2 * r - 1];
  const at = (u: number, v: number) => open[(top + v) * SQUARES + left + u];
  for (let k = 0; k <= last; k++) if (!(at(k, 0) && at(k, last) && at(0, k) && at(last, k))) return false;
  return true;
}

/** Two facets of the surface with their colours, and the ends of the edge that they share. */
interface Slope {
  x: number;
  y: number;
  facets: readonly (readonly [corners: readonly Vec3[], colour: number])[];
  ends: readonly [Corner, Corner];
}

/** The surface of a block, row by row. */
export function* slopes(isOpen: IsOpen, x0: number, y0: number): Generator<readonly Slope[]> {
  const open = openSquares(isOpen, x0, y0);
  const corner = (i: number, j: number): Corner => {
    const [x, y] = [x0 + STEP * i, y0 + STEP * j];
    let depth = 0;
    while (depth < DEEPEST && ringIsOpen(open, i, j, depth + 1)) depth++;
    if (depth === 0) return { at: [x, -0.05, y], depth };
    const hills = valueNoise(x / 7, y / 7, (ix, iy) => hash1(ix, iy, 42));
    const high = RISE[depth]! * (0.9 + 0.25 * hash1(x, y, 43)) + 0.8 * (depth - 1) * (hills - 0.35);
    return { at: [x + hash1(x, y, 44) - 0.5, high, y + hash1(x, y, 45) - 0.5], depth };
  };
  let above: Corner[] = [];
  for (let j = 0; j <= SIDE / STEP; j++) {
    const row = Array.from({ length: SIDE / STEP + 1 }, (_, i) => corner(i, j));
    const found: Slope[] = [];
    for (let i = 1; i < row.length && j > 0; i++) {
      const [a, b, c, d] = [above[i - 1]!, above[i]!, row[i]!, row[i - 1]!];
      if (Math.max(a.depth, b.depth, c.depth, d.depth) === 0) continue;
      const [x, y] = [x0 + STEP * i, y0 + STEP * j];
      const falls = hash1(x, y, 46) < 0.5;
      const halves = falls
        ? [
            [a, d, c],
            [a, c, b],
          ]
        : [
            [a, d, b],
            [b, d, c],
          ];
      const facets = halves.map(
        (half, k) => [half.map(({ at }) => at), ROCK[Math.floor(ROCK.length * hash1(x, y, 47 + k))]!] as const,
      );
      found.push({ x, y, facets, ends: falls ? [a, c] : [b, d] });
    }
    above = row;
    yield found;
  }
}

function* build(ground: Ground, x0: number, y0: number, clearings: readonly Clearing[]): Generator<void, Answer> {
  const { props, quality } = ground;
  const isOpen = mountains(ground, x0, y0, clearings);
  if (!isOpen) return 'not yet';
  yield;
  props.seed(7 + 131 * x0 + y0);
  let some = false;
  for (const row of slopes(isOpen, x0, y0)) {
    for (const { x, y, facets, ends } of row) {
      some = true;
      for (const [corners, rock] of facets) props.polygon(corners, rock, 0.08);
      const [a, c] = ends;
      const luck = hash1(x, y, 50);
      if (quality === 'low' || luck > 0.25 || Math.min(a.depth, c.depth) === 0) continue;
      const at = [0, 1, 2].map((k) => (a.at[k]! + c.at[k]!) / 2) as unknown as Vec3;
      props.put(solid(20), at, [1.1, 0.8, 1.1], GREEN[luck < 0.1 ? 0 : 1]!, 9 * luck, 0.1);
    }
    yield;
  }
  return some ? 'built' : 'never';
}

export function createRidges({ scenery }: DressKit): DressPart<RidgeStats> {
  function* places({ at, clearings }: DressFrame, reach: number): Generator<DressPlace> {
    const all = clearings();
    const first = (middle: number) => Math.floor((middle - reach) / SIDE) * SIDE;
    for (let y = first(at.z); y < at.z + reach; y += SIDE)
      for (let x = first(at.x); x < at.x + reach; x += SIDE) {
        const [cx, cz, half] = [x + SIDE / 2, y + SIDE / 2, SIDE / 2];
        const near = all.filter((one) => Math.max(Math.abs(one.x - cx), Math.abs(one.y - cz)) < half + MARGIN + one.r);
        yield {
          key: `${x} ${y}`,
          look: near.flatMap((one) => [one.x, one.y, one.r]).join(' '),
          x: cx,
          z: cz,
          reach: half,
          build: (ground) => build(ground, x, y, near),
        };
      }
  }
  // One without its neighbours would end in a cliff.
  const kind = scenery.add(RANGE, places, true);
  return { update() {}, stats: () => ({ blocks: kind.near.length }), dispose() {} };
}
