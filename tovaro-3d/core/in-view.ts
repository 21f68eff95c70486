/** What the camera can see. */

import type { Frustum, Sphere } from 'three';

/**
 * Whether a ball reaches into the picture. Asked of hundreds in every frame: three's own way makes a number for each
 * plane that has to be cleared away.
 */
export function isInView({ planes }: Frustum, { center: { x, y, z }, radius }: Sphere): boolean {
  for (let i = 0; i < planes.length; i++) {
    const { normal, constant } = planes[i]!;
    if (normal.x * x + normal.y * y + normal.z * z + constant < -radius) return false;
  }
  return true;
}
