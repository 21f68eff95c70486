/**
 * How soldiers and mounts move without bones: each corner knows its part (`aPart`), each instance its moment
 * (`aPhase`), and the vertex shader does the rest. Every step has a name, so that a variant can replace it.
 */

import type { IUniform, Material } from 'three';
import { derive, hook, inject, type Patch } from '../../../core/material.ts';
import { set } from '../../../core/set.ts';

/**
 * The steps in GLSL. They move `transformed`, which stands on the origin and looks along +z, by the seconds `t` and
 * the phase `ph`. `time` and `bob` are for every corner, the others for their parts.
 */
export interface Motion {
  time: string;
  bob: string;
  weapon: string;
  shield: string;
  trunk: string;
  legs: string;
  ears: string;
  cloth: string;
}

export const idle: Readonly<Motion> = {
  time: 'float t = uTime * uAnim;',
  bob: 'transformed.y += 0.03 * uAnim * abs(sin(5.0 * t + ph));',
  weapon: `float k = max(0.0, sin(4.0 * t + ph));
    transformed += k * vec3(0.0, 0.05, 0.28 * uAttack);`,
  shield: 'transformed.x += 0.04 * sin(3.0 * t + ph);',
  trunk: `float w = clamp(1.4 - transformed.y, 0.0, 1.2);
    transformed.xz += w * vec2(0.25, 0.08) * vec2(sin(2.2 * t + ph), cos(2.2 * t + ph));`,
  legs: `float k = (aPart < 4.5 ? 1.0 : -1.0) * sin(3.0 * t + ph);
    float w = clamp(0.9 - transformed.y, 0.0, 0.9);
    transformed.yz += w * vec2(0.12 * max(0.0, k), 0.18 * k);`,
  ears: 'transformed.x *= 1.0 + 0.12 * sin(4.0 * t + ph);',
  cloth: `transformed.xz += uAnim * vec2(
      0.02 * sin(2.6 * t + ph + 4.0 * transformed.y),
      0.04 * sin(3.4 * t + ph + 6.0 * transformed.y));`,
};

interface MotionUniforms extends Record<string, IUniform<number>> {
  /** Seconds. */
  uTime: IUniform<number>;
  /** 1 moves, 0 stands still. */
  uAnim: IUniform<number>;
  /** How far weapons are thrust. */
  uAttack: IUniform<number>;
}

interface Moved {
  motion?: Motion;
  uniforms?: MotionUniforms;
}

/** What a material moves by; nothing for one that stands still. Variants share the uniforms of their base. */
export function movedBy(material: Material): Moved {
  return material.userData;
}

/** All steps as one piece of a vertex shader. */
export const motionCode = (steps: Motion) => `{
  float ph = aPhase;
  ${steps.time}
  ${steps.bob}
  if (aPart > 6.5) { ${steps.cloth} }
  else if (aPart > 5.5) { ${steps.ears} }
  else if (aPart > 3.5) { ${steps.legs} }
  else if (aPart > 2.5) { ${steps.trunk} }
  else if (aPart > 1.5) { ${steps.shield} }
  else if (aPart > 0.5) { ${steps.weapon} }
}`;

const declared = `attribute float aPart;
attribute float aPhase;
uniform float uTime;
uniform float uAnim;
uniform float uAttack;`;

const patch: Patch = (shader, _, material) => {
  const { motion = idle, uniforms } = movedBy(material);
  Object.assign(shader.uniforms, uniforms);
  const vertex = inject(shader.vertexShader, '#include <common>', declared);
  shader.vertexShader = inject(vertex, '#include <begin_vertex>', motionCode(motion));
};

/** Lets a material move; `key` tells its kind apart. */
export function withMotion<M extends Material>(material: M, key: string, animated: boolean): M {
  const uniforms: MotionUniforms = { uTime: { value: 0 }, uAnim: { value: animated ? 1 : 0 }, uAttack: { value: 1 } };
  set(material.userData, { motion: idle, uniforms });
  return hook(material, key, patch);
}

/** A copy that takes some steps in another way. `key` names them, and what `more` adds to the shader. */
export function withSteps<M extends Material>(base: M, key: string, steps: Partial<Motion>, more?: Patch): M {
  const copy = derive(base, key, more ?? (() => {}));
  const { motion } = movedBy(base);
  if (motion) copy.userData.motion = { ...motion, ...steps };
  return copy;
}
