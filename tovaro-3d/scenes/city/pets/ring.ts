/** The ring around the own pet's feet. */

import { DoubleSide, Euler, Mesh, MeshBasicMaterial, RingGeometry } from 'three';
import { shared } from '../../../core/dispose.ts';
import { sharedShape } from '../../../core/shapes.ts';
import type { CityPet } from './pet.ts';

const material = shared(new MeshBasicMaterial({ color: 0xffe27a, side: DoubleSide }));
const shape = () => sharedShape('own pet ring', () => new RingGeometry(0.5, 0.62, 24).rotateX(-Math.PI / 2));

export const createRing = (): Mesh => new Mesh(shape(), material);

const tilt = new Euler(0, 0, 0, 'YXZ');

/** Keeps it on the ground, however an action tilts the pet, and its mount with it. */
export function layRing({ group: { rotation, scale }, ring, ride }: CityPet): void {
  if (!ring) return;
  ring.quaternion.setFromEuler(tilt.set(rotation.x, 0, rotation.z)).invert();
  ring.position
    .set(0, 0.03 - (ride?.seatY ?? 0), 0)
    .applyQuaternion(ring.quaternion)
    .divideScalar(scale.y);
}
