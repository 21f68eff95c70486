/** How far the camera stands to show the whole field between the host's panels. */

import { type PerspectiveCamera, PerspectiveCamera as Probe, Vector3 } from 'three';
import type { ViewInsets } from '../../../model/types.ts';
import { CELL, type Grid } from '../grid.ts';

const PITCH = 1;
const CENTRE_Z = 1.2;
const [NEAREST, FURTHEST] = [8, 200];
const HALVINGS = 18;

const probe = new Probe();
const corner = new Vector3();

export function fitDistance(
  camera: PerspectiveCamera,
  grid: Pick<Grid, 'rows' | 'cols'>,
  height: number,
  insets: ViewInsets,
): number {
  const h = height || 400;
  const low = -1 + 2 * Math.min(0.6, insets.bottom / h);
  const high = 1 - 2 * Math.min(0.4, insets.top / h);
  const [x, z] = [(grid.rows * CELL) / 2 + 1.2, (grid.cols * CELL) / 2 + 1];
  probe.copy(camera);
  const fits = (d: number) => {
    probe.position.set(0, Math.sin(PITCH) * d, CENTRE_Z + Math.cos(PITCH) * d);
    probe.lookAt(0, 0, CENTRE_Z);
    probe.updateMatrixWorld();
    return [-x, x].every((cx) =>
      [-z, z].every((cz) => {
        corner.set(cx, 0, cz).project(probe);
        return Math.abs(corner.x) <= 0.98 && corner.y >= low && corner.y <= high;
      }),
    );
  };
  let [a, b] = [NEAREST, FURTHEST];
  for (let i = 0; i < HALVINGS; i++) {
    const middle = (a + b) / 2;
    if (fits(middle)) b = middle;
    else a = middle;
  }
  return b;
}
