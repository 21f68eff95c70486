/**
 * Keeps compiled shader programs for the page's life. Three deletes a program with the last material that uses
 * it, and the next scene would compile it again: half a second of one frame on weak phones.
 */

import type { Material, Object3D, ShaderMaterial, WebGLRenderer } from 'three';
import { isCompiled, type Program, programsOf } from './internals.ts';

const pinned = new WeakSet<Program>();

/** An unchanged list is read again after this many looks, in case a program took another's place. */
const LOOKS = 30;

/** Returns the function to call after a render or a compile, with what was drawn. */
export function programKeeper(renderer: WebGLRenderer): (root: Object3D) => void {
  let list: readonly Program[] = [];
  let length = 0;
  let last: Program | undefined;
  let skipped = 0;
  const keepers = new Map<string, ShaderMaterial>();

  /**
   * Three tells custom shaders apart by a number that a text loses with its last material; the next material
   * of the same text would not find the program. So the first material of each text never lets go of it.
   */
  const keepTexts = (root: Object3D) => {
    root.traverse((object) => {
      for (const material of materialsOf(object)) {
        if (!isShaderMaterial(material) || !isCompiled(renderer, material)) continue;
        const text = material.vertexShader + material.fragmentShader;
        if (keepers.has(text)) continue;
        keepers.set(text, material);
        material.dispose = () => {};
      }
    });
  };

  return (root) => {
    const now = programsOf(renderer);
    if (now !== list) {
      // The context was lost and restored: what was kept is gone.
      for (const material of keepers.values()) delete (material as Partial<ShaderMaterial>).dispose;
      keepers.clear();
      list = now;
      length = 0;
    }
    if (now.length === length && now.at(-1) === last && ++skipped % LOOKS !== 0) return;
    length = now.length;
    last = now.at(-1);
    let custom = false;
    for (const program of now) {
      if (pinned.has(program)) continue;
      pinned.add(program);
      program.usedTimes++;
      custom ||= program.type.endsWith('ShaderMaterial');
    }
    if (custom) keepTexts(root);
  };
}

function isShaderMaterial(material: Material): material is ShaderMaterial {
  return (material as Partial<ShaderMaterial>).isShaderMaterial === true;
}

/** The materials an object is drawn with: none, one or a list. */
function materialsOf(object: Object3D): readonly Material[] {
  const { material } = object as Object3D & { material?: Material | Material[] };
  if (!material) return NO_MATERIALS;
  return Array.isArray(material) ? material : [material];
}

const NO_MATERIALS: readonly Material[] = [];
