/** Flags on poles. All cloths of a chunk are one mesh, and the wind blows in the shader. */

import { DoubleSide, MeshLambertMaterial, PlaneGeometry } from 'three';
import { shared } from '../../../core/dispose.ts';
import { sharedShape } from '../../../core/shapes.ts';
import { keepMoving, moving } from '../../kit/moving.ts';
import { box, cyl, sph } from '../../kit/prims.ts';
import { GOLD, type Official } from './official.ts';

const POLE = 0xe8e0cc;
const LENGTH = 0.9;
const HEIGHT = 0.55;

/** From the pole at x = 0 to x = 1, with its uvs: the shader reads there how far it is to the pole. */
const cloth = () => sharedShape('flag cloth', () => new PlaneGeometry(1, 1, 5, 1).translate(0.5, 0, 0));

const clothMaterial = moving(
  shared(new MeshLambertMaterial({ vertexColors: true, side: DoubleSide, flatShading: true, name: 'flags' })),
  'flags',
  `
    vec3 away = cross(vec3(0.0, 1.0, 0.0), normal);
    vec3 pole = position - ${LENGTH} * uv.x * away;
    float phase = 0.7 * pole.x + 0.3 * pole.z;
    float swing = 0.35 * sin(2.2 * uTime + phase);
    float ripple = 0.09 * uv.x * sin(4.1 * uTime + phase - 5.0 * uv.x);
    transformed = pole + ${LENGTH} * uv.x * (cos(swing) * away + sin(swing) * normal) + ripple * normal;
  `,
);
clothMaterial.userData.uv = true;

/** A flag on a pole of height `h`. It flies towards +x. */
export function flag(official: Official, x: number, z: number, h: number, colour: number): void {
  const { pieces: p, low } = official;
  cyl(p, [x, h / 2, z], [0.08, h, 0.08], POLE);
  sph(p, [x, h + 0.05, z], [0.14, 0.14, 0.14], GOLD);
  if (low) {
    box(p, [x + LENGTH / 2, h - 0.45, z], [LENGTH, HEIGHT, 0.02], colour);
    return;
  }
  p.in(clothMaterial).place(cloth(), colour, [x, h - 0.45, z], [LENGTH, HEIGHT, 1]);
  keepMoving(official);
}
