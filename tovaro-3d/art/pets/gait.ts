/**
 * Walking on the GPU. A walker is one geometry whose corners know which part they belong to (`aRig`), and each
 * instance tells how far it has come (`aGait`). The step follows the distance, never the time: that is what
 * keeps a foot on its spot while the body passes over it.
 */

import { DynamicDrawUsage, InstancedBufferAttribute, type InstancedMesh, type Material } from 'three';
import { derive, inject } from '../../core/material.ts';

/** What a corner belongs to. Legs 1 and 4 step together, 2 and 3 half a cycle later; two feet are 1 and 2. */
export const PART = { body: 0, legFL: 1, legFR: 2, legHL: 3, legHR: 4, head: 5, tail: 6, wheel: 7 } as const;

/** A part and the point it turns about. */
export interface Joint {
  part: number;
  x?: number;
  y: number;
  z: number;
}

/** How far a planted foot reaches ahead of the hip, and behind it, per leg length. */
const REACH = 0.41;

/** Way per cycle and leg length: the stance lasts half the cycle and covers the reach twice. */
export const STRIDE_K = 4 * REACH;

interface GaitOptions {
  /** Legs and wheels only. */
  low?: boolean;
  /** Seconds, advanced by whoever draws; keep them below 10000. They drive only what a standing animal does. */
  time: { value: number };
  /** The radius of the wheels drawn with this material. */
  wheelR?: number;
}

/** Needs `aRig`, `aGait`, `uGaitT`, `uGaitR`; GAIT_LOW leaves out head, tail and bobbing. */
export const gaitCode = /* glsl */ `
vec3 gaitTurn(vec3 p, vec2 pivot, float angle) {
  vec2 d = p.yz - pivot;
  float c = cos(angle);
  float s = sin(angle);
  return vec3(p.x, pivot + vec2(c * d.x - s * d.y, s * d.x + c * d.y));
}

vec3 gaitMove(vec3 p) {
  float part = floor(aRig.x + 0.5);
  vec2 pivot = aRig.yz;
  float phase = aGait.x;
  float walk = aGait.y;
  if (part >= 7.0) return gaitTurn(p, pivot, aGait.z / uGaitR);
  if (part >= 1.0 && part <= 4.0) {
    float u = fract(phase / 6.28318530718 + (part == 2.0 || part == 3.0 ? 0.5 : 0.0));
    float ahead = 1.0 - 4.0 * u;
    float lift = 0.0;
    if (u >= 0.5) {
      float w = 2.0 * u - 1.0;
      ahead = -1.0 + 2.0 * w * w * (3.0 - 2.0 * w);
      lift = sin(3.14159265359 * w);
    }
    float leg = max(pivot.x, 0.01);
    p = gaitTurn(p, pivot, -asin(${REACH} * ahead) * walk);
    p.y += lift * 0.12 * leg * walk * clamp((pivot.x - p.y) / leg, 0.0, 1.0);
    return p;
  }
#ifndef GAIT_LOW
  float rest = 1.0 - walk;
  if (part == 5.0) {
    float graze = sin(0.6 * uGaitT + 7.0 * aGait.w) > 0.85 ? 0.35 * rest : 0.0;
    return gaitTurn(p, pivot, 0.07 * walk * sin(2.0 * phase) + graze);
  }
  if (part == 6.0) {
    float swish = sin(2.2 * uGaitT + 5.0 * aGait.w) * (0.25 + 0.3 * rest);
    float z = p.z - pivot.y;
    return vec3(cos(swish) * p.x - sin(swish) * z, p.y, pivot.y + sin(swish) * p.x + cos(swish) * z);
  }
  p.y += abs(sin(phase)) * 0.035 * walk;
#endif
  return p;
}
`;

/** A copy of `base` that walks. All walkers of a base share one program; time and wheels are uniforms. */
export function gaitMaterial<M extends Material>(base: M, options: GaitOptions): M {
  const { low = false, time, wheelR = 0.45 } = options;
  const declared = `attribute vec4 aRig;
attribute vec4 aGait;
uniform float uGaitT;
uniform float uGaitR;
${low ? '#define GAIT_LOW' : ''}
${gaitCode}`;
  return derive(base, low ? 'gait L' : 'gait H', (shader) => {
    shader.uniforms.uGaitT = time;
    shader.uniforms.uGaitR = { value: wheelR };
    shader.vertexShader = inject(shader.vertexShader, '#include <common>', declared);
    shader.vertexShader = inject(
      shader.vertexShader,
      '#include <begin_vertex>',
      'transformed = gaitMove( transformed );',
    );
  });
}

/** Gives an instanced mesh its `aGait`. It sits on the geometry, so each mesh needs a geometry object of its own. */
export function addGaitAttr(mesh: InstancedMesh): InstancedBufferAttribute {
  const attribute = new InstancedBufferAttribute(new Float32Array(mesh.instanceMatrix.count * 4), 4);
  attribute.setUsage(DynamicDrawUsage);
  mesh.geometry.setAttribute('aGait', attribute);
  return attribute;
}

/**
 * Writes the four numbers of one instance: `distance` is the way walked, divided by the scale it is drawn at, `stride`
 * that of its geometry. The phase is kept small, since shaders count in 32 bits.
 */
export function writeGait(
  out: { [at: number]: number },
  at: number,
  distance: number,
  walking: number,
  stride: number,
  seed = 0,
): void {
  const cycles = distance / stride + seed / (2 * Math.PI);
  out[at] = (cycles - Math.floor(cycles)) * 2 * Math.PI;
  out[at + 1] = walking;
  out[at + 2] = distance;
  out[at + 3] = seed;
}
