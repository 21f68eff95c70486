/** Flags, smoke, flames and lights move in their shaders, by one clock: nothing is left to do for them in a frame. */

import type { Material } from 'three';
import { wrapSeconds } from '../../core/frame.ts';
import { hook, inject } from '../../core/material.ts';
import type { ModelSite } from './site.ts';

const clock = { uTime: { value: 0 } };

/** Sets the server's time in seconds. */
export function setClock(seconds: number): void {
  clock.uTime.value = wrapSeconds(seconds, 10_000);
}

/** Keeps the clock going as long as what is built here stands. */
export function keepMoving({ anim }: ModelSite): void {
  if (!anim.includes(setClock)) anim.push(setClock);
}

/** Lets a material move its corners: `code` changes `transformed` by the seconds `uTime`. */
export function moving<M extends Material>(material: M, key: string, code: string): M {
  return hook(material, key, (shader) => {
    Object.assign(shader.uniforms, clock);
    const head = inject(shader.vertexShader, '#include <common>', 'uniform float uTime;');
    shader.vertexShader = inject(head, '#include <begin_vertex>', `{ ${code} }`);
  });
}
