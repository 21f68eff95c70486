/** The battle's soldiers: steady bodies, weapons that strike, and feet that stay where they tread. */

import type { BufferGeometry, Material } from 'three';
import { inject } from '../../../core/material.ts';
import { clamp, wrap } from '../../../core/motion.ts';
import { qualityMaterial, variants } from './looks.ts';
import { idle, withSteps } from './motion.ts';
import { WEAPON_GLSL } from './weapon-swing.ts';

/** Higher hips than this belong to legs that bend; lower ones to feet that move whole. */
const LEG = 0.3;
/** How far a foot reaches ahead and behind: a leg by its length, a small foot as it is. */
const LEG_REACH = 0.41;
const FOOT_REACH = 0.22;

/**
 * Writes the height of the hips into the parts of the legs, as a fraction of an eighth a unit. Gives the way of one
 * cycle: four times the reach, so that a planted foot stands still; 0 for a model without legs.
 */
export function legEncode(geometry: BufferGeometry): number {
  const part = geometry.getAttribute('aPart');
  const position = geometry.getAttribute('position');
  const legs: number[] = [];
  for (let i = 0; i < (part?.count ?? 0); i++) if (part.getX(i) > 3.5 && part.getX(i) < 5.5) legs.push(i);
  let hip = 0;
  let sole = 0;
  for (const i of legs) {
    hip = Math.max(hip, position.getY(i));
    sole = Math.min(sole, position.getY(i));
  }
  if (hip === 0) return 0;
  hip -= sole;
  for (const i of legs) part.setX(i, (part.getX(i) < 4.5 ? 4 : 5) + Math.min(0.45, hip / 8));
  part.needsUpdate = true;
  return 4 * (hip < LEG ? FOOT_REACH : LEG_REACH * hip);
}

/** The gait as `aAtkM` takes it: the phase of the step in radians, and its extent from 0 (standing) to 1. */
export function gaitCode(phase: number, extent: number): number {
  const reach = clamp(Math.round(15 * extent), 0, 15);
  return reach === 0 ? 0 : (Math.round((32 / Math.PI) * wrap(phase, 2 * Math.PI)) % 64) + 65 * reach;
}

const declared = /* glsl */ `attribute float aWpn;
attribute float aAtkM;
${WEAPON_GLSL}`;

/** `aAtkM` holds the strength of the blows, up to 1, and two times the gait: its phase and 65 times its extent. */
const steps = {
  bob: `float gait = floor(0.5 * aAtkM);
  float strength = aAtkM - 2.0 * gait;
  float blow = fract(0.95 * uTime + 0.159 * ph);
  if (gait < 0.5) { ${idle.bob} }`,
  weapon: 'transformed = weaponSwing(transformed, aWpn, strength, blow);',
  shield: `if (aWpn > 2.5) transformed.x += 0.04 * bowDrawn(blow) * strength;
    else transformed += vec3(0.1, 0.18, 0.16) * clamp(1.6 * aHit, 0.0, 1.0);`,
  legs: `float extent = floor(gait / 65.0);
    float group = floor(aPart);
    float hip = 8.0 * (aPart - group);
    float u = fract((gait - 65.0 * extent) / 64.0 + (group > 4.5 ? 0.5 : 0.0));
    float ahead = 1.0 - 4.0 * u;
    float lift = 0.0;
    if (u >= 0.5) {
      float w = 2.0 * u - 1.0;
      ahead = -1.0 + 2.0 * w * w * (3.0 - 2.0 * w);
      lift = sin(3.14159265 * w);
    }
    bool foot = hip < ${LEG};
    float k = extent / 15.0 * (foot ? 1.0 : clamp((hip - transformed.y) / hip, 0.0, 1.0));
    transformed.yz += k * vec2(lift * (foot ? 0.1 : 0.12 * hip), ahead * (foot ? ${FOOT_REACH} : ${LEG_REACH} * hip));`,
};

/** The variant of a troop material that fights and marches, for batches of soldiers. */
export const battleMaterial = variants((base: Material) =>
  withSteps(qualityMaterial(base), 'W2', steps, (shader) => {
    shader.vertexShader = inject(shader.vertexShader, '#include <common>', declared);
  }),
);
