/** The camera's state. Hands, keys and the host only change it; the frame moves the camera after it. */

import { Vector3, type Vector3Like } from 'three';
import { clamp } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import type { CityContext } from '../context.ts';
import { DEF_D, DEF_P, FOV } from '../settings.ts';

/** Direction from the look point to the camera and its elevation, in radians, and its distance in tiles. */
interface View {
  yaw: number;
  pitch: number;
  dist: number;
}

export interface CameraState extends View {
  /** Follows the own pet. */
  follow: boolean;
  /** Another pet that the camera orbits. */
  focus: string | null;
  /** A march id, a pet's key or "mine". */
  followMarch: string | null;
  /** Since when somebody else than the own pet is followed, on the page's clock, and whether they have shown. */
  followSince: number;
  followSeen: boolean;
  marchClose: boolean;
  /** The view before a march was followed. */
  followView: Pick<View, 'pitch' | 'dist'> | null;
  /** Where it looks when it follows nobody. */
  free: Vector3;
  touched: boolean;
  userZoomed: boolean;
  /** When the user last turned the view, on the page's clock. */
  turnAt: number;
  /** Until then the view turns away from houses by itself, on the page's clock. */
  autoYawUntil: number;
  /** The host has chosen the direction: it is not to be turned on entry. */
  aimed: boolean;
  zoomingIn: number;
  /** A view the camera glides to. */
  goal: View | null;
}

export const DEFAULT_VIEW: Readonly<View> = { yaw: 0.75 * Math.PI, pitch: DEF_P, dist: DEF_D };

export function newCameraState(): CameraState {
  return {
    ...DEFAULT_VIEW,
    follow: true,
    focus: null,
    followMarch: null,
    followSince: 0,
    followSeen: false,
    marchClose: false,
    followView: null,
    free: new Vector3(96, 0, 96),
    touched: false,
    userZoomed: false,
    turnAt: 0,
    autoYawUntil: 0,
    aimed: false,
    zoomingIn: 0,
    goal: null,
  };
}

/** Whether it looks at a place, wherever anybody goes; also while the own pet, whom it will follow, is away. */
export const followsNobody = ({ cam: { follow, focus, followMarch }, own }: CityContext): boolean =>
  (!follow || own.away) && focus === null && followMarch === null;

/** Looks at a place from now on. */
export function stayAt(cam: CameraState, { x, z }: Pick<Vector3Like, 'x' | 'z'>): void {
  set(cam, { follow: false, focus: null, followMarch: null, followView: null });
  cam.free.set(x, 0, z);
}

/** Sets a view at once, or parts of one. A glide goes on with the rest: it must not bring the old values back. */
export function setView(cam: CameraState, view: Partial<View>): void {
  set(cam, view);
  if (cam.goal) set(cam.goal, view);
}

/** Follows the head of a march, once it shows. */
export function joinMarch(cam: CameraState, id: string): void {
  cam.followMarch = id;
  cam.focus = null;
  cam.followSince = performance.now();
  cam.followSeen = false;
}

/** Gives back the view from before a march was followed, unless the user has chosen another since. */
export function leaveMarch(cam: CameraState): void {
  cam.followMarch = null;
  if (cam.followView && !cam.userZoomed) setView(cam, cam.followView);
  cam.followView = null;
}

/** Orbits a pet; "__me" follows the own one again. */
export function focusOn({ cam }: CityContext, key: string): void {
  cam.followMarch = null;
  cam.followView = null;
  cam.follow = key === '__me';
  cam.focus = cam.follow ? null : key;
  cam.followSince = performance.now();
  cam.followSeen = false;
}

const TAN = Math.tan((FOV * Math.PI) / 360);

/** The nearest distance: the face must fit in portrait, too. */
export function minDist(aspect: number): number {
  return Math.max(1.55, 0.66 / (TAN * Math.min(1, aspect)));
}

/** The farthest distance: the whole city fits. */
export function maxDist(ctx: CityContext): number {
  const { width, height } = ctx.data.city;
  const t = 2 * TAN;
  const fit = 1.08 * Math.max(height / t, width / (t * Math.max(0.3, ctx.camera.aspect)));
  return Math.max(ctx.tier.overviewMax, Math.min(1800, fit));
}

export function clampDist(ctx: CityContext, dist: number): number {
  return clamp(dist, minDist(ctx.camera.aspect), maxDist(ctx));
}
