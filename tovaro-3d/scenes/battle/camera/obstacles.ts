/** What stands in the camera's way, and the ground that it stays above. */

import { Box3, type Mesh, Vector3 } from 'three';
import { reliefOf, SIZE } from '../../../art/war/field/relief.ts';
import { castBoxes, keepClear } from '../../../core/boxes.ts';
import { clamp, damp } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { wallHeight } from '../field/buildings.ts';
import { wx } from '../grid.ts';
import type { BuildingSegment, BuildingState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import type { CamShot } from './camera.ts';
import { shotShare, type View, viewOf } from './view.ts';

/** From here on it looks over everything. */
const OVER = 60;
/** How far it stays before an obstacle, and how near it comes at most. */
const [BEFORE, NEAREST] = [0.4, 1.6];
/** It looks over a wall's battlements, also from between them. */
const BATTLEMENT = 0.6;
/** How fast it goes back when the way is free again. */
const BACK = 3.7;

const [from, way] = [new Vector3(), new Vector3()];
const [whole, part] = [new Box3(), new Box3()];

function boxOf({ batch, matrix }: BuildingSegment, top: number): number[] {
  whole.makeEmpty();
  for (const { geometry } of batch.group.children as Mesh[]) {
    if (!geometry.boundingBox) geometry.computeBoundingBox();
    whole.union(part.copy(geometry.boundingBox!).applyMatrix4(matrix));
  }
  const { min, max } = whole;
  return [min.x, min.y, min.z, max.x, Math.min(top, max.y - BATTLEMENT), max.z];
}

/** Flags on a wall hide nothing, and a fallen one is a gap. */
function boxesOf({ kind, look, lv, segments }: BuildingState): number[] {
  if (kind === 'wall' && look === 'broken') return [];
  const top = kind === 'wall' ? wallHeight(lv) : Number.POSITIVE_INFINITY;
  return segments.flatMap((seg) => boxOf(seg, top));
}

/** How far the camera may stand from what it looks at, but for what stands nearer to that than `over`. */
function freeWay(s: BattleState, { x, y, z, distance, pitch, yaw }: View, over = NEAREST): number {
  // Whoever stands on a wall is not behind it.
  from.set(x, Math.max(y, 0.6, s.cam.lookY), z);
  way.set(Math.sin(yaw) * Math.cos(pitch), Math.sin(pitch), Math.cos(yaw) * Math.cos(pitch)).add(from);
  s.root.worldToLocal(from);
  s.root.worldToLocal(way).sub(from);
  // Before something nearer than this it could not stand, only inside it: it looks over that.
  from.addScaledVector(way, over);
  const cast = (boxes: readonly number[], reach: number) => castBoxes(boxes, from.toArray(), way.toArray(), reach);
  const built = [...s.builds.values()].flatMap(boxesOf);
  const free = cast(built, cast(s.ground.userData.occluders ?? [], distance - over));
  return free < distance - over ? over + Math.max(0, free - BEFORE) : Number.POSITIVE_INFINITY;
}

/** From high above, the camera looks over what stands right beside somebody, rather than come down to them. */
const lookedOver = ({ distance, pitch }: View) => Math.max(NEAREST, LEAST * distance * Math.sin(pitch));

/** A shot comes no nearer than this share of its distance, whatever stands in its way. */
const LEAST = 0.5;
/** More from ahead, where no neighbours stand, and more from above. */
const [AHEAD, ABOVE] = [1.25, 1.15];

/** Turns the shot that begins to where it sees most freely, if something stands in its way. */
export function clearView(s: BattleState, shot: CamShot): void {
  const { az, pitch } = shot;
  const ahead = az < 0 ? -AHEAD : AHEAD;
  const ways = [
    { az, pitch },
    { az: ahead, pitch },
    { az: -az, pitch },
    { az: ahead, pitch: Math.max(pitch, ABOVE) },
  ];
  const free = ways.map((way) => {
    const view = viewOf(s, 1, { ...shot, ...way });
    return Math.min(view.distance, freeWay(s, view));
  });
  set(shot, ways[free.indexOf(Math.max(...free))]!);
}

/** In every frame: comes nearer at once, but softly in a shot, and goes back softly. */
export function avoidObstacles(s: BattleState, dt: number): void {
  const { cam } = s;
  const share = shotShare(s);
  const view = viewOf(s);
  // To a shot and back it flies over everything.
  const flies = share > 0 && share < 1;
  if (flies || view.distance >= OVER) cam.colGoal = Number.POSITIVE_INFINITY;
  else if (s.frameNo % 3 === 0)
    cam.colGoal = share > 0 ? Math.max(freeWay(s, view), LEAST * view.distance) : freeWay(s, view, lookedOver(view));
  const softly = damp(BACK, dt);
  cam.col = keepClear(cam.col, cam.colGoal, view.distance, softly, share > 0 ? softly : 1);
}

/** Keeps a point of the world above the hills. */
export function stayAbove({ root, grid, capture, water }: BattleState, at: Vector3): void {
  if (water) return;
  root.worldToLocal(from.copy(at));
  // Beyond its edge the ground goes on level.
  const [x, z] = [from.x, from.z].map((v, i) => clamp(v, -SIZE[i]! / 2, SIZE[i]! / 2)) as [number, number];
  const { point } = capture;
  const place = point && { x: point.at.x, z: point.at.z, r: point.r };
  const height = reliefOf({ ...grid, wallX: wx(grid, grid.wallRow), capture: place });
  at.y = Math.max(at.y, 1.15 * height(x, z) + 0.1);
}
