/** The ground of a chunk: one mesh of coloured tiles, banks where it steps down, curbs along the roads. */

import { Box3, BufferAttribute, BufferGeometry, Mesh, Vector3 } from 'three';
import type { GroundTiles, TileSource } from '../../../art/env/ground-tiles.ts';
import { type Cell, wholeCell } from '../../../core/cells.ts';
import { linearRgb, lookup } from '../../../core/outside.ts';
import { box } from '../../../core/shapes.ts';
import { tag } from '../../../model/chunk-site.ts';
import { groundColor, groundHeight } from '../settings.ts';
import type { ChunkBuild } from './chunk.ts';

/** Banks, and what lies under walls: one sees it where they open. */
const EARTH = 0x7a6a4e;
const CURB = 0xb8ae98;
const FOAM = 0xa9c4c8;
/** What lies lower is water. */
const BEACH = -0.1;

/** The ground kind by tile character, where the environment names none. */
const KIND: Record<string, number> = {
  q: 6,
  r: 4,
  R: 1,
  O: 1,
  g: 2,
  P: 2,
  f: 3,
  s: 4,
  w: 4,
  F: 5,
  M: 6,
  m: 6,
  c: 7,
  W: 9,
};

export const SIDES = [
  [0, -1],
  [0, 1],
  [-1, 0],
  [1, 0],
] as const;

/** The corners of a tile's two triangles, seen from above. */
const QUAD = [0, 2, 1, 1, 2, 3];

/** Side of the squares that the ground is written in, in tiles. */
const SQUARE = 8;

/** What grows beside a road gets a curb between. */
const SOFT = 'gFfPck';

/** The environment's tint at every corner of the chunk's tiles, row by row; four tiles share each. */
function* cornerTints({ x0, y0, x1, y1 }: TileSource, { macro }: GroundTiles): Generator<void, Float32Array> {
  const columns = x1 - x0 + 1;
  const tints = new Float32Array(columns * (y1 - y0 + 1) * 3);
  let at = 0;
  for (let z = y0; z <= y1; z++) {
    for (let x = x0; x <= x1; x++) {
      const tint = macro(x, z);
      for (let c = 0; c < 3; c++) tints[at++] = tint[c]!;
    }
    if (z % 8 === 7) yield;
  }
  return tints;
}

/** Four corners a tile, so that neighbours of other colours meet in a sharp edge; tiles not received have none. */
export function* buildGround(build: TileSource & Pick<ChunkBuild, 'ctx' | 'group'>): Generator<void, void> {
  const { ctx, x0, y0, x1, y1, tileAt } = build;
  const tiles = ctx.layers.env.tiles(build);
  yield;
  const columns = x1 - x0;
  const most = columns * (y1 - y0);
  const tints = yield* cornerTints(build, tiles);
  const position = new Float32Array(most * 12);
  const color = new Float32Array(most * 16).fill(1);
  const kind = new Float32Array(most * 4);
  const index = new Uint16Array(most * 6);
  const cells: Cell[] = [];
  let n = 0;
  let lowest = 0;
  function write(x: number, y: number): void {
    const t = tileAt(x, y);
    if (t === ' ') return;
    const i = (y - y0) * columns + (x - x0);
    const own = tiles.col[i]!;
    const base = linearRgb(own >= 0 ? own : t === 'W' ? EARTH : groundColor(ctx.palette, t));
    const shade = tiles.mul[i]!;
    const height = groundHeight(t) - (tiles.sunk?.[i] ?? 0);
    lowest = Math.min(lowest, height);
    const code = tiles.kind[i]! || lookup(KIND, t, 0);
    for (let corner = 0; corner < 4; corner++) {
      const [right, down] = [corner & 1, corner >> 1];
      const tint = ((y - y0 + down) * (columns + 1) + x - x0 + right) * 3;
      const v = n * 4 + corner;
      position[v * 3] = x + right;
      position[v * 3 + 1] = height;
      position[v * 3 + 2] = y + down;
      for (let c = 0; c < 3; c++) color[v * 4 + c] = base[c]! * shade * tints[tint + c]!;
      kind[v] = code;
    }
    for (let k = 0; k < 6; k++) index[n * 6 + k] = n * 4 + QUAD[k]!;
    n++;
  }
  // Square by square, since a picture leaves out those that it does not see.
  for (let top = y0; top < y1; top += SQUARE) {
    for (let left = x0; left < x1; left += SQUARE) {
      const [right, bottom] = [Math.min(x1, left + SQUARE), Math.min(y1, top + SQUARE)];
      const from = n * 6;
      lowest = -0.3;
      for (let y = top; y < bottom; y++) for (let x = left; x < right; x++) write(x, y);
      const box = new Box3(new Vector3(left, lowest, top), new Vector3(right, 0.2, bottom));
      if (n * 6 > from) cells.push(wholeCell(box, from, n * 6));
    }
    yield;
  }
  if (n === 0) return;
  const normal = new Int8Array(n * 16);
  for (let v = 0; v < n * 4; v++) normal[v * 4 + 1] = 127;
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(position.subarray(0, n * 12), 3));
  geometry.setAttribute('normal', new BufferAttribute(normal, 4, true));
  geometry.setAttribute('color', new BufferAttribute(color.subarray(0, n * 16), 4));
  geometry.setAttribute('aKind', new BufferAttribute(kind.subarray(0, n * 4), 1));
  geometry.setIndex(new BufferAttribute(index.subarray(0, n * 6), 1));
  geometry.userData.cells = cells;
  geometry.computeBoundingSphere();
  const ground = tag(new Mesh(geometry, ctx.layers.env.ground.material), { ground: true });
  ground.receiveShadow = ctx.shadow > 0;
  build.group.add(ground);
}

/** Earth banks where the ground steps down to water, and curbs between roads and soft ground. */
export function edges(build: Pick<ChunkBuild, 'pieces' | 'tileAt'>, x: number, y: number, t: string): void {
  const { pieces, tileAt } = build;
  const low = groundHeight(t);
  if (low >= 0 && t !== 'R') return;
  for (const [dx, dy] of SIDES) {
    if (low < 0) {
      const neighbour = tileAt(x + dx, y + dy);
      const high = neighbour === ' ' ? low : groundHeight(neighbour);
      if (high <= low) continue;
      const size = dx ? ([0.04, high - low + 0.02, 1] as const) : ([1, high - low + 0.02, 0.04] as const);
      // A river runs into the sea without a bank.
      const colour = high < BEACH ? FOAM : EARTH;
      // As far away as the ground shows: without them one sees the sky between land and water.
      pieces.telling().place(box(), colour, [x + 0.5 + dx / 2, (high + low) / 2, y + 0.5 + dy / 2], size);
    } else {
      const beside = tileAt(x + dx, y + dy);
      if (beside === ' ' || !SOFT.includes(beside)) continue;
      const size = dx ? ([0.08, 0.1, 1] as const) : ([1, 0.1, 0.08] as const);
      pieces.place(box(), CURB, [x + 0.5 + dx * 0.46, 0.05, y + 0.5 + dy * 0.46], size);
    }
  }
}
