/** Small things that fly about a pet, drawn with one call. */

import { type BufferGeometry, type Material, Object3D, Vector3 } from 'three';
import { InstancePool } from '../../core/instances.ts';
import type { Tint } from '../../core/triangles.ts';
import { PETS } from './attach.ts';

const place = new Object3D();

/** Where a thing is drawn, upright and not turned. It serves all things in turn: use it before the next call. */
export function at(x: number, y: number, z: number, size = 1): Object3D {
  place.position.set(x, y, z);
  place.rotation.set(0, 0, 0);
  place.scale.setScalar(size);
  return place;
}

export function swarm(shape: BufferGeometry, material: Material, most: number, tinted = false): InstancePool {
  const pool = new InstancePool(shape, material, { capacity: most, limit: most, tinted });
  pool.mesh.raycast = () => {};
  pool.mesh.renderOrder = PETS;
  return pool;
}

/** Draws a swarm anew: `pose` tells where each thing is, or null for one that is not there. */
export function fly(
  pool: InstancePool,
  count: number,
  pose: (i: number) => Object3D | null,
  tint?: (i: number) => Tint,
): void {
  pool.begin();
  for (let i = 0; i < count; i++) {
    const thing = pose(i);
    thing?.updateMatrix();
    if (thing) pool.push(thing.matrix, tint?.(i));
  }
  pool.end();
}

/** A fishing line is drawn as so many straight pieces. */
export const LINE_PIECES = 11;
const THICKNESS = 0.012;

const from = new Vector3();
const to = new Vector3();

/** A piece of a line that hangs through by `slack`, for a box of size 1; to be called for each piece in turn. */
export function lineAt(i: number, start: Vector3, end: Vector3, slack: number): Object3D {
  const point = (out: Vector3, k: number) => {
    out.lerpVectors(start, end, k);
    out.y -= slack * Math.sin(Math.PI * k);
  };
  point(from, i / LINE_PIECES);
  point(to, (i + 1) / LINE_PIECES);
  const piece = at((from.x + to.x) / 2, (from.y + to.y) / 2, (from.z + to.z) / 2, THICKNESS);
  piece.lookAt(to);
  piece.scale.z = from.distanceTo(to);
  return piece;
}
