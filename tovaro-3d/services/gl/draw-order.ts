/**
 * The order in which a picture is drawn. It is that of three, told in whole numbers: each other answer would be an
 * object to clear away, and sorting asks a thousand times a frame.
 */

import type { WebGLRenderer } from 'three';

type Sort = NonNullable<Parameters<WebGLRenderer['setOpaqueSort']>[0]>;

/** By material, so that it changes seldom, and from the front to the back. */
const opaque: Sort = (a, b) =>
  a.groupOrder - b.groupOrder ||
  a.renderOrder - b.renderOrder ||
  a.material.id - b.material.id ||
  a.materialVariant - b.materialVariant ||
  Math.sign(a.z - b.z) ||
  a.id - b.id;

/** From the back to the front. */
const transparent: Sort = (a, b) =>
  a.groupOrder - b.groupOrder || a.renderOrder - b.renderOrder || Math.sign(b.z - a.z) || a.id - b.id;

export function orderDrawing(renderer: WebGLRenderer): void {
  renderer.setOpaqueSort(opaque);
  renderer.setTransparentSort(transparent);
}
