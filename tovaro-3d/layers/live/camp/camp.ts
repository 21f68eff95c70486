/** The camp district: a block of players' barracks outside the walls, with the office that runs it. */

import {
  DoubleSide,
  Group,
  type InstancedMesh,
  type Intersection,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  type Raycaster,
  RingGeometry,
} from 'three';
import { looseCloth } from '../../../art/kit/flag.ts';
import { openTownMaterial, townMaterial } from '../../../art/kit/night-glow.ts';
import { isOpenAt, isOpening } from '../../../art/kit/opening.ts';
import { disposeTree, shared } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { copyMaterial } from '../../../core/material.ts';
import { isRecord } from '../../../core/outside.ts';
import type { Quality } from '../../../core/quality.ts';
import { set } from '../../../core/set.ts';
import { box } from '../../../core/shapes.ts';
import type { CampSlotsRecord } from '../../../records.ts';
import { SHADE } from '../../../services/gl/shade.ts';
import type { CampLayer, Clearing } from '../api.ts';
import type { Labels } from '../labels.ts';
import { MOST_PLATES, showPlate } from './plates.ts';
import { type Hut, readSection, readSlots, type Section } from './records.ts';
import { FAR, nearShape, SITE } from './shapes.ts';

/** Barracks nearer than this show all they are built of, and whose they are. */
const NEAR = { low: 22, medium: 34, high: 34 };
/** The names of the own barracks and of the office show from farther away. */
const NAMED = 60;
/** Farther than this nothing shows, for there is no town around it. */
const FAR_OFF = 110;
/** The district is laid out anew when the view has moved this far. */
const STEP = 4;

const POLE = 0x4a2e1a;
const FLAG_HEIGHT = 2.6;

/** Drawn by instances only. */
const nearMaterial = shared(copyMaterial(townMaterial));
const openMaterial = shared(copyMaterial(openTownMaterial));
const boxMaterial = shared(new MeshLambertMaterial({ name: 'camp from afar' }));
const markMaterial = shared(
  new MeshBasicMaterial({ color: 0xffd34a, transparent: true, opacity: 0.8, side: DoubleSide, depthWrite: false }),
);

const lookOf = ({ level, building }: Hut) => (building ? SITE : level);

