/** The battle's camera: it looks at the whole field until the player takes it, follows squads, and takes its shots. */

import { MathUtils, type Vector3 } from 'three';
import { clamp } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import type { ViewInsets } from '../../../model/types.ts';
import { CELL } from '../grid.ts';
import { onField, posOf } from '../places.ts';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { fitDistance, frontOf, isWater } from './fit.ts';
import { needsLines, ownLines } from './lines.ts';
import { clearView, stayAbove } from './obstacles.ts';
import { viewOf } from './view.ts';

export interface ShotOptions {
  /** The distance, as a share of the one that shows the whole field. */
  zoom: number;
  /** It comes nearer still if that shows more of the field than this across the screen's narrow side. */
  width?: number;
  pitch: number;
  /** Added to where the camera looks from; the first and the last shot are the same from everywhere. */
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
  ty: number;
  tz: number;
}

/** Rides along with the ball of a ship. */
interface FollowShot {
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
  /** The share of it that shows CLASH_ROWS rows. */
  clash: number;
  /** The share at which an upright screen shows the own rows for the deployment, unless the player wants the whole. */
  lines: number;
  whole: boolean;
  pitch: number;
  yaw: number;
  /** The yaw of the default view. */
  front: number;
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
  pano: true,
  tx: 0,
  tz: 1.2,
  lookY: 1,
  zoom: 1,
  base: 40,
  clash: 1,
  lines: 1,
  whole: false,
  pitch: 1,
  yaw: 0,
  front: 0,
  focus: null,

  touched: false,
  userZoomed: false,
  goal: false,
  col: Number.POSITIVE_INFINITY,
  colGoal: Number.POSITIVE_INFINITY,
  zoomInT: 0,
  shake: 0,
  close: null,
  shot: null,
  follow: null,
  followOff: false,
  followFrom: 0,
  followEnd: -99,
});

/** Of so many rows one sees the faces, even on an upright screen. */
export const CLASH_ROWS = 7;

/**
 * In pixels: the bars of both forces and of the capture. Upright there is room above a field on land, but ships are as
 * high as their plates.
 */
const BARS = { upright: 96, wide: 64 };

/** What has to stay free around the field. */
function edges({ grid, insets, camera }: BattleState): ViewInsets {
  const bars = camera.aspect >= 1 ? BARS.wide : isWater(grid) ? BARS.upright : 0;
  return { ...insets, top: insets.top + bars };
}

/** The own cells may reach to the screen's edge, without this much of the room around a whole field. */
const BESIDE = 0.7;

/** Finds the distance at which the whole field fits between the host's panels. */
export function fitBase(s: BattleState): void {
  const { cam, camera, el, grid } = s;
  const { cols } = grid;
  const rows = Math.min(grid.rows, CLASH_ROWS);
  const [w, h] = [el.clientWidth, el.clientHeight];
  if (w > 0 && h > 0) {
    camera.aspect = w / h;
    const { top, bottom } = edges(s);
    camera.setViewOffset(w, h, 0, (bottom - top) / 2, w, h);
  }
  const insets = edges(s);
  const front = frontOf(camera, grid);
  // Whoever has turned the camera keeps that view.
  if (cam.yaw === cam.front) cam.yaw = front;
  cam.front = front;
  cam.base = fitDistance(camera, grid, h, insets, front);
  cam.clash = fitDistance(camera, { cols, rows }, h, insets, front) / cam.base;
  const own = ownLines(s);
  const cells = { rows: own.rows - BESIDE, cols: own.cols - BESIDE };
  // Elephants in the last column are as high as ships.
  const free = { ...insets, top: s.insets.top + BARS.upright };
  cam.lines = needsLines(s) ? Math.min(1, fitDistance(camera, cells, h, free, front) / cam.base) : 1;
}

/** Ships in the outer columns reach beyond the field: for them the camera stands this much farther at most. */
const OUTSIDE = 2;

/**
 * The share of the view of the whole field that shows a part of it, given by its half lengths. On land there is room
 * around those who fight, which is right on upright screens, too.
 */
export function shareOf(s: BattleState, { x, z }: { x: number; z: number }, least: number, yaw = s.cam.front): number {
  const { cam, camera, grid } = s;
  if (!isWater(grid)) return clamp((Math.max(x, z) + 2) / ((grid.rows * CELL) / 2 + 1.2), least, 1);
  const part = { rows: (2 * x) / CELL, cols: (2 * z) / CELL };
  return clamp(fitDistance(camera, part, camera.view?.fullHeight ?? 0, edges(s), yaw) / cam.base, least, OUTSIDE);
}

/** The picture is as deep as the camera stands far: the field is clear, what lies behind it hazy. */
const CLEAR = 22;
const HAZE = 70;

const NEAR_PLANE = 14;

