/*
 * Draws far soldiers with a real renderer and measures the pixels that come back. Both tests share
 * one renderer and one small target, so each picture is read before the next is drawn. The first
 * test looks at the renderer's state and at the picture that teams share; the second compares an
 * archer's pixels before and after his scene is disposed of and the context is lost.
 */
import { Color, type Mesh, PerspectiveCamera, Scene, type WebGLRenderer, WebGLRenderTarget } from 'three';
import { afterAll, expect, test } from 'vitest';
import { disposeScene, enterScene } from '../../../services/gl/renderer.ts';
import { troop2Impostor } from './troop-models.ts';

const container = document.createElement('div');
document.body.append(container);
const renderer = enterScene(container, { label: 'test' })!;
renderer.setSize(64, 64);
afterAll(() => {
  renderer.forceContextLoss();
  container.remove();
});

/** The mean colour of what the camera sees of a soldier, and how much of the picture he fills. */
function seen(soldier: Mesh, from: readonly [number, number, number] = [0, 3, 3]): { mean: Color; share: number } {
  const scene = new Scene().add(soldier);
  const camera = new PerspectiveCamera(36, 1, 0.1, 100);
  camera.position.set(...from);
  camera.lookAt(0, 0.4, 0);
  // Transparent black, so that pixels the soldier does not cover keep alpha 0 and stay out of the
  // mean.
  renderer.setClearColor(0x000000, 0);
  renderer.setRenderTarget(target);
  renderer.render(scene, camera);
  const pixels = new Uint8Array(64 * 64 * 4);
  renderer.readRenderTargetPixels(target, 0, 0, 64, 64, pixels);
  renderer.setRenderTarget(null);
  const mean = new Color(0);
  let share = 0;
  for (let i = 0; i < pixels.length; i += 4) {
    if (pixels[i + 3] === 0) continue;
    share += 1 / (64 * 64);
    mean.add(new Color(pixels[i]! / 255, pixels[i + 1]! / 255, pixels[i + 2]! / 255));
  }
  // `share * 64 * 64` is the number of covered pixels again. The 1 keeps an empty picture from
  // dividing by zero: its mean is black.
  return { mean: mean.multiplyScalar(1 / Math.max(1, share * 64 * 64)), share };
}
const target = new WebGLRenderTarget(64, 64);

test('far soldiers are drawn once for all teams, and leave the renderer as it was', () => {
  // The target, clear colour, alpha and `autoClear` all differ from the defaults, so a renderer
  // that was merely reset would fail here.
  const own = new WebGLRenderTarget(8, 8);
  renderer.setRenderTarget(own);
  renderer.setClearColor(0x123456, 0.5);
  renderer.autoClear = false;
  const red = troop2Impostor(renderer, 'infantry', 1, 0xe02010);
  expect(renderer.getRenderTarget()).toBe(own);
  expect(renderer.getClearColor(new Color()).getHex()).toBe(0x123456);
  expect(renderer.getClearAlpha()).toBe(0.5);
  expect(renderer.autoClear).toBe(false);
  // `seen` relies on the clear before each render: without it the blue soldier would be drawn over
  // the red one.
  renderer.autoClear = true;
  const blue = troop2Impostor(renderer, 'infantry', 1, 0x1030e0);
  expect(blue.material).toBe(red.material);
  const [a, b] = [seen(red), seen(blue)];
  expect(a.share).toBeGreaterThan(0.05);
  expect(a.share).toBe(b.share);
  expect(a.mean.r).toBeGreaterThan(b.mean.r + 0.02);
  expect(b.mean.b).toBeGreaterThan(a.mean.b + 0.02);
});

test('they outlive their scene and a lost context', async () => {
  const first = troop2Impostor(renderer, 'archer', 2, 0x2a8a3a);
  const before = seen(first);
  expect(before.share).toBeGreaterThan(0.05);
  disposeScene(new Scene().add(first));
  const second = troop2Impostor(renderer, 'archer', 2, 0x2a8a3a);
  expect(seen(second)).toEqual(before);
  await lost(renderer);
  expect(seen(second)).toEqual(before);
});

async function lost({ domElement, forceContextLoss, forceContextRestore }: WebGLRenderer): Promise<void> {
  const heard = (event: string) =>
    new Promise((resolve) => domElement.addEventListener(event, resolve, { once: true }));
  // Both listeners are in place before the loss is forced, so neither event can pass unheard.
  const [gone, back] = [heard('webglcontextlost'), heard('webglcontextrestored')];
  forceContextLoss();
  await gone;
  // The browser gives nothing back while the event is still being handled.
  setTimeout(forceContextRestore);
  await back;
}
