/**
 * Where a pet stands at its prop. The prop keeps its place; when the camera comes about so that one hides the
 * other, the pet walks around to a side that the camera sees.
 */

import type { Object3D, Vector3 } from 'three';
import { approach, clamp, type Spot, shortAngle, smooth01, turnTowards } from '../../../core/motion.ts';
import type { Prop, PropKind } from './prop.ts';

/** From pet to prop. */
export const WORK_DISTANCE: Record<PropKind, number> = {
  tree: 0.78,
  rock: 0.62,
  fish: 0.2,
  farm: 0.75,
  bush: 1,
  fruit: 0.95,
};

const PATIENCE = 1.2;
const PACE = 1.6;
const NEARLY = 0.0001;

const { sin, cos, atan2, hypot } = Math;

/** At right angles to the direction of the camera and a little towards it: the pet shows three quarters of itself. */
function sideways(x: number, z: number, s: 1 | -1): number {
  return atan2(s * z, -s * x) - 0.55 * s;
}

/** The direction in which a pet starts to work. */
export function firstYaw(key: string, pet: Object3D, eye: Vector3 | undefined): number {
  const [x, z] = eye ? [eye.x - pet.position.x, eye.z - pet.position.z] : [0, 0];
  if (x * x + z * z <= NEARLY) return pet.rotation.y;
  return sideways(x, z, key.charCodeAt(key.length - 1) % 2 === 1 ? 1 : -1);
}

function hidden({ pet, at }: Prop, eye: Vector3): boolean {
  const { x, z } = pet.position;
  const [vx, vz, cx, cz] = [at.x - x, at.z - z, eye.x - x, eye.z - z];
  const lengths = hypot(vx, vz) * hypot(cx, cz);
  const along = lengths <= NEARLY ? 0 : (vx * cx + vz * cz) / lengths;
  return along < -0.85 || along > 0.92;
}

function startWalk(prop: Prop, eye: Vector3, clock: number): void {
  const { at, home, kind, pet } = prop;
  const [x, z] = [eye.x - at.x, eye.z - at.z];
  if (x * x + z * z <= NEARLY) return;
  const spot = (s: 1 | -1): Spot => {
    const yaw = sideways(x, z, s);
    return { x: at.x - sin(yaw) * WORK_DISTANCE[kind], z: at.z - cos(yaw) * WORK_DISTANCE[kind] };
  };
  const way = (to: Spot) => hypot(to.x - pet.position.x, to.z - pet.position.z);
  const [one, other] = [spot(1), spot(-1)];
  const goal = way(other) < way(one) ? other : one;
  const from = prop.offset ?? { x: 0, z: 0 };
  const to = { x: goal.x - home.x, z: goal.z - home.z };
  const length = hypot(to.x - from.x, to.z - from.z);
  if (length > 0.2) prop.walk = { from, to, start: clock, seconds: clamp(length / PACE, 0.5, 0.8) };
}

/** Moves the pet's offset on while it walks around; starts a walk when pet and prop have hidden each other for long. */
export function goAround(prop: Prop, eye: Vector3 | undefined, clock: number): void {
  if (!prop.walk && eye && prop.kind !== 'fish') {
    if (!hidden(prop, eye)) prop.hiddenSince = null;
    else if (clock - (prop.hiddenSince ??= clock) > PATIENCE) {
      prop.hiddenSince = null;
      startWalk(prop, eye, clock);
    }
  }
  if (!prop.walk) return;
  const { from, to, start, seconds } = prop.walk;
  const k = (clock - start) / seconds;
  const share = smooth01(k);
  prop.offset = { x: from.x + (to.x - from.x) * share, z: from.z + (to.z - from.z) * share };
  if (k < 1) return;
  prop.walk = null;
  prop.yaw = atan2(prop.at.x - prop.home.x - to.x, prop.at.z - prop.home.z - to.z);
  prop.facing = prop.pet.rotation.y;
}

/** Turns the pet to its work, unless it walks: then it looks where it goes. */
export function faceWork(prop: Prop, dt: number): void {
  if (prop.walk) return;
  const { yaw, facing } = prop;
  const near = Math.abs(shortAngle(yaw - facing)) < 0.01;
  prop.facing = near ? yaw : turnTowards(facing, yaw, approach(8, dt));
  prop.pet.rotation.y = prop.facing;
}