/** Puts the camera where its state and its shot say. */
export function placeCam(s: BattleState): void {
  const { cam, camera } = s;
  const { x, y, z, distance, pitch, yaw } = viewOf(s);
  const d = Math.min(distance, cam.col);
  const flat = Math.cos(pitch) * d;
  const near = d < NEAR_PLANE ? 0.05 : 0.5;
  if (camera.near !== near) {
    camera.near = near;
    camera.updateProjectionMatrix();
  }
  camera.position.set(x + Math.sin(yaw) * flat, y + Math.sin(pitch) * d, z + Math.cos(yaw) * flat);
  stayAbove(s, camera.position);
  camera.lookAt(x, y, z);
  const fog = s.scene.fog as { near: number; far: number } | null;
  if (fog) set(fog, { near: d + CLEAR, far: d + CLEAR + HAZE });
}

/** An upright screen shows the whole field from very far: shots and heroes come as near as on a wide one. */
const NEAR_BASE = 66;

export const nearShare = ({ base }: BattleCamera): number => Math.min(1, NEAR_BASE / base);

/**
 * Asks for a shot of a place on the field; its height counts only in shots from near. Only a "look" is the host's own
 * wish: all others are refused during one, and once the player has the camera.
 */
export function camTo(s: BattleState, point: Vector3, shot: ShotOptions): void {
  const { cam, camera, steps } = s;
  if (shot.kind !== 'look' && (cam.touched || cam.userZoomed || cam.shot?.kind === 'look')) return;
  if (shot.kind === 'ult' && steps.end) return;
  const { x, y, z } = s.root.localToWorld(point.clone());
  const base = shot.kind === 'look' ? cam.base : cam.base * nearShare(cam);
  const { width = Number.POSITIVE_INFINITY } = shot;
  const across = 2 * Math.tan((MathUtils.DEG2RAD * camera.fov) / 2) * Math.min(1, camera.aspect);
  const zoom = Math.min(shot.zoom * base, width / across) / cam.base;
  cam.shot = { ...shot, zoom, t0: s.clock.real, tx: x, ty: y, tz: z };
  clearView(s, cam.shot);
}

/** The squad that the camera follows: the one that was tapped, else the player's commander. */
export function heroUnit(s: BattleState): SquadState | null {
  const focus = s.units.get(s.cam.focus ?? '');
  if (focus && onField(focus)) return focus;
  s.cam.focus = null;
  const own = [...s.units.values()].filter((u) => u.led && u.mine && onField(u));
  return own.find(({ kind }) => kind === 'commander') ?? own[0] ?? null;
}

/** A ride with a ball takes so many seconds. A better one may take over after some of them, any other later. */
const RIDE = { seconds: 2.6, better: 1.2, other: 3.2 };
/** Only the own flagship's shots follow each other sooner than this. */
const REST = 6;
const FLAGSHIP = 3;
/** The picture shows both ships whole: more than a ship's half length. */
const SHIP = 3.8;

/** May ride along with a shot from one ship to another. */
export function cineShot(s: BattleState, from: string, to: string): void {
  const { naval, cam, clock, root } = s;
  const t = clock.now;
  if (!naval || !cam.pano || cam.followOff || cam.shot || t < cam.followFrom || s.hands.ship) return;
  // On an upright screen both fleets fill the picture as it is.
  if (cam.front !== 0) return;
  const [a, b] = [posOf(s, from), posOf(s, to)];
  if (!a || !b) return;
  const imp = (naval.isMine(from) ? 2 : 0) + (naval.isFlag(from) ? 1 : 0) + (naval.isMine(to) ? 1 : 0);
  const { follow } = cam;
  if (follow) {
    const age = t - follow.t0;
    if (age < RIDE.better || (age < RIDE.other && imp <= follow.imp)) return;
  } else if (t - cam.followEnd < REST && imp < FLAGSHIP) return;
  const zoom = shareOf(s, { x: Math.abs(a.x - b.x) / 2 + SHIP, z: Math.abs(a.z - b.z) / 2 + SHIP }, 0.45);
  cam.follow = { a: root.localToWorld(a), b: root.localToWorld(b), t0: t, dur: RIDE.seconds, zoom, imp };
}

/** Back to the default view. */
export function resetView(s: BattleState): void {
  s.gestures?.stop();
  const { cam } = s;
  set(cam, { goal: true, pano: true, focus: null, touched: false, userZoomed: false, followOff: false });
  set(cam, { whole: false, follow: null });
  if (cam.shot?.kind !== 'end') cam.shot = null;
}

/** Whether the player has moved it. */
export const isCustom = ({ cam }: BattleState): boolean => cam.touched || cam.focus !== null;

/** Shakes the picture; never under a finger, and on the low tier only when it matters. */
export function shakeCam(s: BattleState, amount: number, force = false): void {
  if (s.gestures?.busy() || (s.low && !force)) return;
  s.cam.shake = Math.max(s.cam.shake, amount);
}
