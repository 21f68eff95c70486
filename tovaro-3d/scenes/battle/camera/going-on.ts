/**
 * The picture never jumps. Shots, fingers, orders and turned phones say only what the camera shall show; whenever
 * another of them has the say, the picture goes there from where it is.
 */

import { Vector3 } from 'three';
import { clamp, lerp, shortAngle, smooth01 } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import type { BattleState } from '../state.ts';
import type { CamShot } from './camera.ts';
import { eyeOf, type View } from './view.ts';

/**
 * What was shown, what should have been, and who had the say: a shot, or the field from one side and as far as the screen
 * needs.
 */
export interface Picture {
  view: View;
  wish: View;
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

/** Beyond it the picture would turn over. */
const STEEPEST = 1.5;

const [here, there] = [new Vector3(), new Vector3()];

/** How far the camera or what it looks at would jump. */
function jump(from: View, to: View): number {
  const eyes = eyeOf(from, here).distanceTo(eyeOf(to, there));
  return Math.max(eyes, here.copy(from).distanceTo(there.copy(to)));
}

/** What the picture shows on its way to what the camera shall show. */
export function goOn(s: BattleState, wish: View): View {
  const { cam, clock, building } = s;
  const { past, shot, front, base, leaps } = cam;
  if (!past) cam.way = null;
  else if (leaps || past.shot !== shot || past.front !== front || past.base !== base) {
    // A sheet that opens changes the distance in every frame: a way that has begun goes on meanwhile.
    const leap = jump(past.wish, wish) > UNSEEN * Math.min(past.wish.distance, wish.distance);
    if (leap) cam.way = wayFrom(past.view, wish, clock.real);
  }
  cam.leaps = false;
  const view = cam.way ? along(cam.way, wish, clock.real) : wish;
  if (view === wish) cam.way = null;
  // Nobody has seen a battle that is still being built.
  cam.past = building.pending ? null : { view, wish, shot, front, base };
  return view;
}

function wayFrom(view: View, to: View, t0: number): Way {
  const seconds = clamp(jump(view, to) / SPEED, SHORT, LONG);
  return { from: { ...view, yaw: to.yaw + shortAngle(view.yaw - to.yaw) }, t0, seconds };
}

/** The hand leads: what it does to the camera shows at once, also while the picture is on its way. */
export function byHand({ cam }: BattleState, act: () => void): void {
  const { tx, tz, zoom, pitch, yaw } = cam;
  act();
  for (const view of [cam.way?.from, cam.past?.view])
    if (view)
      set(view, {
        x: view.x + cam.tx - tx,
        z: view.z + cam.tz - tz,
        distance: (view.distance * cam.zoom) / zoom,
        pitch: clamp(view.pitch + cam.pitch - pitch, 0, STEEPEST),
        yaw: view.yaw + cam.yaw - yaw,
      });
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
    yaw: lerp(from.yaw, to.yaw, share),
  };
}
