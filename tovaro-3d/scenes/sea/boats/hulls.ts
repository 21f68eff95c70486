/** The ships themselves: all of a kind are drawn at once, and so are their oars and wakes. */

import { type BufferGeometry, type Material, MeshBasicMaterial, Object3D } from 'three';
import { pirateShape } from '../../../art/war/ships/pirates.ts';
import { rowingSkiff, shipMaterial } from '../../../art/war/ships/shapes.ts';
import { InstancePool } from '../../../core/instances.ts';
import { copyMaterial } from '../../../core/material.ts';
import { wakeShape } from '../../../layers/pets/sea/wake.ts';
import type { SeaContext } from '../context.ts';
import { type SeaShip, SHIPS } from '../kinds.ts';
import { seaShip } from '../ships/shapes.ts';
import { onSwell } from '../water/swell.ts';
import type { Afloat } from './afloat.ts';

/** Strokes a second. */
const ROWING = 0.8;

interface Hulls {
  begin(): void;
  draw(boat: Afloat): void;
  end(): void;
}

export function createHulls(ctx: SeaContext): Hulls {
  const { stage, low } = ctx;
  const material = copyMaterial(shipMaterial);
  const white = new MeshBasicMaterial({ vertexColors: true, transparent: true, opacity: 0.55, depthWrite: false });
  const foam = onSwell(ctx, white);
  const pools = new Map<string, InstancePool>();
  const hull = new Object3D();
  hull.rotation.order = 'YXZ';
  const part = new Object3D();
  hull.add(part);

  function pool(key: string, shape: () => BufferGeometry, paint: Material = material): InstancePool {
    let found = pools.get(key);
    if (!found) {
      found = new InstancePool(shape(), paint);
      pools.set(key, found);
      stage.scene.add(found.mesh);
      found.begin();
    }
    return found;
  }

  function row(pirate: boolean, t: number): void {
    const rowing = rowingSkiff(low);
    const stroke = t === 0 ? null : (t / 1000) * 2 * Math.PI * ROWING;
    const painted = (name: string, shape: BufferGeometry) => (pirate ? pirateShape(`${name} ${low}`, shape) : shape);
    pool(`hull ${pirate}`, () => painted('skiff hull', rowing.hull)).push(hull.matrixWorld);
    for (const [i, { shape, pivot }] of rowing.oars.entries()) {
      const side = i ? 1 : -1;
      part.position.set(...pivot);
      if (stroke === null) part.rotation.set(0, 0, 0.04 * side);
      else part.rotation.set(0, 0.35 * side * Math.sin(stroke), side * (0.12 + 0.12 * Math.cos(stroke)));
      part.updateWorldMatrix(false, false);
      pool(`oars ${side} ${pirate}`, () => painted(`oars ${side}`, shape)).push(part.matrixWorld);
    }
  }

  function wake({ at, yaw, ship, owner }: Afloat): void {
    if (low && owner !== 'me') return;
    const wide = ship === 'cargo' ? 1.6 : ship === 'boat' || ship === 'npc_boat' ? 0.7 : 1;
    hull.position.set(at.x, 0.05, at.z);
    hull.rotation.set(0, yaw, 0);
    hull.scale.set(1.3 * wide, 1, (SHIPS[ship].length + 4.5) * (1 + 0.08 * Math.sin(ctx.seconds / 0.3)));
    hull.updateMatrix();
    pool('wake', wakeShape, foam).push(hull.matrix);
    hull.scale.setScalar(1);
  }

  return {
    begin() {
      for (const one of pools.values()) one.begin();
    },
    draw(boat) {
      if (!boat.shown) return;
      const { at, yaw, rise, pitch, roll, ship, wish } = boat;
      if (wish.moving) wake(boat);
      hull.position.set(at.x, rise, at.z);
      hull.rotation.set(pitch, yaw, roll);
      hull.updateMatrixWorld();
      if (ship === 'skiff' || ship === 'pirate_skiff') row(ship !== 'skiff', wish.moving ? ctx.now : 0);
      else pool(ship satisfies SeaShip, () => seaShip(ship, low)).push(hull.matrixWorld);
    },
    end() {
      for (const one of pools.values()) one.end();
    },
  };
}
