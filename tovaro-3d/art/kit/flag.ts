/** Flags on poles. All cloths of a chunk are one mesh, and the wind blows in the shader. */

import { type BufferGeometry, DoubleSide, type Material, type Mesh, MeshLambertMaterial, PlaneGeometry } from 'three';
import { shared } from '../../core/dispose.ts';
import { copyMaterial } from '../../core/material.ts';
import { linearRgb } from '../../core/outside.ts';
import { Pieces } from '../../core/pieces.ts';
import { sharedShape } from '../../core/shapes.ts';
import { keepMoving, moving } from './moving.ts';
import { box, cyl, sph } from './prims.ts';
import type { ModelSite } from './site.ts';

const GOLD = 0xd4a640;
const POLE = 0xe8e0cc;
/** The cloth's height by its length. */
const SHARE = 0.6;

/** From the pole at x = 0 to x = 1, with its uvs: the shader reads there how far it is to the pole. */
const cloth = () => sharedShape('flag cloth', () => new PlaneGeometry(1, 1, 5, 1).translate(0.5, 0, 0));

/** How long a cloth is, in tiles of the world, is the fourth channel of its colour. */
const clothMaterial = moving(
  shared(new MeshLambertMaterial({ vertexColors: true, side: DoubleSide, flatShading: true, name: 'flags' })),
  'flags',
  `
    vec3 away = cross(vec3(0.0, 1.0, 0.0), normal);
    float far = color.a * uv.x;
    vec3 pole = position - far * away;
    float phase = 0.7 * pole.x + 0.3 * pole.z;
    #ifdef USE_INSTANCING
      phase += 0.7 * instanceMatrix[3].x + 0.3 * instanceMatrix[3].z;
    #endif
    float swing = 0.35 * sin(2.2 * uTime + phase);
    float ripple = 0.1 * far * sin(4.1 * uTime + phase - 5.0 * uv.x);
    transformed = pole + far * (cos(swing) * away + sin(swing) * normal) + ripple * normal;
  `,
);
clothMaterial.userData.uv = true;

/** A white cloth of this length for pools of instances, which colour it. */
export function looseCloth(length: number): { shape: BufferGeometry; material: Material } {
  const pieces = new Pieces().in(clothMaterial);
  pieces.place(cloth(), [1, 1, 1, length], [0, 0, 0], [length, SHARE * length, 1]);
  return { shape: (pieces.build().children[0] as Mesh).geometry, material: copyMaterial(clothMaterial) };
}

export interface FlagSite extends ModelSite {
  /** The low tier's flags stand still. */
  low: boolean;
}

interface FlagOptions {
  /** The cloth's length. */
  length?: number;
  pole?: number;
  knob?: number;
}

/** A flag on a pole of height `h`, in one colour or in stripes from the top. It flies towards +x. */
export function flag(
  site: FlagSite,
  x: number,
  z: number,
  h: number,
  colour: number | readonly number[],
  { length = 0.9, pole = POLE, knob = GOLD }: FlagOptions = {},
): void {
  const { pieces: p, low } = site;
  const [thick, height] = [0.03 + 0.055 * length, SHARE * length];
  cyl(p, [x, h / 2, z], [thick, h, thick], pole);
  sph(p, [x, h + 0.05, z], [1.7 * thick, 1.7 * thick, 1.7 * thick], knob);
  const stripes = [colour].flat();
  const wide = height / stripes.length;
  const cloths = p.in(clothMaterial).telling();
  for (const [i, stripe] of stripes.entries()) {
    const y = h - 0.1 - (i + 0.5) * wide;
    if (low) {
      box(p, [x + length / 2, y, z], [length, wide, 0.02], stripe);
      continue;
    }
    const [r, g, b] = linearRgb(stripe);
    cloths.place(cloth(), [r, g, b, Math.min(0.99, length * p.scale)], [x, y, z], [length, wide, 1]);
  }
  if (!low) keepMoving(site);
}
