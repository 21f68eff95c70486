/** What of the built chunks is drawn: nothing beyond the fog, plants gathered into one draw per kind. */

import { Fog, type InstancedMesh, type Object3D } from 'three';
import { tagsOf } from '../../model/chunk-site.ts';
import { createVegPool } from '../../services/gl/pools.ts';
import { page } from '../../services/page.ts';
import type { Chunk } from './chunks/chunk.ts';
import type { CityContext } from './context.ts';
import { CH } from './settings.ts';

/** How far plants show, by tier. */
const VEG_RANGE = { low: 30, medium: 40, high: Number.POSITIVE_INFINITY };

const isInstanced = (object: Object3D): object is InstancedMesh => (object as InstancedMesh).isInstancedMesh === true;

export interface Visibility {
  update(): void;
  dispose(): void;
}

export function createVisibility(ctx: CityContext): Visibility {
  const pool = page.__quilNoVegPool ? null : createVegPool(ctx.scene, ctx.shadow > 0);

  // Kits switch their own objects on and off; they are only touched while the diagnostics hide them.
  let hadOther = false;

  /** On the lower tiers a chunk wholly in the fog is not drawn. */
  function inSight(chunk: Chunk): boolean {
    if (ctx.overview || !chunk.wanted) return false;
    const { fog } = ctx.scene;
    if (ctx.quality === 'high' || !(fog instanceof Fog)) return true;
    const { x, z } = ctx.camera.position;
    const dx = Math.max(chunk.cx * CH - x, 0, x - (chunk.cx + 1) * CH);
    const dz = Math.max(chunk.cy * CH - z, 0, z - (chunk.cy + 1) * CH);
    return Math.hypot(dx, dz) < fog.far + 2;
  }

  function show(chunk: Chunk, pooled: InstancedMesh[]): void {
    const { hidden } = ctx;
    const drawn = (chunk.group.visible = inSight(chunk));
    if (!drawn) return;
    const dx = (chunk.cx + 0.5) * CH - ctx.target.x;
    const dz = (chunk.cy + 0.5) * CH - ctx.target.z;
    const far = Math.hypot(dx, dz) > VEG_RANGE[ctx.quality] + 0.7 * CH;
    for (const child of chunk.group.children) {
      const tags = tagsOf(child);
      if (tags.perfCat) child.visible = !hidden.has(tags.perfCat);
      else if (tags.outdoor) {
        child.visible = !hidden.has('other');
        if (!pool || !child.visible) continue;
        for (const part of child.children)
          if (tagsOf(part).poolable && isInstanced(part)) {
            part.visible = false;
            pooled.push(part);
          }
      } else if (tags.veg) {
        const wanted = !far && !hidden.has('veg');
        child.visible = wanted && !(pool && isInstanced(child));
        if (wanted && pool && isInstanced(child)) pooled.push(child);
      } else if (tags.ground) child.visible = !hidden.has('ground');
      else if (tags.merged) child.visible = !hidden.has('statics');
      else if (hidden.has('other')) child.visible = false;
      else if (hadOther) child.visible = true;
    }
  }

  return {
    update() {
      const pooled: InstancedMesh[] = [];
      for (const chunk of ctx.chunks.values()) show(chunk, pooled);
      hadOther = ctx.hidden.has('other');
      pool?.sync(pooled, pooled.map((mesh) => mesh.id).join(), !ctx.hidden.has('veg'));
    },
    dispose: () => pool?.dispose(),
  };
}
