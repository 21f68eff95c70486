/** What stands between the camera and what it looks at: it slides in front of warehouses and towers. */

import type { Vector3 } from 'three';
import { castBoxes, keepClear } from '../../../core/boxes.ts';
import { approach } from '../../../core/motion.ts';
import type { SeaContext } from '../context.ts';
import { NEAREST } from './view.ts';

/** From farther away one looks over everything. */
const RANGE = 40;
const FREE = Number.POSITIVE_INFINITY;

/** Gives the distance that is free along a direction from the look point, for each frame. */
export function createClearance({ obstacles, view }: SeaContext) {
  let held = FREE;

  function look(from: Vector3, way: Vector3): number {
    const boxes = [...obstacles].flatMap(({ min, max }) => [...min, ...max]);
    // Whoever looks into a building wants to see it, not its inside: it is no obstacle.
    const met = castBoxes(boxes, from.toArray(), way.toArray(), view.dist);
    return met < view.dist ? Math.max(NEAREST, met - 0.4) : FREE;
  }

  return (from: Vector3, way: Vector3, dt: number): number => {
    const free = view.follow && view.dist < RANGE ? look(from, way) : FREE;
    held = keepClear(held, free, view.dist, approach(3, dt));
    return Math.min(view.dist, held);
  };
}
