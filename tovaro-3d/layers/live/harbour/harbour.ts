/** The city's shipyard: ships on the slipways as far as they are built, and the own fleet at its berths. */

import { type BufferGeometry, DoubleSide, Group, Mesh, MeshBasicMaterial, type Object3D, type Raycaster } from 'three';
import { setClock } from '../../../art/kit/moving.ts';
import { townJoins } from '../../../art/kit/night-glow.ts';
import type { NavyKind } from '../../../art/war/ships/navy.ts';
import { shipMaterial, shipShape } from '../../../art/war/ships/shapes.ts';
import { disposeTree, shared } from '../../../core/dispose.ts';
import { copyMaterial } from '../../../core/material.ts';
import { type Outside, sameData } from '../../../core/outside.ts';
import { Pieces } from '../../../core/pieces.ts';
import type { Quality } from '../../../core/quality.ts';
import { box } from '../../../core/shapes.ts';
import type { HarbourLayer } from '../api.ts';
import { halfBuilt } from './half-built.ts';
import { isInPercent, type MooredShip, readMoored, readYard, type Slipway, type Yard } from './records.ts';
import { BED, SLOPE, slipway } from './slipway.ts';

/** Ships are smaller in the city than at sea. */
const SIZE = 0.72;
const REACH = 12;
const LOOK_EVERY = 2;

/** One looks into a hull that is still open. */
const openMaterial = shared(copyMaterial(shipMaterial));
openMaterial.side = DoubleSide;
const hitMaterial = shared(new MeshBasicMaterial({ visible: false }));

/** The turn that brings a bow from +z to a heading. */
const yawOf = (heading: number) => Math.PI / 2 - (heading * Math.PI) / 180;

/** The heading of the nearest sea; without any, towards +x. */
function seaward(tileAt: (x: number, y: number) => string, { x, y }: Slipway): number {
  for (let step = 1; step <= REACH; step++)
    for (const [i, [dx, dy]] of (
      [
        [1, 0],
        [0, 1],
        [-1, 0],
        [0, -1],
      ] as const
    ).entries())
      if (/[sw]/.test(tileAt(Math.floor(x + step * dx), Math.floor(y + step * dy)))) return 90 * i;
  return 0;
}

export function createHarbourLayer(quality: Quality, tileAt: (x: number, y: number) => string): HarbourLayer {
  const low = quality === 'low';
  const group = new Group();
  group.name = 'harbour';
  const halves = new Map<string, BufferGeometry>();
  let yard: Yard | null = null;
  let navy: unknown = null;
  let inPercent = false;
  let changed = false;
  /** Where the bows on the slipways point. More ground may arrive and change it. */
  let headings: readonly number[] = [];
  let lookAt = 0;
  let moored: { mesh: Mesh; phase: number }[] = [];

  function shapeOf(kind: NavyKind, progress: number): BufferGeometry {
    const share = Math.round(5 * progress) / 5;
    if (share === 1) return shipShape(kind, low);
    const key = `${kind} ${share}`;
    let shape = halves.get(key);
    if (!shape) halves.set(key, (shape = shared(halfBuilt(kind, share, low))));
    return shape;
  }

  function add(object: Object3D, pick: Outside): void {
    object.userData.pick = pick;
    group.add(object);
  }

  function findSea(): readonly number[] {
    return yard?.slipways.map((way) => way.heading ?? seaward(tileAt, way)) ?? [];
  }

  function lay(pieces: Pieces, way: Slipway, heading: number): void {
    const place = { x: way.x + 0.5, z: way.y + 0.5, yaw: yawOf(heading) };
    const frame = pieces.frame([place.x, 0, place.z], place.yaw);
    const hit = new Mesh(box(), hitMaterial);
    hit.scale.set(2, 0.9, 6.4);
    if (way.ship) {
      const { kind, progress, complete } = way.ship;
      const shape = shapeOf(kind, progress);
      const ship = new Mesh(shape, complete ? shipMaterial : openMaterial);
      ship.scale.setScalar(SIZE);
      ship.rotation.set(SLOPE, place.yaw, 0, 'YXZ');
      ship.position.set(place.x, BED - SIZE * shape.boundingBox!.min.y, place.z);
      ship.castShadow = !low;
      group.add(ship);
      // Where a whole one would reach: the scaffold does not grow with the planks.
      const extent = shipShape(kind, low).boundingBox!.clone();
      for (const corner of [extent.min, extent.max]) corner.multiplyScalar(SIZE);
      const height = ship.position.y + SIZE * shape.boundingBox!.max.y;
      slipway(frame, { extent, height, complete });
      hit.scale.set(2 * extent.max.x + 1, Math.min(height, 2), extent.max.z - extent.min.z);
    } else slipway(frame, null);
    hit.position.set(place.x, hit.scale.y / 2, place.z);
    hit.rotation.y = place.yaw;
    add(hit, { kind: 'building', id: yard!.id, slipway: way.id });
  }

  function moor({ id, kind, x, y, heading }: MooredShip): void {
    const mesh = new Mesh(shipShape(kind, low), shipMaterial);
    mesh.scale.setScalar(SIZE);
    mesh.position.set(x + 0.5, -0.04, y + 0.5);
    mesh.rotation.set(0, yawOf(heading), 0, 'YXZ');
    mesh.castShadow = !low;
    add(mesh, { kind: 'ship', id });
    moored.push({ mesh, phase: (7 * x + 3 * y) % (2 * Math.PI) });
  }

  function clear(): void {
    for (const child of [...group.children]) disposeTree(child);
    moored = [];
  }

  function rebuild(): void {
    clear();
    if (!yard) return;
    const pieces = Pieces.joining(townJoins);
    for (const [i, way] of yard.slipways.entries()) lay(pieces, way, headings[i]!);
    const timber = pieces.build();
    for (const mesh of timber.children) mesh.castShadow = !low;
    group.add(timber);
    for (const ship of readMoored(navy, yard)) moor(ship);
  }

  return {
    group,
    clearings: () =>
      [...(yard?.slipways ?? []), ...(yard?.berths.values() ?? [])].map(({ x, y }) => ({
        x: Math.floor(x),
        y: Math.floor(y),
        r: 3,
      })),
    setYard(data) {
      inPercent ||= isInPercent(data);
      yard = readYard(data, inPercent);
      changed = true;
    },
    setNavy(data) {
      navy = data;
      changed = true;
    },
    update({ now }) {
      const seconds = now / 1000;
      // Also where no chunk with flags of its own is near.
      setClock(seconds);
      if (changed || seconds > lookAt) {
        lookAt = seconds + LOOK_EVERY;
        const found = findSea();
        if (changed || !sameData(found, headings)) {
          changed = false;
          headings = found;
          rebuild();
        }
      }
      if (low) return;
      for (const { mesh, phase } of moored) {
        mesh.position.y = 0.04 * Math.sin(1.1 * seconds + phase) - 0.04;
        mesh.rotation.x = 0.02 * Math.sin(0.7 * seconds + phase);
        mesh.rotation.z = 0.035 * Math.sin(0.9 * seconds + phase);
      }
    },
    pick(ray: Raycaster) {
      const hit = ray.intersectObjects(group.children, true).find(({ object }) => object.userData.pick);
      return hit ? { ...hit.object.userData.pick, x: Math.floor(hit.point.x), y: Math.floor(hit.point.z) } : null;
    },
    dispose() {
      clear();
      group.removeFromParent();
      for (const shape of halves.values()) shape.dispose();
    },
  };
}
