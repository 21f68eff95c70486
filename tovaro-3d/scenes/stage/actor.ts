/** The own pet on a stage: built from its look, and what the player's camera turns around. */

import { Box3, Group, type Object3D, Vector3 } from 'three';
import { createPetKit } from '../../art/pets/pet-kit.ts';
import type { PetKit, PetLook, PetParts } from '../../art/pets/types.ts';
import type { OrbitFocus } from '../../services/input/orbit.ts';

export interface Actor {
  /** Stands where the pet stands; what the scene moves. */
  group: Group;
  /** Carries the answers to its player: nods, hops. */
  inner: Group;
  parts: PetParts;
  kit: PetKit;
}

interface ActorOptions {
  petLook?: PetLook;
  petColorName?: string | null;
  /** Its place stays empty. */
  noPet?: boolean;
}

const box = new Box3();
const size = new Vector3();

/** Scales an object so that it stands this high; a half where it has no height. */
export function scaleToHeight(object: Object3D, height: number): void {
  object.updateWorldMatrix(true, true);
  const own = box.setFromObject(object).getSize(size).y;
  object.scale.multiplyScalar(own > 0 ? height / own : 0.5);
}

export function createActor(
  { petLook, petColorName, noPet = false }: ActorOptions,
  low: boolean,
  height: number,
): Actor {
  const kit = createPetKit(low ? 'low' : 'medium');
  const parts = kit.buildLook(petLook, petColorName ?? undefined);
  scaleToHeight(parts.root, height);
  const inner = new Group().add(parts.root);
  inner.visible = !noPet;
  return { group: new Group().add(inner), inner, parts, kit };
}

/** What the orbit view needs to come close to a face; null while nothing is shown. */
export function focusOn(object: Object3D): OrbitFocus | null {
  box.setFromObject(object);
  if (box.isEmpty()) return null;
  box.getSize(size);
  const p = box.getCenter(new Vector3());
  p.y = box.min.y + 0.52 * size.y;
  const ahead = object.getWorldDirection(new Vector3());
  return { p, d: Math.max(0.25, 0.55 * size.y), face: Math.atan2(ahead.x, ahead.z) };
}
