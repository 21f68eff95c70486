/** The valley of crystals: a wall of rock around bare ground, clusters that glow, and the pit where they are dug. */

import { MeshPhongMaterial } from 'three';
import { shared } from '../../../core/dispose.ts';
import { facetMaterial, type Pieces } from '../../../core/pieces.ts';
import type { Quality } from '../../../core/quality.ts';
import { cellHash } from '../../../core/random.ts';
import { BOTH, range } from '../../../core/series.ts';
import { cylinder, peak } from '../../../core/shapes.ts';
import type { ChunkSite } from '../../../model/chunk-site.ts';
import { box, cyl, cyl12 } from '../../kit/prims.ts';
import type { Land, Region } from './land.ts';
import { ALONG_Z, rock } from './tools.ts';

/**
 * Fills the crystal valley in two ways: tile by tile with cliffs, crystals, rubble and dead trees,
 * and once per region with the pit and its large clusters. Both ways take the pit's place from the
 * same function, so the scattered things leave room for it. Chance comes from hashed tile
 * coordinates and not from a running state, so the order of tiles does not matter. Above low
 * quality the crystals share one material, whose glow is set by a callback in the site's anim
 * list.
 */
export const isCrystalValley = ({ id }: { id: unknown }) => id === 'crystal_valley';

/** Shared by the page, and it breathes at the same pace everywhere. */
const crystalMaterial = shared(
  new MeshPhongMaterial({
    vertexColors: true,
    flatShading: true,
    shininess: 80,
    specular: 0xd8d0ff,
    emissive: 0x4a3aa0,
    emissiveIntensity: 0.6,
    name: 'crystals',
  }),
);

/**
 * Swings between 0.144 and 0.72, once in about 5.2 seconds. Several chunks may call it in one
 * frame, as it sets a value and adds nothing up.
 */
const breathe = (seconds: number): void => {
  crystalMaterial.emissiveIntensity = 0.72 * (0.6 + 0.4 * Math.sin(1.2 * (seconds % 10_000)));
};
/**
 * Sets the value again at each call, because breathe may have left the shared material at another
 * brightness.
 */
const glowSteadily = (): void => {
  crystalMaterial.emissiveIntensity = 0.56;
};

function shine({ anim }: ChunkSite, quality: Quality): void {
  const light = quality === 'high' ? breathe : glowSteadily;
  // This finds the callback by identity, so it has to be one of the two constants above; a new
  // closure per call would be pushed again for each region.
  if (!anim.includes(light)) anim.push(light);
}

const PURPLE = [0x9a6ae8, 0xb88cff, 0x7a4ad0, 0xc8a8ff] as const;
const BLUE = [0x5a9ae8, 0x8ac4ff, 0x4a7ad8, 0xa8d8ff] as const;

/** Place, lean, width and height. */
const CLUSTER = [
  [0, 0, 0, 0.42, 0.95],
  [0.3, 0.12, 0.55, 0.3, 0.62],
  [-0.28, -0.1, -0.5, 0.34, 0.7],
  [0.06, 0.32, 0.25, 0.22, 0.42],
  [-0.12, -0.32, -0.3, 0.2, 0.36],
  [0.34, -0.25, 0.8, 0.16, 0.3],
] as const;

export function cluster(p: Pieces, purple: boolean, low: boolean): void {
  const [main, accent, seed] = purple ? [PURPLE, BLUE, 0] : [BLUE, PURPLE, 2];
  // Low quality keeps off the glowing material, in step with dressCrystals, which starts no light
  // there.
  const glass = p.in(low ? facetMaterial : crystalMaterial);
  for (const [i, [x, z, a, w, h]] of CLUSTER.entries()) {
    // Depends on the crystal and the seed alone, so clusters of one colour have the same shape;
    // their frames make them differ.
    const k = cellHash(i, seed, 5);
    const [wide, high] = [w * (0.8 + 0.4 * k), h * (0.7 + 0.7 * k)];
    const one = glass.frame([x, 0.02, z], [0.7 * a, a + k, -0.6 * a]);
    // With seed 0 only crystal 3 takes the accent, with seed 2 crystals 1 and 5 do. The palettes
    // need four entries for these indices.
    const colour = (i + seed) % 4 === 3 ? accent[i % 4]! : main[(i + seed) % 4]!;
    one.place(cylinder(6), colour, [0, high / 2, 0], [wide, high, wide]);
    // The tip's middle is at 1.22 and its height is 0.45 of the shaft's, so it begins at 0.995,
    // just inside the shaft, and no gap shows.
    one.place(peak(6), colour, [0, 1.22 * high, 0], [wide, 0.45 * high, wide]);
  }
  rock(p, [0, 0.05, 0], [1.15, 0.34, 1.05], 0x4f4a56);
  rock(p, [0.42, 0.04, -0.2], [0.55, 0.26, 0.5], 0x3f3b46);
  rock(p, [-0.4, 0.03, 0.3], [0.5, 0.2, 0.45], 0x5a5560);
}

