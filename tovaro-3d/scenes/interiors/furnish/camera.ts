/** Lifts the view over the floor while furniture is placed: all of it lies in the free part of the screen. */

import { type PerspectiveCamera, PerspectiveCamera as Probe, Vector3 } from 'three';
import { clamp } from '../../../core/motion.ts';
import type { ViewInsets } from '../../../model/types.ts';
import type { OrbitState } from '../../../services/input/orbit.ts';
import type { FurnishContext } from './context.ts';

const ELEVATION = (55 * Math.PI) / 180;
const FROM = new Vector3(0, Math.sin(ELEVATION), Math.cos(ELEVATION));

export type FurnishView = (
  camera: PerspectiveCamera,
  dt: number,
  active: boolean,
  insets: ViewInsets,
  width: number,
  height: number,
  orbit?: Readonly<OrbitState>,
) => void;

export function createFurnishView({ view: floor, lift }: Pick<FurnishContext, 'view' | 'lift'>): FurnishView {
  const { W, D, H, cz } = floor;
  const base = new Vector3(0, 0.44 * H, 0);
  const look = new Vector3(0, 0, 0.15 + cz);
  const probe = new Probe();
  const point = new Vector3();
  const goal = new Vector3();
  let key = '';
  let distance = 10;

  /** The nearest distance from which the whole floor is seen between the panels. */
  function fit(camera: PerspectiveCamera, { top, bottom, left, right }: ViewInsets, w: number, h: number): number {
    const [x0, x1] = [Math.min(left, 0.6 * w), w - Math.min(right, 0.6 * w)];
    const [y0, y1] = [Math.min(top, 0.45 * h), h - Math.min(bottom, 0.6 * h)];
    const [mx, my] = [0.04 * (x1 - x0), 0.06 * (y1 - y0)];
    probe.copy(camera, false);
    const fits = (far: number) => {
      probe.position.copy(look).addScaledVector(FROM, far);
      probe.lookAt(look);
      probe.updateProjectionMatrix();
      probe.updateMatrixWorld();
      for (const x of [-W / 2, W / 2])
        for (const z of [cz - D / 2, cz + D / 2]) {
          point.set(x, 0, z).project(probe);
          const [px, py] = [((point.x + 1) * w) / 2, ((1 - point.y) * h) / 2];
          if (point.z >= 1 || px < x0 + mx || px > x1 - mx || py < y0 + my || py > y1 - my) return false;
        }
      return true;
    };
    let [low, high] = [2, 60];
    for (let i = 0; i < 26; i++) {
      const middle = (low + high) / 2;
      if (fits(middle)) high = middle;
      else low = middle;
    }
    return high;
  }

  return (camera, dt, active, insets, width, height, orbit) => {
    lift.now += (Number(active) - lift.now) * Math.min(1, 6 * dt);
    if (lift.now < 0.002) {
      lift.now = 0;
      return;
    }
    const { top, bottom, left, right } = insets;
    const next = [width, height, top, bottom, left, right, camera.fov.toFixed(2)].join();
    if (next !== key && width > 0 && height > 0) {
      key = next;
      distance = fit(camera, insets, width, height);
    }
    goal.copy(FROM).multiplyScalar(distance);
    if (orbit) {
      const elevation = clamp(Math.asin(goal.y / Math.max(0.01, distance)) + 0.6 * orbit.pitch, 0.45, 1.45);
      const heading = Math.atan2(goal.x, goal.z) + orbit.yaw;
      const r = distance * (1 - 0.55 * orbit.z);
      const flat = r * Math.cos(elevation);
      goal.set(flat * Math.sin(heading), r * Math.sin(elevation), flat * Math.cos(heading));
    }
    camera.position.lerp(goal.add(look), lift.now);
    camera.lookAt(point.copy(base).lerp(look, lift.now));
  };
}
