/** The battle's camera: it looks at the whole field until the player takes it, follows squads, and takes its shots. */

import { MathUtils, type PerspectiveCamera, type Vector3 } from 'three';
import { clamp } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import type { ViewInsets } from '../../../model/types.ts';
import { CELL } from '../grid.ts';
import { onField, posOf } from '../places.ts';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { fitDistance, frontOf, isWater, PITCH } from './fit.ts';
import { goOn, type Picture, type Way } from './going-on.ts';
import { needsLines, ownLines } from './lines.ts';
import { clearView, stayAbove } from './obstacles.ts';
import { closeness, eyeOf, viewOf } from './view.ts';

export interface ShotOptions {
  /** The distance, as a share of the one that shows the whole field. */
  zoom: number;
  /** It comes nearer still if that shows more of the field than this across the screen's narrow side. */
  width?: number;
  pitch: number;
  /** Added to where the camera looks from; the first shot is the same from everywhere. */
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
  /** The share of it at which cells are as large as fingers. */
  near: number;
  /** The share at which an upright screen shows the own rows for the deployment, unless the player wants the whole. */
  lines: number;
  whole: boolean;
  pitch: number;
  yaw: number;
  /** The yaw of the default view. */
  front: number;
  /** It shows the fight, and not the lines that are drawn up. */
  fights: boolean;
  /** The squad that was tapped or selected last, and the selection that the camera has answered. */
  focus: string | null;
  led: string | null;
  /** The own ship that it stays with. */
  ship: string | null;
  /** A finger has moved the field along: what the camera looks at stays. */
  slid: boolean;
  /** The player has moved it, or even zoomed. */
  touched: boolean;
  userZoomed: boolean;
  /** It goes back to its default with the next frame. */
  goal: boolean;
  /** How far it may stand for what is in its way, and how far it will. */
  col: number;
  colGoal: number;
  /** Seconds in which it still turns to a hero's face, and by how much it has. */
  zoomInT: number;
  faced: number;
  shake: number;
  /** In the field's own places while it is close, so that nobody stands in the lens. */
  close: Vector3 | null;
  shot: CamShot | null;
  /** The last picture, from which the next one goes on; without one, it begins where it likes. */
  past: Picture | null;
  way: Way | null;
  /** What it shall show is elsewhere all at once, and the picture goes there. */
  leaps: boolean;
  follow: FollowShot | null;
  /** No follow shots until the view is reset, or until a time. */
  followOff: boolean;
  followFrom: number;
  followEnd: number;
  /** The battle whose fight it shows, by the host's id. */
  battle: string | null;
}

export const createCamera = (): BattleCamera => ({
  pano: true,
  tx: 0,
  tz: 1.2,
  lookY: 1,
  zoom: 1,
  base: 40,
  near: 1,
  lines: 1,
  whole: false,
  pitch: 1,
  yaw: 0,
  front: 0,
  fights: false,
  focus: null,
  led: null,
  ship: null,
  slid: false,
  touched: false,
  userZoomed: false,
  goal: false,
  col: Number.POSITIVE_INFINITY,
  colGoal: Number.POSITIVE_INFINITY,
  zoomInT: 0,
  faced: 0,
  shake: 0,
  close: null,
  shot: null,
  past: null,
  way: null,
  leaps: false,
  follow: null,
  followOff: false,
  followFrom: 0,
  followEnd: -99,
  battle: null,
});

/** Whoever gives orders needs cells of so many pixels, and sees at least so many of them side by side. */
const FINGER = { px: 40, cells: 6 };

/** In pixels: the bars of both forces and of the capture. */
const BARS = { upright: 96, wide: 64 };

/** What has to stay free around the field. */
export const edges = ({ panels: { insets }, camera }: BattleState): ViewInsets => ({
  ...insets,
  top: insets.top + (camera.aspect >= 1 ? BARS.wide : BARS.upright),
});

export const halfView = (camera: PerspectiveCamera): number => Math.tan((MathUtils.DEG2RAD * camera.fov) / 2);

/** The own cells may reach to the screen's edge, without this much of the room around a whole field. */
const BESIDE = 0.7;

/** Finds the distance at which the whole field fits between the host's panels. */
export function fitBase(s: BattleState): void {
  const { cam, camera, el, grid } = s;
  const [w, h] = [el.clientWidth, el.clientHeight];
  if (w > 0 && h > 0) {
    camera.aspect = w / h;
    const { top, bottom } = edges(s);
    camera.setViewOffset(w, h, 0, (bottom - top) / 2, w, h);
  }
  const insets = edges(s);
  const front = frontOf(camera, grid, cam.fights);
  // The player sees the field from the same side, however the phone is held.
  cam.yaw += front - cam.front;
  cam.front = front;
  cam.base = fitDistance(camera, grid, h, insets, front);
  const half = 2 * halfView(camera);
  const least = (FINGER.cells * CELL) / (half * Math.min(1, camera.aspect));
  // Between a cell's width and its height, which is shorter as one looks down on it.
  const size = (CELL * Math.sqrt(Math.sin(PITCH)) * h) / (half * FINGER.px);
  cam.near = Math.min(1, Math.max(least, size) / cam.base);
  const own = ownLines(s);
  const cells = { rows: own.rows - BESIDE, cols: own.cols - BESIDE };
  cam.lines = needsLines(s) ? Math.min(1, fitDistance(camera, cells, h, insets, front) / cam.base) : 1;
}