function cliff(p: Pieces): void {
  rock(p, [0, 1.2, 0], [2, 2.6, 1.6], 0x8a8490);
  rock(p, [0.9, 0.8, 0.4], [1.4, 1.8, 1.3], 0x7a7480, 1);
  rock(p, [-0.8, 0.7, -0.3], [1.3, 1.5, 1.2], 0x9a94a0, 2);
  rock(p, [0.2, 2.3, -0.1], [1.1, 1.1, 1], 0x6a6470, 3);
}

function deadTree(p: Pieces): void {
  const bark = 0x5a4a3c;
  cyl(p, [0, 0.9, 0], [0.16, 1.8, 0.16], bark);
  cyl(p, [0.28, 1.5, 0], [0.07, 0.8, 0.07], bark, [0, 0, -0.8]);
  cyl(p, [-0.22, 1.25, 0.1], [0.06, 0.6, 0.06], bark, [0.3, 0, 0.9]);
  cyl(p, [0.05, 1.95, -0.15], [0.05, 0.5, 0.05], bark, [-0.6, 0, 0.2]);
}

export function rubbleHeap(p: Pieces): void {
  rock(p, [0, 0.2, 0], [0.8, 0.45, 0.7], 0x8a8278);
  rock(p, [0.3, 0.12, 0.2], [0.4, 0.28, 0.4], 0x6a645c, 1);
  rock(p, [-0.25, 0.1, -0.15], [0.35, 0.22, 0.3], 0x9a9488, 2);
}

/** The way in from the south is wider than the one from the west. */
function isWall({ x0, y0, x1, y1 }: Region, x: number, y: number): boolean {
  // The ways in are tested before the edges, else they would be walled up. With x0 = 0 and x1 =
  // 40, the tiles 18 to 22 stay open. They count as ordinary ground from here on.
  if (y === y1 && Math.abs(x - (x0 + x1) / 2) < 3) return false;
  if (x === x0 && Math.abs(y - (y0 + y1) / 2) < 2) return false;
  return x === x0 || x === x1 || y === y0 || y === y1;
}

/** The tile of the pit. */
const pitTile = ({ x0, x1, y1 }: Region): readonly [number, number] => [
  Math.round(x0 + 0.32 * (x1 - x0)),
  Math.round(y1 - 8),
];

