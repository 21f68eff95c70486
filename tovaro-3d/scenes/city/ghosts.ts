/**
 * What stands by itself (new houses, soldiers, signs) turns into a ghost where it hides the own pet.
 * The rest of a chunk is one mesh: there the camera comes nearer or rises instead.
 */

import { type Material, Mesh, Raycaster, Vector3 } from 'three';
import { disposeMaterial } from '../../core/dispose.ts';
import { copyMaterial } from '../../core/material.ts';
import { tagsOf } from '../../model/chunk-site.ts';
import type { Chunk } from './chunks/chunk.ts';
import type { CityContext } from './context.ts';

/** Around the pet's head, which must not be taken for what hides it. */
const HEAD = 0.6;

const GHOST = { transparent: true, opacity: 0.22, depthWrite: false };

type Solid = Mesh & { material: Material };

function canHide(object: object): object is Solid {
  if (!(object instanceof Mesh) || 'isInstancedMesh' in object || Array.isArray(object.material)) return false;
  return object.material.visible && !object.material.transparent;
}

/** The objects of a chunk that are drawn for themselves; nothing joins them after the build. */
function solidsOf({ group }: Chunk): Solid[] {
  const out: Solid[] = [];
  for (const child of group.children) {
    const { ground, merged, veg, tree, citywall, perfCat } = tagsOf(child);
    if (ground || merged || veg || tree || citywall || perfCat === 'walls') continue;
    child.traverse((object) => {
      if (canHide(object)) out.push(object);
    });
  }
  return out;
}

export function createGhosts(ctx: CityContext) {
  const ray = new Raycaster();
  const solids = new WeakMap<Chunk, Solid[]>();
  const ghosts = new Map<Solid, { own: Material; chunk: Chunk }>();
  const head = new Vector3();

  function restore(hit?: ReadonlySet<Solid>): void {
    for (const [mesh, { own, chunk }] of ghosts) {
      if (hit?.has(mesh)) continue;
      mesh.material.dispose();
      mesh.material = own;
      ghosts.delete(mesh);
      // A chunk that went away in the meantime has freed the ghost in its place.
      if (ctx.chunks.get(chunk.key) !== chunk) disposeMaterial(own);
    }
  }

  return {
    update(): void {
      const own = ctx.pets.get('__me');
      if (!own || !ctx.cam.follow || ctx.overview) {
        restore();
        return;
      }
      if (ctx.tick % 4 !== 0) return;
      head.copy(own.group.position).setY(own.group.position.y + HEAD);
      ray.ray.origin.copy(ctx.camera.position);
      ray.ray.direction.subVectors(head, ray.ray.origin);
      ray.far = Math.max(0, ray.ray.direction.length() - HEAD);
      ray.ray.direction.normalize();
      const hit = new Set<Solid>();
      for (const chunk of ctx.chunks.values()) {
        if (!chunk.group.visible) continue;
        let list = solids.get(chunk);
        if (!list) solids.set(chunk, (list = solidsOf(chunk)));
        for (const mesh of list) {
          if (ray.intersectObject(mesh, false).length === 0) continue;
          hit.add(mesh);
          if (ghosts.has(mesh)) continue;
          ghosts.set(mesh, { own: mesh.material, chunk });
          mesh.material = Object.assign(copyMaterial(mesh.material), GHOST);
        }
      }
      restore(hit);
    },
    dispose: () => restore(),
  };
}
