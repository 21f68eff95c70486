/** The few shapes that all gathering pets work with and on. Each is drawn with one call, however many there are. */

import { type BufferGeometry, type Material, Matrix4, MeshBasicMaterial, type Object3D } from 'three';
import { shared } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { copyMaterial } from '../../../core/material.ts';
import { type Pieces, plainMaterial, shapeOf, type Vec3 } from '../../../core/pieces.ts';
import { box, cone, cylinder, disc, sharedShape, solid, sphere } from '../../../core/shapes.ts';
import type { Tint } from '../../../core/triangles.ts';
import { PETS } from '../attach.ts';

const BARK = 0x7a5232;
const LEAF = 0x4f9a3e;
const YOUNG_LEAF = 0x6ab84a;
const BUSH = 0x58a848;
const BUOY = 0xe8402a;
const FISH = 0x6ab0e0;

/** Its round shapes are smooth, its solids come with flat faces. */
const plain = shared(copyMaterial(plainMaterial));
const shiny = shared(copyMaterial(plainMaterial));
shiny.emissive.setHex(0x6a4a00);
/**
 * Two choices in `createParts` hang on this material: being transparent, it casts no shadow, and
 * its pool is made without tints, so its colour is set here.
 */
const thread = shared(new MeshBasicMaterial({ color: 0xf0f0f0, transparent: true, opacity: 0.8 }));

function tree(pieces: Pieces): void {
  pieces.place(cylinder(7, 0.09 / 0.13), BARK, [0, 0.5, 0], [0.26, 1, 0.26]);
  const crowns: [Vec3, size: number, color: number][] = [
    [[0, 1.15, 0], 1.15, LEAF],
    [[0.22, 0.95, 0.1], 0.8, YOUNG_LEAF],
    [[-0.2, 1, -0.08], 0.85, LEAF],
    [[0.02, 1.45, 0], 0.75, YOUNG_LEAF],
  ];
  // The turn comes from the crown's own place, so that copies of one solid don't all show the same
  // facets: the second, at x 0.22 and y 0.95, is turned by 0.66 about x and 1.9 about y.
  for (const [at, size, color] of crowns) pieces.place(solid(20), color, at, 0.84 * size, [3 * at[0], 2 * at[1], 0]);
}

function stump(pieces: Pieces): void {
  pieces.place(cylinder(8, 0.12 / 0.14), BARK, [0, 0.08, 0], [0.28, 0.16, 0.28]);
  // The bark is 0.16 high and stands on the ground; the cut face lies 0.002 above its top, as two
  // faces at one height would flicker.
  pieces.place(disc(10, true), 0xd8b47a, [0, 0.162, 0], 0.22);
}

function sprout(pieces: Pieces): void {
  pieces.place(cone(4), 0x7ac84a, [0, 0.15, 0], [0.1, 0.3, 0.1]);
}

function crop(pieces: Pieces): void {
  sprout(pieces);
  pieces.place(sphere(6, 4), 0xe8c040, [0, 0.3, 0], 0.12);
}

function bush(pieces: Pieces): void {
  pieces.place(solid(20), BUSH, [0, 0.22, 0], 0.56);
  pieces.place(solid(20), BUSH, [0.2, 0.16, 0.06], 0.42);
  pieces.place(solid(20), BUSH, [-0.2, 0.17, -0.04], 0.448);
}

function buoy(pieces: Pieces): void {
  pieces.place(sphere(8, 5), BUOY, [0, 0, 0], 0.1);
  pieces.place(sphere(8, 5), 0xffffff, [0, 0.05, 0], 0.08);
}

/**
 * The nose points to +z. The quarter turn about x tips the cone forward, so that its point sinks
 * into the body and its wide end makes the tail.
 */
function fish(pieces: Pieces): void {
  pieces.place(sphere(8, 6), FISH, [0, 0, 0], [0.2, 0.11, 0.4]);
  pieces.place(cone(4), FISH, [0, 0, -0.22], [0.14, 0.12, 0.14], [Math.PI / 2, 0, 0]);
}

/**
 * Makes a builder for a part of a single piece, centred on the origin. `shape` is called when the
 * builder runs, not while the table below is read.
 */
const one = (shape: () => BufferGeometry, color: number, size: Vec3 | number) => (pieces: Pieces) =>
  pieces.place(shape(), color, [0, 0, 0], size);

const PARTS = {
  tree: [plain, tree],
  stump: [plain, stump],
  rock: [plain, one(solid, 0x8a8a92, [0.748, 0.544, 0.68])],
  ore: [shiny, one(solid, 0xffc83a, 0.2)],
  crack: [plain, one(box, 0x1a1612, [0.015, 0.14, 0.015])],
  /** Soil is white here and coloured when it is drawn: it gets wet. */
  patch: [plain, one(box, 0xffffff, [1.1, 0.05, 0.8])],
  furrow: [plain, one(box, 0x5e3e24, [1, 0.04, 0.07])],
  sprout: [plain, sprout],
  crop: [plain, crop],
  bush: [plain, bush],
  fruit: [plain, one(() => sphere(6, 4), BUOY, 0.13)],
  herb: [plain, one(() => sphere(6, 4), 0xc080f0, 0.11)],
  buoy: [plain, buoy],
  fish: [plain, fish],
  thread: [thread, one(box, 0xffffff, 1)],
} satisfies Record<string, [Material, (pieces: Pieces) => void]>;

/**
 * Stays a union of the exact names because the table is checked with `satisfies`; annotated as a
 * Record of strings it would admit a misspelt part.
 */
type PartName = keyof typeof PARTS;

export interface PartPools {
  /** Every frame draws its parts anew: `begin`, then each part in the frame it belongs to, then `end`. */
  begin(): void;
  draw(name: PartName, frame: Matrix4, where: Object3D, tint?: Tint): void;
  end(): void;
  dispose(): void;
}

export function createParts(parent: Object3D): PartPools {
  const pools = {} as Record<PartName, InstancePool>;
  for (const [name, [material, build]] of Object.entries(PARTS)) {
    const shape = sharedShape(`gathering ${name}`, () => shapeOf(build));
    const pool = new InstancePool(shape, material, { culled: true, tinted: material !== thread });
    pool.mesh.castShadow = !material.transparent;
    pool.mesh.renderOrder = PETS;
    parent.add(pool.mesh);
    pools[name as PartName] = pool;
  }
  const all = Object.values(pools);
  const matrix = new Matrix4();

  return {
    begin() {
      for (const pool of all) pool.begin();
    },
    draw(name, frame, where, tint = 0xffffff) {
      // Three.js refreshes matrices by itself for objects in a rendered scene; `where` may be a
      // loose one, so its matrix is brought up to date here.
      where.updateMatrix();
      // The order matters: first the pose within the prop, then the prop's place in the world.
      // With a frame turned by π/2 about y, a part at z = 1 ends up 1 along +x from the prop.
      pools[name].push(matrix.multiplyMatrices(frame, where.matrix), tint);
    },
    end() {
      for (const pool of all) pool.end();
    },
    dispose() {
      for (const pool of all) pool.dispose();
    },
  };
}
