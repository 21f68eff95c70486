/** The painted ground of the whole town: one picture of 4 × 4 seamless patterns, a cell per kind of ground. */

import { DataTexture, LinearFilter, LinearMipmapLinearFilter, SRGBColorSpace } from 'three';
import { shared } from '../core/dispose.ts';
import type { Job } from '../core/frame.ts';
import { Dab, groundPatterns } from './ground-patterns.ts';
import { FIELD } from './noise-field.ts';

const CELLS = 4;
const SIZE = FIELD * CELLS;
/** Rows painted between two looks at the clock. */
const STEP = 32;

let atlas: DataTexture | undefined;

/**
 * Paints the atlas in steps far below a frame, for a queue that works while the entry card still covers the
 * picture. Does nothing when the atlas stands already.
 */
export function* paintGroundAtlas(low: boolean): Generator<void, void> {
  if (atlas) return;
  const pixels = new Uint8ClampedArray(SIZE * SIZE * 4);
  const dab = new Dab();
  const patterns = groundPatterns();
  for (const [kind, paint] of patterns.entries()) {
    const left = (kind % CELLS) * FIELD;
    const top = Math.floor(kind / CELLS) * FIELD;
    for (let y = 0; y < FIELD; y++) {
      if (y % STEP === 0) yield;
      let at = ((top + y) * SIZE + left) * 4;
      for (let x = 0; x < FIELD; x++, at += 4) {
        paint(x, y, dab);
        pixels[at] = dab.r;
        pixels[at + 1] = dab.g;
        pixels[at + 2] = dab.b;
        pixels[at + 3] = 255;
      }
    }
  }
  // Someone who could not wait may have painted it in the meantime.
  atlas ??= asTexture(low ? halved(pixels) : pixels, low ? SIZE / 2 : SIZE);
}

/**
 * The atlas, painted at the first request and kept for the page's run, in the size asked for first. Its
 * first row of pixels lies at v = 0.
 */
export function groundAtlas(low: boolean): DataTexture {
  const job: Job = paintGroundAtlas(low);
  while (!job.next().done);
  return atlas!;
}

function asTexture(pixels: Uint8ClampedArray<ArrayBuffer>, size: number): DataTexture {
  const texture = new DataTexture(new Uint8Array(pixels.buffer), size, size);
  texture.colorSpace = SRGBColorSpace;
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.generateMipmaps = true;
  // Several samples per pixel are more than phones can pay for all of the ground.
  texture.anisotropy = 1;
  texture.needsUpdate = true;
  return shared(texture);
}

/** Half the size: each pixel is the mean of four. */
function halved(pixels: Uint8ClampedArray): Uint8ClampedArray<ArrayBuffer> {
  const half = SIZE / 2;
  const out = new Uint8ClampedArray(half * half * 4);
  for (let y = 0; y < half; y++)
    for (let x = 0; x < half; x++)
      for (let c = 0; c < 4; c++) {
        const at = (y * 2 * SIZE + x * 2) * 4 + c;
        out[(y * half + x) * 4 + c] =
          (pixels[at]! + pixels[at + 4]! + pixels[at + SIZE * 4]! + pixels[at + SIZE * 4 + 4]!) / 4;
      }
  return out;
}
