/** The ground of a chunk: one mesh of coloured tiles, banks where it steps down, curbs along the roads. */

import { BufferAttribute, BufferGeometry, Mesh } from 'three';
import { linearRgb, lookup } from '../../core/outside.ts';
import { box } from '../../core/shapes.ts';
import { tag } from '../../model/chunk-site.ts';
import { groundColor, groundHeight } from '../settings.ts';
import { rawTile } from '../tiles.ts';
import type { ChunkBuild } from './chunk.ts';

const BANK = 0x7a6a4e;
const CURB = 0xb8ae98;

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
};

export const SIDES = [
  [0, -1],
  [0, 1],
  [-1, 0],
  [1, 0],
] as const;

/** What grows beside a road gets a curb between. */
const SOFT = 'gFfPck';

/** Four corners a tile, so that neighbours of other colours meet in a sharp edge; tiles not received have none. */
export function* buildGround(build: ChunkBuild): Generator<void, void> {
  const { ctx, x0, y0, x1, y1, tileAt } = build;
  const tiles = ctx.layers.env.tiles(build);
  yield;
  const most = (x1 - x0) * (y1 - y0);
  const position = new Float32Array(most * 12);
  const color = new Float32Array(most * 12);
  const kind = new Float32Array(most * 4);
  const index = new Uint16Array(most * 6);
  let n = 0;
  for (let y = y0; y < y1; y++) {
    for (let x = x0; x < x1; x++) {
      const t = tileAt(x, y);
      if (t === ' ') continue;
      const i = (y - y0) * (x1 - x0) + (x - x0);
      const own = tiles.col[i]!;
      const [r, g, b] = linearRgb(own >= 0 ? own : groundColor(ctx.palette, t));
      const shade = tiles.mul[i]!;
      const height = groundHeight(t);
      const code = tiles.kind[i]! || lookup(KIND, t, 0);
      for (let corner = 0; corner < 4; corner++) {
        const v = n * 4 + corner;
        const cx = x + (corner & 1);
        const cz = y + (corner >> 1);
        const tint = tiles.macro(cx, cz);
        position.set([cx, height, cz], v * 3);
        color.set([r * shade * tint[0], g * shade * tint[1], b * shade * tint[2]], v * 3);
        kind[v] = code;
      }
      const v = n * 4;
      index.set([v, v + 2, v + 1, v + 1, v + 2, v + 3], n * 6);
      n++;
    }
    if (y % 8 === 7) yield;
  }
  if (n === 0) return;
  const normal = new Int8Array(n * 16);
  for (let v = 0; v < n * 4; v++) normal[v * 4 + 1] = 127;
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(position.slice(0, n * 12), 3));
  geometry.setAttribute('normal', new BufferAttribute(normal, 4, true));
  geometry.setAttribute('color', new BufferAttribute(color.slice(0, n * 12), 3));
  geometry.setAttribute('aKind', new BufferAttribute(kind.slice(0, n * 4), 1));
  geometry.setIndex(new BufferAttribute(index.slice(0, n * 6), 1));
  geometry.computeBoundingSphere();
  const ground = tag(new Mesh(geometry, ctx.layers.env.ground.material), { ground: true });
  ground.receiveShadow = ctx.shadow > 0;
  build.group.add(ground);
}

/** Earth banks where the ground steps down to water, and curbs between roads and soft ground. */
export function edges(build: ChunkBuild, x: number, y: number, t: string): void {
  const { pieces, tileAt } = build;
  const low = groundHeight(t);
  if (low >= 0 && t !== 'R') return;
  for (const [dx, dy] of SIDES) {
    if (low < 0) {
      const neighbour = rawTile(build.city, x + dx, y + dy);
      const high = neighbour === ' ' ? low : groundHeight(neighbour);
      if (high <= low) continue;
      const size = dx ? ([0.04, high - low + 0.02, 1] as const) : ([1, high - low + 0.02, 0.04] as const);
      pieces.place(box(), BANK, [x + 0.5 + dx / 2, (high + low) / 2, y + 0.5 + dy / 2], size);
    } else {
      const beside = tileAt(x + dx, y + dy);
      if (beside === ' ' || !SOFT.includes(beside)) continue;
      const size = dx ? ([0.08, 0.1, 1] as const) : ([1, 0.1, 0.08] as const);
      pieces.place(box(), CURB, [x + 0.5 + dx * 0.46, 0.05, y + 0.5 + dy * 0.46], size);
    }
  }
}
