/** Materials that several steps of the chunk builder share. They outlive the scene, like their programs. */

import { CanvasTexture, MeshBasicMaterial, MeshLambertMaterial, RepeatWrapping, SRGBColorSpace } from 'three';
import type { Paint } from '../../art/kit/glow.ts';
import { glass } from '../../art/kit/place.ts';
import { shared } from '../../core/dispose.ts';
import { patchVegCut } from './veg-cut.ts';

/** Never drawn, but hit by taps. */
export const pickMaterial = shared(new MeshBasicMaterial({ visible: false }));

const OPAQUE_WATER = 0x5a8e98;

export const stillWater = (low: boolean): Paint => (low ? OPAQUE_WATER : glass(0x72b8d0, 0.75));

const PADDY = 0x62b4dc;

let paddy: MeshLambertMaterial | undefined;

/** Short ripples on a white ground. */
function paddyTexture(): CanvasTexture {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = 128;
  const g = canvas.getContext('2d')!;
  g.fillStyle = '#fff';
  g.fillRect(0, 0, 128, 128);
  g.globalAlpha = 0.5;
  g.lineWidth = 1.5;
  for (let i = 0; i < 26; i++) {
    const [x, y] = [(53 * i) % 128, (37 * i) % 128];
    g.strokeStyle = i % 3 ? '#d8f0f4' : '#a8c8d0';
    g.beginPath();
    g.moveTo(x, y);
    g.quadraticCurveTo(x + 10, y - 3, x + 22, y);
    g.stroke();
  }
  const texture = shared(new CanvasTexture(canvas));
  texture.wrapS = texture.wrapT = RepeatWrapping;
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

/** The shallow water of paddies, with the young rice showing through. */
export function paddyWater(low: boolean): Paint {
  if (low) return OPAQUE_WATER;
  paddy ??= shared(
    new MeshLambertMaterial({
      color: PADDY,
      map: paddyTexture(),
      transparent: true,
      opacity: 0.86,
      emissive: 0x2a4a50,
      emissiveIntensity: 0.35,
      depthWrite: false,
    }),
  );
  return { material: paddy, tint: 0xffffff };
}

/** Without a bright sky to mirror, its pale blue would shine in the dark. */
export function dimPaddies(night: number): void {
  paddy?.color.setHex(PADDY).multiplyScalar(1 - 0.75 * night);
}

/** Trees of resource nodes: they vanish in front of the camera like all plants. */
export const treeMaterial = shared(new MeshLambertMaterial({ vertexColors: true }));
patchVegCut(treeMaterial);
