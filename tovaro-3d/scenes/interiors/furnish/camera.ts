/** Lifts the view over the floor while furniture is placed: all of it lies in the free part of the screen. */

import { type PerspectiveCamera, PerspectiveCamera as Probe, Vector3 } from 'three';
import { approach, clamp } from '../../../core/motion.ts';
import type { ViewInsets } from '../../../model/types.ts';
import type { OrbitState } from '../../../services/input/orbit.ts';

const ELEVATION = (55 * Math.PI) / 180;
const FROM = new Vector3(0, Math.sin(ELEVATION), Math.cos(ELEVATION));

/** The picture that the stage is about to take. */
export interface HomeView {
  camera: PerspectiveCamera;
  width: number;
  height: number;
  orbit?: Readonly<OrbitState>;
  /** Where the pet is. */
  pet?: Vector3;
}

export interface FurnishView {
  /** What is framed: width, depth, height, and the middle's z. */
  floor: { W: number; D: number; H: number; cz: number };
  /** How far the camera is lifted, 0 to 1. */
  lift: number;
  /** From how far the whole floor is seen, and what that was found for. */
  distance: number;
  key: string;
}

export function createFurnishView(floor: FurnishView['floor']): FurnishView {
  return { floor, lift: 0, distance: 10, key: '' };
}

const probe = new Probe();
const look = new Vector3();
const point = new Vector3();
const goal = new Vector3();

/** The nearest distance from which the whole floor is seen between the panels. */
function fit(floor: FurnishView['floor'], { camera, width: w, height: h }: HomeView, insets: ViewInsets): number {
  const { W, D, cz } = floor;
  const { top, bottom, left, right } = insets;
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

/** Where the camera stands when it is all the way up, with the player's own turn and zoom. */
function stand(distance: number, orbit: HomeView['orbit']): Vector3 {
  goal.copy(FROM).multiplyScalar(distance);
  if (orbit) {
    const elevation = clamp(Math.asin(goal.y / Math.max(0.01, distance)) + 0.6 * orbit.pitch, 0.45, 1.45);
    const heading = Math.atan2(goal.x, goal.z) + orbit.yaw;
    const r = distance * (1 - 0.55 * orbit.z);
    const flat = r * Math.cos(elevation);
    goal.set(flat * Math.sin(heading), r * Math.sin(elevation), flat * Math.cos(heading));
  }
  return goal.add(look);
}

/** Lays the view over the stage's own camera. */
export function liftView(view: FurnishView, active: boolean, dt: number, home: HomeView, insets: ViewInsets): void {
  view.lift += (Number(active) - view.lift) * approach(6, dt);
  if (view.lift < 0.002) {
    view.lift = 0;
    return;
  }
  const { floor, lift } = view;
  const { camera, width, height } = home;
  look.set(0, 0, 0.15 + floor.cz);
  const { top, bottom, left, right } = insets;
  const key = [floor.D, width, height, top, bottom, left, right, camera.fov.toFixed(2)].join();
  if (key !== view.key && width > 0 && height > 0) {
    view.key = key;
    view.distance = fit(floor, home, insets);
  }
  camera.position.lerp(stand(view.distance, home.orbit), lift);
  camera.lookAt(point.set(0, 0.44 * floor.H, 0).lerp(look, lift));
}
