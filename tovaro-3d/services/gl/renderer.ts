/**
 * The one renderer of a page element. Making one takes a second or two on weak phones and forgets every compiled
 * shader, so it is made once and handed from scene to scene.
 */

import { ACESFilmicToneMapping, type Scene, Texture, WebGLRenderer } from 'three';
import { disposeTree, isShared } from '../../core/dispose.ts';
import { clamp } from '../../core/motion.ts';
import type { Quality } from '../../core/quality.ts';
import { gpuInfo, gpuTier } from '../quality.ts';
import { orderDrawing } from './draw-order.ts';
import { checkInternals } from './internals.ts';
import { rememberUploads } from './lost-context.ts';
import { renderFix } from './render-fixes.ts';
import { dynamicResolution, dynResState, LEAST_FACTOR, sceneOpens } from './resolution.ts';
import { forgetPrograms, safeCompileAsync } from './warm-up.ts';

export { dynResState, stillBuilding } from './resolution.ts';
export { warmPending, warmStep } from './warm-up.ts';

export const EXPOSURE = 0.92;

const renderers = new WeakMap<Element, WebGLRenderer>();

/** Whether the page's processor draws the pictures, as on phone emulators. */
export function softwareGpu(): boolean {
  return gpuTier(gpuInfo()).why.startsWith('software');
}

function setupLook(renderer: WebGLRenderer, software: boolean): void {
  renderer.toneMapping = ACESFilmicToneMapping;
  renderer.toneMappingExposure = EXPOSURE;
  const most = renderer.capabilities.getMaxAnisotropy();
  if (software) Texture.DEFAULT_ANISOTROPY = 2;
  else if (Number.isFinite(most)) Texture.DEFAULT_ANISOTROPY = clamp(most, 1, 8);
}

function createRenderer(): WebGLRenderer | null {
  const software = softwareGpu();
  let renderer: WebGLRenderer;
  try {
    // Phones smooth edges on the chip at hardly any cost; a processor pays for every sample.
    renderer = new WebGLRenderer({ antialias: !software, powerPreference: 'high-performance' });
  } catch {
    return null;
  }
  // Asking for a program's log waits until the driver has finished it.
  renderer.debug.checkShaderErrors = import.meta.env.DEV;
  checkInternals(renderer);
  orderDrawing(renderer);
  setupLook(renderer, software);
  const forgetUploads = rememberUploads(renderer);
  safeCompileAsync(renderer);
  dynamicResolution(renderer);
  renderFix(renderer);
  const canvas = renderer.domElement;
  // Browsers show a broken picture in its place.
  canvas.addEventListener('webglcontextlost', () => {
    canvas.style.visibility = 'hidden';
  });
  // Three has set itself up anew by then: its listener came first.
  canvas.addEventListener('webglcontextrestored', () => {
    canvas.style.visibility = '';
    forgetUploads();
    forgetPrograms();
    renderer.shadowMap.needsUpdate = true;
    for (const listener of [...listeners]) listener(renderer);
  });
  return renderer;
}

/** The element's renderer, made at the first call; null when the device has no 3D. */
export function sharedRenderer(container: Element): WebGLRenderer | null {
  const renderer = renderers.get(container) ?? createRenderer();
  if (!renderer) return null;
  renderers.set(container, renderer);
  if (renderer.domElement.parentNode !== container) container.append(renderer.domElement);
  return renderer;
}

/** The element's renderer if it has one. */
export function peekRenderer(container: Element): WebGLRenderer | null {
  return renderers.get(container) ?? null;
}

/** Whether the element's pictures are at most as fine as `most` of what its tier asks for: as coarse as can be, unless told. */
export function isBlurred(container: Element, most = LEAST_FACTOR): boolean {
  const renderer = renderers.get(container);
  return renderer !== undefined && (dynResState(renderer)?.k ?? 1) <= most;
}

/** Whether edges are smoothed. */
export function rendererAA(renderer: WebGLRenderer): boolean {
  return renderer.getContextAttributes()?.antialias === true;
}

type Restored = (renderer: WebGLRenderer) => void;
const listeners = new Set<Restored>();

/**
 * Tells when a lost GPU context is back. Pictures that exist only on the GPU are empty then and must be drawn
 * again; all else is uploaded by itself. Returns the function that ends the listening.
 */
export function onRestored(listener: Restored): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

interface Entrance {
  /** What a screen reader says of the picture. */
  label: string;
  /** Keeps the picture invisible until `revealScene`, while shaders and models are made ready. */
  hidden?: boolean;
  /** The town's tier: how fast the town draws decides on the resolution of all scenes. */
  town?: Quality;
}

/**
 * Hands the element's renderer to a scene, without what the last scene left on it. Every scene starts with this;
 * null when the device has no 3D.
 */
export function enterScene(container: Element, { label, hidden = false, town }: Entrance): WebGLRenderer | null {
  const renderer = sharedRenderer(container);
  if (!renderer) return null;
  const canvas = renderer.domElement;
  canvas.style.transition = 'none';
  canvas.style.opacity = hidden ? '0' : '1';
  canvas.setAttribute('role', 'img');
  canvas.setAttribute('aria-label', label);
  sceneOpens(renderer, town ?? null);
  renderer.setRenderTarget(null);
  renderer.setScissorTest(false);
  renderer.setClearColor(0x000000, 1);
  renderer.autoClear = true;
  renderer.toneMappingExposure = EXPOSURE;
  renderer.shadowMap.enabled = false;
  renderer.shadowMap.autoUpdate = true;
  return renderer;
}

/** Keeps the last scene's picture from passing for this one's while there is nothing to show. */
export function hideScene({ domElement: { style } }: WebGLRenderer): void {
  style.transition = 'none';
  style.opacity = '0';
}

/** Fades in the picture of a scene that is hidden. */
export function revealScene(renderer: WebGLRenderer, seconds = 0.8): void {
  const { style } = renderer.domElement;
  style.transition = seconds > 0 ? `opacity ${seconds}s ease-out` : 'none';
  style.opacity = '1';
}

/** Removes the notices and covers that stand over the element's picture. */
export function clearExceptCanvas(container: Element): void {
  for (const child of [...container.childNodes]) if (!(child instanceof HTMLCanvasElement)) child.remove();
}

/** Frees what a closed scene put on the GPU. Its compiled programs stay for the next one. */
export function disposeScene(scene: Scene): void {
  disposeTree(scene);
  for (const picture of [scene.environment, scene.background])
    if (picture instanceof Texture && !isShared(picture)) picture.dispose();
}