export function createCampLayer(quality: Quality, labels: Labels): CampLayer {
  const low = quality === 'low';
  const group = new Group();
  group.name = 'camp';
  group.visible = false;
  const boxes = new InstancePool(box(), boxMaterial, { tinted: true });
  const shade = new InstancePool(box(), boxMaterial);
  shade.mesh.layers.set(SHADE);
  shade.mesh.castShadow = true;
  const cloth = looseCloth(0.75);
  const cloths = new InstancePool(cloth.shape, cloth.material, { tinted: true });
  const near = new Map<number, InstancePool>();
  const ring = new Mesh(new RingGeometry(2.25, 2.5, 32).rotateX(-Math.PI / 2), markMaterial);
  group.add(boxes.mesh, shade.mesh, cloths.mesh, ring);

  let section: Section | null = null;
  let slots: Hut[] = [];
  let changed = false;
  const at = { x: 0, z: 0 };
  /** Who stands behind each instance; flags are nobody's. */
  const owners = new Map<InstancedMesh, (Hut | null)[]>();

  function poolOf(look: number): InstancePool {
    let pool = near.get(look);
    if (!pool) {
      const shape = nearShape(look, low);
      shape.computeBoundingBox();
      pool = new InstancePool(shape, nearMaterial);
      near.set(look, pool);
      group.add(pool.mesh);
    }
    return pool;
  }

  const pools = () => [boxes, shade, cloths, ...near.values()];

  const place = new Matrix4();
  const part = new Matrix4();
  let obstacles: number[] = [];
  let named: Hut[] = [];

  function put(pool: InstancePool, matrix: Matrix4, owner: Hut | null, tint?: number): void {
    pool.push(matrix, tint);
    const known = owners.get(pool.mesh);
    if (known) known.push(owner);
    else owners.set(pool.mesh, [owner]);
  }

  function build(hut: Hut, distance: number): void {
    const look = lookOf(hut);
    const { x, z, yaw, scale } = hut;
    place.makeScale(scale, scale, scale).premultiply(part.makeRotationY(yaw)).setPosition(x, 0, z);
    const detailed = distance < NEAR[quality];
    if (detailed) put(poolOf(look), place, hut);
    for (const { place: own, tint } of FAR[look]!) {
      part.multiplyMatrices(place, own);
      if (!detailed) put(boxes, part, hut, tint);
      else if (look > 0) shade.push(part);
    }
    if (look === 0) return;
    if (detailed && look !== SITE) {
      const half = 1.7 * scale;
      const height = poolOf(look).mesh.geometry.boundingBox!.max.y * scale;
      obstacles.push(x - half, 0, z - half, x + half, height, z + half);
    }
    part.makeScale(0.07, FLAG_HEIGHT, 0.07).setPosition(1.2, FLAG_HEIGHT / 2, 2.1);
    put(boxes, part.premultiply(place), null, POLE);
    part.makeTranslation(1.2, FLAG_HEIGHT - 0.3, 2.1);
    put(cloths, part.premultiply(place), null, hut.flag);
    if (!hut.mine) return;
    ring.visible = true;
    ring.position.set(x, 0.08, z);
    part.makeScale(0.2, 0.2, 0.2).setPosition(1.2, FLAG_HEIGHT + 0.06, 2.1);
    put(boxes, part.premultiply(place), null, 0xffd34a);
  }

  function layOut(): void {
    for (const pool of pools()) pool.begin();
    owners.clear();
    obstacles = [];
    ring.visible = false;
    const claims: { hut: Hut; claim: number }[] = [];
    const office = section?.office;
    for (const hut of office ? [office, ...slots] : slots) {
      const distance = Math.hypot(hut.x - at.x, hut.z - at.z);
      if (distance > FAR_OFF) continue;
      build(hut, distance);
      const first = hut.mine || hut === office;
      if (hut.label && distance < (first ? NAMED : NEAR[quality])) claims.push({ hut, claim: first ? -1 : distance });
    }
    for (const pool of pools()) {
      pool.end();
      if (pool.count === 0) continue;
      pool.mesh.computeBoundingSphere();
      pool.mesh.frustumCulled = true;
    }
    claims.sort((a, b) => a.claim - b.claim);
    named = claims.slice(0, MOST_PLATES).map(({ hut }) => hut);
  }

  function setSection(data: unknown): void {
    section = readSection(data);
    group.visible = section !== null;
    changed = true;
  }

  return {
    group,
    bounds: () => section?.bounds ?? null,
    obstacles: () => (section ? obstacles : []),
    clearings() {
      if (!section) return [];
      const around = ({ x, z }: Hut, dx: number, dy: number, r: number): Clearing => ({
        x: Math.floor(x) + dx,
        y: Math.floor(z) + dy,
        r,
      });
      // Soldiers drill south of the office.
      const { office } = section;
      const drill = office ? [-4, 4].map((dx) => around(office, dx, 4, 3)) : [];
      return [...drill, ...slots.map((slot) => around(slot, 0, 0, 2))];
    },
    setSection,
    setSlots(data) {
      slots = readSlots(data);
      if (!section && isRecord<CampSlotsRecord>(data)) setSection(data.camp);
      changed = true;
    },
    update({ at: { x, z } }) {
      if (!section) return;
      if (changed || Math.hypot(x - at.x, z - at.z) >= STEP) {
        changed = false;
        set(at, { x, z });
        layOut();
      }
      for (const hut of named) showPlate(labels, hut);
      const material = isOpening() ? openMaterial : nearMaterial;
      for (const { mesh } of near.values()) mesh.material = material;
    },
    pick(ray: Raycaster) {
      if (!section) return null;
      const meshes = [boxes.mesh, ...[...near.values()].map(({ mesh }) => mesh)].filter(({ count }) => count > 0);
      const ownerOf = ({ object, instanceId }: Intersection) => owners.get(object as InstancedMesh)?.[instanceId ?? -1];
      const hit = ray.intersectObjects(meshes, false).find((one) => !isOpenAt(one.point) && ownerOf(one));
      return hit ? { ...ownerOf(hit)!.target, x: Math.floor(hit.point.x), y: Math.floor(hit.point.z) } : null;
    },
    dispose() {
      for (const pool of pools()) pool.dispose();
      for (const { mesh } of near.values()) mesh.geometry.dispose();
      cloth.shape.dispose();
      cloth.material.dispose();
      disposeTree(group);
    },
  };
}
