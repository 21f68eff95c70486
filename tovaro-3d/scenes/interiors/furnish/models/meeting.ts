/** Which piece a finger means. */

import { Box3, type Object3D, type Raycaster, Vector3 } from 'three';
import type { Meeting } from '../context.ts';
import { isShown, type Models } from './models.ts';

/** A piece is also met this far beside it. */
const NEAR = 0.06;

const reach = new Box3();
const point = new Vector3();

export function meetModel(models: Models, ray: Raycaster): Meeting | null {
  models.group.updateWorldMatrix(true, true);
  const shown = [...models.all.values()].filter((model) => isShown(models, model));
  const hit = ray.intersectObjects(
    shown.map(({ group }) => group),
    true,
  )[0];
  if (hit) {
    let object: Object3D | null = hit.object;
    while (object && object.userData.piece === undefined) object = object.parent;
    return { id: object?.userData.piece as string, distance: hit.distance, missed: false };
  }
  let best: Meeting | null = null;
  for (const { id, shape, group } of shown) {
    reach.copy(shape.box).applyMatrix4(group.matrixWorld).expandByScalar(NEAR);
    const distance = ray.ray.intersectBox(reach, point)?.distanceTo(ray.ray.origin) ?? Number.POSITIVE_INFINITY;
    if (distance < (best?.distance ?? Number.POSITIVE_INFINITY)) best = { id, distance, missed: true };
  }
  return best;
}

/** What a finger means at rest, where something of the house may stand in front: `most` is how far one sees past it. */
export function meetAtRest(models: Models, ray: Raycaster, most = Number.POSITIVE_INFINITY): Meeting | null {
  const met = meetModel(models, ray);
  return met && (met.missed ? most === Number.POSITIVE_INFINITY : met.distance <= most) ? met : null;
}
