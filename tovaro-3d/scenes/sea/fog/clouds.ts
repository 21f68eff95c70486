/** The thin clouds over unexplored water. */

import { Mesh, ShaderMaterial } from 'three';
import { plane } from '../../../core/shapes.ts';
import type { SeaContext } from '../context.ts';
import { SEA_HEAD } from '../uniforms.ts';
import { spread } from '../water/plane.ts';

interface Clouds {
  visible: boolean;
  /** After the camera has been placed. */
  place(): void;
}

/** Over the highest hulls, and under most masts. */
const HEIGHT = 3.2;

const VERTEX = /* glsl */ `
varying vec2 vAt;
void main() {
  vec4 at = modelMatrix * vec4(position, 1.0);
  vAt = at.xz;
  gl_Position = projectionMatrix * viewMatrix * at;
}`;

const FRAGMENT = /* glsl */ `
${SEA_HEAD}
varying vec2 vAt;
void main() {
  float f = unexplored(vAt);
  if (f < 0.01) discard;
  float t = uTime * DRIFT;
  float n = 0.5 * sin(0.09 * vAt.x + 0.05 * t) * sin(0.11 * vAt.y - 0.04 * t)
    + 0.25 * sin(0.23 * vAt.x - 0.19 * vAt.y + 0.08 * t);
  vec3 color = mix(vec3(0.8, 0.85, 0.89), vec3(0.58, 0.65, 0.72), 0.5 + 0.5 * n) * mix(1.0, 0.06, uNight);
  color = mix(color, uSky, haze(vAt));
  gl_FragColor = vec4(color, clamp(f * (0.22 + 0.06 * n), 0.0, 0.27));
  #include <colorspace_fragment>
}`;

export function createClouds(ctx: SeaContext): Clouds {
  const material = new ShaderMaterial({
    name: 'clouds',
    defines: { DRIFT: ctx.low ? '0.0' : '1.0' },
    uniforms: ctx.uniforms,
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    transparent: true,
    depthWrite: false,
    toneMapped: false,
  });
  const veil = new Mesh(plane(true), material);
  veil.position.y = HEIGHT;
  veil.frustumCulled = false;
  veil.renderOrder = 5;
  ctx.stage.scene.add(veil);
  return {
    get visible() {
      return veil.visible;
    },
    set visible(on) {
      veil.visible = on;
    },
    place: () => spread(ctx, veil),
  };
}
