/**
 * Fits a room into the part of the screen that the host's panels leave free: the camera stands on the room's axis
 * before its open front, as in a theatre.
 */

import { type PerspectiveCamera, PerspectiveCamera as Probe, Vector3 } from 'three';
import { lerp } from '../../core/motion.ts';
import { set } from '../../core/set.ts';
import type { ViewInsets } from '../../model/types.ts';
import { shareLeft } from './panels.ts';

export interface Shot {
  /** What must be seen whole. */
  box: readonly Vector3[];
  /** What must be seen whole on a page that is higher than wide: panels only move and shrink the picture. */
  core?: readonly Vector3[];
  look: Vector3;
  /** The camera's height. */
  eye: number;
  /** How much higher it stands for every metre of distance, so that it always looks down at the same angle. */
  slope?: number;
  portraitSlope?: number;
  /** The corners of the open front: it fills the free area, instead of a box that fits into it. */
  opening?: { corners: readonly Vector3[]; least: number };
  /** Points that may not be cut off at the sides or below: the camera steps back from the opening until they are seen. */
  things?: readonly Vector3[];
  /** Degrees across the free height, and those in portrait. */
  band: number;
  portraitBand?: number;
  near: number;
  far: number;
}

export interface Fit {
  dist: number;
  /** How far the picture is moved to the right and down, in pixels. */
  dx: number;
  dy: number;
  fov: number;
  eye: number;
}

const MARGIN_X = 0.04;
const MARGIN_Y = 0.07;
const STEPS = 28;

interface Area {
  left: number;
  top: number;
  width: number;
  height: number;
}

export function freeArea(w: number, h: number, insets: ViewInsets): Area {
  const top = Math.min(insets.top, 0.45 * h);
  const bottom = Math.min(insets.bottom, 0.6 * h);
  const left = Math.min(insets.left, 0.6 * w);
  const right = Math.min(insets.right, 0.6 * w);
  return { left, top, width: Math.max(40, w - left - right), height: Math.max(40, h - top - bottom) };
}

export function corners(x: number, y: number, z0: number, z1: number): Vector3[] {
  return [-x, x].flatMap((cx) => [0, y].flatMap((cy) => [z0, z1].map((cz) => new Vector3(cx, cy, cz))));
}

export function setPicture(
  camera: PerspectiveCamera,
  w: number,
  h: number,
  { fov, dx, dy }: Pick<Fit, 'fov' | 'dx' | 'dy'>,
): void {
  camera.fov = fov;
  camera.aspect = w / Math.max(1, h);
  camera.setViewOffset(w, h, -dx, -dy, w, h);
}

/** The smallest distance from `low` to `high` for which `holds` is true; it must hold for all larger ones. */
function nearest(low: number, high: number, holds: (distance: number) => boolean): number {
  let [a, b] = [low, high];
  for (let i = 0; i < STEPS; i++) {
    const middle = (a + b) / 2;
    if (holds(middle)) b = middle;
    else a = middle;
  }
  return b;
}

