/** The sun's shadow hugs the view, moves by whole texels and is cast only by what is near. */

import {
  Box3,
  DepthTexture,
  type DirectionalLight,
  Frustum,
  Group,
  type InstancedMesh,
  LessEqualCompare,
  LinearFilter,
  type Material,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshDepthMaterial,
  type Object3D,
  Quaternion,
  RedFormat,
  UnsignedIntType,
  Vector3,
  WebGLRenderTarget,
} from 'three';
import { shared } from '../../core/dispose.ts';
import { clamp } from '../../core/motion.ts';
import { set } from '../../core/set.ts';
import { tagsOf } from '../../model/chunk-site.ts';
import { createVegPool } from '../../services/gl/plant-pool.ts';
import { SHADE } from '../../services/gl/shade.ts';
import type { Chunk } from './chunks/chunk.ts';
import { partsOf } from './chunks/parts.ts';
import type { LevelOf, Statics } from './chunks/statics.ts';
import type { CityContext } from './context.ts';
import type { CityPet } from './pets/pet.ts';
import { patchVegCut } from './veg-cut.ts';
import { touches, watchChunks, watchView } from './visibility.ts';

const CHOOSE_EVERY_MS = 1000;
const PET_REACH = 7;
/** Things smaller than this, in tiles, throw no shadow that one would miss. */
const SPECK = 0.5;
/** This near to the middle of the picture, things as small as lamps throw shadows, too: on the high tier's finer map. */
const FINE = 6;
/** Houses are lower than this. */
const TALLEST = 9;
const CORNERS = [
  [-1, -1],
  [-1, 1],
  [1, -1],
  [1, 1],
] as const;
/** So many milliseconds a picture of the shadows holds while the view stands … */
const HOLDS_MS = 25;
/** … and neither the own pet walks nor anybody so near to the camera that a late shadow would tremble beside them. */
const CLOSE = 8;
/** The camera may turn by so much, in radians, and come so much nearer, in tiles, until its next picture needs new ones. */
const TURN = 0.05;
const ZOOM = 0.5;
/** The plants that cast are chosen anew when the view has moved this far. */
const STEP = 4;

/** Plants that make way take their shadows along; those with colours of their own are another program. */
const treeShades = [false, true].map(() => {
  const shade = shared(new MeshDepthMaterial());
  patchVegCut(shade);
  return shade;
});

/** What shines by itself throws no shadow, and a veil hardly any. */
function casts(object: Object3D): object is Mesh {
  if (!(object instanceof Mesh)) return false;
  const solid = (material: Material) =>
    !material.transparent && material.depthWrite && !(material instanceof MeshBasicMaterial);
  return ([object.material].flat() as Material[]).every(solid);
}

function sizeOf(mesh: Mesh): number {
  if (!mesh.geometry.boundingSphere) mesh.geometry.computeBoundingSphere();
  return 2 * mesh.geometry.boundingSphere!.radius * mesh.matrixWorld.getMaxScaleOnAxis();
}

/** A box together with its shadow on the ground; `sun` is the way to the light. */
export function withShadow({ min, max }: Box3, sun: Vector3, out: Box3): Box3 {
  const way = Math.max(0, max.y) / Math.max(0.1, sun.y);
  const [dx, dz] = [-sun.x * way, -sun.z * way];
  out.min.set(min.x + Math.min(0, dx), Math.min(0, min.y), min.z + Math.min(0, dz));
  out.max.set(max.x + Math.max(0, dx), max.y, max.z + Math.max(0, dz));
  return out;
}

/** As three would make it, but for its colours: nobody reads them, and one channel takes a quarter of the memory. */
function shadowMapOf(size: number): WebGLRenderTarget {
  const depthTexture = new DepthTexture(size, size, UnsignedIntType);
  set(depthTexture, { compareFunction: LessEqualCompare, minFilter: LinearFilter, magFilter: LinearFilter });
  return new WebGLRenderTarget(size, size, { format: RedFormat, depthTexture });
}

