/** From a finger on the page into a scene. */

import { type Camera, Raycaster, Vector2 } from 'three';

const at = new Vector2();

/** Points `ray` at what a camera shows under a point of the page. */
export function aim(
  canvas: HTMLElement,
  camera: Camera,
  { clientX, clientY }: Pick<PointerEvent, 'clientX' | 'clientY'>,
  ray = new Raycaster(),
): Raycaster {
  const { left, top, width, height } = canvas.getBoundingClientRect();
  at.set((2 * (clientX - left)) / Math.max(1, width) - 1, 1 - (2 * (clientY - top)) / Math.max(1, height));
  camera.updateMatrixWorld();
  ray.setFromCamera(at, camera);
  return ray;
}
