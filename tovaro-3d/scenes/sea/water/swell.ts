/** The swell, and a way for what lies flat on the water to ride it: it would go under otherwise. */

import type { Material } from 'three';
import { hook, inject } from '../../../core/material.ts';
import { set } from '../../../core/set.ts';
import type { SeaContext } from '../context.ts';

/** How far the water stands over its mean height. Far off it is calm: the surface has too few corners there. */
export const SWELL = /* glsl */ `
uniform float uTime;
uniform float uWave;
uniform vec3 uCam;
float swell(vec2 p) {
  float near = 1.0 - smoothstep(40.0, 110.0, distance(p, uCam.xz));
  return (0.5 * sin(0.33 * p.x + 1.1 * uTime) + 0.4 * sin(0.27 * p.y - 0.9 * uTime)) * uWave * near;
}
`;

export function onSwell<M extends Material>({ low, uniforms }: SeaContext, material: M): M {
  if (low) return material;
  const { uTime, uWave, uCam } = uniforms;
  return hook(material, 'on swell', (shader) => {
    set(shader.uniforms, { uTime, uWave, uCam });
    const head = inject(shader.vertexShader, '#include <common>', SWELL);
    shader.vertexShader = inject(
      head,
      '#include <project_vertex>',
      `vec4 onWater = vec4(transformed, 1.0);
      #ifdef USE_INSTANCING
      onWater = instanceMatrix * onWater;
      #endif
      mvPosition += viewMatrix * vec4(0.0, swell((modelMatrix * onWater).xz), 0.0, 0.0);
      gl_Position = projectionMatrix * mvPosition;`,
    );
  });
}
