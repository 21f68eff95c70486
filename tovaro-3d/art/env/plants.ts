/** The town's plants as small flat-shaded models on their own roots. */

import { type BufferGeometry, CylinderGeometry } from 'three';
import { type Pieces, shapeOf, type Vec3 } from '../../core/pieces.ts';
import { sharedShape, solid } from '../../core/shapes.ts';
import { clump, frond, paddle } from './leaves.ts';

export type PlantKind = 'palm' | 'broad' | 'durian' | 'mango' | 'banana' | 'bush' | 'flowers' | 'bamboo';

/** Shapes by kind, free to be used with any vertex-coloured material. */
export type PlantShapes = Readonly<Record<PlantKind, BufferGeometry>>;

/** The kinds whose shape is simpler on most devices, and from afar. */
export const trees = (detailed: boolean) => ({
  palm: facets((pieces) => palm(pieces, detailed)),
  broad: facets((pieces) => broadleaf(pieces, detailed)),
});

/** What grows in orchards. */
export const fruitTrees = {
  durian: () => facets((pieces) => fruitTree(pieces, 0xa8b450, [0.22, 0.28, 0.22])),
  mango: () => facets((pieces) => fruitTree(pieces, 0xf2c040, [0.15, 0.2, 0.15])),
  banana: () => facets(banana),
};

export function plantShapes(detailed: boolean): PlantShapes {
  return {
    ...trees(detailed),
    durian: fruitTrees.durian(),
    mango: fruitTrees.mango(),
    banana: fruitTrees.banana(),
    bush: facets(bush),
    flowers: facets(flowers),
    bamboo: facets(bamboo),
  };
}

/** One geometry whose faces are flat whatever material draws them. */
function facets(build: (pieces: Pieces) => void): BufferGeometry {
  const flat = shapeOf(build).toNonIndexed().deleteAttribute('normal');
  flat.computeVertexNormals();
  flat.computeBoundingSphere();
  return flat;
}

interface Stem {
  /** Its radius at both ends. */
  foot: number;
  top: number;
  height: number;
  lean?: Vec3;
  sides?: number;
}

/** A tapering stem around `at`, its middle; open where the next one or the crown closes it. */
function stem(pieces: Pieces, colour: number, at: Vec3, { foot, top, height, lean, sides = 6 }: Stem): void {
  const tube = sharedShape(`stem ${sides} ${top / foot}`, () => {
    return new CylinderGeometry((0.5 * top) / foot, 0.5, 1, sides, 1, true);
  });
  pieces.place(tube, colour, at, [2 * foot, height, 2 * foot], lean);
}

interface Rosette {
  count: number;
  size: Vec3;
  /** Turns the leaves up. */
  lift: number;
  turn?: number;
}

/** Leaves all around a point. */
function rosette(
  pieces: Pieces,
  from: Vec3,
  leaf: BufferGeometry,
  colours: readonly number[],
  { count, size, lift, turn = 0 }: Rosette,
): void {
  for (let k = 0; k < count; k++) {
    const yaw = turn + (2 * Math.PI * k) / count;
    // No two neighbours hang alike.
    const own = lift + (k % 2 === 0 ? 0.1 : -0.1);
    pieces.frame(from, yaw).place(leaf, colours[k % colours.length]!, [0, 0, 0], size, [0, 0, own]);
  }
}

const PALM_GREENS = [0x6fa83e, 0x5c9636, 0x7fb548] as const;

function palm(pieces: Pieces, detailed: boolean): void {
  // The plain palm has half the segments, twice as tall, so that it keeps its size.
  const joined = detailed ? 1 : 2;
  let x = 0;
  for (let i = 0; i < 6; i += joined) {
    const r = 0.085 - 0.008 * i;
    const bend = 0.045 + 0.012 * i;
    const at = [x + (joined - 1) * 0.5 * bend, 0.23 + 0.44 * i + (joined - 1) * 0.22, 0] as const;
    const colour = (i / joined) % 2 === 0 ? 0x8e6f4a : 0xa2835a;
    stem(pieces, colour, at, { foot: r, top: 0.92 * r, height: 0.46 + (joined - 1) * 0.44, lean: [0, 0, -0.08] });
    for (let j = i; j < i + joined; j++) x += 0.045 + 0.012 * j;
  }
  rosette(pieces, [x, 2.66, 0], frond(), PALM_GREENS, {
    count: detailed ? 7 : 6,
    size: [1.25, 0.95, 0.62],
    lift: 0.02,
  });
  rosette(pieces, [x, 2.68, 0], frond(), PALM_GREENS.slice(1), {
    count: detailed ? 4 : 2,
    size: [0.95, 0.7, 0.5],
    lift: 0.55,
    turn: 0.5,
  });
  for (let k = 0; k < 3; k++)
    pieces.place(
      solid(detailed ? 20 : 8),
      0x8a6230,
      [x + 0.1 * Math.cos(2.1 * k), 2.58, 0.1 * Math.sin(2.1 * k)],
      0.17,
    );
}

