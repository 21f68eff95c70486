/** The pet wanders about its home and yard: it looks at the furniture, and steps aside when some is put onto it. */

import type { Object3D } from 'three';
import { type Spot, shortAngle, turnTowards } from '../../../core/motion.ts';
import type { Footprint } from '../furnish/context.ts';
import { createFloor, type Floor, type FloorSize, furnishFloor, isFree, nearestFree, reach, wayTo } from './floor.ts';
import { nextGoal } from './goals.ts';

const SPEED = 0.75;

interface PetWalkOptions extends FloorSize {
  pet: Object3D;
  low: boolean;
  /** What belongs to the house. */
  fixed(): Footprint[];
  /** What the player can move. */
  moving(): Footprint[];
  random?: () => number;
}

export interface PetWalk extends Required<PetWalkOptions> {
  floor: Floor;
  /** Where the player's pieces stand, and a key that changes with them. */
  moved: Footprint[];
  key: string | null;
  /** The corners that are still to come. */
  path: Spot[];
  /** Where the pet turns when it has come; null when it stays as it is. */
  face: number | null;
  /** Seconds until it sets out again. */
  wait: number;
  walking: boolean;
  paused: boolean;
}

export function createPetWalk(options: PetWalkOptions): PetWalk {
  const { random = Math.random } = options;
  return {
    ...options,
    random,
    floor: createFloor(options),
    moved: [],
    key: null,
    path: [],
    face: null,
    wait: 1.5 + 2 * random(),
    walking: false,
    paused: false,
  };
}

/** True when furniture has moved; the floor then knows. */
function look(walk: PetWalk): boolean {
  walk.moved = walk.moving();
  const key = walk.moved
    .map(({ x, z, w, d, rot }) => [x, z, w, d].map((v) => v.toFixed(2)).join() + Math.round(rot))
    .join('|');
  if (key === walk.key) return false;
  walk.key = key;
  furnishFloor(walk.floor, [...walk.fixed(), ...walk.moved]);
  return true;
}

/** Out from under a piece that was put onto the pet. */
function stepAside(walk: PetWalk): void {
  const { floor, pet } = walk;
  const spot = isFree(floor, pet.position) ? undefined : nearestFree(floor, pet.position);
  if (!spot) return;
  pet.position.x = spot.x;
  pet.position.z = spot.z;
  walk.path = [];
}

function setOut(walk: PetWalk): void {
  const { floor, pet } = walk;
  if (!isFree(floor, pet.position)) {
    stepAside(walk);
    return;
  }
  const cells = reach(floor, pet.position);
  const goal = cells.length < 4 ? undefined : nextGoal(walk, cells);
  if (!goal) return;
  walk.face = goal.face;
  walk.path = wayTo(floor, goal.cell, { x: pet.position.x, z: pet.position.z });
}

/** True while the pet turns. */
function stand(walk: PetWalk, dt: number): boolean {
  const { pet, face, low, random } = walk;
  if (face !== null) {
    const left = Math.abs(shortAngle(face - pet.rotation.y));
    pet.rotation.y = turnTowards(pet.rotation.y, face, Math.min(1, 5 * dt));
    if (left >= 0.01) return true;
    walk.face = null;
  }
  walk.wait -= dt;
  if (walk.wait > 0) return false;
  setOut(walk);
  walk.wait = low ? 5 + 6 * random() : 2.5 + 4 * random();
  return false;
}

function walkTo(walk: PetWalk, { x, z }: Spot, dt: number): void {
  const { position, rotation } = walk.pet;
  const [dx, dz] = [x - position.x, z - position.z];
  const far = Math.hypot(dx, dz);
  const way = Math.atan2(dx, dz);
  const turned = Math.abs(shortAngle(way - rotation.y)) > 1.2;
  rotation.y = turnTowards(rotation.y, way, Math.min(1, 8 * dt));
  if (far <= SPEED * dt) {
    position.x = x;
    position.z = z;
    walk.path.shift();
    return;
  }
  const step = (SPEED * dt * (turned ? 0.25 : 1)) / far;
  position.x += dx * step;
  position.z += dz * step;
}

export function pauseWalk(walk: PetWalk, paused: boolean): void {
  if (paused === walk.paused) return;
  walk.paused = paused;
  if (paused) walk.path = [];
  else walk.wait = 1 + 2 * walk.random();
}

/** True while the pet moves or turns. */
export function updateWalk(walk: PetWalk, dt: number): boolean {
  if (dt <= 0) return false;
  const changed = look(walk);
  if (changed) stepAside(walk);
  walk.walking = false;
  if (walk.paused) return false;
  const [next] = walk.path;
  if (!next) return stand(walk, dt);
  if (changed && !isFree(walk.floor, walk.path.at(-1)!)) {
    walk.path = [];
    return false;
  }
  walk.walking = true;
  walkTo(walk, next, dt);
  return true;
}
