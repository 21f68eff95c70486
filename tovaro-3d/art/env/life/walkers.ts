/** A few small pets that stroll along the roads around the camera, and step aside for nobody but wait for all. */

import { Matrix4, Quaternion, type Scene, Vector3 } from 'three';
import { borrowGeometry } from '../../../core/dispose.ts';
import { wrapSeconds } from '../../../core/frame.ts';
import { InstancePool } from '../../../core/instances.ts';
import { type Spot, turnTowards } from '../../../core/motion.ts';
import { plainMaterial } from '../../../core/pieces.ts';
import type { Quality } from '../../../core/quality.ts';
import { set } from '../../../core/set.ts';
import { tag } from '../../../model/chunk-site.ts';
import { probe } from '../../../services/probe.ts';
import { gaitMaterial, writeGait } from '../../pets/gait.ts';
import { type RigSpec, rigGeometry, strideOfRig } from '../../pets/gait-rig.ts';
import { blobPetGeometry, PET_FUR } from './blob-pet.ts';
import { pointOn, type Segment, setOut, through, turnedBack, type Walkable, waysFrom } from './paths.ts';

const COUNT: Record<Quality, number> = { low: 3, medium: 6, high: 9 };
const SIZE = 1.45;
/** Farther from the camera they start anew. */
const FAR = 26;
const TRIES = 30;

const RIG: RigSpec = {
  legs: [
    { x: -0.12, z: 0.08, r: 0.13, top: 0.2 },
    { x: 0.12, z: 0.08, r: 0.13, top: 0.2 },
  ],
  tail: { z1: -0.22, y0: 0.12, py: 0.25, pz: -0.26 },
};

interface Walker {
  on: boolean;
  at: Spot;
  heading: Spot;
  way: Segment[];
  /** On the first segment. */
  distance: number;
  speed: number;
  size: number;
  seed: number;
  yaw: number;
  /** From standing to walking, 0 to 1. */
  pace: number;
  rest: number;
  blocked: number;
  /** On this one it turns back, and does not look who stands before it. */
  turn: Segment | null;
  walked: number;
  /** Grows in after it was set out. */
  grown: number;
  glance: number;
  generation: number;
}

const between = (low: number, high: number) => low + Math.random() * (high - low);
const ease = (u: number) => u * u * (3 - 2 * u);

interface Walkers {
  show(on: boolean): void;
  update(t: number, dt: number, night: number, at: Spot, walkable: Walkable, pets: readonly Spot[]): void;
  dispose(): void;
}

