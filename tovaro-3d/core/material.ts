/** Materials with shader hooks that can be stacked, cloned and told apart. */

import type { IUniform, Material, WebGLProgramParametersWithUniforms, WebGLRenderer } from 'three';

type Shader = WebGLProgramParametersWithUniforms;
/** `material` is the one being compiled: the hooked one or a copy with `userData` of its own. */
export type Patch = (shader: Shader, renderer: WebGLRenderer, material: Material) => void;

interface Hooked extends Material {
  uniforms?: Record<string, IUniform>;
}

/** The stack of patches a material was given, as one text; three's own default would be the hook's source. */
const keys = new WeakMap<Material, string>();

/** Anchors that a patch did not find: the shader text of another version of three. */
export const missingAnchors: string[] = [];

/**
 * Adds a patch to a material, after those it already has. `key` must name everything the patch compiles
 * into the shader: materials with equal keys share a program.
 */
export function hook<M extends Material>(material: M, key: string, patch: Patch): M {
  const known = keys.get(material);
  const before = Object.hasOwn(material, 'onBeforeCompile') ? material.onBeforeCompile : undefined;
  const full = `${known ?? (before ? material.customProgramCacheKey() : '')}|${key}`;
  keys.set(material, full);
  material.onBeforeCompile = function (this: Material, shader, renderer) {
    before?.call(this, shader, renderer);
    patch(shader, renderer, this);
  };
  material.customProgramCacheKey = () => full;
  material.needsUpdate = true;
  return material;
}

/**
 * A copy that keeps what three's `clone` drops: the hook, its key, live `userData` and the uniform records.
 * Plain, instanced and skinned meshes each get a copy of their own, or three re-examines the material at
 * every switch between them.
 */
export function copyMaterial<M extends Material>(base: M): M {
  const copy = base.clone() as M & Hooked;
  copy.userData = { ...base.userData };
  delete copy.userData.shared;
  const uniforms = (base as Hooked).uniforms;
  if (uniforms) copy.uniforms = uniforms;
  if (Object.hasOwn(base, 'onBeforeCompile')) {
    const key = keys.get(base) ?? base.customProgramCacheKey();
    keys.set(copy, key);
    copy.onBeforeCompile = base.onBeforeCompile;
    copy.customProgramCacheKey = () => key;
  }
  return copy;
}

/** A copy of `base` with one more patch. */
export function derive<M extends Material>(base: M, key: string, patch: Patch): M {
  return hook(copyMaterial(base), key, patch);
}

/** The shader text with `code` right after (or before) an anchor such as "#include <begin_vertex>". */
export function inject(source: string, anchor: string, code: string, where: 'after' | 'before' = 'after'): string {
  if (!source.includes(anchor)) {
    missingAnchors.push(anchor);
    return source;
  }
  return source.replace(anchor, () => (where === 'after' ? `${anchor}\n${code}\n` : `${code}\n${anchor}`));
}
