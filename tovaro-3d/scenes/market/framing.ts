/** Fits what must be seen into the part of the picture that the host's panels leave free. */

import { Vector3 } from 'three';
import type { ViewInsets } from '../../model/types.ts';
import { freeArea } from '../stage/fit.ts';

export interface Framing {
  fov: number;
  /** How far the picture is moved to the right and down, in pixels. */
  dx: number;
  dy: number;
}

/** The share of the free part that is filled. */
const FILL = 0.92;
/** In a picture that is higher than needed, so much of what is left over lies above instead of below. */
const ABOVE = 0.2;

const [ahead, right, up, way] = [new Vector3(), new Vector3(), new Vector3(), new Vector3()];

/** Turns the look from `eye` to the middle of all points, and gives the lens that shows them whole. */
export function frame(
  points: readonly Vector3[],
  eye: Vector3,
  look: Vector3,
  [w, h]: readonly [number, number],
  insets: ViewInsets,
): Framing {
  const area = freeArea(w, h, insets);
  const far = look.distanceTo(eye);
  ahead.subVectors(look, eye).normalize();
  const turn = (x: number, y: number) => ahead.addScaledVector(right, x).addScaledVector(up, y).normalize();
  let scale = 1;
  for (let i = 0; i < 4; i++) {
    right.crossVectors(ahead, up.set(0, 1, 0)).normalize();
    up.crossVectors(right, ahead);
    let [x0, x1, y0, y1] = [Infinity, -Infinity, Infinity, -Infinity];
    for (const point of points) {
      way.subVectors(point, eye);
      const depth = Math.max(0.1, way.dot(ahead));
      const [x, y] = [way.dot(right) / depth, way.dot(up) / depth];
      [x0, x1, y0, y1] = [Math.min(x0, x), Math.max(x1, x), Math.min(y0, y), Math.max(y1, y)];
    }
    scale = Math.min((FILL * area.width) / (x1 - x0), (FILL * area.height) / (y1 - y0));
    const spare = (FILL * area.height) / scale - (y1 - y0);
    turn((x0 + x1) / 2, (y0 + y1) / 2 + ABOVE * spare);
  }
  look.copy(eye).addScaledVector(ahead, far);
  return {
    fov: (360 / Math.PI) * Math.atan(h / (2 * scale)),
    dx: area.left + area.width / 2 - w / 2,
    dy: area.top + area.height / 2 - h / 2,
  };
}
