/** What a ship is put together with: the bow towards +z, the centre line on x = 0. */

import { type BufferGeometry, Group, Mesh, Vector3 } from 'three';
import { facetMaterial, type Vec3 } from '../../../core/pieces.ts';
import { LoosePieces } from '../loose-pieces.ts';
import { createHull, type Hull, type HullPlan } from './hull.ts';

interface ShipGun {
  /** The muzzle. */
  p: Vec3;
  /** Where it points: level, and of length 1. */
  dir: Vec3;
  heavy: boolean;
}

export interface ShipMast {
  /** It stands at (0, y0, z) and is `h` high. */
  z: number;
  y0: number;
  h: number;
}

/**
 * How far the wind moves a cloth at a point of the ship: along x and along z. A sail is held by its yards, a flag by
 * its pole.
 */
export type Wind = (x: number, y: number, z: number) => readonly [number, number];

export interface Ship {
  readonly low: boolean;
  readonly model: Group;
  /** Pieces of the ship's own frame, each within reach of damage. */
  readonly p: LoosePieces;
  readonly hull: Hull;
  /** Where the commander stands: on the deck near the bow, out of the way of the guns. */
  bow: Vec3;
  readonly guns: ShipGun[];
  readonly masts: ShipMast[];
}

export function layKeel(low: boolean, plan: HullPlan): Ship {
  const model = new Group();
  const p = new LoosePieces(model, false, facetMaterial);
  const hull = createHull(plan, low);
  hull.build(p);
  for (const [i, piece] of model.children.entries()) piece.userData.hull = i;
  return { low, model, p, hull, bow: [0, plan.deck, 0], guns: [], masts: [] };
}

/** Adds a cloth or another shape that was made in the ship's frame. It turns about its own middle. */
export function hang({ model }: Ship, shape: BufferGeometry, tint: number, wind?: Wind): Mesh {
  shape.computeBoundingBox();
  const middle = shape.boundingBox!.getCenter(new Vector3());
  const mesh = new Mesh(shape.translate(-middle.x, -middle.y, -middle.z), facetMaterial);
  mesh.position.copy(middle);
  mesh.userData = { tint, wind };
  model.add(mesh);
  return mesh;
}

/** A part of the ship that damage tilts as a whole, such as a gun. */
export function part({ model }: Ship, name: string, at: Vec3, turn: Vec3 = [0, 0, 0], scale = 1): LoosePieces {
  const group = new Group();
  group.position.set(...at);
  group.rotation.set(...turn);
  group.scale.setScalar(scale);
  group.userData.part = name;
  model.add(group);
  return new LoosePieces(group, false, facetMaterial);
}

/** Says of all that `build` adds what it belongs to. */
export function tagged({ model }: Ship, tag: Record<string, unknown>, build: () => void): void {
  const before = model.children.length;
  build();
  for (const node of model.children.slice(before)) Object.assign(node.userData, tag);
}
