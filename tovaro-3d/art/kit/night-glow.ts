/**
 * The one material of everything that glows after dark: lamp heads, lanterns and lit windows of the whole city, so
 * that a chunk draws them at once.
 *
 * Lamps and windows are dark glass by day and all burn in the same warm light; their vertex colour says how much
 * of it comes through. A part with a strength in its colour's fourth channel keeps its colour by day and shines in
 * it by night.
 */

import { Color, MeshLambertMaterial } from 'three';
import { shared } from '../../core/dispose.ts';
import { copyMaterial, hook, inject } from '../../core/material.ts';
import { type Joins, plainMaterial } from '../../core/pieces.ts';
import { opening } from './opening.ts';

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

/** The fourth channel of lamps and windows among other things: more than any strength, and less than what is plain. */
const LAMP = 0.97;
const lamps = { uGlass: { value: nightGlow.color }, uLamp: { value: new Color() } };

/** What is plain and what glows, drawn as one: most of a town's chunk. */
export const townMaterial = hook(
  shared(new MeshLambertMaterial({ vertexColors: true, name: 'town' })),
  'town',
  (shader) => {
    Object.assign(shader.uniforms, own, lamps);
    const head = 'uniform vec3 uGlass;\nuniform vec3 uLamp;\nuniform float uOwnGlow;';
    let code = inject(shader.fragmentShader, '#include <common>', head);
    code = inject(
      code,
      '#include <color_fragment>',
      `float isLamp = step(0.96, vColor.a) * step(vColor.a, 0.98);
      diffuseColor.rgb = mix(vColor.rgb, uGlass, isLamp);`,
    );
    shader.fragmentShader = inject(
      code,
      '#include <emissivemap_fragment>',
      'totalEmissiveRadiance = vColor.rgb * (isLamp * uLamp + 2.0 * vColor.a * step(vColor.a, 0.96) * uOwnGlow);',
    );
  },
);

/** The same where it has to open before whoever is followed. */
export const openTownMaterial = opening(shared(copyMaterial(townMaterial)));

export const townJoins: Joins = new Map([
  [plainMaterial, { into: townMaterial }],
  [nightGlow, { into: townMaterial, mark: LAMP }],
]);

let applied = -1;

export function setNightGlow(night: number): void {
  if (Math.abs(night - applied) < 0.005) return;
  applied = night;
  nightGlow.emissiveIntensity = 0.04 + 2.3 * night;
  nightGlow.color.setHex(night > 0.5 ? 0x7a6a58 : 0x5a5048);
  lamps.uLamp.value.copy(nightGlow.emissive).multiplyScalar(nightGlow.emissiveIntensity);
  // Any stronger, and red lanterns would look pale.
  own.uOwnGlow.value = 0.45 + 1.1 * night;
}
setNightGlow(0);
