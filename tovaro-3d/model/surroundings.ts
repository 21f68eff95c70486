/** The land around the map. No server tells of it: it goes on as it is at the map's edge. */

import { clamp } from '../core/motion.ts';
import { tileHash, valueNoise } from '../core/random.ts';
import { rawTile } from './tiles.ts';
import type { CityModel, TileBounds } from './types.ts';

/** What has been built ends with the map, but for streets that lead out of it; the rest is grass. */
const GOES_ON: Readonly<Record<string, string>> = {
  ...{ s: 's', r: 's', p: 's', w: 'w', b: 'w' },
  ...{ c: 'c', q: 'q', F: 'F', M: 'M', m: 'm', g: 'g', ' ': ' ' },
};
/** A street that leads out of the map is no wider, and begins at least so far within. */
const WIDEST = 4;
const LONG = 5;
/** Shores, rivers and the edges of woods swing to and fro by up to so many tiles, in bends about as long. */
export const SWING = 8;
const BEND = 22;
/** So far out nothing grows beside houses that stand at the edge. */
const CLEAR = 3;

/** What lies along the four edges of a map, from west to east and from north to south. */
interface Edges {
  north: string;
  south: string;
  west: string;
  east: string;
}

const known = new WeakMap<readonly string[], Edges>();

/** What goes on outside an edge whose tiles `at` gives by their number, and how deep they lie within the map. */
function readEdge(length: number, at: (i: number, depth: number) => string): string {
  const isStreet = (i: number) => {
    for (let depth = 0; depth < LONG; depth++) if (at(i, depth) !== 'R') return false;
    return true;
  };
  let edge = '';
  for (let i = 0; i < length; ) {
    let end = i;
    while (end < length && isStreet(end)) end++;
    if (end > i) {
      edge += (end - i <= WIDEST ? 'R' : 'P').repeat(end - i);
      i = end;
    } else {
      edge += GOES_ON[at(i++, 0)] ?? 'P';
    }
  }
  return edge;
}

function edgesOf(city: CityModel): Edges {
  let edges = known.get(city.grid);
  if (!edges) {
    const { width, height } = city;
    edges = {
      north: readEdge(width, (x, depth) => rawTile(city, x, depth)),
      south: readEdge(width, (x, depth) => rawTile(city, x, height - 1 - depth)),
      west: readEdge(height, (y, depth) => rawTile(city, depth, y)),
      east: readEdge(height, (y, depth) => rawTile(city, width - 1 - depth, y)),
    };
    known.set(city.grid, edges);
  }
  return edges;
}

const bends = (x: number, y: number) => tileHash(x, y, 91);

/** The character of a tile outside the map; a blank on it, and beside what has not arrived. */
export function tileBeyond(city: CityModel, x: number, y: number): string {
  const { width, height } = city;
  const outX = x < 0 ? -x : x - width + 1;
  const outY = y < 0 ? -y : y - height + 1;
  const out = Math.max(outX, outY);
  if (out <= 0) return ' ';
  const { north, south, west, east } = edgesOf(city);
  const [edge, at] = outX >= outY ? [x < 0 ? west : east, y] : [y < 0 ? north : south, x];
  const last = edge.length - 1;
  if (edge[at] === 'R') return 'R';
  const swing = 2 * Math.min(SWING, 0.4 * out) * (valueNoise(x / BEND, y / BEND, bends) - 0.5);
  const tile = edge[clamp(at + Math.round(swing), 0, last)] ?? ' ';
  return tile === 'R' || (tile === 'P' && out > CLEAR) ? 'g' : tile;
}

/**
 * The edge beside a stretch of tiles outside the map, and `more` tiles to either side of it. Its land follows from
 * that, with `SWING` more.
 */
export function edgeBeside(city: CityModel, { x0, y0, x1, y1 }: TileBounds, more = 0): string {
  const { width, height } = city;
  const { north, south, west, east } = edgesOf(city);
  const part = (edge: string, from: number, to: number) => {
    const last = edge.length - 1;
    return edge.slice(clamp(from - more, 0, last), clamp(to + more, 0, last) + 1);
  };
  return [
    y0 < 0 ? part(north, x0, x1) : '',
    y1 >= height ? part(south, x0, x1) : '',
    x0 < 0 ? part(west, y0, y1) : '',
    x1 >= width ? part(east, y0, y1) : '',
  ].join('|');
}
