/** What of the built chunks a picture shows, in as few draws as it can. */

import { Fog, Frustum, Group, type InstancedMesh, type Material, Matrix4, type Mesh, type Object3D } from 'three';
import { JoinedMesh } from '../../core/joined-mesh.ts';
import { sizesOf } from '../../core/triangles.ts';
import { tag, tagsOf } from '../../model/chunk-site.ts';
import { createVegPool } from '../../services/gl/pools.ts';
import { page } from '../../services/page.ts';
import type { Chunk } from './chunks/chunk.ts';
import { partsOf } from './chunks/parts.ts';
import type { CityContext } from './context.ts';
import { createGuard } from './guard.ts';
import { CH } from './settings.ts';

/** How far plants show, by tier. */
const VEG_RANGE = { low: 30, medium: 40, high: Number.POSITIVE_INFINITY };

/** Chunks farther from the camera than this are drawn without their small pieces … */
const SMALL_RANGE = 26;
/** … and farther than this only with the large ones. Plants are simpler, too. */
const MIDDLING_RANGE = 44;
const PLANT_RANGE = 20;

/** The diagnostic class that hides an object. */
function classOf(object: Object3D): string {
  const { perfCat, veg, ground, merged } = tagsOf(object);
  return perfCat ?? (veg ? 'veg' : ground ? 'ground' : merged ? 'statics' : 'other');
}

export interface Visibility {
  update(): void;
  dispose(): void;
}

export function createVisibility(ctx: CityContext): Visibility {
  const { hidden, scene } = ctx;
  const together = new Group();
  together.name = 'chunks together';
  scene.add(together);
  const pool = page.__quilNoVegPool ? null : createVegPool(together, false);
  const joined = new Map<Material, JoinedMesh<Mesh>>();
  const guard = createGuard(ctx);
  const frustum = new Frustum();
  const matrix = new Matrix4();
  /** What the diagnostics hide of the objects that kits switch on and off by themselves. */
  const off = new Set<Object3D>();

  /** On the lower tiers a chunk wholly in the fog is not drawn. */
  function inSight(chunk: Chunk): boolean {
    if (ctx.overview || !chunk.wanted) return false;
    const { fog } = scene;
    if (ctx.quality === 'high' || !(fog instanceof Fog)) return true;
    const { x, z } = ctx.camera.position;
    const dx = Math.max(chunk.cx * CH - x, 0, x - (chunk.cx + 1) * CH);
    const dz = Math.max(chunk.cy * CH - z, 0, z - (chunk.cy + 1) * CH);
    return Math.hypot(dx, dz) < fog.far + 2;
  }

  function hideRest(): void {
    if (hidden.size > 0)
      for (const chunk of ctx.chunks.values())
        for (const object of partsOf(chunk).rest) if (hidden.has(classOf(object))) off.add(object);
    for (const object of off) {
      object.visible = !hidden.has(classOf(object));
      if (object.visible) off.delete(object);
    }
  }

  function joinOf(mesh: Mesh): JoinedMesh<Mesh> {
    const material = mesh.material as Material;
    let join = joined.get(material);
    if (!join) {
      join = new JoinedMesh(material);
      const { receiveShadow, renderOrder, userData } = mesh;
      Object.assign(join.mesh, { receiveShadow, renderOrder, userData: { ...userData } });
      tag(join.mesh, { noPick: true });
      joined.set(material, join);
      together.add(join.mesh);
    }
    if (!join.has(mesh)) {
      const { geometry } = mesh;
      join.add(mesh, geometry);
      geometry.addEventListener('dispose', () => join.remove(mesh));
    }
    return join;
  }

  /** Right before the picture, when the camera stands where it will be drawn from. */
  function cull(): void {
    const { camera, target } = ctx;
    frustum.setFromProjectionMatrix(matrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse));
    const shown = new Map<JoinedMesh<Mesh>, Mesh[]>();
    const plants: InstancedMesh[] = [];
    const far = new Set<InstancedMesh>();
    let key = '';
    for (const chunk of ctx.chunks.values()) {
      const parts = partsOf(chunk);
      const inView = chunk.group.visible && frustum.intersectsBox(parts.box);
      const distance = inView ? parts.box.distanceToPoint(camera.position) : 0;
      for (const mesh of parts.statics) {
        mesh.visible = inView && !hidden.has('statics');
        const [large, middling, all] = sizesOf(mesh.geometry);
        mesh.geometry.setDrawRange(0, distance > MIDDLING_RANGE ? large : distance > SMALL_RANGE ? middling : all);
      }
      for (const mesh of parts.shared) {
        mesh.visible = false;
        if (!inView || hidden.has(classOf(mesh))) continue;
        const join = joinOf(mesh);
        const meshes = shown.get(join);
        if (meshes) meshes.push(mesh);
        else shown.set(join, [mesh]);
      }
      const range = VEG_RANGE[ctx.quality] + 0.7 * CH;
      const near = Math.hypot((chunk.cx + 0.5) * CH - target.x, (chunk.cy + 0.5) * CH - target.z) <= range;
      for (const mesh of parts.plants) {
        const wanted = inView && !hidden.has(classOf(mesh)) && (near || !tagsOf(mesh).veg);
        mesh.visible = wanted && !pool;
        if (!wanted) continue;
        plants.push(mesh);
        if (distance > PLANT_RANGE) far.add(mesh);
        key += `${mesh.id}${distance > PLANT_RANGE ? 'f' : 'n'}`;
      }
    }
    for (const join of joined.values()) join.show(shown.get(join) ?? []);
    const { vegetation } = ctx.layers;
    const shapeOf = (mesh: InstancedMesh) => (far.has(mesh) ? vegetation.plain(mesh.geometry) : mesh.geometry);
    pool?.sync(plants, key, true, { shapeOf });
  }

  scene.onBeforeRender = () => guard('visibility', cull, 0);
  return {
    update() {
      for (const chunk of ctx.chunks.values()) chunk.group.visible = inSight(chunk);
      hideRest();
    },
    dispose() {
      scene.onBeforeRender = () => {};
      pool?.dispose();
      for (const join of joined.values()) join.dispose();
    },
  };
}
