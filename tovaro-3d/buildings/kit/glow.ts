/** What shines by itself: lanterns, lamps and the windows of those who are at home. */

import { type Material, MeshLambertMaterial } from 'three';
import { shared } from '../../core/dispose.ts';
import { hook, inject } from '../../core/material.ts';
import { linearRgb } from '../../core/outside.ts';
import type { Tint } from '../../core/triangles.ts';
import { nightGlow } from '../../env/glow.ts';

/** A colour on a material of its own. */
export interface Finish {
  material: Material;
  tint: Tint;
}

/** The brightest strength that fits into a colour's fourth channel. */
const MAX_STRENGTH = 2;

/**
 * One material for all glowing parts, so that a chunk draws them at once: each shines in its own colour, as
 * strongly as the colour's fourth channel says.
 */
const glowMaterial = shared(new MeshLambertMaterial({ vertexColors: true, emissive: 0xffffff, name: 'glow' }));
hook(glowMaterial, 'own glow', (shader) => {
  shader.fragmentShader = inject(
    shader.fragmentShader,
    '#include <emissivemap_fragment>',
    `totalEmissiveRadiance *= vColor.rgb * vColor.a * ${MAX_STRENGTH.toFixed(1)};`,
  );
});
setGlow(0);

/** Lamps burn weakly by day and about six times as strongly at night. */
export function setGlow(night: number): void {
  glowMaterial.emissiveIntensity = 0.45 + 2.2 * night;
}

/** A part that shines in its own colour. */
export function glow(colour: number, strength = 0.8): Finish {
  const [r, g, b] = linearRgb(colour);
  return { material: glowMaterial, tint: [r, g, b, Math.min(1, strength / MAX_STRENGTH)] };
}

const DARK_GLASS = 0x3a3430;
const litGlass: Finish = { material: nightGlow, tint: DARK_GLASS };

/** Window glass: dark by day, and lit at night where somebody is at home. */
export const glass = (lit: boolean): number | Finish => (lit ? litGlass : DARK_GLASS);
