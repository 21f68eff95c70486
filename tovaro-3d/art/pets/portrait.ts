/** A picture of a pet alone, for the host to show in its own pages. */

import {
  Box3,
  DirectionalLight,
  HemisphereLight,
  PerspectiveCamera,
  Scene,
  SRGBColorSpace,
  Vector3,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three';
import { disposeTree } from '../../core/dispose.ts';
import { clamp } from '../../core/motion.ts';
import { offScreen } from '../../services/gl/off-screen.ts';
import { petLight } from './materials.ts';
import { buildLookRig } from './rig.ts';
import type { PetLook } from './types.ts';

const FIELD = 26;

function studio(): Scene {
  const scene = new Scene();
  scene.add(new HemisphereLight(0xffffff, 0xcabcee, 1.2));
  for (const [color, strength, x, y, z] of [
    [0xfff6ee, 1.5, 2, 3, 4],
    [0xcbb8ff, 1.2, -3, 2, -3],
  ] as const) {
    const light = new DirectionalLight(color, strength);
    light.position.set(x, y, z);
    scene.add(light);
  }
  return scene;
}

/** Frames a box from the front. */
function cameraFor(box: Box3): PerspectiveCamera {
  const middle = box.getCenter(new Vector3());
  const size = box.getSize(new Vector3());
  const radius = 0.6 * Math.max(size.x, size.y, size.z);
  const camera = new PerspectiveCamera(FIELD, 1, 0.01, 50);
  const away = radius / Math.tan((FIELD * Math.PI) / 360);
  camera.position.set(middle.x, middle.y + 0.25 * radius, middle.z + away);
  camera.lookAt(middle.x, middle.y + 0.05 * size.y, middle.z);
  return camera;
}

const toLinear = Float32Array.from({ length: 256 }, (_, i) => {
  const v = i / 255;
  return v <= 0.04045 ? v / 12.92 : ((v + 0.055) / 1.055) ** 2.4;
});

function toSrgb(v: number): number {
  return 255 * (v <= 0.0031308 ? 12.92 * v : 1.055 * v ** (1 / 2.4) - 0.055);
}

/**
 * Turns pixels drawn over black into a picture with transparency, in place: where the pet covers a pixel in part
 * its light has been thinned out, and would make a dark rim.
 */
export function thicken(pixels: Uint8ClampedArray): void {
  for (let i = 0; i < pixels.length; i += 4) {
    const alpha = pixels[i + 3]! / 255;
    if (alpha === 0 || alpha === 1) continue;
    for (let c = i; c < i + 3; c++) pixels[c] = toSrgb(Math.min(1, toLinear[pixels[c]!]! / alpha));
  }
}

function toPng(pixels: Uint8ClampedArray<ArrayBuffer>, side: number): string {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = side;
  const paper = canvas.getContext('2d');
  if (!paper) throw new Error('no canvas');
  const picture = new ImageData(side, side);
  // The lowest row comes first.
  for (let y = 0; y < side; y++)
    picture.data.set(pixels.subarray(y * side * 4, (y + 1) * side * 4), (side - 1 - y) * side * 4);
  paper.putImageData(picture, 0, 0);
  return canvas.toDataURL('image/png');
}

/**
 * The pet as a PNG data address with a transparent ground, 64 to 512 pixels wide. Throws when it cannot be
 * drawn; the renderer is left as it was found.
 */
export function renderPortrait(
  renderer: WebGLRenderer,
  look: PetLook | null | undefined,
  colorName: unknown,
  size = 256,
): string {
  const side = clamp(Math.round(size) || 256, 64, 512);
  const scene = studio();
  const { root, skeleton } = buildLookRig(look, colorName, 'high');
  const target = new WebGLRenderTarget(side, side, { samples: 4, colorSpace: SRGBColorSpace });
  // The light here is made for pets, wherever the own one is.
  const indoors = petLight.value.clone();
  petLight.value.set(1, 1);
  try {
    root.rotation.y = 0.45;
    scene.add(root);
    root.updateMatrixWorld(true);
    skeleton.update();
    const camera = cameraFor(new Box3().setFromObject(root, true));
    offScreen(renderer, target, () => renderer.render(scene, camera));
    const bytes = new Uint8Array(side * side * 4);
    renderer.readRenderTargetPixels(target, 0, 0, side, side, bytes);
    if (renderer.getContext().isContextLost()) throw new Error('WebGL context lost');
    const pixels = new Uint8ClampedArray(bytes.buffer);
    thicken(pixels);
    return toPng(pixels, side);
  } finally {
    petLight.value.copy(indoors);
    target.dispose();
    disposeTree(scene);
  }
}
