/** What tells one soldier of a batch from another: the legion's colour, a general's fur, good arms, a blow taken. */

import type { BufferGeometry, Material } from 'three';
import { isShared, shared } from '../../../core/dispose.ts';
import { derive, inject, type Patch } from '../../../core/material.ts';
import { linearRgb, lookup } from '../../../core/outside.ts';
import { movedBy } from './motion.ts';

/** Colours that models of a batch wear where each instance has its own. Nothing else may come near them. */
export const SENT_TEAM = 0x01fe03;
export const SENT_FUR = 0xfe03fd;
/** How near to one of them a colour has to be, in linear light. */
const NEAR = 0.002;

/** Whether a corner wears a placeholder. */
export function isPlaceholder(color: BufferGeometry['attributes'][string], i: number, placeholder: number): boolean {
  const [red, green, blue] = linearRgb(placeholder);
  const g = color.getY(i) - green;
  // Nearly all corners are told by their green.
  if (Math.abs(g) >= NEAR) return false;
  return Math.hypot(color.getX(i) - red, g, color.getZ(i) - blue) < NEAR;
}

/** The grade of a unit's best piece and of its weapon; no weapon is null, and one that is not named is as good. */
interface EquipLook {
  quality?: unknown;
  weaponQuality?: unknown;
}

const GRADES = { common: 0, fine: 1, rare: 2, epic: 3 };

/** The code of a unit's equipment for `aQual`. */
export function packQual(look?: EquipLook | null): number {
  const best = lookup(GRADES, look?.quality, 0);
  return best + 4 * (look?.weaponQuality === undefined ? best : lookup(GRADES, look.weaponQuality, 0));
}

/** One variant of each base, for as long as the base lives. */
export function variants<M extends Material>(make: (base: M) => M): (base: M) => M {
  const made = new WeakMap<M, M>();
  return (base) => {
    let variant = made.get(base);
    if (!variant) {
      variant = make(base);
      made.set(base, isShared(base) ? shared(variant) : variant);
    }
    return variant;
  };
}

/** Puts an instance's colour in the place of a placeholder. */
const swap = (placeholder: number, own: string) => {
  const channels = linearRgb(placeholder).map((value) => value.toFixed(6));
  return `if (distance(vColor.rgb, vec3(${channels})) < ${NEAR}) vColor.rgb = ${own};`;
};

const swapped = (vertexShader: string, swaps: string) =>
  inject(
    vertexShader,
    '#include <color_vertex>',
    `#if defined(USE_COLOR) || defined(USE_COLOR_ALPHA)\n${swaps}\n#endif`,
  );

/** The variant whose placeholder cloth takes each instance's `aTeam`. */
export const teamMaterial = variants((base: Material) =>
  derive(base, 'T', (shader) => {
    const declared = inject(shader.vertexShader, '#include <common>', 'attribute vec3 aTeam;');
    shader.vertexShader = swapped(declared, swap(SENT_TEAM, 'aTeam'));
  }),
);

/** `L` is the lit colour. Iron, bronze and gold lie in cells 3, 11 and 2 of the troops' picture. */
const LOOK_GLSL = /* glsl */ `
vec3 equipped(vec3 L, vec3 normal) {
  float code = vLook.x + 0.01;
  float hit = vLook.z;
  if (code > 0.5) {
    float grade = floor(mod(code, 4.0));
    float weaponGrade = floor(code / 4.0);
    bool weapon = vLook.y > 0.5 && vLook.y < 1.5;
    float cell = floor(4.0 * (1.0 - vMapUv.y)) * 4.0 + floor(4.0 * vMapUv.x);
    float metal = weapon || cell == 2.0 || cell == 3.0 || cell == 11.0 ? 1.0 : 0.0;
    float facing = clamp(abs(dot(normal, normalize(vViewPosition))), 0.0, 1.0);
    float rim = pow(1.0 - facing, 2.2);
    float level = weapon ? weaponGrade : grade;
    if (level > 0.5) {
      L *= 1.0 + metal * (level > 2.5 ? 0.4 : 0.42);
      // Mostly the metal's own hue, or polished gold would look like cream.
      vec3 own = L / max(max(L.r, L.g), max(L.b, 0.001));
      L += mix(own, vec3(0.85, 0.92, 1.0), 0.2) * metal * (0.06 + 0.3 * rim);
    }
    if (grade == 2.0) {
      float edge = pow(1.0 - facing, 1.6);
      L = mix(L, vec3(0.2, 0.5, 1.0), 0.55 * edge) + vec3(0.1, 0.3, 0.8) * 0.5 * edge;
    } else if (grade == 3.0) {
      L = mix(L, L * vec3(1.12, 1.0, 0.78), 0.45 * metal);
      L += vec3(1.0, 0.76, 0.22) * rim * (0.6 + 0.4 * metal);
      float glint = max(0.0, sin(1.7 * uTime - 2.2 * vViewPosition.y + 0.8 * vViewPosition.x));
      L += vec3(1.0, 0.9, 0.55) * pow(glint, 14.0) * metal * 0.45;
    }
    if (weapon && weaponGrade > 1.5)
      L += (weaponGrade > 2.5 ? vec3(1.0, 0.78, 0.3) : vec3(0.3, 0.6, 1.0)) * rim * 0.5;
  }
  if (hit > 0.01) {
    vec3 flash = mix(vec3(1.0, 0.14, 0.08), vec3(1.0, 0.98, 0.92), smoothstep(0.62, 0.95, hit));
    L = mix(L, flash, 0.62 * hit);
  }
  return L;
}`;

const quality: Patch = (shader, _, material) => {
  shader.uniforms.uTime ??= { value: 0 };
  const part = movedBy(material).motion ? '' : 'attribute float aPart;\n';
  const declared = `${part}attribute float aQual;
attribute float aHit;
attribute vec3 aTeam;
attribute vec3 aFur;
varying vec3 vLook;`;
  const vertex = inject(shader.vertexShader, '#include <common>', declared);
  shader.vertexShader = inject(
    swapped(vertex, `${swap(SENT_TEAM, 'aTeam')}\nelse ${swap(SENT_FUR, 'aFur')}`),
    '#include <begin_vertex>',
    'vLook = vec3(aQual, aPart, aHit);',
  );
  const fragment = inject(
    shader.fragmentShader,
    '#include <clipping_planes_pars_fragment>',
    `uniform float uTime;\nvarying vec3 vLook;\n${LOOK_GLSL}`,
  );
  shader.fragmentShader = inject(
    fragment,
    '#include <opaque_fragment>',
    'outgoingLight = equipped(outgoingLight, normal);',
    'before',
  );
};

/** The variant that also shows each instance's fur (`aFur`), equipment (`aQual`) and the blow it took (`aHit`). */
export const qualityMaterial = variants((base: Material) => derive(base, 'Q', quality));
