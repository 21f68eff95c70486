/** What flies off a pet's work: grit, chips of wood, sparks, splashes. One draw call for all pets of a scene. */

import { type BufferGeometry, Color, Matrix4, MeshBasicMaterial, type Object3D, Vector3 } from 'three';
import { shared } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { tag } from '../../../model/chunk-site.ts';

const MOST = 160;
const LIFE = 0.7;
const SHRINK = 0.25;
const SIZE = 0.06;
const GRAVITY = 3.5;

const material = shared(new MeshBasicMaterial({ transparent: true, opacity: 0.9, depthWrite: false }));

interface Chip {
  at: Vector3;
  speed: Vector3;
  life: number;
  tint: Color;
}

interface ChipPool {
  /** Throws chips from a place in the space of `from`, mostly up and forwards. */
  burst(from: Object3D, at: Vec3, count: number, color: number): void;
  update(dt: number): void;
  dispose(): void;
}

/**
 * Climbs to the topmost ancestor; null when that is no scene, as with a pet that is not yet added
 * to one.
 */
function sceneOf(object: Object3D): Object3D | null {
  let top = object;
  while (top.parent) top = top.parent;
  return 'isScene' in top ? top : null;
}

export function createChips(shape: BufferGeometry): ChipPool {
  // The pool holds as many instances as there may be chips, and burst keeps the list within that
  // number.
  const pool = new InstancePool(shape, material, { capacity: MOST, culled: true, limit: MOST, tinted: true });
  const matrix = new Matrix4();
  let chips: Chip[] = [];
  tag(pool.mesh, { noPick: true });

  return {
    burst(from, at, count, color) {
      // The mesh joins the scene with the first burst. Without a scene the chips still age, and
      // the next burst tries again.
      if (!pool.mesh.parent) sceneOf(from)?.add(pool.mesh);
      from.updateWorldMatrix(true, false);
      const tint = new Color(color);
      for (let i = 0; i < count; i++) {
        // All chips start with the same life and are appended in turn, so the first is the oldest
        // and makes room.
        if (chips.length >= MOST) chips.shift();
        const length = 1 + 1.4 * Math.random();
        const speed = new Vector3((Math.random() - 0.5) * 1.6, length, (Math.random() - 0.2) * 1.2);
        const fast = speed.length();
        // transformDirection returns a unit vector, so the speed is measured before and put back
        // after. A scaled pet thus throws its chips no faster or slower.
        speed.transformDirection(from.matrixWorld).multiplyScalar(fast);
        chips.push({ at: from.localToWorld(new Vector3(...at)), speed, life: LIFE, tint });
      }
    },

    update(dt) {
      if (chips.length === 0 && pool.count === 0) return;
      // The filter also ages each chip, so it may run only once per update.
      chips = chips.filter((chip) => (chip.life -= dt) > 0);
      pool.begin();
      for (const { at, speed, life, tint } of chips) {
        // Speed and place are in world space, so chips fall straight down however the pet is
        // turned, and do not follow it once thrown.
        speed.y -= GRAVITY * dt;
        at.addScaledVector(speed, dt);
        // Full size until 0.25 s are left, then shrinking evenly: with 0.1 s left it is 0.06 * 0.4
        // = 0.024.
        const size = SIZE * Math.min(1, life / SHRINK);
        pool.push(matrix.makeScale(size, size, size).setPosition(at), tint);
      }
      pool.end();
    },

    dispose() {
      pool.dispose();
      chips = [];
    },
  };
}
