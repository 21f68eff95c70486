/** The foam behind a boat: two arms that widen over one unit to the back. */

import { Shape, ShapeGeometry } from 'three';
import { sharedShape } from '../../../core/shapes.ts';

const OUTLINE = [
  [0.5, 0],
  [0.95, 1],
  [0.6, 0.95],
  [0, 0.4],
  [-0.6, 0.95],
  [-0.95, 1],
] as const;

function foam(): ShapeGeometry {
  const outline = new Shape().moveTo(-0.5, 0);
  for (const [x, y] of OUTLINE) outline.lineTo(x, y);
  return new ShapeGeometry(outline).rotateX(-Math.PI / 2) as ShapeGeometry;
}

export const wakeShape = () => sharedShape('wake', foam);
