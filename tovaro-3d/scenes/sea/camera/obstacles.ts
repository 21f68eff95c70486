/** What stands between the camera and what it looks at: it slides in front of warehouses and towers. */

import { Ray, Vector3 } from 'three';
import { approach, lerp } from '../../../core/motion.ts';
import type { SeaContext } from '../context.ts';
import { NEAREST } from './view.ts';

/** From farther away one looks over everything. */
const RANGE = 40;
const FREE = Number.POSITIVE_INFINITY;

/** Gives the distance that is free along a direction from the look point, for each frame. */
export function createClearance({ obstacles, view }: SeaContext) {
  const ray = new Ray();
  const met = new Vector3();
  let free = FREE;

  function look(from: Vector3, way: Vector3): number {
    ray.set(from, way);
    let nearest = FREE;
    for (const building of obstacles) {
      // Whoever looks into a building wants to see it, not its inside.
      if (building.containsPoint(from) || !ray.intersectBox(building, met)) continue;
      const away = met.distanceTo(from);
      if (away <= view.dist) nearest = Math.min(nearest, Math.max(NEAREST, away - 0.4));
    }
    return nearest;
  }

  return (from: Vector3, way: Vector3, dt: number): number => {
    const wanted = view.follow && view.dist < RANGE ? look(from, way) : FREE;
    if (wanted < free) free = wanted;
    else if (free < FREE) {
      free = lerp(free, Math.min(wanted, view.dist + 0.5), approach(3, dt));
      if (free >= view.dist) free = FREE;
    }
    return Math.min(view.dist, free);
  };
}
