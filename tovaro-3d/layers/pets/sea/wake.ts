/** The foam behind a boat: two arms that widen over one unit to the back, and fade where the material reads colours. */

import { type BufferGeometry, Float32BufferAttribute, Shape, ShapeGeometry } from 'three';
import { sharedShape } from '../../../core/shapes.ts';

const OUTLINE = [
  [0.5, 0],
  [0.95, 1],
  [0.6, 0.95],
  [0, 0.4],
  [-0.6, 0.95],
  [-0.95, 1],
] as const;

function foam(): BufferGeometry {
  const outline = new Shape().moveTo(-0.5, 0);
  for (const [x, y] of OUTLINE) outline.lineTo(x, y);
  const shape = new ShapeGeometry(outline).rotateX(-Math.PI / 2);
  const { position } = shape.attributes;
  const colours = Array.from({ length: position!.count }, (_, i) => [1, 1, 1, Math.max(0, 1 + position!.getZ(i))]);
  return shape.setAttribute('color', new Float32BufferAttribute(colours.flat(), 4));
}

export const wakeShape = () => sharedShape('wake', foam);
