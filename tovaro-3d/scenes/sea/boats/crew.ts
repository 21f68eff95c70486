/** The pets on board and ashore: the own one and the nearest as they look, all others as little ones of their colour. */

import { Object3D, Vector3 } from 'three';
import { blobPetGeometry } from '../../../art/env/life/blob-pet.ts';
import { createPetKit } from '../../../art/pets/pet-kit.ts';
import { hasLook } from '../../../art/pets/templates.ts';
import type { PetParts } from '../../../art/pets/types.ts';
import { disposeTree } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { text } from '../../../core/outside.ts';
import { plainMaterial } from '../../../core/pieces.ts';
import type { Quality } from '../../../core/quality.ts';
import type { SeaContext } from '../context.ts';
import { AFLOAT_H, surfH } from '../land/ground.ts';
import { type Afloat, deckOf } from './afloat.ts';

/** How many pets are drawn as they look, and how near they have to be. */
const DRESSED: Readonly<Record<Quality, number>> = { low: 1, medium: 5, high: 9 };
const NEAR = 45;
const SIZE = 0.62;
const BLOB = 0.85;

interface Crew {
  begin(): void;
  /** Stands on deck, or walks ashore. */
  place(boat: Afloat, dt: number): void;
  end(): void;
}

interface Dressed {
  key: string;
  parts: PetParts;
  used: boolean;
}

export function createCrew(ctx: SeaContext): Crew {
  const { stage, quality, grid } = ctx;
  const kit = createPetKit(quality);
  const pool = new InstancePool(blobPetGeometry(), plainMaterial, { tinted: true });
  stage.scene.add(pool.mesh);
  const dressed = new Map<Afloat, Dressed>();
  const spot = new Object3D();
  let room = 0;

  function dress(boat: Afloat): PetParts | null {
    const { look, mine } = boat.wish;
    const own = boat.owner === 'me';
    if (!look || (!hasLook(look.look) && !mine)) return null;
    if (!own && (room <= 0 || boat.at.distanceTo(ctx.target) > NEAR)) return null;
    room--;
    const key = `${JSON.stringify(look.look)}:${text(look.color)}`;
    const known = dressed.get(boat);
    if (known?.key === key) {
      known.used = true;
      return known.parts;
    }
    const color = text(look.color) || undefined;
    // Made in small steps; until then the little one stands there.
    if (!kit.lookReady(look.look, color, quality === 'low' ? 'low' : 'medium', 2)) return known?.parts ?? null;
    if (known) disposeTree(known.parts.root);
    const parts = kit.buildLook(look.look, color, quality === 'low' ? 'low' : 'medium');
    parts.root.scale.multiplyScalar(SIZE);
    stage.scene.add(parts.root);
    dressed.set(boat, { key, parts, used: true });
    return parts;
  }

  function ashoreAt(x: number, z: number): Vector3 {
    const ground = surfH(grid, x, z);
    return new Vector3(x, ground > 0 ? ground : AFLOAT_H, z);
  }

  return {
    begin() {
      pool.begin();
      room = DRESSED[quality];
      for (const one of dressed.values()) one.used = false;
    },
    place(boat, dt) {
      const { wish, shown, yaw } = boat;
      boat.pet = null;
      if (!wish.pet || !shown) return;
      const ashore = typeof wish.pet === 'object';
      const at = wish.pet === true ? deckOf(boat) : ashoreAt(wish.pet.x, wish.pet.y);
      const parts = dress(boat);
      // Ashore it looks where it goes.
      const last = parts?.root.position;
      const walks = ashore && last !== undefined && Math.hypot(at.x - last.x, at.z - last.z) > 0.1 * dt;
      const turn = walks ? Math.atan2(at.x - last.x, at.z - last.z) : ashore ? (parts?.root.rotation.y ?? yaw) : yaw;
      boat.pet = at;
      if (parts) {
        parts.root.position.copy(at);
        parts.root.rotation.y = turn;
        kit.animate(parts, ctx.seconds, dt, walks ? 1 : 0);
        return;
      }
      const hop = ashore ? 0.08 * Math.abs(Math.sin(ctx.now / 160)) : 0;
      spot.position.set(at.x, at.y + hop, at.z);
      spot.rotation.y = turn;
      spot.scale.setScalar(BLOB);
      spot.updateMatrix();
      pool.push(spot.matrix, wish.color);
    },
    end() {
      pool.end();
      for (const [boat, { parts, used }] of dressed) {
        if (used) continue;
        disposeTree(parts.root);
        dressed.delete(boat);
      }
    },
  };
}
