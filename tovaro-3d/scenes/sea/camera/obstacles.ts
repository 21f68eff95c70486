/** What stands between the camera and what it looks at: it slides in front of cranes and warehouses. */

import { type Object3D, Raycaster, type Vector3 } from 'three';
import { approach, lerp } from '../../../core/motion.ts';
import type { SeaContext } from '../context.ts';
import type { SeaView } from './view.ts';

/** From farther away one looks over everything. */
const RANGE = 40;
const EVERY = 3;
const FREE = Number.POSITIVE_INFINITY;

const isShown = (object: Object3D | null): boolean => !object || (object.visible && isShown(object.parent));

/** Gives the distance that is free along a direction from the look point, for each frame. */
export function createClearance({ obstacles, stage, view }: SeaContext) {
  const ray = new Raycaster();
  ray.near = 0.3;
  // Sprites ask for it, and never stand in the way.
  ray.camera = stage.camera;
  let frame = 0;
  let wanted = FREE;
  let free = FREE;

  function look({ dist }: SeaView, from: Vector3, way: Vector3): number {
    ray.set(from, way);
    ray.far = dist + ray.near;
    const hits = ray.intersectObjects([...obstacles].filter(isShown));
    const hit = hits.find(({ object }) => !('isSprite' in object) && isShown(object));
    return hit ? Math.max(1.2, hit.distance - 0.4) : FREE;
  }

  return (from: Vector3, way: Vector3, dt: number): number => {
    if (view.dist >= RANGE) wanted = FREE;
    else if (frame++ % EVERY === 0) wanted = look(view, from, way);
    if (wanted < free) free = wanted;
    else if (free < FREE) {
      free = lerp(free, Math.min(wanted, view.dist + 0.5), approach(3, dt));
      if (free >= view.dist) free = FREE;
    }
    return Math.min(view.dist, free);
  };
}