export function crystalTile({ pieces, quality }: ChunkSite, region: Region, x: number, y: number): void {
  const h = cellHash(x, y);
  const low = quality === 'low';
  if (isWall(region, x, y)) {
    // Along an edge the tiles with an even sum get a cliff for certain, those between them only
    // where the hash is below 0.3.
    if ((x + y) % 2 && cellHash(x, y, 18) >= 0.3) return;
    const at = [x + 0.5 + 0.4 * (cellHash(x, y, 8) - 0.5), 0, y + 0.5] as const;
    cliff(pieces.in(facetMaterial).frame(at, 12 * h, 0.75 + 0.6 * cellHash(x, y, 9)));
    return;
  }
  const [px, py] = pitTile(region);
  // Keeps the pit and its rim clear: a tile 3 and 3 away is skipped at 4.24, one 3 and 4 away is
  // not, being exactly 5 away.
  if (Math.hypot(x - px, y - py) < 5) return;
  // One value for 6 by 6 tiles, so that crystals gather in patches. It lowers the limit for h from
  // 0.985 to as little as 0.915, or from 0.992 to 0.957 with low quality.
  const dense = cellHash(Math.floor(x / 6), Math.floor(y / 6), 21);
  if (h > (low ? 0.992 - 0.035 * dense : 0.985 - 0.07 * dense)) {
    // The square favours small clusters: a hash of 0.5 gives 0.9, not the 1.3 of a straight line.
    const size = 0.5 + 1.6 * cellHash(y, x) ** 2;
    const buried = cellHash(x, y, 13) < 0.35;
    // Patches of 5 by 5 tiles share a colour, and a hash below 0.25 flips single tiles: 0.3 with
    // 0.1 gives blue, 0.3 with 0.6 purple.
    const purple = cellHash(Math.floor(x / 5), Math.floor(y / 5), 4) < 0.5 !== cellHash(x, y, 14) < 0.25;
    const at = [
      x + 0.3 + 0.4 * cellHash(x, y, 6),
      buried ? -0.28 * size : 0,
      y + 0.3 + 0.4 * cellHash(y, x, 6),
    ] as const;
    const tilt = buried ? 0.6 * (cellHash(x, y, 15) - 0.5) : 0;
    cluster(pieces.frame(at, [tilt, 30 * h, 0], size), purple, low);
  } else if (h < 0.035) rubbleHeap(pieces.frame([x + 0.5, 0.02, y + 0.5], 50 * h, 0.4 + 0.5 * cellHash(y, x)));
  else if (h > 0.6 && h < 0.607) deadTree(pieces.frame([x + 0.5, 0, y + 0.5], 40 * h, 0.8 + 0.5 * cellHash(x, y, 17)));
}

/** What is not of one tile; null where another chunk holds it. */
export function* dressCrystals(site: ChunkSite, { regions }: Land): Generator<void, void> {
  const { pieces, quality, x0, y0, x1, y1 } = site;
  for (const region of regions.filter(isCrystalValley)) {
    // Comes before the test for the pit, since a chunk without the pit can still hold crystals of
    // the valley.
    if (quality !== 'low') shine(site, quality);
    const [px, py] = pitTile(region);
    if (px < x0 || px >= x1 || py < y0 || py >= y1) continue;
    pit(pieces.frame([px + 0.5, 0, py + 0.5], 0.4));
    for (const i of range(4)) {
      const at = [px + 0.5 + 1.1 * Math.cos(1.7 * i), 0, py + 0.5 + 1.1 * Math.sin(1.7 * i)] as const;
      cluster(pieces.frame(at, 1.3 * i, 1.3 + 0.25 * i), i % 2 === 0, quality === 'low');
    }
    yield;
  }
}

function pit(p: Pieces): void {
  for (const i of range(14)) {
    const a = (2 * Math.PI * i) / 14;
    const size = [1.4, [0.8, 1.05, 1.3][i % 3]!, 1] as const;
    // The turn lays each rock's long side along the ring. Fourteen rocks 1.4 wide just close a
    // circle of radius 3.1, which is about 19.5 around.
    rock(p, [3.1 * Math.cos(a), 0.35, 3.1 * Math.sin(a)], size, i % 2 ? 0x55505a : 0x6a6470, Math.PI / 2 - a);
  }
  for (const i of range(10)) {
    const a = 0.3 + (2 * Math.PI * i) / 10;
    // Turned by -a, these point their long side at the middle, unlike the rim, and leave gaps
    // between them.
    rock(p, [1.9 * Math.cos(a), 0.12, 1.9 * Math.sin(a)], [1, 0.35, 0.8], 0x45414c, -a);
  }
  cyl12(p, [0, 0.06, 0], [3.4, 0.04, 3.4], 0x2a2630);
  const wood = 0x7a5434;
  for (const z of BOTH) cyl(p, [2.6, 0.9, 0.6 * z], [0.1, 1.8, 0.1], wood);
  cyl(p, [2.6, 1.8, 0], [0.1, 1.4, 0.1], wood, ALONG_Z);
  box(p, [2.2, 0.5, 0], [0.9, 0.06, 0.3], 0x6a4a30, [0, 0, 0.6]);
}
