/**
 * The one material of everything that glows after dark: lamp heads, lanterns and lit windows of the whole city, so
 * that a chunk draws them at once.
 *
 * Lamps and windows are dark glass by day and all burn in the same warm light; their vertex colour says how much
 * of it comes through. A part with a strength in its colour's fourth channel keeps its colour by day and shines in
 * it by night.
 */

import { MeshLambertMaterial } from 'three';
import { shared } from '../../core/dispose.ts';
import { hook, inject } from '../../core/material.ts';

export const nightGlow = shared(
  new MeshLambertMaterial({
    color: 0x5a5048,
    emissive: 0xffb45a,
    emissiveIntensity: 0,
    vertexColors: true,
    name: 'nightGlow',
  }),
);

/** How strongly parts of strength 1 shine in their own colours. */
const own = { uOwnGlow: { value: 0 } };

hook(nightGlow, 'own glow', (shader) => {
  Object.assign(shader.uniforms, own);
  let code = inject(shader.fragmentShader, '#include <common>', 'uniform float uOwnGlow;');
  code = inject(code, '#include <color_fragment>', 'diffuseColor.rgb = vColor.a < 0.99 ? vColor.rgb : diffuse;');
  shader.fragmentShader = inject(
    code,
    '#include <emissivemap_fragment>',
    'totalEmissiveRadiance = vColor.rgb * (vColor.a < 0.99 ? vec3(2.0 * vColor.a * uOwnGlow) : emissive);',
  );
});

/** The colour of a part that shines by itself, as linear-light channels, with a strength below 2. */
export const shining = ([r, g, b]: readonly [number, number, number], strength: number) =>
  [r, g, b, Math.min(0.95, strength / 2)] as const;

let applied = -1;

export function setNightGlow(night: number): void {
  if (Math.abs(night - applied) < 0.005) return;
  applied = night;
  nightGlow.emissiveIntensity = 0.04 + 2.3 * night;
  nightGlow.color.setHex(night > 0.5 ? 0x7a6a58 : 0x5a5048);
  // Any stronger, and red lanterns would look pale.
  own.uOwnGlow.value = 0.45 + 1.1 * night;
}
setNightGlow(0);
