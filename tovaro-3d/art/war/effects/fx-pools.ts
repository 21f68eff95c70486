/** What flies, bursts and smokes in a battle: one pool of instances for each shape. Nothing of it is translucent. */

import {
  type BufferGeometry,
  type Material,
  Matrix4,
  MeshBasicMaterial,
  type Object3D,
  type Quaternion,
  type Vector3,
} from 'three';
import { shared } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { facetMaterial, type Pieces, plainMaterial, shapeOf, type Vec3 } from '../../../core/pieces.ts';
import type { Quality } from '../../../core/quality.ts';
import { box, cone, cylinder, disc, ring, sharedShape, solid, sphere } from '../../../core/shapes.ts';
import type { Tint } from '../../../core/triangles.ts';
import { instancedMaterial } from '../batches/outfit.ts';

const hard = instancedMaterial(facetMaterial);
const soft = instancedMaterial(plainMaterial);
/**
 * Takes no light from the scene, so fire keeps its colour in the dark. Any shading has to be in
 * the vertex colours, which is what `shaded` is for.
 */
const bright = shared(new MeshBasicMaterial({ vertexColors: true }));

/**
 * Cylinders and cones stand along y; a quarter turn about x lays them along z.
 */
const ALONG: Vec3 = [Math.PI / 2, 0, 0];
const ZERO: Vec3 = [0, 0, 0];

/** Long shapes point along z. Those in white take a colour with each instance. */
const SHAPES = {
  // The tip sits at the positive end of z and the feathers at the negative one, so turning z into
  // the way of flight makes the arrow go tip first.
  arrows(p: Pieces) {
    p.place(cylinder(3), 0x5a3a20, ZERO, [0.036, 0.8, 0.036], ALONG);
    p.place(cone(3), 0x3a3c42, [0, 0, 0.42], [0.07, 0.12, 0.07], ALONG);
    // Two thin plates, crossed at a right angle.
    for (const roll of [0, Math.PI / 2]) p.place(box(), 0xe8e0d0, [0, 0, -0.34], [0.11, 0.01, 0.14], [0, 0, roll]);
  },
  stones: (p: Pieces) => p.place(solid(20), 0x7a766e, ZERO, 0.9),
  balls: (p: Pieces) => p.place(solid(20), 0x2a2622, ZERO, 0.4),
  // Moved ahead by half its length of 1.1, so the flame reaches forward from the muzzle and grows
  // away from it.
  flames: (p: Pieces) => p.place(cone(6), 0xffd040, [0, 0, 0.55], [0.84, 1.1, 0.84], ALONG),
  flashes: (p: Pieces) => p.place(solid(20), 0xffffff, ZERO),
  /** A small cloud rather than a ball. */
  puffs(p: Pieces) {
    p.place(sphere(7, 4), 0xffffff, [-0.06, -0.04, 0], 0.84);
    p.place(sphere(6, 4), 0xffffff, [0.3, 0.04, 0.1], 0.6);
    p.place(sphere(6, 4), 0xffffff, [-0.16, 0.12, -0.28], 0.56);
  },
  streaks: (p: Pieces) => p.place(box(), 0xffffff, ZERO, [0.035, 0.035, 0.22]),
  rings: (p: Pieces) => p.place(ring(0.12, 18, 5), 0xffffff, ZERO),
  // The rim is laid flat here, so a crater needs no more than a turn about the upright axis when
  // it is placed.
  craters(p: Pieces) {
    p.place(disc(12, true), 0x5a4630, [0, 0.01, 0], 1.3);
    p.place(ring(0.16, 12, 4), 0x8a7452, ZERO, [1.45, 1.45, 0.5], ALONG);
  },
};

/**
 * A new entry in SHAPES makes the compiler ask for its limit too; its material is optional.
 */
export type FxShape = keyof typeof SHAPES;
export type FxPools = Readonly<Record<FxShape, InstancePool>>;

const MATERIALS: Partial<Record<FxShape, Material>> = {
  flames: bright,
  flashes: bright,
  streaks: bright,
  puffs: soft,
  rings: soft,
};

/** Fire has no shadows, but without any shades nobody would see its shape. */
function shaded(geometry: BufferGeometry): BufferGeometry {
  // A face turned up keeps its colour, one to the side gets 0.8 of it, one turned down 0.6. The
  // colours change in place, so a second pass over the same geometry would darken it again.
  const { color, normal } = geometry.attributes;
  for (let i = 0; i < color!.count; i++)
    for (const c of [0, 1, 2]) color!.setComponent(i, c, color!.getComponent(i, c) * (0.8 + 0.2 * normal!.getY(i)));
  return geometry;
}

/** The most of each. A full pool leaves out what is pushed last. */
export const fxLimits = (quality: Quality): Readonly<Record<FxShape, number>> => ({
  arrows: quality === 'low' ? 220 : 1060,
  stones: 24,
  balls: 32,
  flames: 24,
  flashes: 64,
  puffs: quality === 'high' ? 500 : 250,
  streaks: quality === 'high' ? 1700 : 1550,
  rings: 40,
  craters: 24,
});

export function fxPools(parent: Object3D, quality: Quality): FxPools {
  const limits = fxLimits(quality);
  const pools = Object.entries(SHAPES).map(([name, build]) => {
    const shape = name as FxShape;
    // Shapes without an entry of their own get the faceted material.
    const material = MATERIALS[shape] ?? hard;
    const geometry = sharedShape(`fx ${name}`, () => (material === bright ? shaded(shapeOf(build)) : shapeOf(build)));
    const pool = new InstancePool(geometry, material, { limit: limits[shape], tinted: true });
    // The name is how a pool's mesh can be found in the scene, for example `fx:arrows`.
    pool.mesh.name = `fx:${name}`;
    parent.add(pool.mesh);
    return [shape, pool];
  });
  return Object.fromEntries(pools);
}

/**
 * One matrix serves every push and is overwritten by the next, which spares an allocation for each
 * instance. This works only as long as `push` does not hold on to it.
 */
const matrix = new Matrix4();

/**
 * Size applies first, then the turn, then the place, so `size` is measured along the axes of the
 * shape itself.
 */
export function put(pool: InstancePool, at: Vector3, turn: Quaternion, size: Vector3, tint?: Tint): void {
  pool.push(matrix.compose(at, turn, size), tint);
}