/** Place, radius and colour of the lumps that make up a crown. */
const CROWN = [
  [0, 1.48, 0, 0.74, 0x5c9a3c],
  [0.16, 1.86, -0.1, 0.58, 0x70ac44],
  [0.44, 1.36, 0.2, 0.5, 0x66a240],
  [-0.42, 1.5, -0.12, 0.52, 0x54903a],
] as const;

/** The height of its middle. */
const HEART = 1.48;

function broadleaf(pieces: Pieces, detailed: boolean): void {
  stem(pieces, 0x80603e, [0, 0.6, 0], { foot: 0.15, top: 0.1, height: 1.2 });
  for (const [x, y, z, r, colour] of CROWN.slice(0, detailed ? 4 : 3)) {
    // Fewer faces cut off more of the round.
    const d = detailed ? 2 * r : 2.2 * r;
    pieces.place(clump(detailed), colour, [x, y, z], [d, 0.88 * d, d], 3 * x);
  }
}

function fruitTree(pieces: Pieces, colour: number, size: Vec3): void {
  broadleaf(pieces, false);
  hangFruit(pieces, colour, size);
}

/** How far a broad-leaved crown reaches from its heart along a way of length 1. */
function crownReach([dx, dy, dz]: Vec3): number {
  return Math.max(
    ...CROWN.map(([x, y, z, r]) => {
      const [ahead, beside] = [x * dx + (y - HEART) * dy + z * dz, x * x + (y - HEART) ** 2 + z * z];
      return ahead + Math.sqrt(Math.max(0, ahead * ahead - beside + r * r));
    }),
  );
}

/** The fruit of a broad-leaved tree: all over the crown, where everybody sees it. */
export function hangFruit(pieces: Pieces, colour: number, size: Vec3 | number): void {
  for (let k = 0; k < 10; k++) {
    const [a, up] = [2.4 * k, 0.1 * k - 0.45];
    const flat = Math.sqrt(1 - up * up);
    const way = [flat * Math.cos(a), up, flat * Math.sin(a)] as const;
    const r = 1.04 * crownReach(way);
    pieces.place(solid(8), colour, [r * way[0], HEART + 0.88 * r * way[1], r * way[2]], size, a);
  }
}

function banana(pieces: Pieces): void {
  stem(pieces, 0x94a458, [0, 0.45, 0], { foot: 0.1, top: 0.07, height: 0.9 });
  rosette(pieces, [0, 0.88, 0], paddle(), [0x72b044, 0x84be50], { count: 6, size: [0.95, 0.9, 0.42], lift: 0.5 });
}

function bush(pieces: Pieces): void {
  pieces.place(clump(false), 0x5a9440, [0, 0.22, 0], [0.74, 0.64, 0.74]);
  pieces.place(clump(false), 0x6ca648, [0.25, 0.18, 0.1], [0.54, 0.46, 0.54], 1);
  pieces.place(clump(false), 0x508838, [-0.22, 0.17, -0.08], [0.52, 0.44, 0.52], 2);
}

const BLOSSOMS = [0xf0587a, 0xf8cc48, 0xffffff, 0xe466a0, 0xf8963e] as const;

function flowers(pieces: Pieces): void {
  pieces.place(clump(false), 0x64a044, [0, 0.1, 0], [0.62, 0.24, 0.62]);
  for (let k = 0; k < 7; k++) {
    const reach = 0.09 * ((k % 3) + 1);
    const at = [reach * Math.cos(2.4 * k), 0.2, reach * Math.sin(2.4 * k)] as const;
    pieces.place(solid(20), BLOSSOMS[k % 5]!, at, [0.13, 0.1, 0.13]);
  }
}

function bamboo(pieces: Pieces): void {
  for (let k = 0; k < 5; k++) {
    const a = 1.3 * k;
    const reach = 0.12 + 0.1 * (k % 2);
    const [x, z] = [reach * Math.cos(a), reach * Math.sin(a)];
    const height = 2.2 + 0.5 * (k % 3);
    const lean = [0.05 * Math.cos(a), 0, 0.05 * Math.sin(a)] as const;
    stem(pieces, k % 2 === 0 ? 0xa4b858 : 0x92a84c, [x, height / 2, z], {
      foot: 0.04,
      top: 0.035,
      height,
      lean,
      sides: 5,
    });
    for (let j = 0; j < 3; j++)
      pieces
        .frame([x, height * (0.6 + 0.18 * j), z], a + 2 * j)
        .place(paddle(), j % 2 === 0 ? 0x74a844 : 0x86b850, [0, 0, 0], [0.6, 0.5, 0.2]);
  }
}