export function createWalkers(scene: Scene, quality: Quality): Walkers {
  const shape = rigGeometry(borrowGeometry(blobPetGeometry()), RIG);
  const stride = strideOfRig(shape, RIG, 0.42);
  const time = { value: 0 };
  const material = gaitMaterial(plainMaterial, { low: quality === 'low', time });
  const options = { capacity: COUNT[quality], culled: true, tinted: true, extra: { aGait: 4 } };
  const pool = new InstancePool(shape, material, options);
  tag(pool.mesh, { noPick: true, dyn: true });
  scene.add(pool.mesh);
  const walkers = Array.from({ length: COUNT[quality] }, (): Walker => {
    const place = { on: false, at: { x: 0, z: 0 }, heading: { x: 0, z: 1 }, way: [], distance: 0 };
    const gait = { speed: 1, size: 1, seed: between(0, 6), yaw: 0, pace: 0, rest: 0, blocked: 0, walked: 0 };
    return { ...place, ...gait, turn: null, grown: 0, glance: 0, generation: 0 };
  });

  /** Sets a walker out in the distance; it may find no road there. */
  function spawn(walker: Walker, { x, z }: Spot, walkable: Walkable): void {
    walker.on = false;
    for (let i = 0; i < TRIES; i++) {
      const [angle, far] = [between(0, 2 * Math.PI), between(12, 21)];
      const tile = { x: Math.floor(x + far * Math.cos(angle)) + 0.5, z: Math.floor(z + far * Math.sin(angle)) + 0.5 };
      if (!walkable(Math.floor(tile.x), Math.floor(tile.z))) continue;
      const ways = waysFrom(tile, walkable);
      const way = ways[Math.floor(Math.random() * ways.length)];
      if (!way) continue;
      const first = setOut(tile, way);
      set(walker, { on: true, way: [first], heading: way, yaw: Math.atan2(way.x, way.z) });
      set(walker, { distance: 0, pace: 0, rest: 0, blocked: 0, grown: 0, generation: walker.generation + 1 });
      set(walker, { at: pointOn(first, 0).at, speed: between(0.7, 1.2), size: between(0.85, 1.15) });
      return;
    }
  }

  function isBlocked({ at, heading }: Walker, pets: readonly Spot[]): boolean {
    for (let i = 0; i < pets.length; i++) {
      const dx = pets[i]!.x - at.x;
      const dz = pets[i]!.z - at.z;
      const ahead = dx * heading.x + dz * heading.z;
      if (ahead > -0.2 && dx * dx + dz * dz < 1.6 * 1.6) return true;
    }
    return false;
  }

  function advance(walker: Walker, far: number, walkable: Walkable): void {
    let left = far;
    for (let i = 0; i < 6 && left > 0; i++) {
      const now = walker.way[0]!;
      const rest = now.length - walker.distance;
      if (left <= rest) {
        walker.distance += left;
        break;
      }
      left -= rest;
      if (walker.way.length === 1) {
        if (!now.next) {
          walker.distance = now.length;
          break;
        }
        walker.way.push(...through(now.next.tile, now.next.way, walkable, Math.random));
        if (Math.random() < 0.06) walker.rest = between(1, 3.5);
      }
      walker.way.shift();
      walker.distance = 0;
    }
    const { at, heading } = pointOn(walker.way[0]!, walker.distance);
    walker.at = at;
    if (far > 0) walker.heading = heading;
    walker.walked += far;
  }

  const place = new Matrix4();
  const [spot, turn, size] = [new Vector3(), new Quaternion(), new Vector3()];
  const up = new Vector3(0, 1, 0);
  const steps = [0, 0, 0, 0];

  function draw(walker: Walker, slot: number, t: number, dt: number): void {
    const moving = Math.min(1, (walker.speed * ease(walker.pace)) / Math.max(0.1, 0.5 * walker.speed));
    const idle = 1 - moving;
    const glance = idle > 0.5 ? 0.6 * Math.sin(0.7 * t + 3 * walker.seed) : 0;
    walker.glance += (glance - walker.glance) * Math.min(1, 2 * dt);
    walker.grown = Math.min(1, walker.grown + 2.5 * dt);
    const scale = SIZE * walker.size * walker.grown;
    const breath = 1 + 0.02 * idle * Math.sin(2.2 * t + walker.seed);
    turn.setFromAxisAngle(up, walker.yaw + walker.glance);
    place.compose(spot.set(walker.at.x, 0, walker.at.z), turn, size.set(scale, scale * breath, scale));
    writeGait(steps, 0, walker.walked / (SIZE * walker.size), moving, stride, walker.seed);
    pool.push(place, PET_FUR[(5 * slot) % PET_FUR.length], steps);
    if (probe.on) probe.track('envWalker', `${slot}:${walker.generation}`, walker.at, moving > 0.05, t * 1000);
  }

  return {
    show(on) {
      pool.mesh.visible = on && pool.count > 0;
    },
    update(t, dt, night, at, walkable, pets) {
      const wanted = night > 0.6 ? Math.max(1, Math.floor(COUNT[quality] / 2 + 0.5)) : COUNT[quality];
      pool.begin();
      walkers.forEach((walker, slot) => {
        if (slot >= wanted) {
          walker.on = false;
          return;
        }
        if (!walker.on || Math.hypot(walker.at.x - at.x, walker.at.z - at.z) > FAR) spawn(walker, at, walkable);
        if (!walker.on) return;
        const blocked = walker.way[0] !== walker.turn && isBlocked(walker, pets);
        walker.blocked = blocked ? walker.blocked + dt : 0;
        const goal = walker.rest > 0 || blocked ? 0 : 1;
        walker.pace += Math.sign(goal - walker.pace) * Math.min(Math.abs(goal - walker.pace), dt / 0.5);
        walker.rest -= Math.min(walker.rest, dt);
        if (walker.pace === 0 && walker.blocked > 3) {
          walker.way = turnedBack(walker.at, walker.heading, walker.way[0]!);
          walker.turn = walker.way[0]!;
          walker.distance = walker.blocked = 0;
        }
        advance(walker, walker.speed * ease(walker.pace) * dt, walkable);
        const yaw = Math.atan2(walker.heading.x, walker.heading.z);
        walker.yaw = turnTowards(walker.yaw, yaw, Math.min(1, 6 * dt));
        draw(walker, slot, t, dt);
      });
      pool.end();
      time.value = wrapSeconds(t, 10_000);
    },
    dispose() {
      pool.dispose();
      shape.dispose();
      material.dispose();
    },
  };
}
