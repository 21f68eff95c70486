/** Islands, piers and the coast inside the chart, chunk by chunk: sloping ground with flat faces down to the water. */

import { BufferAttribute, BufferGeometry, Color, Group, Mesh } from 'three';
import { clamp } from '../../../core/motion.ts';
import { facetMaterial } from '../../../core/pieces.ts';
import { hash1 } from '../../../core/random.ts';
import { type ChunkAt, chunkBounds, chunkKey, isOpen, TILE } from '../chart/grid.ts';
import type { SeaContext } from '../context.ts';
import { cellH, LAND_C, LAND_H, SHORE } from './ground.ts';

interface Land {
  /** Builds a chunk, or builds it anew: its tiles or those beside it have changed. */
  build(chunk: ChunkAt): void;
  /** How many chunks have land. */
  count(): number;
}

const WET = new Color(0xbfa978);
const SHOAL = new Color(0x8fcfc2);
const FOOT = -0.75;
const DECK = LAND_H[TILE.pier]!;

const tints = Object.fromEntries(Object.entries(LAND_C).map(([code, hex]) => [code, new Color(hex)]));

/** North-west, north-east, south-east and south-west of a tile, in steps from its own corner. */
const CORNERS = [
  [0, 0],
  [1, 0],
  [1, 1],
  [0, 1],
] as const;
/** The neighbour on each side, between a corner and the next. */
const SIDES = [
  [0, -1],
  [1, 0],
  [0, 1],
  [-1, 0],
] as const;

/** Water that a tile touches with a corner only makes a beach of it, too. */
const AROUND = [-1, 0, 1].flatMap((dx) => [-1, 0, 1].map((dy) => [dx, dy] as const));

interface Corner {
  x: number;
  h: number;
  z: number;
}

export function createLand({ grid, stage }: SeaContext): Land {
  const group = new Group();
  const chunks = new Map<string, Mesh>();
  stage.scene.add(group);

  let places: number[] = [];
  let colours: number[] = [];
  const colour = new Color();
  const wetted = new Color();
  const shade = new Color();

  function put({ x, h, z }: Corner, { r, g, b }: Color): void {
    places.push(x, h, z);
    colours.push(r, g, b);
  }

  /** Shores run freely instead of in steps: their corners are moved, by both tiles alike. */
  function cornerAt(x: number, y: number): Corner {
    const [nw, ne] = [cellH(grid, x - 1, y - 1), cellH(grid, x, y - 1)];
    const [sw, se] = [cellH(grid, x - 1, y), cellH(grid, x, y)];
    const h = (nw + ne + sw + se) / 4;
    const straight = Math.min(nw, ne, sw, se) >= SHORE || Math.max(nw, ne, sw, se) <= SHORE;
    // Planks are laid in a line, and the ground joins them.
    if (straight || besidePier(x, y)) return { x, h, z: y };
    const aside = (a: number, b: number) => 0.55 * (hash1(a, b) - 0.5);
    return { x: x + aside(3 * x + 7, 5 * y + 11), h, z: y + aside(7 * x + 3, 3 * y + 5) };
  }

  const besidePier = (x: number, y: number) => CORNERS.some(([dx, dy]) => grid.at(x - dx, y - dy) === TILE.pier);

  function wet({ h }: Corner, base: Color): Color {
    wetted.copy(base);
    if (h < 0.17) wetted.lerp(WET, 0.75 * Math.min(1, (0.17 - h) / 0.17));
    if (h < 0.02) wetted.lerp(SHOAL, clamp((0.02 - h) / 0.2, 0, 1));
    return wetted;
  }

  /** Sides down into the water, where `open` says so, seen from outside. */
  function skirts(corners: readonly Corner[], foot: number, tint: Color, open: (side: number) => boolean): void {
    for (let side = 0; side < 4; side++) {
      if (!open(side)) continue;
      const [a, b] = [corners[side]!, corners[(side + 1) % 4]!];
      for (const corner of [a, b, { ...b, h: foot }, a, { ...b, h: foot }, { ...a, h: foot }]) put(corner, tint);
    }
  }

  function pier(x: number, y: number): void {
    colour.copy(tints[TILE.pier]!).multiplyScalar(x % 2 ? 1.07 : 0.95);
    const corners = CORNERS.map(([dx, dy]): Corner => ({ x: x + dx, h: DECK, z: y + dy }));
    const [nw, ne, se, sw] = corners as [Corner, Corner, Corner, Corner];
    for (const corner of [nw, sw, se, nw, se, ne]) put(corner, colour);
    shade.copy(colour).multiplyScalar(0.62);
    skirts(corners, -0.7, shade, (side) => beside(x, y, side) !== TILE.pier);
  }

  const beside = (x: number, y: number, side: number) => grid.at(x + SIDES[side]![0], y + SIDES[side]![1]);

  function ground(x: number, y: number, code: number, corners: readonly [Corner, Corner, Corner, Corner]): void {
    const ashore = code === TILE.mainland && AROUND.some(([dx, dy]) => isOpen(grid.at(x + dx, y + dy)));
    const tone = 1 + 0.08 * (hash1(x, y) - 0.5);
    colour.copy(tints[ashore ? TILE.beach : code]!).multiplyScalar(tone);
    const [nw, ne, se, sw] = corners;
    const slanted = Math.abs(nw.h - se.h) <= Math.abs(ne.h - sw.h);
    for (const corner of slanted ? [nw, sw, se, nw, se, ne] : [nw, sw, ne, ne, sw, se])
      put(corner, wet(corner, colour));
    shade.copy(colour).multiplyScalar(0.6);
    skirts(corners, FOOT, shade, (side) => {
      const next = beside(x, y, side);
      return next === TILE.pier || !(next in LAND_H);
    });
  }

  return {
    build(chunk) {
      const key = chunkKey(chunk.cx, chunk.cy);
      const old = chunks.get(key);
      old?.removeFromParent();
      old?.geometry.dispose();
      chunks.delete(key);
      places = [];
      colours = [];
      const { x0, y0, x1, y1 } = chunkBounds(grid, chunk);
      // Up to four tiles share a corner.
      const known: Corner[] = [];
      const corner = (x: number, y: number) => {
        const at = (y - y0) * (x1 - x0 + 2) + x - x0;
        known[at] ??= cornerAt(x, y);
        return known[at];
      };
      for (let y = y0; y <= Math.min(y1, grid.height - 1); y++)
        for (let x = x0; x <= Math.min(x1, grid.width - 1); x++) {
          const code = grid.at(x, y);
          if (code === TILE.pier) pier(x, y);
          else if (code in LAND_H)
            ground(x, y, code, [corner(x, y), corner(x + 1, y), corner(x + 1, y + 1), corner(x, y + 1)]);
        }
      if (places.length === 0) return;
      const shape = new BufferGeometry()
        .setAttribute('position', new BufferAttribute(new Float32Array(places), 3))
        .setAttribute('color', new BufferAttribute(new Float32Array(colours), 3));
      const mesh = new Mesh(shape, facetMaterial);
      mesh.matrixAutoUpdate = false;
      chunks.set(key, mesh);
      group.add(mesh);
    },
    count: () => chunks.size,
  };
}