/** Ships in the outer columns reach beyond the field: for them the camera stands this much farther at most. */
const OUTSIDE = 2;

/** The share of the view of the whole field that shows a part of it, given by its half lengths. */
export function shareOf(s: BattleState, { x, z }: { x: number; z: number }, least: number, yaw = s.cam.front): number {
  const { cam, camera, grid } = s;
  // Ships are longer than their cells.
  const beyond = isWater(grid) ? 0 : 1;
  const part = { rows: (2 * x) / CELL - beyond, cols: (2 * z) / CELL - beyond };
  const share = fitDistance(camera, part, camera.view?.fullHeight ?? 0, edges(s), yaw) / cam.base;
  return clamp(share, least, isWater(grid) ? OUTSIDE : 1);
}

/** This much beside the field is shown with it. */
const MARGIN = 0.8 * CELL;
/** A low camera sees no nearer than this share of its distance before what it looks at. */
const BEFORE = 0.45;

/** Moves a place of the world from the field's edge to where the picture is full of field, but never out of it. */
export function keepFull(s: BattleState, at: Vector3, zoom: number): Vector3 {
  const { cam, camera, grid, el } = s;
  const { top, bottom } = edges(s);
  const distance = cam.base * zoom;
  const high = halfView(camera) * distance;
  const free = 1 - Math.min(0.8, (top + bottom) / Math.max(1, el.clientHeight));
  const across = high * camera.aspect;
  const deep = Math.min(BEFORE * distance, (high * free) / Math.sin(cam.pitch));
  const [sin, cos] = [Math.abs(Math.sin(cam.yaw)), Math.abs(Math.cos(cam.yaw))];
  const most = (cells: number, seen: number) => Math.max(0, (cells * CELL) / 2 + MARGIN - seen);
  const x = most(grid.rows, Math.min(across / cos, deep / sin));
  const z = most(grid.cols, Math.min(across / sin, deep / cos));
  return at.set(clamp(at.x, -x, x), at.y, clamp(at.z, -z, z));
}

/** Whether a finger moves the field along, as it does while the fight runs up the screen. Else it turns the view. */
export const slides = ({ cam, phase, grid }: BattleState): boolean =>
  cam.pano && phase === 'battle' && cam.front !== 0 && grid.terrain !== 'sea';

/** The ground stays under the finger. */
export function slide(s: BattleState, dx: number, dy: number): void {
  const { cam, camera, grid, el } = s;
  const { distance, yaw } = cam.past?.view ?? viewOf(s);
  const unit = (2 * halfView(camera) * distance) / Math.max(1, el.clientHeight);
  const [across, along] = [unit * dx, (unit * dy) / Math.sin(cam.pitch)];
  const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
  const [x, z] = [(grid.rows * CELL) / 2, (grid.cols * CELL) / 2];
  cam.tx = clamp(cam.tx - across * cos - along * sin, -x, x);
  cam.tz = clamp(cam.tz + across * sin - along * cos, -z, z);
  cam.slid = true;
}

/** The picture is as deep as the camera stands far: the field is clear, what lies behind it hazy. */
const CLEAR = 22;
const HAZE = 70;

const NEAR_PLANE = 14;

/** Puts the camera where its state and its shot say, or on its way there. Gives how far it stands from what it shows. */
export function placeCam(s: BattleState): number {
  const { cam, camera } = s;
  const wish = viewOf(s);
  wish.distance = Math.min(wish.distance, cam.col);
  // Also where only an obstacle holds it near, it looks at eyes: those on a wall are high up.
  if (!cam.shot) wish.y = Math.max(wish.y, closeness(wish.distance) * cam.lookY);
  const view = goOn(s, wish);
  const { x, y, z, distance: d } = view;
  const near = d < NEAR_PLANE ? 0.05 : 0.5;
  if (camera.near !== near) {
    camera.near = near;
    camera.updateProjectionMatrix();
  }
  eyeOf(view, camera.position);
  stayAbove(s, camera.position);
  camera.lookAt(x, y, z);
  const fog = s.scene.fog as { near: number; far: number } | null;
  if (fog) set(fog, { near: d + CLEAR, far: d + CLEAR + HAZE });
  return d;
}

/** An upright screen shows the whole field from very far: shots and heroes come as near as on a wide one. */
const NEAR_BASE = 66;

export const nearShare = ({ base }: BattleCamera): number => Math.min(1, NEAR_BASE / base);

/** Whether the player has an eye on somebody, and may be about to give an order. */
export const attends = ({ cam, hands }: BattleState): boolean =>
  cam.focus !== null || hands.selected !== null || hands.ship !== null;

