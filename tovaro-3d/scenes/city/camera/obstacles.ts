/** What stands in the camera's way: it comes nearer, rises over it, and stays out of buildings. */

import type { Vector3 } from 'three';
import { keepClear } from '../../../core/boxes.ts';
import { damp, lerp } from '../../../core/motion.ts';
import type { CityContext } from '../context.ts';
import { DEF_D } from '../settings.ts';
import { castOcc, insideBuilding } from './occlusion.ts';
import type { Stand } from './stand.ts';
import { minDist } from './state.ts';

const STEEPEST = 1.45;
/** From this distance on the camera rises before it comes in. */
const WIDE = 18;
/** Beyond the distance itself, so that a wall right behind the camera counts. */
const BEHIND = 0.3;

interface Obstacles {
  /** How much steeper the view is than it wants to be, to look over what stands close behind the subject. */
  lift: number;
  liftWanted: number;
  /** The distance that is free. */
  reach: number;
  /** What stands behind the subject hides it, however near and steep the view. */
  hidden: boolean;
  /** How much it rises to get out of a building, and how much of that is reached. */
  outWanted: number;
  out: number;
  /** Until this tick the view is cut, not moved: nothing has been shown from where the camera stands now. */
  cutUntil: number;
}

export const newObstacles = (): Obstacles => ({
  lift: 0,
  liftWanted: 0,
  reach: Number.POSITIVE_INFINITY,
  hidden: false,
  outWanted: 0,
  out: 0,
  cutUntil: 0,
});

/** The direction from the look point to the camera. */
const toward = (yaw: number, pitch: number) =>
  [Math.sin(yaw) * Math.cos(pitch), Math.sin(pitch), Math.cos(yaw) * Math.cos(pitch)] as const;

/** How far one sees from a point towards a camera there. */
function sight(ctx: CityContext, { x, z }: Vector3, height: number, yaw: number, pitch: number, dist: number): number {
  return castOcc(ctx, [x, height, z], toward(yaw, pitch), dist + BEHIND);
}

const isFree = (seen: number, dist: number) => seen >= dist + BEHIND - 0.01;

/** Does nothing stand between a place and a camera there? */
export function clearView(ctx: CityContext, at: Vector3, yaw: number, pitch: number, dist: number): boolean {
  return isFree(sight(ctx, at, 1, yaw, pitch, dist), dist);
}

/** What keeps obstacles away happens at once after a cut, else fast enough that it hardly shows. */
const haste = (ctx: CityContext, { cutUntil }: Obstacles, dt: number) => (ctx.tick <= cutUntil ? 1 : damp(9, dt));

/** Places the camera, above the ground. */
function put({ cam, camera }: CityContext, look: Vector3, pitch: number, dist: number): void {
  const [x, y, z] = toward(cam.yaw, pitch);
  camera.position.set(look.x + x * dist, Math.max(0.16, y * dist + look.y), look.z + z * dist);
}

/** Places the camera outside of buildings: it rises until it is, and sinks back slowly where there is room. */
export function standOutside(ctx: CityContext, obstacles: Obstacles, { look, pitch }: Stand, dt: number): void {
  const dist = Math.min(ctx.cam.dist, ctx.cam.col || ctx.cam.dist);
  const insideAt = (rise: number): boolean => {
    put(ctx, look, Math.min(STEEPEST, pitch + rise), dist);
    const { x, y, z } = ctx.camera.position;
    return insideBuilding(ctx, x, y, z);
  };
  if (insideAt(obstacles.outWanted)) {
    for (let i = 0; i < 16 && pitch + obstacles.outWanted < STEEPEST; i++) {
      obstacles.outWanted += 0.06;
      if (!insideAt(obstacles.outWanted)) break;
    }
  } else if (obstacles.outWanted > 0) {
    const lower = Math.max(0, obstacles.outWanted - 0.6 * dt);
    if (!insideAt(lower)) obstacles.outWanted = lower;
  }
  const { out, outWanted } = obstacles;
  obstacles.out = out < outWanted ? lerp(out, outWanted, haste(ctx, obstacles, dt)) : outWanted;
  put(ctx, look, Math.min(STEEPEST, pitch + obstacles.out), dist);
  ctx.camera.lookAt(look);
}

/** Looks for obstacles behind the subject and decides how far to come in and how far to rise. */
function feelBack(ctx: CityContext, obstacles: Obstacles, { look, pitch }: Stand): void {
  const { cam, target } = ctx;
  const { dist } = cam;
  if (ctx.overview || dist >= 70) {
    obstacles.reach = Number.POSITIVE_INFINITY;
    obstacles.liftWanted = 0;
    obstacles.hidden = false;
    return;
  }
  if (ctx.tick % 2 !== 0) return;
  obstacles.hidden = false;
  const cast = (steepness: number) => sight(ctx, target, look.y, cam.yaw, steepness, dist);
  const hit = cast(pitch);
  const base = pitch - obstacles.lift;
  if (hit >= dist + BEHIND) {
    obstacles.reach = Number.POSITIVE_INFINITY;
    if (obstacles.liftWanted <= 0) return;
    const lower = base + obstacles.liftWanted - 0.1;
    if (lower <= base || isFree(cast(lower), dist)) obstacles.liftWanted = Math.max(0, obstacles.liftWanted - 0.1);
    return;
  }
  const nearest = Math.max(0.8 * minDist(ctx.camera.aspect), Math.min(dist, cam.touched ? 4 : 0.6 * DEF_D));
  obstacles.reach = Math.max(nearest, hit - 0.35);
  const wide = dist > WIDE;
  if (hit - 0.35 >= nearest && !wide) return;
  for (let steeper = pitch + 0.1; steeper <= 1.06; steeper += 0.1)
    if (isFree(cast(steeper), dist)) {
      obstacles.liftWanted = steeper - base;
      // A wide view is asked for to see much: it looks over a house rather than ending close above its roof.
      if (wide) obstacles.reach = Number.POSITIVE_INFINITY;
      return;
    }
  if (hit - 0.35 >= nearest) return;
  obstacles.liftWanted = Math.max(0, 1.05 - base);
  obstacles.hidden = true;
}

/** Prepares the next frame: how near and how steep the camera will be. */
export function avoidObstacles(ctx: CityContext, obstacles: Obstacles, stand: Stand, dt: number): void {
  const { cam } = ctx;
  feelBack(ctx, obstacles, stand);
  obstacles.lift = lerp(obstacles.lift, obstacles.liftWanted, damp(3, dt));
  cam.col = keepClear(cam.col, obstacles.reach, cam.dist, damp(3, dt), haste(ctx, obstacles, dt));
}
