/** What a finished chunk consists of, sorted by how it is drawn. */

import { Box3, type InstancedMesh, type Material, Mesh, type Object3D } from 'three';
import { cellsOf } from '../../../core/cells.ts';
import { tagsOf } from '../../../model/chunk-site.ts';
import type { Chunk } from './chunk.ts';

interface ChunkParts {
  /** Around all that stands still. */
  box: Box3;
  /** The ground and what stands on it. */
  statics: Mesh[];
  plants: InstancedMesh[];
  /** What looks after itself. */
  rest: Object3D[];
}

const known = new WeakMap<Chunk, ChunkParts>();

const isInstanced = (object: Object3D): object is InstancedMesh => 'isInstancedMesh' in object;

/** Trees reach this high, and this far beyond their chunk's edge. */
const TREES = 4;
const LEAVES = 2;

/** Nothing joins a chunk after its build, so this is found out once. */
export function partsOf(chunk: Chunk): ChunkParts {
  let parts = known.get(chunk);
  if (parts) return parts;
  const box = new Box3();
  parts = { box, statics: [], plants: [], rest: [] };
  for (const child of chunk.group.children) {
    const { merged, ground, veg, tree, outdoor, noPick } = tagsOf(child);
    if (isInstanced(child) && (veg || tree)) parts.plants.push(child);
    else if (child instanceof Mesh && (merged || ground)) {
      // What only answers taps. The shine of lamps comes with the night.
      if (!(child.material as Material).visible && !noPick) continue;
      parts.statics.push(child);
      for (const cell of cellsOf(child.geometry)) box.union(cell.box);
    } else {
      parts.rest.push(child);
      if (!outdoor) continue;
      for (const part of child.children) if (tagsOf(part).poolable && isInstanced(part)) parts.plants.push(part);
    }
  }
  if (parts.plants.length > 0 && !box.isEmpty()) {
    box.expandByVector(box.min.clone().set(LEAVES, 0, LEAVES));
    box.max.y = Math.max(box.max.y, TREES);
  }
  known.set(chunk, parts);
  return parts;
}
