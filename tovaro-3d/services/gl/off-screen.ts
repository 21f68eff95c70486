/** Pictures drawn between those of a scene. */

import { Color, type WebGLRenderer, type WebGLRenderTarget } from 'three';

/** Draws into a target on a transparent ground, and leaves the renderer as it was found. */
export function offScreen<T>(renderer: WebGLRenderer, target: WebGLRenderTarget, draw: () => T): T {
  const before = renderer.getRenderTarget();
  const [face, level] = [renderer.getActiveCubeFace(), renderer.getActiveMipmapLevel()];
  const color = renderer.getClearColor(new Color());
  const alpha = renderer.getClearAlpha();
  const { autoClear } = renderer;
  try {
    renderer.setRenderTarget(target);
    renderer.setClearColor(0x000000, 0);
    renderer.autoClear = true;
    return draw();
  } finally {
    renderer.setRenderTarget(before, face, level);
    renderer.setClearColor(color, alpha);
    renderer.autoClear = autoClear;
  }
}
