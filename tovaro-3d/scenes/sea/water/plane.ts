/** The square of sea around the camera: water and clouds are both drawn on one. */

import type { Object3D } from 'three';
import type { SeaContext } from '../context.ts';

/** It moves in steps, so that the waves' corners do not swim. */
const STEP = 8;

/** Lays a flat square of side 1 under all that the camera can see: its rim is lost in the haze. */
export function spread({ view, target, uniforms }: SeaContext, square: Object3D): void {
  const side = 2 * (uniforms.uHaze.value.y + view.dist);
  square.scale.set(side, 1, side);
  square.position.x = STEP * Math.round(target.x / STEP);
  square.position.z = STEP * Math.round(target.z / STEP);
}
