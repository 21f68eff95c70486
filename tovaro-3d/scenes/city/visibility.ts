/** What of the built chunks a picture shows: what is in view, and of what is far away only the larger pieces. */

import { type Box3, Fog, Frustum, Group, type InstancedMesh, Matrix4, type Object3D } from 'three';
import { tagsOf } from '../../model/chunk-site.ts';
import { createVegPool } from '../../services/gl/plant-pool.ts';
import { page } from '../../services/page.ts';
import type { Chunk } from './chunks/chunk.ts';
import { partsOf } from './chunks/parts.ts';
import type { Level, LevelOf, Statics } from './chunks/statics.ts';
import type { CityContext } from './context.ts';
import { showSimple } from './overview/lite.ts';
import { CH, LITE_OFF } from './settings.ts';

/** How far plants show, by tier: those that come and go do so in the fog. */
const VEG_RANGE = { low: 36, medium: 64, high: Number.POSITIVE_INFINITY };
/** Up to how far from the camera pieces are drawn that are as small as can be, and larger ones. */
const DETAIL = { low: [12, 24, 36], medium: [18, 42, 52], high: [24, 42, 60] } as const;
/** Signs and smoke reach so far beyond what stands still, and signs farther by this share of their distance. */
const AROUND = 6;
const SIGNS = 0.1;
/** By less than this the view's matrix differs while the camera stands. */
const STILL = 1e-3;
/** Trees beyond this are simpler. */
const TREE_DETAIL = 20;

/** The diagnostic class that hides an object. */
function classOf(object: Object3D): string {
  const { perfCat, veg, ground, merged } = tagsOf(object);
  return perfCat ?? (veg ? 'veg' : ground ? 'ground' : merged ? 'statics' : 'other');
}

interface Visibility {
  update(): void;
  dispose(): void;
}

