/**
 * Whoever the camera follows is seen in their street: a building that hides them opens. It turns into a veil, pixel by
 * pixel.
 */

import { type Material, Vector3, Vector4 } from 'three';
import { hook, inject } from '../../core/material.ts';

/** What stands on this ground is open, from 0 to 1. */
export interface Opening {
  x0: number;
  z0: number;
  x1: number;
  z1: number;
  open: number;
}

/** The most that can be open at once. */
const OPENINGS = 6;
/** Eaves reach this far beyond a building's ground, and what stands there closes over as much again. */
const EAVES = 0.6;
/** What lies flat on the ground stays. */
const FLAT = 0.1;
/** The share of pixels that falls away. */
const VEIL = 0.82;
/** This near to the line of sight, in tiles, nothing at all is left, and up to twice as far less than elsewhere. */
const CLEAR = 1.2;

const uniforms = {
  uOpenGround: { value: Array.from({ length: OPENINGS }, () => new Vector4()) },
  uOpen: { value: new Float32Array(OPENINGS) },
  uAnyOpen: { value: 0 },
  /** Who is to be seen. */
  uSeen: { value: new Vector3() },
};

/** Says what is open from now on, the most important first, and who is to be seen behind it. */
export function setOpenings(openings: readonly Opening[], seen: Vector3): void {
  const { uOpenGround, uOpen, uAnyOpen, uSeen } = uniforms;
  uSeen.value.copy(seen);
  for (const [i, ground] of uOpenGround.value.entries()) {
    const { x0, z0, x1, z1, open } = openings[i] ?? { x0: 0, z0: 0, x1: 0, z1: 0, open: 0 };
    ground.set(x0, z0, x1, z1);
    uOpen.value[i] = open;
  }
  uAnyOpen.value = Math.max(...uOpen.value);
}

/** Whether anything is open now. */
export const isOpening = () => uniforms.uAnyOpen.value > 0;

/** How far what stands at a point is open, from 0 to 1: whoever stands up there has nothing under its feet. */
export function openAt(x: number, y: number, z: number): number {
  const { uOpenGround, uOpen, uAnyOpen } = uniforms;
  if (uAnyOpen.value === 0 || y <= FLAT) return 0;
  let most = 0;
  for (let i = 0; i < OPENINGS; i++) {
    const { x: x0, y: z0, z: x1, w: z1 } = uOpenGround.value[i]!;
    if (Math.max(x0 - x, x - x1, z0 - z, z - z1) < EAVES) most = Math.max(most, uOpen.value[i]!);
  }
  return most;
}

/** Whether one sees through what stands at a point: taps go by the rule of the shader. */
export const isOpenAt = ({ x, y, z }: Vector3): boolean => openAt(x, y, z) > 0.5;

const glsl = (value: number) => value.toFixed(3);

/** Lets a material open. Phones draw what may fall away more slowly: use it where something does. */
export function opening<M extends Material>(material: M): M {
  return hook(material, 'opening', (shader) => {
    Object.assign(shader.uniforms, uniforms);
    const vertex = inject(shader.vertexShader, '#include <common>', 'varying vec3 vOpenAt;');
    shader.vertexShader = inject(
      vertex,
      '#include <begin_vertex>',
      `vec4 openAt = vec4(transformed, 1.0);
      #ifdef USE_INSTANCING
        openAt = instanceMatrix * openAt;
      #endif
      vOpenAt = (modelMatrix * openAt).xyz;`,
    );
    const head = `
      varying vec3 vOpenAt;
      uniform vec4 uOpenGround[${OPENINGS}];
      uniform float uOpen[${OPENINGS}];
      uniform float uAnyOpen;
      uniform vec3 uSeen;
      // An even spread of pixels, in the order in which they fall away.
      float scatter() {
        vec2 at = floor(mod(gl_FragCoord.xy, 4.0));
        vec2 fine = mod(at, 2.0);
        vec2 coarse = floor(at / 2.0);
        return (4.0 * mod(2.0 * fine.x + 3.0 * fine.y, 4.0) + mod(2.0 * coarse.x + 3.0 * coarse.y, 4.0) + 0.5) / 16.0;
      }
    `;
    shader.fragmentShader = inject(
      inject(shader.fragmentShader, '#include <common>', head),
      '#include <clipping_planes_fragment>',
      `if (uAnyOpen > 0.0 && vOpenAt.y > ${glsl(FLAT)}) {
        float share = 0.0;
        for (int i = 0; i < ${OPENINGS}; i++) {
          vec2 off = max(uOpenGround[i].xy - vOpenAt.xz, vOpenAt.xz - uOpenGround[i].zw);
          share = max(share, uOpen[i] * (1.0 - smoothstep(${glsl(EAVES)}, ${glsl(2 * EAVES)}, max(off.x, off.y))));
        }
        float aside = length(cross(vOpenAt - uSeen, normalize(cameraPosition - uSeen)));
        float veil = mix(1.0, ${glsl(VEIL)}, smoothstep(${glsl(CLEAR)}, ${glsl(2 * CLEAR)}, aside));
        if (scatter() < veil * share) discard;
      }`,
    );
  });
}
