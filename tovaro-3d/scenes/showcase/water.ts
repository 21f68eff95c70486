/** The quiet water under the ships, and the rings that run out over it. */

import {
  AdditiveBlending,
  DoubleSide,
  type Material,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  MeshStandardMaterial,
  PlaneGeometry,
  RingGeometry,
} from 'three';
import { moving } from '../../art/kit/moving.ts';
import { InstancePool } from '../../core/instances.ts';
import type { Tint } from '../../core/triangles.ts';

/** The height of the water; the shader below says the same. */
export const wave = (x: number, z: number, t: number): number =>
  0.08 * Math.sin(0.35 * x + 0.9 * t) + 0.06 * Math.sin(0.5 * z - 0.7 * t) + 0.025 * Math.sin(0.9 * (x + z) + 1.6 * t);

const WAVE = /* glsl */ `
  0.08 * sin(0.35 * at.x + 0.9 * uTime) + 0.06 * sin(0.5 * at.z - 0.7 * uTime)
    + 0.025 * sin(0.9 * (at.x + at.z) + 1.6 * uTime)`;

export function createWater(low: boolean): Mesh {
  const look = { color: 0x2f7d95, flatShading: true };
  const material: Material = low
    ? new MeshLambertMaterial(look)
    : new MeshStandardMaterial({ ...look, roughness: 0.22, metalness: 0.08, transparent: true, opacity: 0.7 });
  moving(material, 'swell', `vec3 at = transformed; transformed.y += ${WAVE};`);
  // The ship's mirror image lies below it and is drawn first.
  material.depthWrite = true;
  const cells = low ? 48 : 90;
  const mesh = new Mesh(new PlaneGeometry(90, 90, cells, cells).rotateX(-Math.PI / 2), material);
  mesh.renderOrder = 1;
  return mesh;
}

export interface Rings {
  pool: InstancePool;
  /** One ring for this frame, with its half axes along x and z. */
  push(x: number, wide: number, long: number, colour: readonly [number, number, number], strength: number): void;
}

const place = new Matrix4();

/** All rings of both ships as one draw; they lie on the waves. */
export function createRings(): Rings {
  const material = new MeshBasicMaterial({
    transparent: true,
    depthWrite: false,
    side: DoubleSide,
    fog: false,
    blending: AdditiveBlending,
  });
  moving(
    material,
    'floating',
    `vec3 at = (instanceMatrix * vec4(transformed, 1.0)).xyz; transformed.y += 0.05 + ${WAVE};`,
  );
  const shape = new RingGeometry(0.94, 1, 64).rotateX(-Math.PI / 2);
  const pool = new InstancePool(shape, material, { capacity: 12, tinted: true });
  pool.mesh.renderOrder = 2;
  return {
    pool,
    push(x, wide, long, [r, g, b], strength) {
      const tint: Tint = [r * strength, g * strength, b * strength];
      pool.push(place.makeScale(wide, 1, long).setPosition(x, 0, 0), tint);
    },
  };
}
