/** What stands in the camera's way: it opens before whoever is followed, and the camera stays where it was wanted. */

import type { Vector3 } from 'three';
import { damp, lerp } from '../../../core/motion.ts';
import { clearingsOf } from '../clearings.ts';
import type { CityContext } from '../context.ts';
import { castOcc, groundAt, insideBuilding } from './occlusion.ts';
import { createOpenings, inTheWay, type Openings, type Sight } from './openings.ts';
import type { Stand } from './stand.ts';
import type { Subject } from './subject.ts';

/** So much steeper one sees over a house, but not over a hall. */
const OVER_HOUSES = 1.05;
/** Beyond the distance itself, so that a wall right behind the camera counts. */
const BEHIND = 0.3;
/** How far below the line of sight, and how far away, a roof fills the lower half of the picture. */
const LOWER = 0.35;
const ROOF = 5;
/** From this distance on nothing hides the subject. */
const HIGH = 70;
/** The largest building is left behind after this many tiles. */
const LARGEST = 25;

interface Obstacles {
  openings: Openings;
  /** How much farther away the camera stands, to see a building from outside. */
  back: number;
  /** Until this tick the view is cut, not moved: nothing has been shown from where the camera stands now. */
  cutUntil: number;
}

export const newObstacles = (ctx: CityContext): Obstacles => ({
  openings: createOpenings(ctx),
  back: 0,
  cutUntil: 0,
});

/** The direction from the look point to the camera. */
const toward = (yaw: number, pitch: number) =>
  [Math.sin(yaw) * Math.cos(pitch), Math.sin(pitch), Math.cos(yaw) * Math.cos(pitch)] as const;

/** Does nothing stand between a place and a camera there? */
export function clearView(ctx: CityContext, { x, z }: Vector3, yaw: number, pitch: number, dist: number): boolean {
  const reach = dist + BEHIND;
  return castOcc(ctx, [x, 1, z], toward(yaw, pitch), reach) >= reach - 0.01;
}

/** Places the camera above the ground, and outside of a building that it is there to show. */
export function place(
  ctx: CityContext,
  obstacles: Obstacles,
  subject: Subject,
  { look, pitch }: Stand,
  dt: number,
): void {
  const { cam, camera, target } = ctx;
  const [x, y, z] = toward(cam.yaw, pitch);
  const put = (back: number) => {
    const away = cam.dist + back;
    camera.position.set(look.x + x * away, Math.max(0.16, y * away + look.y), look.z + z * away);
  };
  let back = 0;
  put(back);
  if (!subject.followed && groundAt(ctx, target.x, target.z))
    while (back < LARGEST && insideBuilding(ctx, camera.position)) put((back += 0.25));
  obstacles.back = lerp(obstacles.back, back, ctx.tick <= obstacles.cutUntil ? 1 : damp(9, dt));
  put(obstacles.back);
  camera.lookAt(look);
}

const sightOf = ({ cam, target }: CityContext, look: Vector3, pitch: number): Sight => ({
  from: [target.x, look.y, target.z],
  way: toward(cam.yaw, pitch),
  reach: cam.dist + BEHIND,
});

/** Whether the subject stands behind a large building, that would hide it from above as well. */
export function isHidden(ctx: CityContext, { look, pitch }: Stand): boolean {
  return [pitch, Math.max(pitch, OVER_HOUSES)].every((steepness) =>
    [...inTheWay(ctx, sightOf(ctx, look, steepness))].some(({ passage }) => !passage),
  );
}

/** A place so near a building means the building. */
const BESIDE = [
  [0, 0],
  [2, 0],
  [-2, 0],
  [0, 2],
  [0, -2],
] as const;

/** Finds out what hides the subject. */
function feelSight(ctx: CityContext, obstacles: Obstacles, subject: Subject, { look, pitch }: Stand): void {
  const { cam, camera, target } = ctx;
  const { yaw, dist } = cam;
  // A building that is looked at itself, or shown by its door, stays whole, and all that a flight passes over.
  const isFree = ([x, z]: readonly [number, number]) => !groundAt(ctx, target.x + x, target.z + z);
  // A place in the mountains means them, unless something has been put there: it lies deep among their crags.
  const isRock = () => {
    const at = { x: Math.floor(target.x), y: Math.floor(target.z) };
    const holds = (x: number, y: number, r: number) => Math.max(Math.abs(x - at.x), Math.abs(y - at.y)) <= r;
    const isPut = () =>
      clearingsOf(ctx).some(({ x, y, r }) => holds(x, y, r)) || ctx.data.city.nodes.some(({ x, y }) => holds(x, y, 1));
    return ctx.tileAt(at.x, at.y) === 'm' && !isPut();
  };
  const isPlace = () => target.distanceTo(subject.at) < 0.5 && !isRock() && BESIDE.every(isFree);
  if (ctx.overview || dist >= HIGH || !(subject.followed || isPlace())) {
    obstacles.openings.look([]);
    return;
  }
  const [x, y, z] = toward(yaw, pitch + LOWER);
  obstacles.openings.look([
    sightOf(ctx, look, pitch),
    { from: camera.position.toArray(), way: [-x, -y, -z], reach: ROOF },
  ]);
}

/** Opens what stands before the subject, as seen from where the camera stands now. */
export function openSight(ctx: CityContext, obstacles: Obstacles, subject: Subject, stand: Stand, dt: number): void {
  const cut = ctx.tick <= obstacles.cutUntil;
  if (cut || ctx.tick % 2 === 0) feelSight(ctx, obstacles, subject, stand);
  obstacles.openings.update(stand.look, dt, cut);
}
