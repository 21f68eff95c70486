/** A chest that a pet has found elsewhere: lifted overhead, or opened before its feet. */

import { Group, type Mesh, MeshBasicMaterial } from 'three';
import type { PetParts } from '../../../art/pets/types.ts';
import { shared } from '../../../core/dispose.ts';
import type { InstancePool } from '../../../core/instances.ts';
import { smooth01 } from '../../../core/motion.ts';
import { sphere } from '../../../core/shapes.ts';
import { OVER_TAGS, type Prop } from '../attach.ts';
import { at, fly, swarm } from '../swarm.ts';
import { type Chest, makeChest, openLid, proud } from './chest.ts';
import { type Caps, makeBeam, rise, shineBeam, spark } from './light.ts';

const water = shared(new MeshBasicMaterial({ color: 0x8fd0f0, transparent: true, opacity: 0.8 }));

interface Find extends Prop {
  chest: Chest;
  beam: Mesh;
  /** Water out of a wreck's chest, gold from all others. */
  drops: InstancePool;
}

export const makeFind = (wreck: boolean) => (): Find => {
  const object = new Group();
  const drops = swarm(sphere(6, 4), wreck ? water : spark, 6);
  const find = { object, chest: makeChest(wreck, proud), beam: makeBeam(), drops };
  object.add(find.chest.object, find.beam, drops.mesh);
  object.traverse((part) => {
    part.renderOrder = OVER_TAGS;
  });
  return find;
};

const { sin, abs } = Math;

function drip(pool: InstancePool, count: number, seconds: number, height: number, depth: number): void {
  fly(pool, count, (i) => {
    const fallen = (1.3 * seconds + i / count) % 1;
    const place = at(0.25 * ((i % 3) - 1), height - 1.2 * fallen, depth + 0.25, 0.06);
    place.scale.y = 0.09;
    return place;
  });
}

/** `age` in seconds. */
export function liftChest(parts: PetParts, { chest, beam, drops }: Find, age: number, near: boolean, caps: Caps): void {
  const up = smooth01(age / 0.6);
  const [height, depth] = [0.2 + 1.2 * up, 0.3 - 0.2 * up];
  chest.object.position.set(0, height, depth);
  chest.object.rotation.z = 0.06 * up * sin(6 * age);
  parts.armR.rotation.set(-1.2 - 1.6 * up, 0, 0.35);
  parts.armL.rotation.set(-1.2 - 1.6 * up, 0, -0.35);
  parts.head.rotation.x = -0.35 * up;
  openLid(chest, (age - 1) / 0.3, 1.6);
  shineBeam(beam, near && caps.beam ? age - 1 : -1, height + 0.45, depth);
  drip(drops, near ? caps.drops : 0, age, height, depth);
}

export function openChest(parts: PetParts, { chest, beam, drops }: Find, age: number, near: boolean, caps: Caps): void {
  chest.object.position.set(0, 0, 0.95);
  const open = openLid(chest, (age - 0.3) / 0.25, 1.9);
  parts.armR.rotation.set(-2.6 * open, 0, 0.3);
  parts.armL.rotation.set(-2.6 * open, 0, -0.3);
  if (near && open > 0.9) parts.body.position.y = 0.12 * abs(sin(7 * age));
  shineBeam(beam, near && caps.beam ? age - 0.4 : -1, 0.3, 0.95);
  rise(drops, near && open > 0.05 && age < 2.4 ? caps.drops : 0, 0.8 * age, 0.95);
}
