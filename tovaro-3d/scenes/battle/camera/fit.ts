/** From where, and how far, the camera shows the whole field between the host's panels. */

import { type PerspectiveCamera, PerspectiveCamera as Probe, Vector3 } from 'three';
import type { ViewInsets } from '../../../model/types.ts';
import { CELL, type Grid } from '../grid.ts';

export const PITCH = 1;
/** It looks at a point this much nearer to it than the field's middle. */
const NEARER = 1.2;
const [NEAREST, FURTHEST] = [8, 200];
const HALVINGS = 18;

const probe = new Probe();
const corner = new Vector3();
const middle = new Vector3();

/** The point of the world's ground that the whole field is seen around. */
export const homeOf = (yaw: number, out: Vector3): Vector3 =>
  out.set(Math.sin(yaw) * NEARER, 0, Math.cos(yaw) * NEARER);

/** From behind the own side, which then lies below on an upright screen, and the others above. */
export const BEHIND = -1.5;
/** Straight from behind the own side, for battles on land: walls lie across the picture there. */
const BELOW = -Math.PI / 2;

export const isWater = ({ terrain }: Pick<Grid, 'terrain'>): boolean => terrain === 'sea' || terrain === 'island';

/**
 * Where the camera stands around the field unless somebody turns it. Lines are drawn up from the side, where an upright
 * screen has larger cells for the few rows that count; the fight itself runs up the screen.
 */
export const frontOf = (camera: PerspectiveCamera, grid: Grid, fight: boolean): number =>
  camera.aspect >= 1 ? 0 : isWater(grid) ? BEHIND : fight ? BELOW : 0;

export function fitDistance(
  camera: PerspectiveCamera,
  grid: Pick<Grid, 'rows' | 'cols'>,
  height: number,
  insets: ViewInsets,
  yaw = 0,
): number {
  const h = height || 400;
  const low = -1 + 2 * Math.min(0.6, insets.bottom / h);
  const high = 1 - 2 * Math.min(0.4, insets.top / h);
  const [x, z] = [(grid.rows * CELL) / 2 + 1.2, (grid.cols * CELL) / 2 + 1];
  probe.copy(camera);
  homeOf(yaw, middle);
  const fits = (d: number) => {
    const flat = Math.cos(PITCH) * d;
    probe.position.set(Math.sin(yaw) * flat, Math.sin(PITCH) * d, Math.cos(yaw) * flat).add(middle);
    probe.lookAt(middle);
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
    const d = (a + b) / 2;
    if (fits(d)) b = d;
    else a = d;
  }
  return b;
}
