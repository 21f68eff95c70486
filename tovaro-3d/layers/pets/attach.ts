/**
 * What layers hang on a pet while it does something: made once for each pet, and hung up again after the pet was
 * dressed anew, which empties its mounts.
 */

import { type BufferGeometry, type Material, Mesh, type Object3D } from 'three';
import type { PetParts } from '../../art/pets/types.ts';
import { disposeTree } from '../../core/dispose.ts';
import { plainMaterial } from '../../core/pieces.ts';

/**
 * The render order of pets and all that belongs to them: after the town, and after the silhouette of a pet that the
 * town hides, which would else be drawn upon them.
 */
export const PETS = 2;
/** That of transparent things that matter more for a moment than the name tag in their place. */
export const OVER_TAGS = 23;

export interface Prop {
  object: Object3D;
}

type Makers<Props> = {
  [Name in keyof Props]: readonly [mount: keyof PetParts, make: (parts: PetParts) => Props[Name]];
};

interface Attachments<Props> {
  /** The pet's own one, hung where it belongs. */
  hang<Name extends keyof Props>(parts: PetParts, name: Name): Props[Name];
  /** Takes off these, or all. */
  drop(parts: PetParts, ...names: (keyof Props)[]): void;
}

export function createAttachments<Props extends { [Name in keyof Props]: Prop }>(
  makers: Makers<Props>,
): Attachments<Props> {
  const pets = new WeakMap<PetParts, Partial<Props>>();
  const all = Object.keys(makers) as (keyof Props)[];

  return {
    hang(parts, name) {
      let held = pets.get(parts);
      if (!held) pets.set(parts, (held = {}));
      const [mount, make] = makers[name];
      const prop = (held[name] ??= make(parts));
      const parent = parts[mount] as Object3D;
      if (prop.object.parent !== parent) parent.add(prop.object);
      return prop;
    },

    drop(parts, ...names) {
      const held = pets.get(parts);
      if (!held) return;
      for (const name of names.length > 0 ? names : all) {
        const prop = held[name];
        if (prop) disposeTree(prop.object);
        delete held[name];
      }
      if (names.length === 0) pets.delete(parts);
    },
  };
}

/** A mesh that taps pass through. */
export function thing(shape: BufferGeometry, material: Material = plainMaterial): Mesh {
  const mesh = new Mesh(shape, material);
  mesh.raycast = () => {};
  mesh.renderOrder = PETS;
  return mesh;
}