/** Shots of a fight that goes on. */
const PASSING: readonly ShotOptions['kind'][] = ['open', 'imp', 'ult'];

/**
 * Asks for a shot of a place on the field; its height counts only in shots from near. One that takes no time to get
 * there is a cut. Only a "look" is the host's own wish: all others are refused during one, and once the player has the
 * camera.
 */
export function camTo(s: BattleState, point: Vector3, shot: ShotOptions): void {
  const { cam, camera, steps } = s;
  if (shot.kind !== 'look' && (cam.touched || cam.userZoomed || cam.shot?.kind === 'look')) return;
  if (PASSING.includes(shot.kind) && attends(s)) return;
  if (shot.kind === 'ult' && steps.end) return;
  const { x, y, z } = s.root.localToWorld(point.clone());
  const base = shot.kind === 'look' ? cam.base : cam.base * nearShare(cam);
  const { width = Number.POSITIVE_INFINITY } = shot;
  const across = 2 * halfView(camera) * Math.min(1, camera.aspect);
  const zoom = Math.min(shot.zoom * base, width / across) / cam.base;
  if (shot.inT === 0) cam.past = null;
  cam.shot = { ...shot, zoom, t0: s.clock.real, tx: x, ty: y, tz: z };
  clearView(s, cam.shot);
}

/**
 * The `width` of a shot that shows two places of the field, with so much room around them, when it looks at a point
 * between them: a `share` of the way. Infinite when it would stand farther than shots may at this `zoom`.
 */
export function widthOfBoth(s: BattleState, a: Vector3, b: Vector3, share: number, room: number, shot: ShotOptions) {
  const { cam, camera } = s;
  const far = Math.max(share, 1 - share);
  const yaw = cam.yaw + shot.az;
  const [x, z] = [far * (b.x - a.x), far * (b.z - a.z)];
  const across = Math.abs(x * Math.cos(yaw) - z * Math.sin(yaw));
  const deep = Math.abs(x * Math.sin(yaw) + z * Math.cos(yaw));
  const half = halfView(camera);
  const before = deep * Math.cos(shot.pitch);
  const high = (deep * Math.sin(shot.pitch) + room / 2) / half;
  const distance = before + Math.max(high, (across + room / 2) / (half * camera.aspect));
  if (distance > shot.zoom * cam.base * nearShare(cam)) return Number.POSITIVE_INFINITY;
  return Math.max(a.distanceTo(b) + room, 2 * half * Math.min(1, camera.aspect) * distance);
}

/** Nothing keeps the camera from a squad that somebody has an eye on. */
export function leaveShot({ cam }: BattleState): void {
  if (cam.shot && PASSING.includes(cam.shot.kind)) cam.shot = null;
}

/** The squad that was tapped or selected, as long as it can be met. */
export function focused({ cam, units }: BattleState): SquadState | null {
  const focus = units.get(cam.focus ?? '');
  if (focus && onField(focus)) return focus;
  cam.focus = null;
  return null;
}

/** The squad that the camera follows: the one that was tapped or selected, else the player's commander. */
export function heroUnit(s: BattleState): SquadState | null {
  const focus = focused(s) ?? s.units.get(s.hands.selected ?? '');
  if (focus && onField(focus)) return focus;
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
  if (!naval || !cam.pano || cam.followOff || cam.shot || t < cam.followFrom || attends(s)) return;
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

/**
 * A battle begins with its own view, and so does its fight on an upright screen. Only a fight that is opened anew, for
 * instance after the host was away, keeps the one of a player who has zoomed.
 */
export function beginView(s: BattleState): void {
  const { cam, battle, phase } = s;
  const id = phase === 'battle' && battle?.id ? battle.id : null;
  const again = id !== null && cam.battle === id && cam.userZoomed;
  set(cam, { battle: id, led: null, ship: null, goal: false, col: Number.POSITIVE_INFINITY });
  if (again) return;
  set(cam, { tx: 0, tz: 1.2 });
  set(cam, { zoom: 1, pitch: PITCH, yaw: cam.front, pano: true, whole: false, focus: null, slid: false, faced: 0 });
  set(cam, { touched: false, userZoomed: false, followOff: false });
}

/** Back to the default view. */
export function resetView(s: BattleState): void {
  s.gestures?.stop();
  const { cam } = s;
  set(cam, { goal: true, pano: true, focus: null, touched: false, userZoomed: false, followOff: false });
  set(cam, { whole: false, follow: null, ship: null, slid: false, faced: 0 });
  if (cam.shot?.kind !== 'end') cam.shot = null;
}

/** Whether the player has moved it. */
export const isCustom = ({ cam }: BattleState): boolean => cam.touched || cam.focus !== null || cam.ship !== null;

/** Shakes the picture; never under a finger, and on the low tier only when it matters. */
export function shakeCam(s: BattleState, amount: number, force = false): void {
  if (s.gestures?.busy() || (s.low && !force)) return;
  s.cam.shake = Math.max(s.cam.shake, amount);
}
