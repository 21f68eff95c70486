/**
 * A part of the room that can fade. Beside its solid form stands one that can be seen through, hidden but compiled
 * with the rest of the scene: a material that turns transparent later would stop the picture to be compiled anew.
 */

import { type Group, type Material, Mesh, type Object3D } from 'three';
import { copyMaterial } from '../../../core/material.ts';
import { set } from '../../../core/set.ts';

/** Behind what else is transparent; the depth of all fading parts comes before their colours. */
const DEPTH_ORDER = 8;
const COLOUR_ORDER = 9;

export interface Veil {
  set(opacity: number): void;
}

export function createVeil(part: Group): Veil {
  const solid: Object3D[] = [...part.children];
  const clear: { material: Material; mesh: Mesh }[] = [];
  for (const object of solid) {
    const mesh = object as Mesh;
    if (!mesh.isMesh) continue;
    // Of boards, posts and panels only the nearest surface may show, or each would shine through the others.
    for (const order of [DEPTH_ORDER, COLOUR_ORDER]) {
      const material = copyMaterial(mesh.material as Material);
      set(material, { transparent: true, colorWrite: order === COLOUR_ORDER });
      const twin = new Mesh(mesh.geometry, material);
      twin.renderOrder = order;
      twin.visible = false;
      clear.push({ material, mesh: twin });
      part.add(twin);
    }
  }
  return {
    set(opacity) {
      part.visible = opacity > 0.01;
      const whole = opacity >= 1;
      for (const object of solid) object.visible = whole;
      for (const { material, mesh } of clear) {
        mesh.visible = !whole;
        material.opacity = opacity;
      }
    },
  };
}
