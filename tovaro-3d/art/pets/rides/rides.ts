/** What pets ride on: the models by id, and a walking one for a pet's group. */

import { type BufferGeometry, Group, InstancedMesh, type Material, Matrix4 } from 'three';
import { borrowGeometry, shared } from '../../../core/dispose.ts';
import { finish } from '../../../core/frame.ts';
import type { Quality } from '../../../core/quality.ts';
import { kitFor } from '../bake-kit.ts';
import { addGaitAttr, gaitMaterial, STRIDE_K, writeGait } from '../gait.ts';
import { matsOf } from '../materials.ts';
import type { BuilderKit } from '../types.ts';
import { babyElephant, elephant, warElephant } from './elephants.ts';
import { carriage, warHorse } from './horses.ts';
import { RideWriter } from './ride-writer.ts';

export const RIDE_IDS = ['carriage', 'elephant', 'baby_elephant', 'war_horse', 'war_elephant'] as const;
export type RideId = (typeof RIDE_IDS)[number];

/** The radius of the carriage's wheels. */
export const RIDE_WHEEL_R = 0.4;

interface Breed {
  /** The height of the rider's feet and how far forward they stand. */
  seatY: number;
  seatZ: number;
  /** Writes the ride and tells how high its hips are. */
  build(ride: RideWriter, kit: BuilderKit): number;
}

const breeds: Record<RideId, Breed> = {
  carriage: { seatY: 0.69, seatZ: -0.1, build: carriage },
  elephant: { seatY: 1.77, seatZ: -0.05, build: elephant },
  baby_elephant: { seatY: 0.95, seatZ: -0.02, build: babyElephant },
  war_horse: { seatY: 1.12, seatZ: -0.05, build: warHorse },
  war_elephant: { seatY: 1.77, seatZ: -0.05, build: warElephant },
};

/** The ride a word from the host means, if any. */
export function rideIdOf(word: unknown): RideId | undefined {
  const name = String(word ?? '').toLowerCase();
  const exact = RIDE_IDS.find((id) => id === name);
  if (exact) return exact;
  if (name.includes('baby')) return 'baby_elephant';
  if (name.includes('elephant')) return 'elephant';
  return ['carriage', 'cart', 'horse'].some((part) => name.includes(part)) ? 'carriage' : undefined;
}

interface RideModel {
  /** Ready to walk (`aRig`); feet on y = 0, seat at z = 0. */
  geometry: BufferGeometry;
  material: Material;
  seatY: number;
  stride: number;
}

const models = new Map<string, RideModel>();

/** One model for each ride and tier, for the life of the page. */
const rideModel = (id: RideId, tier: Quality): RideModel => finish(prepareRide(id, tier));

/** Makes the one model of a ride and tier, as a job in small portions. */
export function* prepareRide(id: RideId, tier: Quality): Generator<void, RideModel> {
  const key = `${id}|${tier}`;
  if (!models.has(key)) {
    const { seatY, seatZ, build } = breeds[id];
    const kit = kitFor(tier);
    const writer = new RideWriter(kit, seatZ);
    const stride = STRIDE_K * build(writer, kit);
    const geometry = yield* writer.assemble();
    // Somebody may have needed it at once.
    if (!models.has(key)) models.set(key, { geometry: shared(geometry), material: matsOf(tier).solid, seatY, stride });
  }
  return models.get(key)!;
}

export interface WalkingRide {
  /** Its origin is the seat. */
  g: Group;
  seatY: number;
  /** `distance` walked in the world, and how much it is walking, 0 to 1. */
  setGait(distance: number, walking: number, seed?: number): void;
  dispose(): void;
}

/** By clock, then by what they are a copy of: a material per ride would cost each new rider a program. */
const walkers = new WeakMap<{ value: number }, Map<Material, Material>>();

function walkerOf(base: Material, tier: Quality, time: { value: number }): Material {
  let known = walkers.get(time);
  if (!known) walkers.set(time, (known = new Map()));
  let material = known.get(base);
  if (!material) {
    material = shared(gaitMaterial(base, { low: tier === 'low', time, wheelR: RIDE_WHEEL_R }));
    known.set(base, material);
  }
  return material;
}

/** A ride for one pet. `time` holds the seconds that drive what a standing animal does. */
export function rideGaitMesh(id: RideId, tier: Quality, time: { value: number }): WalkingRide {
  const { geometry, material, seatY, stride } = rideModel(id, tier);
  const mesh = new InstancedMesh(borrowGeometry(geometry), walkerOf(material, tier, time), 1);
  mesh.setMatrixAt(0, new Matrix4());
  mesh.position.y = -seatY;
  const gait = addGaitAttr(mesh);
  const g = new Group().add(mesh);
  g.userData.seatY = seatY;
  return {
    g,
    seatY,
    setGait(distance, walking, seed = 0) {
      const { elements } = mesh.matrixWorld;
      const scale = Math.hypot(elements[0]!, elements[1]!, elements[2]!) || 1;
      writeGait(gait.array, 0, distance / scale, walking, stride, seed);
      gait.needsUpdate = true;
    },
    dispose() {
      g.removeFromParent();
      mesh.geometry.dispose();
      mesh.dispose();
    },
  };
}
