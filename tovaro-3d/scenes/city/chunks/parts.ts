/** What a finished chunk consists of, sorted by how it is drawn. */

import { Box3, type InstancedMesh, type Material, Mesh, type Object3D } from 'three';
import { townMaterial } from '../../../art/kit/night-glow.ts';
import { tagsOf } from '../../../model/chunk-site.ts';
import type { Chunk } from './chunk.ts';

export interface ChunkParts {
  /** Around all that stands still. */
  box: Box3;
  /** Most of the town: chunk by chunk, without the small pieces where they are far away. */
  statics: Mesh[];
  /** Ground, walls, water, flags, lights: there is little of each in a chunk, so all chunks' are drawn at once. */
  shared: Mesh[];
  /** Plants: all of a kind at once. */
  plants: InstancedMesh[];
  /** What looks after itself. */
  rest: Object3D[];
}

const known = new WeakMap<Chunk, ChunkParts>();

const isInstanced = (object: Object3D): object is InstancedMesh => 'isInstancedMesh' in object;

/** Trees reach this high, and beyond their chunk's edge. */
const TREES = 4;
const LEAVES = 2;

/** Nothing joins a chunk after its build, so this is found out once. */
export function partsOf(chunk: Chunk): ChunkParts {
  let parts = known.get(chunk);
  if (parts) return parts;
  parts = { box: new Box3(), statics: [], shared: [], plants: [], rest: [] };
  for (const child of chunk.group.children) {
    const { merged, ground, veg, tree, outdoor } = tagsOf(child);
    if (isInstanced(child) && (veg || tree)) parts.plants.push(child);
    else if (child instanceof Mesh && (merged || ground)) {
      if (!(child.material as Material).visible) continue;
      (child.material === townMaterial ? parts.statics : parts.shared).push(child);
      child.geometry.boundingBox ?? child.geometry.computeBoundingBox();
      parts.box.union(child.geometry.boundingBox!);
    } else {
      parts.rest.push(child);
      if (outdoor)
        for (const part of child.children) if (tagsOf(part).poolable && isInstanced(part)) parts.plants.push(part);
    }
  }
  if (parts.plants.length > 0 && !parts.box.isEmpty()) {
    parts.box.min.x -= LEAVES;
    parts.box.min.z -= LEAVES;
    parts.box.max.x += LEAVES;
    parts.box.max.z += LEAVES;
    parts.box.max.y = Math.max(parts.box.max.y, TREES);
  }
  known.set(chunk, parts);
  return parts;
}
