/** Pirates sail what others built, under black sails. */

import type { BufferGeometry } from 'three';
import { sharedShape } from '../../../core/shapes.ts';

const DARK_RED = [0.042, 0.005, 0.005] as const;

/** Sails and paint turn black, all else dark and a little red. Lanterns stay as they are. */
function pirateTint(ship: BufferGeometry): BufferGeometry {
  const colour = ship.getAttribute('color');
  for (let i = 0; i < colour.count; i++) {
    if (colour.itemSize > 3 && colour.getW(i) < 0.99) continue;
    const [r, g, b] = [colour.getX(i), colour.getY(i), colour.getZ(i)];
    if (0.3 * r + 0.59 * g + 0.11 * b > 0.55) colour.setXYZ(i, 0.12, 0.1, 0.1);
    else colour.setXYZ(i, ...([r, g, b].map((c, k) => 0.4125 * c + 0.25 * DARK_RED[k]!) as [number, number, number]));
  }
  return ship;
}

/** A ship's shape in pirates' colours, made once; `name` tells it from all others. */
export const pirateShape = (name: string, shape: BufferGeometry): BufferGeometry =>
  sharedShape(`pirates' ${name}`, () => pirateTint(shape.clone()));
