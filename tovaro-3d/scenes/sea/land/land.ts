/** Islands, piers and the coast inside the chart, chunk by chunk: sloping ground with flat faces down to the water. */

import { BufferAttribute, BufferGeometry, Color, Group, Mesh } from 'three';
import { clamp } from '../../../core/motion.ts';
import { facetMaterial } from '../../../core/pieces.ts';
import { hash1 } from '../../../core/random.ts';
import { type ChunkAt, chunkBounds, chunkKey, isOpen, TILE } from '../chart/grid.ts';
import type { SeaContext } from '../context.ts';
import { cornerGround, LAND_C, LAND_H, SIDES, tileGround } from './ground.ts';

interface Land {
  /** Builds a chunk, or builds it anew: its tiles or those beside it have changed. */
  build(chunk: ChunkAt): void;
  /** How many chunks have land. */
  count(): number;
}

const WET = new Color(0xbfa978);
const SHOAL = new Color(0x8fcfc2);
const DECK = LAND_H[TILE.pier]!;
/** A pier's sides end under water. */
const FOOT = -0.7;

const tints = Object.fromEntries(Object.entries(LAND_C).map(([code, hex]) => [code, new Color(hex)]));

/** North-west, north-east, south-east and south-west of a tile, in steps from its own corner. */
const CORNERS = [
  [0, 0],
  [1, 0],
  [1, 1],
  [0, 1],
] as const;

/** Water that a tile touches with a corner only makes a beach of it, too. */
const AROUND = [-1, 0, 1].flatMap((dx) => [-1, 0, 1].map((dy) => [dx, dy] as const));

interface Corner {
  x: number;
  h: number;
  z: number;
  /** Water touches it. */
  wet: boolean;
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

  function put({ x, h, z }: Omit<Corner, 'wet'>, { r, g, b }: Color): void {
    places.push(x, h, z);
    colours.push(r, g, b);
  }

  /** Shores run freely instead of in steps: their corners are moved, by both tiles alike. */
  function cornerAt(x: number, y: number): Corner {
    const { h, wet } = cornerGround(grid, x, y);
    // Planks are laid in a line, and the ground joins them.
    if (!wet || besidePier(x, y)) return { x, h, z: y, wet };
    const aside = (a: number, b: number) => 0.55 * (hash1(a, b) - 0.5);
    return { x: x + aside(3 * x + 7, 5 * y + 11), h, z: y + aside(7 * x + 3, 3 * y + 5), wet };
  }

  const besidePier = (x: number, y: number) => CORNERS.some(([dx, dy]) => grid.at(x - dx, y - dy) === TILE.pier);

  function wet({ h }: Pick<Corner, 'h'>, base: Color): Color {
    wetted.copy(base);
    if (h < 0.17) wetted.lerp(WET, 0.75 * Math.min(1, (0.17 - h) / 0.17));
    if (h < 0.02) wetted.lerp(SHOAL, clamp((0.02 - h) / 0.2, 0, 1));
    return wetted;
  }

  function pier(x: number, y: number): void {
    colour.copy(tints[TILE.pier]!).multiplyScalar(x % 2 ? 1.07 : 0.95);
    const corners = CORNERS.map(([dx, dy]) => ({ x: x + dx, h: DECK, z: y + dy }));
    for (const corner of [0, 3, 2, 0, 2, 1]) put(corners[corner]!, colour);
    shade.copy(colour).multiplyScalar(0.62);
    for (const [side, [dx, dy]] of SIDES.entries()) {
      if (grid.at(x + dx, y + dy) === TILE.pier) continue;
      const [a, b] = [corners[side]!, corners[(side + 1) % 4]!];
      for (const corner of [a, b, { ...b, h: FOOT }, a, { ...b, h: FOOT }, { ...a, h: FOOT }]) put(corner, shade);
    }
  }

  function ground(x: number, y: number, code: number, corners: readonly [Corner, Corner, Corner, Corner]): void {
    const ashore = code === TILE.mainland && AROUND.some(([dx, dy]) => isOpen(grid.at(x + dx, y + dy)));
    const tone = 1 + 0.08 * (hash1(x, y) - 0.5);
    colour.copy(tints[ashore ? TILE.beach : code]!).multiplyScalar(tone);
    const shore = corners.some((corner) => corner.wet) ? tileGround(grid, x, y, corners) : null;
    if (shore?.narrow) {
      const mean = (some: readonly Corner[], h: number) => ({
        x: some.reduce((sum, corner) => sum + corner.x / some.length, 0),
        h,
        z: some.reduce((sum, corner) => sum + corner.z / some.length, 0),
      });
      const top = mean(corners, shore.middle);
      const rim = corners.flatMap((corner, i) => [corner, mean([corner, corners[(i + 1) % 4]!], shore.sides[i]!)]);
      for (const [i, one] of rim.entries())
        for (const corner of [top, rim[(i + 1) % 8]!, one]) put(corner, wet(corner, colour));
      return;
    }
    const [nw, ne, se, sw] = corners;
    const slanted = Math.abs(nw.h - se.h) <= Math.abs(ne.h - sw.h);
    for (const corner of slanted ? [nw, sw, se, nw, se, ne] : [nw, sw, ne, ne, sw, se])
      put(corner, wet(corner, colour));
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
