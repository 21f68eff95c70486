/**
 * The player's own camera in rooms, halls and the market street, laid over the stage camera of the scene: from
 * the stage view (zoom 0) to a close-up of the pet's face (zoom 1), turned and tilted at will, and never through
 * a wall.
 */

import type { PerspectiveCamera } from 'three';
import { Vector3 } from 'three';
import { clamp, damp, lerp, shortAngle, smooth01 } from '../../core/motion.ts';
import { set } from '../../core/set.ts';

/** The planes of a room; the side at `z1` is its open front. */
export interface RoomBox {
  x0: number;
  x1: number;
  y0: number;
  y1: number;
  z0: number;
  z1: number;
}

export interface OrbitOptions {
  /** Closest distance of the camera to its look point. */
  minDist?: number;
  /** How far the player may turn the stage view now. */
  yawFar?: number;
  /** Let the stage view lean towards the focus instead of the room's middle. */
  frame?: boolean;
}

export interface OrbitFocus {
  /** The point to look at in a close-up. */
  p: Vector3;
  /** The radius that fills the picture there. */
  d: number;
  /** The heading the focus faces, as atan2(x, z). */
  face?: number;
}

export interface OrbitState {
  z: number;
  yaw: number;
  pitch: number;
  touched: boolean;
  /** On the way back to the default view. */
  goal: boolean;
  /** Seconds left in which the camera turns to the face after zooming in. */
  zoomIn: number;
  /** When the player last turned the view by hand, in page milliseconds. */
  turnAt: number;
  free: boolean;
}

export interface OrbitView {
  readonly st: Readonly<OrbitState>;
  setFocus(focus: () => OrbitFocus | null | undefined): void;
  orbit(dx: number, dy: number): void;
  tilt(dy: number): void;
  twist(da: number): void;
  zoom(f: number): void;
  reset(): void;
  /** Goes on with the view that another scene was left with. */
  resume(kept: OrbitState): void;
  /** The player's own house: all the way round, steeper, and not held inside the walls. */
  setFree(on: boolean): void;
  isCustom(): boolean;
  /** Places the camera for this frame and tells the distance used. */
  apply(camera: PerspectiveCamera, stage: Vector3, look: Vector3, dt: number): number;
}

const WALL_MARGIN = 0.22;
const CLOSE_PITCH = 0.12;
const FRAME_YAW = 0.28;
const FRAME_PITCH = 0.12;
const PARALLEL = 1e-4;

/** How far a camera may go from `look` along `u` before it meets the room, with its ceiling at `y1`; the front lets it out. */
function reachInside({ x0, x1, y0, z0, z1 }: RoomBox, y1: number, look: Vector3, u: Vector3, far: number): number {
  let d = far;
  const side = (from: number, step: number, low: number, high: number) => {
    if (step > PARALLEL) d = Math.min(d, (high - WALL_MARGIN - from) / step);
    else if (step < -PARALLEL) d = Math.min(d, (low + WALL_MARGIN - from) / step);
  };
  side(look.x, u.x, x0, x1);
  side(look.y, u.y, y0, y1);
  side(look.z, u.z, z0, Number.POSITIVE_INFINITY);
  if (u.z <= PARALLEL) return d;
  const front = (z1 - look.z) / u.z;
  if (front < 0 || front >= d) return d;
  const x = look.x + u.x * front;
  const y = look.y + u.y * front;
  const open = x >= x0 + WALL_MARGIN && x <= x1 - WALL_MARGIN && y >= y0 + WALL_MARGIN && y <= y1 - WALL_MARGIN;
  return open ? d : front - WALL_MARGIN;
}

