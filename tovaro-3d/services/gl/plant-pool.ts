/**
 * A city-wide pool that draws the plants of all chunks, so that they cost one draw call per kind. Chunks keep
 * their own meshes for taps; the caller hides them before each `sync`.
 */

import { type BufferGeometry, Color, type InstancedMesh, type Material, Matrix4, type Object3D } from 'three';
import { InstancePool } from '../../core/instances.ts';
import { set } from '../../core/set.ts';
import { tag, tagsOf } from '../../model/chunk-site.ts';

interface VegPoolOptions {
  /** Another shape for what is drawn of a mesh. */
  shapeOf?: (mesh: InstancedMesh) => BufferGeometry;
  /** Leaves out what does not stand on a place that this accepts. */
  accepts?: (x: number, z: number) => boolean;
}

interface VegPool {
  /** `key` changes whenever the list, the content of a mesh or an option does; without that nothing is rebuilt. */
  sync(meshes: readonly InstancedMesh[], key: string, show: boolean, options?: VegPoolOptions): void;
  dispose(): void;
}

function grouped<K, M>(meshes: readonly M[], keyOf: (mesh: M) => K): Map<K, M[]> {
  const groups = new Map<K, M[]>();
  for (const mesh of meshes) {
    const key = keyOf(mesh);
    const group = groups.get(key);
    if (group) group.push(mesh);
    else groups.set(key, [mesh]);
  }
  return groups;
}

interface VegEntry {
  pool: InstancePool;
  capacity: number;
}

/** Shapes that were freed; their kinds will hardly come back. */
const freed = new WeakSet<BufferGeometry>();
const noteFreed = ({ target }: { target: BufferGeometry }) => {
  freed.add(target);
};

const matrix = new Matrix4();
const color = new Color();

/** Draws all instances of one shape, material and colouring as one instanced mesh below `scene`. */
export function createVegPool(scene: Object3D, castShadow: boolean): VegPool {
  const entries = new Map<string, VegEntry>();
  let lastKey = '';

  const drop = (kind: string) => {
    entries.get(kind)?.pool.dispose();
    entries.delete(kind);
  };

  const make = (first: InstancedMesh, shape: BufferGeometry, count: number): VegEntry => {
    const capacity = Math.ceil(1.5 * count) + 16;
    const pool = new InstancePool(shape, first.material as Material, {
      capacity,
      culled: true,
      tinted: first.instanceColor !== null,
    });
    const { veg } = tagsOf(first);
    const mesh = tag(pool.mesh, { noPick: true, ...(veg === undefined ? {} : { veg }) });
    set(mesh.userData, { vegPool: true, noOcclude: true });
    mesh.name = 'vegPool';
    mesh.castShadow = castShadow;
    mesh.receiveShadow = first.receiveShadow;
    mesh.renderOrder = first.renderOrder;
    scene.add(mesh);
    shape.addEventListener('dispose', noteFreed);
    return { pool, capacity };
  };

  const fill = ({ pool }: VegEntry, meshes: readonly InstancedMesh[], { accepts }: VegPoolOptions) => {
    pool.begin();
    for (const mesh of meshes) {
      mesh.updateWorldMatrix(true, false);
      for (let i = 0; i < mesh.count; i++) {
        mesh.getMatrixAt(i, matrix);
        const { elements } = matrix.premultiply(mesh.matrixWorld);
        if (accepts?.(elements[12]!, elements[14]!) === false) continue;
        if (mesh.instanceColor) mesh.getColorAt(i, color);
        pool.push(matrix, color);
      }
    }
    pool.end();
  };

  return {
    sync(meshes, key, show, options = {}) {
      if (key !== lastKey) {
        lastKey = key;
        const { shapeOf = (mesh) => mesh.geometry } = options;
        const kinds = grouped(
          meshes,
          (mesh) => `${shapeOf(mesh).id}|${(mesh.material as Material).id}|${mesh.instanceColor ? 1 : 0}`,
        );
        for (const [kind, { pool }] of entries) {
          if (kinds.has(kind)) continue;
          pool.begin();
          pool.end();
          if (freed.has(pool.mesh.geometry)) drop(kind);
        }
        for (const [kind, group] of kinds) {
          const count = group.reduce((sum, mesh) => sum + mesh.count, 0);
          let entry = entries.get(kind);
          if (!entry || entry.capacity < count) {
            drop(kind);
            entry = make(group[0]!, shapeOf(group[0]!), count);
            entries.set(kind, entry);
          }
          fill(entry, group, options);
        }
      }
      for (const { pool } of entries.values()) pool.mesh.visible = show && pool.count > 0;
    },

    dispose() {
      for (const kind of [...entries.keys()]) drop(kind);
      lastKey = '';
    },
  };
}
