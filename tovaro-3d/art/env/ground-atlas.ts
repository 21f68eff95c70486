/** The painted ground of the whole town: one picture of 4 × 4 seamless patterns, a cell per kind of ground. */

import { DataTexture, LinearFilter, LinearMipmapLinearFilter, SRGBColorSpace } from 'three';
import { shared } from '../../core/dispose.ts';
import type { Job } from '../../core/frame.ts';
import { Dab, groundPatterns } from './ground-patterns.ts';
import { FIELD } from './noise-field.ts';

const CELLS = 4;
const SIZE = FIELD * CELLS;
/** Rows painted between two looks at the clock. */
const STEP = 32;

let atlas: DataTexture | undefined;
let painting: Job | undefined;

function* paint(low: boolean): Generator<void, void> {
  const pixels = new Uint8ClampedArray(SIZE * SIZE * 4);
  const dab = new Dab();
  const patterns = groundPatterns();
  for (const [kind, pattern] of patterns.entries()) {
    const left = (kind % CELLS) * FIELD;
    const top = Math.floor(kind / CELLS) * FIELD;
    for (let y = 0; y < FIELD; y++) {
      if (y % STEP === 0) yield;
      let at = ((top + y) * SIZE + left) * 4;
      for (let x = 0; x < FIELD; x++, at += 4) {
        pattern(x, y, dab);
        pixels[at] = dab.r;
        pixels[at + 1] = dab.g;
        pixels[at + 2] = dab.b;
        pixels[at + 3] = 255;
      }
    }
  }
  atlas = asTexture(low ? halved(pixels) : pixels, low ? SIZE / 2 : SIZE);
}

/**
 * Paints one step of the atlas, far below a frame's time, while nobody needs it yet. True once it stands.
 */
export function paintGroundAtlas(low: boolean): boolean {
  painting ??= paint(low);
  if (!atlas) painting.next();
  return atlas !== undefined;
}

/**
 * The atlas, painted to its end at the first request and kept for the page's run, in the size asked for first. Its
 * first row of pixels lies at v = 0.
 */
export function groundAtlas(low: boolean): DataTexture {
  while (!paintGroundAtlas(low));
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
