/** Simple shapes that throw the shadows of things with many corners. */

import { shared } from '../../core/dispose.ts';
import { InstancePool } from '../../core/instances.ts';
import { copyMaterial } from '../../core/material.ts';
import { plainMaterial } from '../../core/pieces.ts';
import { sphere } from '../../core/shapes.ts';

/** Objects on this layer are only seen by the sun: they cast shadows, and are not drawn. */
export const SHADE = 1;

const shadeMaterial = shared(copyMaterial(plainMaterial));

/** Round things that only the sun sees. */
export function shadePool(shape = sphere(8, 5)): InstancePool {
  const pool = new InstancePool(shape, shadeMaterial);
  pool.mesh.layers.set(SHADE);
  pool.mesh.castShadow = true;
  return pool;
}
