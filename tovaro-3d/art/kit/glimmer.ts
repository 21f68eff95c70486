/** Soft spots of light and smoke: flames, dust, incense, sun on the floor. One draw call for each kind. */

import { AdditiveBlending, DoubleSide, Matrix4, NormalBlending, ShaderMaterial } from 'three';
import { borrowGeometry } from '../../core/dispose.ts';
import { InstancePool } from '../../core/instances.ts';
import { linearRgb } from '../../core/outside.ts';
import type { Vec3 } from '../../core/pieces.ts';
import { plane } from '../../core/shapes.ts';

const VERTEX = /* glsl */ `
attribute vec4 aTint;
varying vec4 vTint;
varying vec2 vSpot;
void main() {
  vTint = aTint;
  vSpot = 2.0 * uv - 1.0;
#ifdef FLAT
  vec4 eye = modelViewMatrix * instanceMatrix * vec4(position.x, 0.0, -position.y, 1.0);
#else
  vec4 eye = modelViewMatrix * instanceMatrix * vec4(0.0, 0.0, 0.0, 1.0);
  eye.xy += position.xy * vec2(instanceMatrix[0][0], instanceMatrix[1][1]);
#endif
  gl_Position = projectionMatrix * eye;
}
`;

const FRAGMENT = /* glsl */ `
varying vec4 vTint;
varying vec2 vSpot;
void main() {
  float light = max(0.0, 1.0 - length(vSpot));
  gl_FragColor = vec4(vTint.rgb, vTint.a * light * (0.4 + 0.6 * light));
  #include <colorspace_fragment>
}
`;

interface Glimmer {
  readonly mesh: InstancePool['mesh'];
  begin(): void;
  /** A spot at a place, its width and height, colour and strength. */
  spot(p: Vec3, width: number, height: number, colour: number, strength: number): void;
  end(): void;
}

const place = new Matrix4();

/** `flat` spots lie on the floor, others face the camera; smoke covers what is behind it, light adds to it. */
export function createGlimmer({ flat = false, smoke = false } = {}): Glimmer {
  const material = new ShaderMaterial({
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    transparent: true,
    depthWrite: false,
    toneMapped: false,
    side: DoubleSide,
    blending: smoke ? NormalBlending : AdditiveBlending,
    defines: flat ? { FLAT: '' } : {},
  });
  const pool = new InstancePool(borrowGeometry(plane()), material, { capacity: 64, extra: { aTint: 4 } });
  pool.mesh.renderOrder = 2;
  return {
    get mesh() {
      return pool.mesh;
    },
    begin: () => pool.begin(),
    spot([x, y, z], width, height, colour, strength) {
      place.makeScale(width, flat ? 1 : height, flat ? height : 1).setPosition(x, y, z);
      pool.push(place, undefined, [...linearRgb(colour), strength]);
    },
    end: () => pool.end(),
  };
}
