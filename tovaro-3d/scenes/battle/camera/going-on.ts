/**
 * The picture never jumps. Shots, fingers, orders and turned phones say only what the camera shall show; whenever
 * another of them has the say, the picture goes there from where it is.
 */

import { Vector3 } from 'three';
import { clamp, lerp, shortAngle, smooth01 } from '../../../core/motion.ts';
import type { BattleState } from '../state.ts';
import type { CamShot } from './camera.ts';
import { eyeOf, type View } from './view.ts';

/** What was shown, and who had the say: a shot, or the field from one side and as far as the screen needs. */
export interface Picture {
  view: View;
  shot: CamShot | null;
  front: number;
  base: number;
}

export interface Way {
  from: View;
  t0: number;
  seconds: number;
}

/** Nobody sees a step of this share of the distance: so do shots begin and end that run their time. */
const UNSEEN = 0.05;
/** Metres in a second, and the seconds that a way takes at least and at most. */
const [SPEED, SHORT, LONG] = [30, 0.6, 1.6];

const [here, there] = [new Vector3(), new Vector3()];

/** How far the camera or what it looks at would jump. */
function jump(from: View, to: View): number {
  const eyes = eyeOf(from, here).distanceTo(eyeOf(to, there));
  return Math.max(eyes, here.copy(from).distanceTo(there.copy(to)));
}

/** What the picture shows on its way to what the camera shall show. */
export function goOn(s: BattleState, wish: View): View {
  const { cam, clock, building } = s;
  const { past, shot, front, base } = cam;
  if (!past) cam.way = null;
  else if (past.shot !== shot || past.front !== front || past.base !== base) {
    const far = jump(past.view, wish);
    if (far > UNSEEN * Math.min(past.view.distance, wish.distance))
      cam.way = { from: past.view, t0: clock.real, seconds: clamp(far / SPEED, SHORT, LONG) };
  }
  const view = cam.way ? along(cam.way, wish, clock.real) : wish;
  if (view === wish) cam.way = null;
  // Nobody has seen a battle that is still being built.
  cam.past = building.pending ? null : { view, shot, front, base };
  return view;
}

function along({ from, t0, seconds }: Way, to: View, t: number): View {
  const share = smooth01((t - t0) / seconds);
  if (share >= 1) return to;
  return {
    x: lerp(from.x, to.x, share),
    y: lerp(from.y, to.y, share),
    z: lerp(from.z, to.z, share),
    distance: lerp(from.distance, to.distance, share),
    pitch: lerp(from.pitch, to.pitch, share),
    yaw: to.yaw + (1 - share) * shortAngle(from.yaw - to.yaw),
  };
}
