/** The battle's camera: it looks at the whole field until the player takes it, follows squads, and takes its shots. */

import type { Vector3 } from 'three';
import { lerp, smooth01 } from '../../../core/motion.ts';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { fitDistance } from './fit.ts';

export interface ShotOptions {
  /** The distance, as a share of the one that shows the whole field. */
  zoom: number;
  pitch: number;
  /** Added to where the camera looks from. */
  az: number;
  /** Seconds of the way there, of the stay, and of the way back. */
  inT: number;
  hold: number;
  outT: number;
  kind: 'open' | 'imp' | 'ult' | 'look' | 'end' | 'after';
}

/** A shot that runs: its start in real seconds, and what it looks at in the world. */
export interface CamShot extends ShotOptions {
  t0: number;
  tx: number;
  tz: number;
}

/** Rides along with the ball of a ship. */
export interface FollowShot {
  a: Vector3;
  b: Vector3;
  t0: number;
  dur: number;
  zoom: number;
  /** The more important one stays. */
  imp: number;
}

export interface BattleCamera {
  /** Shows the field or the armies, not a hero. */
  pano: boolean;
  /** What it looks at, on the world's ground, and how high there. */
  tx: number;
  tz: number;
  lookY: number;
  zoom: number;
  /** The distance from which the whole field is seen. */
  base: number;
  pitch: number;
  yaw: number;
  /** The squad that was tapped. */
  focus: string | null;
  /** The player has moved it, or even zoomed. */
  touched: boolean;
  userZoomed: boolean;
  /** It eases back to its default. */
  goal: boolean;
  /** How far it may stand for what is in its way, and how far it will. */
  col: number;
  colGoal: number;
  /** Seconds in which it still turns to a hero's face. */
  zoomInT: number;
  shake: number;
  /** In the field's own places while it is close, so that nobody stands in the lens. */
  close: Vector3 | null;
  shot: CamShot | null;
  follow: FollowShot | null;
  /** No follow shots until the view is reset, or until a time. */
  followOff: boolean;
  followFrom: number;
  followEnd: number;
}

export const createCamera = (): BattleCamera => ({
  ...{ pano: true, tx: 0, tz: 1.2, lookY: 1, zoom: 1, base: 40, pitch: 1, yaw: 0, focus: null, touched: false },
  ...{ userZoomed: false, goal: false, col: Number.POSITIVE_INFINITY, colGoal: Number.POSITIVE_INFINITY, zoomInT: 0 },
  ...{ shake: 0, close: null, shot: null, follow: null, followOff: false, followFrom: 0, followEnd: -99 },
});

/** Finds the distance at which the whole field fits between the host's panels. */
export function fitBase(s: BattleState): void {
  s.cam.base = fitDistance(s.camera, s.grid, s.el.clientHeight, s.insets);
}

/** The picture is as deep as the camera stands far: the field is clear, what lies behind it hazy. */
const CLEAR = 22;
const HAZE = 70;

/** From here on the camera comes close: it sinks to the height of a face, and may see what is right before it. */
const [FAR_LOOK, FACE] = [9, 1.9];
const NEAR_PLANE = 14;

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

/** Puts the camera where its state and its shot say. */
export function placeCam(s: BattleState): void {
  const { cam, camera } = s;
  const share = shotShare(s);
  const to = cam.shot ?? cam;
  const [tx, tz] = [lerp(cam.tx, to.tx, share), lerp(cam.tz, to.tz, share)];
  const az = cam.yaw + share * (cam.shot?.az ?? 0);
  const d = cam.base * lerp(cam.zoom, to.zoom, share);
  const close = smooth01((FAR_LOOK - d) / (FAR_LOOK - FACE));
  const pitch = Math.max(0.03, lerp(cam.pitch, to.pitch, share) * (1 - 0.8 * close));
  const y = cam.lookY * close;
  const flat = Math.cos(pitch) * d;
  const near = d < NEAR_PLANE ? 0.05 : 0.5;
  if (camera.near !== near) {
    camera.near = near;
    camera.updateProjectionMatrix();
  }
  camera.position.set(tx + Math.sin(az) * flat, y + Math.sin(pitch) * d, tz + Math.cos(az) * flat);
  camera.lookAt(tx, y, tz);
  const fog = s.scene.fog as { near: number; far: number } | null;
  if (fog) Object.assign(fog, { near: d + CLEAR, far: d + CLEAR + HAZE });
}

/** In every frame: lets the camera follow what it looks at. */
export function camFollow(_s: BattleState, _dt: number): void {}

/** Asks for a shot of a place on the field. It is refused once the player has the camera, unless it is a "look". */
export function camTo(s: BattleState, point: Vector3, shot: ShotOptions): void {
  const { cam, steps } = s;
  if (shot.kind !== 'look' && (cam.touched || cam.userZoomed)) return;
  if (shot.kind === 'ult' && steps.end) return;
  const { x, z } = s.root.localToWorld(point.clone());
  cam.shot = { ...shot, t0: s.clock.real, tx: x, tz: z };
}

/** The squad that the camera follows. */
export function heroUnit(_s: BattleState): SquadState | null {
  return null;
}

/** May ride along with a shot from one ship to another. */
export function cineShot(_s: BattleState, _from: string, _to: string): void {}

/** Back to the default view. */
export function resetView(s: BattleState): void {
  s.gestures?.stop();
  const { cam } = s;
  Object.assign(cam, { goal: true, pano: true, focus: null, touched: false, userZoomed: false, followOff: false });
  cam.follow = null;
  if (cam.shot?.kind !== 'end') cam.shot = null;
}

/** Whether the player has moved it. */
export const isCustom = ({ cam }: BattleState): boolean => cam.touched || cam.focus !== null;

/** Shakes the picture; never under a finger, and on the low tier only when it matters. */
export function shakeCam(s: BattleState, amount: number, force = false): void {
  if (s.gestures?.busy() || (s.low && !force)) return;
  s.cam.shake = Math.max(s.cam.shake, amount);
}
