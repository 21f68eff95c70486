/**
 * City-wide pools that draw what chunks hold, so that the ground near the camera costs few draw calls. Chunks
 * keep their own meshes for taps and occlusion; the caller hides them before each `sync`.
 */

import { type BufferGeometry, Color, type InstancedMesh, type Material, Matrix4, Mesh, type Scene } from 'three';
import { InstancePool } from '../core/instances.ts';
import { tag, tagsOf } from '../model/chunk-site.ts';
import { joinGeometries } from './join.ts';

export interface DrawPool<M extends Mesh> {
  /** `key` changes whenever the list or the content of a mesh does; without that nothing is rebuilt. */
  sync(meshes: readonly M[], key: string, show: boolean): void;
  dispose(): void;
}

/**
 * Groups and their members keep the order of the list, so the first mesh of a group, the model for
 * its pool, depends on that order.
 */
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
/**
 * One function for all pools: adding the same listener to a geometry again has no effect, so pools
 * made anew don't pile up listeners. The set is weak and keeps no geometry alive.
 */
const noteFreed = ({ target }: { target: BufferGeometry }) => {
  freed.add(target);
};

/**
 * Scratch values, overwritten for each instance.
 */
const matrix = new Matrix4();
const color = new Color();

/** Draws all instances of one shape, material and colouring as one instanced mesh. */
export function createVegPool(scene: Scene, castShadow: boolean): DrawPool<InstancedMesh> {
  const entries = new Map<string, VegEntry>();
  let lastKey = '';

  const drop = (kind: string) => {
    entries.get(kind)?.pool.dispose();
    entries.delete(kind);
  };

  const make = (first: InstancedMesh, count: number): VegEntry => {
    // Spare room, so that a moderate growth needs no new buffers: 100 instances get room for 166.
    const capacity = Math.ceil(1.5 * count) + 16;
    const pool = new InstancePool(first.geometry, first.material as Material, {
      capacity,
      tinted: first.instanceColor !== null,
    });
    // The first mesh speaks for the whole group: its `veg` tag, `receiveShadow` and `renderOrder`
    // hold for all. `noPick` and `noOcclude` are there because the chunks' own meshes still serve
    // taps and occlusion.
    const { veg } = tagsOf(first);
    const mesh = tag(pool.mesh, { noPick: true, ...(veg === undefined ? {} : { veg }) });
    Object.assign(mesh.userData, { vegPool: true, noOcclude: true });
    mesh.name = 'vegPool';
    mesh.castShadow = castShadow;
    mesh.receiveShadow = first.receiveShadow;
    mesh.renderOrder = first.renderOrder;
    scene.add(mesh);
    first.geometry.addEventListener('dispose', noteFreed);
    return { pool, capacity };
  };

  const fill = ({ pool }: VegEntry, meshes: readonly InstancedMesh[]) => {
    pool.begin();
    for (const mesh of meshes) {
      // Brings the parents up to date too; a chunk that was just placed may still have an old
      // world matrix.
      mesh.updateWorldMatrix(true, false);
      for (let i = 0; i < mesh.count; i++) {
        mesh.getMatrixAt(i, matrix);
        // Whether a mesh has instance colours is part of its kind, so a group never mixes both. In
        // an untinted group `color` is just a leftover.
        if (mesh.instanceColor) mesh.getColorAt(i, color);
        // World matrix times instance matrix, in this order: the pool's mesh hangs directly in the
        // scene and knows nothing of the chunk's place.
        pool.push(matrix.premultiply(mesh.matrixWorld), color);
      }
    }
    pool.end();
  };

  return {
    sync(meshes, key, show) {
      if (key !== lastKey) {
        lastKey = key;
        const kinds = grouped(
          meshes,
          (mesh) => `${mesh.geometry.id}|${(mesh.material as Material).id}|${mesh.instanceColor ? 1 : 0}`,
        );
        // Kinds that are absent now are emptied but keep their buffers for a return, except where
        // the shape was freed. Deleting from a map while walking through it is allowed.
        for (const [kind, { pool }] of entries) {
          if (kinds.has(kind)) continue;
          pool.begin();
          pool.end();
          if (freed.has(pool.mesh.geometry)) drop(kind);
        }
        for (const [kind, group] of kinds) {
          const count = group.reduce((sum, mesh) => sum + mesh.count, 0);
          let entry = entries.get(kind);
          // Too small a pool is replaced as a whole and never shrinks while its kind lives.
          if (!entry || entry.capacity < count) {
            drop(kind);
            entry = make(group[0]!, count);
            entries.set(kind, entry);
          }
          fill(entry, group);
        }
      }
      // Outside the check of the key, since `show` may change alone. An empty pool is hidden to
      // save its draw call.
      for (const { pool } of entries.values()) pool.mesh.visible = show && pool.count > 0;
    },

    dispose() {
      for (const kind of [...entries.keys()]) drop(kind);
      lastKey = '';
    },
  };
}

/** Draws the static meshes of neighbouring chunks as one mesh per material. */
export function createMergePool(scene: Scene, castShadow: boolean): DrawPool<Mesh> {
  const merged = new Map<Material, Mesh>();
  /** What could not be merged is drawn as it is. */
  let singles: Mesh[] = [];
  let lastKey = '';

  // Frees only the joined geometries, which `join` made. Materials and the meshes in `singles`
  // belong to the chunks; singles are just forgotten, hence the rule that the caller hides them
  // first.
  const clear = () => {
    for (const mesh of merged.values()) {
      mesh.removeFromParent();
      mesh.geometry.dispose();
    }
    merged.clear();
    singles = [];
  };

  const join = (material: Material, meshes: readonly Mesh[]): Mesh | null => {
    // A copy of a single mesh would cost memory and save no call.
    if (meshes.length < 2) return null;
    for (const mesh of meshes) mesh.updateWorldMatrix(true, false);
    // The vertices end up in world coordinates, so the joined mesh needs no transform of its own.
    const geometry = joinGeometries(meshes.map((mesh) => ({ geometry: mesh.geometry, matrix: mesh.matrixWorld })));
    if (!geometry) return null;
    const mesh = tag(new Mesh(geometry, material), { noPick: true });
    Object.assign(mesh.userData, { mergePool: true, noOcclude: true });
    mesh.name = 'mergePool';
    // One flag has to do for the whole group: transparent materials cast no shadow, and one source
    // that receives shadows makes all of them do so.
    mesh.castShadow = castShadow && !material.transparent;
    mesh.receiveShadow = meshes.some((source) => source.receiveShadow);
    return mesh;
  };

  return {
    sync(meshes, key, show) {
      if (key !== lastKey) {
        lastKey = key;
        clear();
        for (const [material, group] of grouped(meshes, (mesh) => mesh.material as Material)) {
          const mesh = join(material, group);
          if (mesh) {
            scene.add(mesh);
            merged.set(material, mesh);
          } else singles.push(...group);
        }
      }
      for (const mesh of merged.values()) mesh.visible = show;
      // Needed in each call, also under an unchanged key, because the caller has hidden these
      // meshes since the last one.
      for (const mesh of singles) mesh.visible = show;
    },

    dispose() {
      clear();
      lastKey = '';
    },
  };
}
