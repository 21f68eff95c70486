/** Ships as they are drawn: each one shape with one material, lanterns, sails and flags included. */

import { type BufferGeometry, Matrix4, type Mesh, MeshLambertMaterial, type Object3D, Vector3 } from 'three';
import { shared } from '../../../core/dispose.ts';
import { hook, inject } from '../../../core/material.ts';
import { type Extra, Triangles } from '../../../core/triangles.ts';
import { moving } from '../../kit/moving.ts';
import { ownGlow } from '../../kit/night-glow.ts';
import type { Wind } from './ship.ts';

/** `aWind` is how far the wind moves a corner along x and z. */
export const shipMaterial = ownGlow(
  moving(
    hook(shared(new MeshLambertMaterial({ vertexColors: true, flatShading: true, name: 'ships' })), 'rigging', (shader) => {
      shader.vertexShader = inject(shader.vertexShader, '#include <common>', 'attribute vec2 aWind;');
    }),
    'wind',
    `
      float gust = 2.6 * uTime + 0.31 * modelMatrix[3].x + 0.17 * modelMatrix[3].z - 2.2 * position.z - 0.9 * position.y;
      transformed.xz += aWind * (sin(gust) + 0.4 * sin(2.3 * gust));
    `,
  ),
);

const STILL: Extra = [0, 0];

/** One shape of a model, or of those of its pieces that `take` chooses. */
export function bakeShip(model: Object3D, take: (piece: Mesh) => boolean = () => true): BufferGeometry {
  const triangles = new Triangles({ extra: { aWind: 2 } });
  triangles.gather(model, {
    take: (piece) => piece.visible && !inSmoke(piece) && take(piece),
    tint: (piece) => piece.userData.tint,
    extra: ({ userData }) => {
      const wind = userData.wind as Wind | undefined;
      return wind ? (out, at, x, y, z) => out.set(wind(x, y, z), at) : STILL;
    },
  });
  return triangles.geometry();
}

function inSmoke(piece: Object3D): boolean {
  return piece.userData.fx !== undefined || (piece.parent !== null && inSmoke(piece.parent));
}