export function createShadows(ctx: CityContext, sun: DirectionalLight, statics: Statics): () => void {
  const box = sun.shadow.camera;
  const { shadowMap } = ctx.renderer;
  shadowMap.enabled = ctx.shadow > 0;
  sun.castShadow = shadowMap.enabled;
  sun.shadow.mapSize.setScalar(Math.max(1, ctx.shadow));
  if (sun.castShadow) sun.shadow.map = shadowMapOf(ctx.shadow);
  sun.shadow.bias = -0.0004;
  sun.shadow.normalBias = 0.04;
  sun.shadow.radius = ctx.quality === 'high' ? 3 : 2;
  const away = new Vector3();
  const right = new Vector3();
  const up = new Vector3();
  const corner = new Vector3();
  const reach = new Box3();
  /** What the picture shows; who throws no shadow into it is left out. */
  const view = new Frustum();
  const seen = new Matrix4();
  const hasMoved = watchView();
  const hasNews = watchChunks(ctx);
  const shaded = new Box3();
  const trees = new Group();
  const pool = createVegPool(trees, true);
  trees.name = 'tree shadows';
  ctx.scene.add(trees);
  box.layers.enable(SHADE);
  // Nobody sees that a shadow is a frame late, and every other picture costs half.
  sun.shadow.autoUpdate = false;
  const last = { target: new Vector3(Number.POSITIVE_INFINITY), turn: new Quaternion(), dist: 0, at: 0 };
  let extent = 0;
  /** When, and around which place, pets were chosen that cast shadows. */
  const chosen = { at: Number.NEGATIVE_INFINITY, target: new Vector3() };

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
    set(box, { left: -extent, right: extent, top: extent, bottom: -extent, near, far });
    box.updateProjectionMatrix();
  }

  /** Around everything that can throw a shadow into the picture. */
  function measureReach(): void {
    reach.makeEmpty();
    for (const [a, b] of CORNERS)
      for (const height of [0, TALLEST]) {
        corner
          .copy(sun.target.position)
          .addScaledVector(right, a * extent)
          .addScaledVector(up, b * extent);
        reach.expandByPoint(corner.addScaledVector(away, (height - corner.y) / Math.max(0.1, away.y)));
      }
  }

  const levelOf: LevelOf = (box, margin) => {
    if (!reach.intersectsBox(box) || !touches(sun.shadow.getFrustum(), box, margin)) return 0;
    if (!touches(view, withShadow(box, away, shaded), margin)) return 0;
    return ctx.quality === 'high' && box.distanceToPoint(ctx.target) - margin < FINE ? 3 : 2;
  };

  /** What moves by itself. */
  function castersOf(chunk: Chunk): Mesh[] {
    const out: Mesh[] = [];
    for (const object of partsOf(chunk).rest)
      object.traverse((part) => {
        if (casts(part) && !('isInstancedMesh' in part) && sizeOf(part) > SPECK) out.push(part);
      });
    return out;
  }

  /** Plants in reach of the sun's camera; a flower's shadow would be a speck. */
  function plantShadows(chunks: readonly Chunk[]): void {
    const plants = chunks
      .flatMap((chunk) => partsOf(chunk).plants)
      .filter((mesh) => tagsOf(mesh).tree && !ctx.hidden.has('veg'));
    const [x, z] = [ctx.target.x, ctx.target.z].map((at) => STEP * Math.round(at / STEP)) as [number, number];
    const far = extent + STEP;
    const key = `${plants.map(({ id }) => id).join()}|${x}|${z}|${far}`;
    const accepts = (px: number, pz: number) => Math.abs(px - x) < far && Math.abs(pz - z) < far;
    const shapeOf = (mesh: InstancedMesh) => ctx.layers.vegetation.plain(mesh.geometry);
    pool.sync(plants, key, true, { shapeOf, accepts });
    for (const mesh of trees.children as InstancedMesh[]) {
      mesh.layers.set(SHADE);
      mesh.customDepthMaterial = treeShades[mesh.instanceColor ? 1 : 0];
    }
  }

  function chooseChunks(): void {
    const near: Chunk[] = [];
    for (const chunk of ctx.chunks.values()) {
      const on = chunk.wanted && levelOf(partsOf(chunk).box, STEP) > 0;
      if (on) near.push(chunk);
      if (on === chunk.casting) continue;
      chunk.casting = on;
      chunk.casters ??= castersOf(chunk);
      for (const mesh of chunk.casters) mesh.castShadow = on;
    }
    plantShadows(near);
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

  function movesClose({ mine, casting, speed, group }: CityPet): boolean {
    return casting && speed > 0.1 && (mine || group.position.distanceTo(ctx.camera.position) < CLOSE);
  }

  function isDue({ camera, cam, target, pets }: CityContext): boolean {
    // A late shadow would tremble under a pet that the camera goes along with.
    const stands = last.target.distanceToSquared(target) < 1e-5;
    const looks = last.turn.angleTo(camera.quaternion) < TURN && Math.abs(cam.dist - last.dist) < ZOOM;
    const now = performance.now();
    if (now - last.at < HOLDS_MS && stands && looks && ![...pets.values()].some(movesClose)) return false;
    last.at = now;
    last.target.copy(target);
    last.turn.copy(camera.quaternion);
    last.dist = cam.dist;
    return true;
  }

  return () => {
    if (ctx.shadow === 0 || !isDue(ctx)) return;
    sun.shadow.needsUpdate = true;
    fit();
    sun.updateMatrixWorld();
    sun.shadow.updateMatrices(sun);
    measureReach();
    const { camera } = ctx;
    view.setFromProjectionMatrix(seen.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse));
    const moved = hasMoved(seen);
    const news = hasNews();
    // The sun moves, too.
    const isTime = performance.now() - chosen.at >= CHOOSE_EVERY_MS;
    if (moved || news || isTime) chooseChunks();
    statics.shade(levelOf, moved);
    if (!isTime && chosen.target.distanceTo(ctx.target) < PET_REACH / 2) return;
    chosen.at = performance.now();
    chosen.target.copy(ctx.target);
    choosePets();
  };
}