export function createVisibility(ctx: CityContext, statics: Statics): Visibility {
  const { camera, guard, hidden, scene } = ctx;
  const plants = new Group();
  plants.name = 'plants';
  scene.add(plants);
  const pool = page.__quilNoVegPool ? null : createVegPool(plants, false);
  const frustum = new Frustum();
  const matrix = new Matrix4();
  const hasMoved = watchView();
  const hasNews = watchChunks(ctx);
  const ranges = DETAIL[ctx.quality];
  /** Other chunks are shown than in the last picture, or other things of them. */
  let changed = true;
  /** What the diagnostics hide of the objects that kits switch on and off by themselves. */
  const off = new Set<Object3D>();

  /** On the way up each chunk around the camera stays until its simpler one does. */
  function standsIn({ key, cx, cy }: Chunk): boolean {
    if (ctx.lite.has(key) || ctx.cam.dist > LITE_OFF) return false;
    const { x, z } = ctx.target;
    return Math.max(Math.abs(cx - Math.floor(x / CH)), Math.abs(cy - Math.floor(z / CH))) <= ctx.tier.overviewRadius;
  }

  /** On the way down each simple chunk stays until its real one does, and all of them until the town around stands. */
  function leavesLast(): Group[] {
    const isWithin = (key: string, radius: number) => {
      const [cx, cy] = key.split(',').map(Number) as [number, number];
      const { x, z } = ctx.target;
      return Math.max(Math.abs(cx - Math.floor(x / CH)), Math.abs(cy - Math.floor(z / CH))) <= radius;
    };
    const left = [...ctx.lite].filter(([key]) => !ctx.chunks.has(key) && isWithin(key, ctx.tier.overviewRadius));
    return left.some(([key]) => isWithin(key, ctx.tier.radius)) ? left.map(([, group]) => group) : [];
  }

  /** On the lower tiers a chunk wholly in the fog is not drawn. */
  function inSight(chunk: Chunk): boolean {
    if (!chunk.wanted || (ctx.overview && !standsIn(chunk))) return false;
    const { fog } = scene;
    if (ctx.quality === 'high' || !(fog instanceof Fog)) return true;
    const { x, z } = camera.position;
    const dx = Math.max(chunk.cx * CH - x, 0, x - (chunk.cx + 1) * CH);
    const dz = Math.max(chunk.cy * CH - z, 0, z - (chunk.cy + 1) * CH);
    return Math.hypot(dx, dz) < fog.far + 2;
  }

  function look(): void {
    frustum.setFromProjectionMatrix(matrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse));
  }

  function isInView(chunk: Chunk): boolean {
    const { box } = partsOf(chunk);
    return box.isEmpty() || touches(frustum, box, AROUND + SIGNS * box.distanceToPoint(camera.position));
  }

  const levelOf: LevelOf = (box, margin) => {
    if (!touches(frustum, box, margin)) return 0;
    const distance = box.distanceToPoint(camera.position) - margin;
    let level = 1;
    for (const range of ranges) if (distance <= range) level++;
    return level as Level;
  };

  function showPlants(): void {
    const { vegetation } = ctx.layers;
    const near = VEG_RANGE[ctx.quality] + 0.7 * CH;
    const drawn: InstancedMesh[] = [];
    const far = new Set<InstancedMesh>();
    let key = '';
    for (const chunk of ctx.chunks.values()) {
      const { box, plants } = partsOf(chunk);
      const inView = chunk.shown && frustum.intersectsBox(box);
      const toTarget = Math.hypot((chunk.cx + 0.5) * CH - ctx.target.x, (chunk.cy + 0.5) * CH - ctx.target.z);
      const simple = box.distanceToPoint(camera.position) > TREE_DETAIL;
      for (const mesh of plants) {
        const wanted = inView && !hidden.has(classOf(mesh)) && (toTarget <= near || !tagsOf(mesh).veg);
        mesh.visible = wanted && !pool;
        if (!wanted) continue;
        drawn.push(mesh);
        if (simple) far.add(mesh);
        key += `${mesh.id}${simple ? '-' : '+'}`;
      }
    }
    const shapeOf = (mesh: InstancedMesh) => (far.has(mesh) ? vegetation.plain(mesh.geometry) : mesh.geometry);
    pool?.sync(drawn, key, true, { shapeOf });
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

  // Most of the town's pets are hidden, and their joints need no places until they are seen again.
  scene.matrixWorldAutoUpdate = false;
  // Right before the picture, when the camera stands where it will be drawn from.
  scene.onBeforeRender = () => {
    for (const thing of scene.children) if (thing.visible) thing.updateMatrixWorld();
    look();
    const moved = hasMoved(matrix);
    guard.run('statics', () => statics.see(levelOf, moved), statics);
    if (moved || changed) guard.run('plants', showPlants);
    changed = false;
  };

  return {
    update() {
      look();
      for (const chunk of ctx.chunks.values()) {
        chunk.shown = inSight(chunk);
        chunk.group.visible = chunk.shown && (chunk.casting || isInView(chunk));
      }
      if (!ctx.overview && ctx.far.length > 0) showSimple(ctx, leavesLast());
      const news = hasNews();
      changed ||= news;
      statics.update((mesh) => hidden.has(classOf(mesh)), news);
      if (news) hideRest();
    },
    dispose() {
      scene.onBeforeRender = () => {};
      scene.matrixWorldAutoUpdate = true;
      pool?.dispose();
    },
  };
}

/** Tells of each picture whether it is taken from elsewhere than the last one for which this was true. */
export function watchView(): (view: Matrix4) => boolean {
  const last = new Matrix4().makeScale(0, 0, 0);
  return (view) => {
    const moved = view.elements.some((value, i) => Math.abs(value - last.elements[i]!) > STILL);
    if (moved) last.copy(view);
    return moved;
  };
}

/** Tells whether other chunks are shown than when it was last asked, or the diagnostics hide anything of them. */
export function watchChunks({ chunks, hidden }: CityContext): () => boolean {
  let last: readonly Chunk[] = [];
  let hid = false;
  return () => {
    const [before, wasHidden] = [last, hid];
    last = [...chunks.values()].filter(({ shown }) => shown);
    hid = hidden.size > 0;
    return hid || wasHidden || last.length !== before.length || last.some((chunk, i) => chunk !== before[i]);
  };
}

/** Does a box that has grown by a margin reach into the frustum? */
export function touches({ planes }: Frustum, { min, max }: Box3, margin: number): boolean {
  for (const { normal, constant } of planes) {
    const { x, y, z } = normal;
    const farthest = x * (x > 0 ? max.x : min.x) + y * (y > 0 ? max.y : min.y) + z * (z > 0 ? max.z : min.z);
    if (farthest + constant < -margin) return false;
  }
  return true;
}