export function fitShot(shot: Shot, w: number, h: number, insets: ViewInsets): Fit {
  const area = freeArea(w, h, insets);
  const portrait = w / h < 0.95;
  const points = (portrait && shot.core) || shot.box;
  const slope = (portrait && shot.portraitSlope) || shot.slope || 0;
  const band = (portrait && shot.portraitBand) || shot.band;
  const tan = (Math.tan((band * Math.PI) / 360) * h) / area.height;
  const fit: Fit = {
    dist: 9,
    dx: area.left + area.width / 2 - w / 2,
    dy: area.top + area.height / 2 - h / 2,
    fov: (360 / Math.PI) * Math.atan(tan),
    eye: shot.eye,
  };
  const probe = new Probe(fit.fov, 1, 0.05, shot.far + 40);
  const seen = new Vector3();

  /** The extent of points on the screen, seen from a distance. */
  const extent = (of: readonly Vector3[], distance: number) => {
    setPicture(probe, w, h, fit);
    probe.position.set(shot.look.x, shot.eye + slope * distance, shot.look.z + distance);
    probe.lookAt(shot.look);
    probe.updateMatrixWorld();
    const rect = { x0: Infinity, x1: -Infinity, y0: Infinity, y1: -Infinity };
    for (const point of of) {
      seen.copy(point).project(probe);
      const [x, y] = [((seen.x + 1) * w) / 2, ((1 - seen.y) * h) / 2];
      rect.x0 = Math.min(rect.x0, x);
      rect.x1 = Math.max(rect.x1, x);
      rect.y0 = Math.min(rect.y0, y);
      rect.y1 = Math.max(rect.y1, y);
    }
    return rect;
  };

  if (shot.opening && !(portrait && shot.core)) {
    const { corners: front, least } = shot.opening;
    const uncovered = (distance: number) => {
      const { x0, x1, y0, y1 } = extent(front, distance);
      return x0 > area.left || x1 < area.left + area.width || y0 > area.top || y1 < area.top + area.height;
    };
    fit.dist = uncovered(least) ? least : nearest(least, shot.far, uncovered);
    const things = shot.things ?? [];
    if (things.length === 0) return fit;
    const left = area.left + MARGIN_X * area.width;
    const right = area.left + (1 - MARGIN_X) * area.width;
    const fits = (distance: number) => {
      const { x0, x1, y1 } = extent(things, distance);
      return x1 - x0 <= right - left && y1 <= area.top + area.height;
    };
    if (!fits(fit.dist)) fit.dist = nearest(fit.dist, shot.far, fits);
    // They may still stand more to one side.
    const { x0, x1 } = extent(things, fit.dist);
    fit.dx += Math.max(0, left - x0) + Math.min(0, right - x1);
    return fit;
  }
  // The camera stands where it sees all on a page without panels: those only move and shrink its picture.
  set(fit, { dx: 0, dy: 0, fov: band });
  const [mx, my] = [MARGIN_X * w, MARGIN_Y * h];
  for (let pass = 0; pass < 3; pass++) {
    fit.dist = nearest(shot.near, shot.far, (distance) => {
      const { x0, x1, y0, y1 } = extent(points, distance);
      return x0 >= mx && x1 <= w - mx && y0 >= my && y1 <= h - my;
    });
    const { x0, x1, y0, y1 } = extent(points, fit.dist);
    fit.dx += (w - x0 - x1) / 2;
    fit.dy += (h - y0 - y1) / 2;
  }
  const { x0, x1, y0, y1 } = extent(points, fit.dist);
  const room = { x: (1 - 2 * MARGIN_X) * area.width, y: (1 - 2 * MARGIN_Y) * area.height };
  const scale = Math.min(1, room.x / (x1 - x0), room.y / (y1 - y0));
  return {
    dist: fit.dist,
    eye: shot.eye + slope * fit.dist,
    fov: (360 / Math.PI) * Math.atan(Math.tan((band * Math.PI) / 360) / scale),
    dx: area.left + area.width / 2 - w / 2 + scale * fit.dx,
    dy: area.top + area.height / 2 - h / 2 + scale * fit.dy,
  };
}

interface ShotCamera {
  /** Frames the room anew when the screen or the panels changed, and eases there; gives where the camera stands. */
  update(w: number, h: number, insets: ViewInsets, dt: number): Readonly<Fit>;
}

const FIT = ['dist', 'dx', 'dy', 'fov', 'eye'] as const;

export function createShotCamera(camera: PerspectiveCamera, shot: Shot): ShotCamera {
  let goal: Fit | null = null;
  const now: Fit = { dist: 9, dx: 0, dy: 0, fov: shot.band, eye: shot.eye };
  /** The page and the panels for which the goal was found. */
  const found = { w: 0, h: 0, top: 0, bottom: 0, left: 0, right: 0 };
  return {
    update(w, h, insets, dt) {
      const { top, bottom, left, right } = insets;
      const turned = w !== found.w || h !== found.h;
      const covered = top !== found.top || bottom !== found.bottom || left !== found.left || right !== found.right;
      if ((turned || covered) && w > 0 && h > 0) {
        const fit = fitShot(shot, w, h, insets);
        // Panels glide by themselves; a page that was turned does not.
        const from = goal === null ? now : turned ? fit : goal;
        for (const name of FIT) now[name] += fit[name] - from[name];
        set(found, { w, h, top, bottom, left, right });
        goal = fit;
      }
      if (goal) {
        const left = shareLeft(dt);
        for (const name of FIT) now[name] = lerp(goal[name], now[name], left);
      }
      setPicture(camera, w, h, now);
      camera.far = Math.max(80, 3 * now.dist);
      return now;
    },
  };
}
