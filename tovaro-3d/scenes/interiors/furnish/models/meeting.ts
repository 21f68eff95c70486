/** Which piece a finger means. */

import { Box3, type Object3D, type Raycaster, Vector3 } from 'three';
import type { Meeting } from '../context.ts';
import { isShown, type Models } from './models.ts';

/** A piece is also met this far beside it, in metres. */
const NEAR = 0.06;
const nearby = () => NEAR;

/** How far beside a thing a finger still means it, in metres, by the distance from the camera. */
export type Thumb = (distance: number) => number;

const reach = new Box3();
const point = new Vector3();

/** How far away a ray passes a box, or comes nearer to it than `margin`. */
export function passes({ ray }: Raycaster, box: Box3, margin: number): number | undefined {
  return ray.intersectBox(reach.copy(box).expandByScalar(margin), point)?.distanceTo(ray.origin);
}

export function meetModel(models: Models, ray: Raycaster, thumb: Thumb = nearby): Meeting | null {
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
  const boxes = shown.map(({ id, shape, group }) => ({ id, box: shape.box.clone().applyMatrix4(group.matrixWorld) }));
  // The one that was missed by least.
  for (const share of [0, 0.33, 0.67, 1]) {
    let best: Meeting | null = null;
    for (const { id, box } of boxes) {
      const margin = Math.max(NEAR, share * thumb(box.distanceToPoint(ray.ray.origin)));
      const distance = passes(ray, box, margin);
      if (distance !== undefined && distance < (best?.distance ?? Number.POSITIVE_INFINITY))
        best = { id, distance, missed: true };
    }
    if (best) return best;
  }
  return null;
}

/** What a finger means at rest, where something of the house may stand in front: `most` is how far one sees past it. */
export function meetAtRest(models: Models, ray: Raycaster, most = Number.POSITIVE_INFINITY): Meeting | null {
  const met = meetModel(models, ray);
  return met && (met.missed ? most === Number.POSITIVE_INFINITY : met.distance <= most) ? met : null;
}
