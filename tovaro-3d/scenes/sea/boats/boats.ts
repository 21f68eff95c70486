/** Draws every boat that somebody wants on the chart in this frame. */

import { Mesh, Vector3 } from 'three';
import { shipMaterial } from '../../../art/war/ships/shapes.ts';
import type { SeaContext } from '../context.ts';
import { createHarbour } from '../harbour/harbour.ts';
import { seaShip } from '../ships/shapes.ts';
import { type BoatWish, boatKey } from './boat.ts';
import { dockedBoats } from './docked.ts';
import { fleetBoats } from './fleets.ts';
import { createMerchants } from './merchants.ts';
import { petBoats } from './pets.ts';

export interface Boats {
  update(dt: number): void;
  /** Names, and the own pet's course with its goal; after the camera has been placed, and before the labels end. */
  showSigns(): void;
  /** New times of the cargo ship. */
  setSchedule: ReturnType<typeof createMerchants>['setSchedule'];
  dispose(): void;
}

export function createBoats(ctx: SeaContext): Boats {
  const merchants = createMerchants(ctx);
  const harbour = createHarbour(ctx, merchants);
  const meshes = new Map<string, Mesh>();

  function place(wish: BoatWish): string {
    const { owner, id, index, ship, mine, x, z, yaw = 0, shown } = wish;
    const key = boatKey(owner, id, index);
    const mesh = meshes.get(key) ?? new Mesh(seaShip(ship, ctx.low), shipMaterial);
    meshes.set(key, mesh);
    ctx.stage.scene.add(mesh);
    mesh.position.set(x, 0, z);
    mesh.rotation.y = yaw;
    mesh.visible = shown;
    const pet = wish.pet ? new Vector3(x, 0.6, z) : null;
    ctx.boats.set(key, { owner, id, ship, mine, at: mesh.position, yaw, shown, pet });
    return key;
  }

  return {
    update(dt) {
      const wishes = [...petBoats(ctx), ...dockedBoats(ctx), ...merchants.boats(), ...fleetBoats(ctx)];
      harbour.update(dt);
      const wanted = new Set(wishes.map(place));
      for (const [key, mesh] of meshes) {
        if (wanted.has(key)) continue;
        mesh.removeFromParent();
        meshes.delete(key);
        ctx.boats.delete(key);
      }
    },
    showSigns() {},
    setSchedule: merchants.setSchedule,
    dispose() {},
  };
}
