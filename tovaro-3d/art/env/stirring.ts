/**
 * What wind and waves move outdoors: crops, scarecrows, lanterns, grazing buffaloes and moored boats. All of a chunk are
 * one mesh, and move in the shader. How much of them gives way stands in the texture coordinates of their shapes.
 */

import { BufferAttribute, type BufferGeometry } from 'three';
import { shared } from '../../core/dispose.ts';
import { copyMaterial } from '../../core/material.ts';
import { type Pieces, shapeOf, type Vec3 } from '../../core/pieces.ts';
import { sharedShape } from '../../core/shapes.ts';
import type { Tint } from '../../core/triangles.ts';
import type { ChunkSite } from '../../model/chunk-site.ts';
import { keepMoving, moving } from '../kit/moving.ts';
import { townMaterial } from '../kit/night-glow.ts';

const material = shared(copyMaterial(townMaterial));
material.name = 'stirring';
material.userData.uv = true;
// The phase comes from the place, so that neighbours move in turn, as a gust or a wave passes.
moving(
  material,
  'stirring',
  `
    float phase = 0.55 * position.x + 0.35 * position.z;
    float gust = 0.6 + 0.4 * sin(0.37 * uTime + 0.05 * position.x);
    transformed.x += uv.x * gust * sin(1.7 * uTime + phase);
    transformed.z += 0.6 * uv.x * gust * cos(1.3 * uTime + 0.8 * phase);
    float wave = sin(1.2 * uTime + 0.4 * phase) + 0.5 * sin(0.7 * uTime + phase);
    transformed.y += uv.y > 0.0 ? uv.y * wave : uv.y * (0.5 + 0.5 * sin(0.45 * uTime + 0.1 * phase));
  `,
);

/**
 * How a corner moves, in tiles: with the wind, and up and down with the waves. Below 0 it nods down by that much, now
 * and then.
 */
type Give = (x: number, y: number, z: number) => readonly [wind: number, wave: number];

function withGive(shape: BufferGeometry, give: Give): BufferGeometry {
  const at = shape.getAttribute('position');
  const uv = new Float32Array(2 * at.count);
  for (let i = 0; i < at.count; i++) uv.set(give(at.getX(i), at.getY(i), at.getZ(i)), 2 * i);
  return shape.setAttribute('uv', new BufferAttribute(uv, 2));
}

/** A shape that gives way, made once for the page. */
export const stirred = (name: string, build: (pieces: Pieces) => void, give: Give): BufferGeometry =>
  sharedShape(`stirred ${name}`, () => withGive(shapeOf(build), give));

/** Places such shapes in a chunk. On the low tier they stand still, among all that is plain. */
export function stirrer(site: ChunkSite) {
  const soft = site.pieces.soft();
  const pieces = site.quality === 'low' ? soft : soft.in(material);
  return (shape: BufferGeometry, where: Vec3, scale: Vec3 | number = 1, yaw = 0, tint: Tint = 0xffffff): void => {
    pieces.place(shape, tint, where, scale, yaw);
    if (site.quality !== 'low') keepMoving(site);
  };
}

export type Stir = ReturnType<typeof stirrer>;
