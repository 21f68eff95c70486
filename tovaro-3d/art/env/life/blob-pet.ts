/** The small pets of the town itself: walkers, and vendors behind stalls and carts. */

import type { BufferGeometry } from 'three';
import { type Pieces, shapeOf } from '../../../core/pieces.ts';
import { cone, sharedShape, sphere } from '../../../core/shapes.ts';

/** Builds one facing +z, 0.65 high. */
export function blobPet(pieces: Pieces, fur: number): void {
  pieces.place(sphere(10, 8), fur, [0, 0.3, 0], [0.56, 0.5, 0.52]);
  for (const s of [-1, 1]) {
    pieces.place(cone(4), fur, [0.13 * s, 0.57, -0.02], [0.13, 0.17, 0.11], [0, 0, -0.25 * s]);
    pieces.place(sphere(6, 4), 0x1a1410, [0.1 * s, 0.36, 0.24], [0.06, 0.08, 0.04]);
    pieces.place(sphere(6, 4), fur, [0.12 * s, 0.04, 0.08], [0.12, 0.08, 0.16]);
  }
  pieces.place(cone(5), fur, [0, 0.25, -0.3], [0.1, 0.24, 0.1], [-1.9, 0, 0]);
  pieces.place(sphere(6, 4), 0xe87a8a, [0, 0.28, 0.27], [0.05, 0.035, 0.03]);
}

export const PET_FUR = [
  ...[0xf2a3b8, 0xe8c25a, 0x7fb2e5, 0x8fd18a, 0xf2f2ee],
  ...[0xf0a35e, 0xb79be0, 0xd9b38c, 0xc89a6a],
] as const;

/** A white one, for instances that bring their own colour. */
export const blobPetGeometry = (): BufferGeometry =>
  sharedShape('blob pet', () => shapeOf((pieces) => blobPet(pieces, 0xffffff)));