export function createOrbitView(room?: RoomBox | null, options: OrbitOptions = {}): OrbitView {
  const { minDist = 1.6, frame = false } = options;
  const st: OrbitState = {
    z: 0,
    yaw: 0,
    pitch: 0,
    touched: false,
    goal: false,
    zoomIn: 0,
    turnAt: 0,
    free: false,
  };
  let focusOf: () => OrbitFocus | null | undefined = () => null;
  const target = new Vector3();
  const ray = new Vector3();

  const touch = (turned: boolean) => {
    st.goal = false;
    st.touched = true;
    if (turned) st.turnAt = performance.now();
  };
  const pitchBy = (change: number) => {
    st.pitch = clamp(st.pitch + change, -0.45, st.free ? 1.25 : 1);
  };

  function goHome(dt: number): void {
    const left = 1 - damp(5.5, dt);
    st.z *= left;
    st.yaw *= left;
    st.pitch *= left;
    if (Math.abs(st.z) + Math.abs(st.yaw) + Math.abs(st.pitch) >= 0.002) return;
    st.z = st.yaw = st.pitch = 0;
    st.goal = false;
  }

  /** Holds the turn near the stage view; closer in, the player may walk all the way round, again and again. */
  function limitYaw(): void {
    if (st.free || st.goal) return;
    const { yawFar = room ? 1.05 : 0.35 } = options;
    const opening = room ? st.z / 0.4 : (st.z - 0.25) / 0.6;
    const limit = lerp(yawFar, Math.PI, smooth01(opening));
    if (limit < Math.PI - 1e-6) st.yaw = clamp(st.yaw, -limit, limit);
  }

  function turnToFace(face: number | undefined, baseYaw: number, close: number, dt: number): void {
    if (face === undefined || st.zoomIn <= 0 || close <= 0.4 || performance.now() - st.turnAt <= 1500) return;
    st.yaw += shortAngle(face - baseYaw - st.yaw) * damp(2.2 * close, dt);
    limitYaw();
  }

  function apply(camera: PerspectiveCamera, stage: Vector3, look: Vector3, dt: number): number {
    if (st.goal) goHome(dt);
    ray.subVectors(stage, look);
    const base = Math.max(0.01, ray.length());
    const baseYaw = Math.atan2(ray.x, ray.z);
    const basePitch = Math.asin(clamp(ray.y / base, -1, 1));
    const close = smooth01(st.z);
    const framed = frame && !st.free;
    const focus = st.z > 0.001 || framed ? focusOf() : null;

    target.copy(look);
    if (focus && st.z > 0.001) target.lerp(focus.p, smooth01(1.7 * st.z));
    const lean = framed && focus ? 1 - close : 0;
    if (lean > 0 && focus) {
      target.x = lerp(target.x, (look.x + focus.p.x) / 2, lean);
      target.y = lerp(target.y, lerp(focus.p.y, look.y, 0.35), lean);
      target.z = lerp(target.z, (look.z + focus.p.z) / 2, lean);
    }

    let distance = base * (1 - 0.7 * close);
    if (focus) {
      // In portrait the narrow side decides, so that a face stays inside the picture.
      const half = Math.tan((camera.fov * Math.PI) / 360) * Math.min(1, camera.aspect || 1);
      distance = base * (Math.min(base, focus.d / half) / base) ** close;
    }
    distance = Math.max(distance, Math.min(minDist, base));

    limitYaw();
    turnToFace(focus?.face, baseYaw, close, dt);
    st.zoomIn = Math.max(0, st.zoomIn - dt);

    const yaw = baseYaw + st.yaw + FRAME_YAW * lean;
    const level = lerp(basePitch, CLOSE_PITCH, close);
    const pitch = clamp(level + st.pitch + FRAME_PITCH * lean, 0.02, st.free ? 1.4 : 1.2);
    ray.set(Math.sin(yaw) * Math.cos(pitch), Math.sin(pitch), Math.cos(yaw) * Math.cos(pitch));

    const wanted = distance * (1 + 0.2 * lean);
    let reach = wanted;
    if (room && !st.free) {
      // A room that is shown from above has no ceiling.
      const ceiling = stage.y > room.y1 ? Number.POSITIVE_INFINITY : room.y1;
      // A wall nearer than the closest distance is looked through from outside, as into a doll's house.
      reach = Math.max(reachInside(room, ceiling, target, ray, wanted), Math.min(minDist, wanted));
    }
    camera.position.copy(target).addScaledVector(ray, reach);
    camera.lookAt(target);
    return distance;
  }

  return {
    st,
    apply,
    setFocus: (focus) => {
      focusOf = focus;
    },
    orbit: (dx, dy) => {
      touch(true);
      st.yaw -= 0.0075 * dx;
      pitchBy(0.0055 * dy);
    },
    tilt: (dy) => {
      touch(true);
      pitchBy(0.005 * dy);
    },
    twist: (da) => {
      touch(true);
      st.yaw -= da;
    },
    zoom: (f) => {
      touch(false);
      // Full turns made close in must not unwind when the limit comes back.
      st.yaw = shortAngle(st.yaw);
      st.z = clamp(st.z + 0.5 * Math.log(f), 0, 1);
      if (f > 1) st.zoomIn = 0.6;
    },
    reset: () => {
      st.goal = true;
      st.touched = false;
      st.yaw = shortAngle(st.yaw);
    },
    resume: (kept) => {
      set(st, kept);
    },
    setFree: (on) => {
      st.free = on;
      st.yaw = shortAngle(st.yaw);
    },
    isCustom: () => st.touched,
  };
}
