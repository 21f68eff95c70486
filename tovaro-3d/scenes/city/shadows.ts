/** The sun's shadow hugs the view, moves by whole texels and is cast only by what is near. */

import { type DirectionalLight, type Material, Mesh, type Object3D, Vector3 } from 'three';
import { clamp } from '../../core/motion.ts';
import { tagsOf } from '../../model/chunk-site.ts';
import type { Chunk } from './chunks/chunk.ts';
import type { CityContext } from './context.ts';
import { CH } from './settings.ts';

const CHOOSE_EVERY_MS = 1000;
const PET_REACH = 7;

function casts(object: Object3D): object is Mesh {
  if (!(object instanceof Mesh)) return false;
  return ([object.material].flat() as Material[]).every((material) => !material.transparent && material.depthWrite);
}

export function createShadows(ctx: CityContext, sun: DirectionalLight): () => void {
  const box = sun.shadow.camera;
  const { shadowMap } = ctx.renderer;
  shadowMap.enabled = ctx.shadow > 0;
  sun.castShadow = shadowMap.enabled;
  sun.shadow.mapSize.setScalar(Math.max(1, ctx.shadow));
  sun.shadow.bias = -0.0004;
  sun.shadow.normalBias = 0.04;
  sun.shadow.radius = ctx.quality === 'high' ? 3 : 2;
  const away = new Vector3();
  const right = new Vector3();
  const up = new Vector3();
  let extent = 0;
  let chosenAt = Number.NEGATIVE_INFINITY;

  /** Puts the light on the texel grid, so that shadows don't shimmer while the view glides. */
  function snap(): number {
    away.subVectors(sun.position, sun.target.position);
    const length = away.length();
    if (length <= 0.001) return length;
    away.divideScalar(length);
    right.set(0, 1, 0).cross(away);
    if (right.lengthSq() < 1e-6) right.set(1, 0, 0);
    right.normalize();
    up.crossVectors(away, right);
    const texel = (2 * extent) / ctx.shadow;
    for (const axis of [right, up]) {
      const at = sun.target.position.dot(axis);
      sun.target.position.addScaledVector(axis, Math.round(at / texel) * texel - at);
    }
    sun.position.copy(sun.target.position).addScaledVector(away, length);
    sun.target.updateMatrixWorld();
    return length;
  }

  function fit(): void {
    const before = extent;
    extent = Math.round(clamp(0.9 * ctx.cam.dist + 6, 9, 48));
    const length = snap();
    const near = Math.max(1, length - extent - 16);
    const far = length + extent + 4;
    if (extent === before && Math.abs(box.near - near) <= 0.5 && Math.abs(box.far - far) <= 0.5) return;
    Object.assign(box, { left: -extent, right: extent, top: extent, bottom: -extent, near, far });
    box.updateProjectionMatrix();
  }

  function castersOf({ group }: Chunk): Mesh[] {
    const out: Mesh[] = [];
    group.traverse((object) => {
      if (tagsOf(object).ground) object.receiveShadow = true;
      else if (casts(object)) out.push(object);
    });
    return out;
  }

  function choosePets(): void {
    for (const pet of ctx.pets.values()) {
      const near = Math.hypot(pet.group.position.x - ctx.target.x, pet.group.position.z - ctx.target.z) < PET_REACH;
      const on = pet.mine || pet.key === ctx.cam.focus || near;
      if (on === pet.casting) continue;
      pet.casting = on;
      pet.group.traverse((object) => {
        if (casts(object)) object.castShadow = on;
      });
    }
  }

  return () => {
    if (ctx.shadow === 0) return;
    fit();
    const reach = extent + 0.75 * CH;
    for (const chunk of ctx.chunks.values()) {
      chunk.casters ??= castersOf(chunk);
      const dx = Math.abs((chunk.cx + 0.5) * CH - ctx.target.x);
      const dz = Math.abs((chunk.cy + 0.5) * CH - ctx.target.z);
      const on = dx < reach && dz < reach;
      if (on === chunk.casting) continue;
      chunk.casting = on;
      for (const mesh of chunk.casters) mesh.castShadow = on;
    }
    if (performance.now() - chosenAt < CHOOSE_EVERY_MS) return;
    chosenAt = performance.now();
    choosePets();
  };
}
