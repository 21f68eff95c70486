/** What the camera would show by itself: its state, with the shot that runs blended over it. */

import type { Vector3 } from 'three';
import { lerp, smooth01 } from '../../../core/motion.ts';
import type { BattleState } from '../state.ts';
import type { CamShot } from './camera.ts';

/** From here on the camera comes close: it sinks to the height of a face. */
const [FAR, FACE] = [9, 1.9];

/** 0 from afar, 1 before a face. */
export const closeness = (distance: number): number => smooth01((FAR - distance) / (FAR - FACE));

export interface View {
  /** What it looks at in the world, and from how far. */
  x: number;
  y: number;
  z: number;
  distance: number;
  pitch: number;
  yaw: number;
}

/** How much of the way to its shot the camera has gone, 0 to 1; a shot that is over ends. */
export function shotShare(s: BattleState): number {
  const { shot } = s.cam;
  if (!shot) return 0;
  const passed = s.clock.real - shot.t0;
  if (passed < shot.inT) return smooth01(passed / shot.inT);
  const out = (passed - shot.inT - shot.hold) / Math.max(0.01, shot.outT);
  if (out < 1) return 1 - smooth01(out);
  s.cam.shot = null;
  return 0;
}

/** From so far away, and further, hills would hide the field from a low camera. */
const HILLS = { from: 30, to: 60, pitch: 0.72 };

/** How low the camera may look over the field: they stand on one side of it, in a pass on both. */
function lowest({ root, grid, water }: BattleState, yaw: number, distance: number): number {
  if (water) return 0;
  const side = Math.cos(yaw - root.rotation.y);
  const hills = grid.terrain === 'pass' ? Math.abs(side) : Math.max(0, -side);
  return HILLS.pitch * smooth01(1.5 * hills) * smooth01((distance - HILLS.from) / (HILLS.to - HILLS.from));
}

/** These are taken from the same place around the field, however the screen is held. */
const FROM: readonly CamShot['kind'][] = ['open', 'imp'];

export function viewOf(s: BattleState, share = shotShare(s), shot = s.cam.shot): View {
  const { cam } = s;
  const to = shot ?? { ...cam, ty: 0, az: 0 };
  const distance = cam.base * lerp(cam.zoom, to.zoom, share);
  const close = closeness(distance);
  const around = shot && FROM.includes(shot.kind) ? cam.front : 0;
  const yaw = cam.yaw + share * (to.az - around);
  const pitch = Math.max(lowest(s, yaw, distance), lerp(cam.pitch, to.pitch, share));
  return {
    x: lerp(cam.tx, to.tx, share),
    y: lerp(cam.lookY, to.ty, share) * close,
    z: lerp(cam.tz, to.tz, share),
    distance,
    pitch: Math.max(0.03, pitch * (1 - 0.8 * close)),
    yaw,
  };
}

/** Where the camera stands for a view. */
export function eyeOf({ x, y, z, distance, pitch, yaw }: View, out: Vector3): Vector3 {
  const flat = Math.cos(pitch) * distance;
  return out.set(x + Math.sin(yaw) * flat, y + Math.sin(pitch) * distance, z + Math.cos(yaw) * flat);
}
