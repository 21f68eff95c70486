/** Clothes and tools are lists of scaled unit shapes, placed in the space of what they hang on. */

import type { BufferGeometry } from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { box, cone, cylinder, ring, sphere } from '../../../core/shapes.ts';

export type ShapeName = 'band' | 'box' | 'cone' | 'cylinder' | 'ring' | 'sphere' | 'strap';

export type Piece = readonly [shape: ShapeName, color: number, at: Vec3, size: Vec3, turn?: Vec3];

/** `fine` for pets that are seen from close by. */
export function shapesOf(fine: boolean): Record<ShapeName, BufferGeometry> {
  return {
    // For what lies close around the body.
    band: cylinder(fine ? 28 : 18),
    box: box(),
    cone: cone(fine ? 12 : 8),
    cylinder: cylinder(fine ? 14 : 8),
    ring: ring(0.12, 18, 6),
    // For what lies on the slope above the eyes.
    strap: cylinder(fine ? 28 : 18, 0.8),
    sphere: fine ? sphere(18, 12) : sphere(12, 8),
  };
}
