/** What the camera would show by itself: its state, with the shot that runs blended over it. */

import { lerp, smooth01 } from '../../../core/motion.ts';
import type { BattleState } from '../state.ts';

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
function shotShare(s: BattleState): number {
  const { shot } = s.cam;
  if (!shot) return 0;
  const passed = s.clock.real - shot.t0;
  if (passed < shot.inT) return smooth01(passed / shot.inT);
  const out = (passed - shot.inT - shot.hold) / Math.max(0.01, shot.outT);
  if (out < 1) return 1 - smooth01(out);
  s.cam.shot = null;
  return 0;
}

export function viewOf(s: BattleState): View {
  const share = shotShare(s);
  const { cam } = s;
  const to = cam.shot ?? { ...cam, ty: 0, az: 0 };
  const distance = cam.base * lerp(cam.zoom, to.zoom, share);
  const close = closeness(distance);
  return {
    x: lerp(cam.tx, to.tx, share),
    y: lerp(cam.lookY, to.ty, share) * close,
    z: lerp(cam.tz, to.tz, share),
    distance,
    pitch: Math.max(0.03, lerp(cam.pitch, to.pitch, share) * (1 - 0.8 * close)),
    yaw: cam.yaw + share * to.az,
  };
}
