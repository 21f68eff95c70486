/** Where a roof hides the own pet from the camera, its shape shines through. */

import { CustomBlending, GreaterDepth, MeshBasicMaterial, SkinnedMesh } from 'three';
import { PetSkin } from '../../../art/pets/skeleton.ts';
import type { PetParts } from '../../../art/pets/types.ts';
import { shared } from '../../../core/dispose.ts';
import { hook, inject } from '../../../core/material.ts';
import { PETS } from '../../../layers/pets/attach.ts';

/** What is nearer to the pet than this (grass, a step, the ground under its feet) hides nothing. */
const AROUND = 1.4;

// Not transparent, or it would be drawn after the pet and take the pet itself for what hides it.
const material = shared(
  hook(
    new MeshBasicMaterial({
      color: 0xffe27a,
      opacity: 0.3,
      blending: CustomBlending,
      depthFunc: GreaterDepth,
      depthWrite: false,
    }),
    'silhouette',
    (shader) => {
      const nearer = `
        vec4 before = projectionMatrix * vec4(mvPosition.xyz * (1.0 - ${AROUND} / length(mvPosition.xyz)), 1.0);
        gl_Position.z = before.z / before.w * gl_Position.w;`;
      shader.vertexShader = inject(shader.vertexShader, '#include <project_vertex>', nearer);
    },
  ),
);

export function addSilhouette({ root }: PetParts): void {
  const figure = root.children.find((child) => child instanceof SkinnedMesh)!;
  const shape = new PetSkin(figure.geometry, material, figure.skeleton);
  shape.raycast = () => {};
  // After the town, before all pets.
  shape.renderOrder = PETS - 1;
  root.add(shape);
}
