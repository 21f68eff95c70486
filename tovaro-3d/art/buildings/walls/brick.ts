/** The brick picture on the wall: greys that darken the colours beneath, one repeat a tile. */

import { DataTexture, LinearFilter, LinearMipmapLinearFilter, RepeatWrapping, SRGBColorSpace } from 'three';
import { MinStd } from '../../../core/random.ts';

const SIDE = 128;
const COURSE = 16;
const BRICK = 32;

/** A point on the one white brick: faces that show their colour alone have all their corners here. */
export const WHITE_U = 48 / SIDE;
export const WHITE_V = 1 - 8 / SIDE;

type Rgb = readonly [number, number, number];

const warm = (grey: number): Rgb => [Math.round(grey), Math.round(0.985 * grey), Math.round(0.97 * grey)];

export function brickTexture(): DataTexture {
  const data = new Uint8Array(SIDE * SIDE * 4);
  const pixels = new Uint32Array(data.buffer);
  const random = new MinStd(7);

  /** Rows are counted from the top; the texture's own run upwards. */
  function fill(x: number, y: number, w: number, h: number, [r, g, b]: Rgb): void {
    const colour = r | (g << 8) | (b << 16) | (255 << 24);
    for (let row = SIDE - y - h; row < SIDE - y; row++)
      pixels.fill(colour, row * SIDE + Math.max(0, x), row * SIDE + Math.min(SIDE, Math.max(0, x + w)));
  }

  fill(0, 0, SIDE, SIDE, [170, 166, 160]);
  for (let row = 0; row < SIDE / COURSE; row++)
    for (let k = -1; k < SIDE / BRICK; k++) {
      const x = k * BRICK + (row % 2) * (BRICK / 2) + 1;
      const y = row * COURSE + 1;
      if (row === 0 && k === 1) {
        fill(x, y, BRICK - 2, COURSE - 2, [255, 255, 255]);
        continue;
      }
      const grey = Math.round(222 + 33 * random.ratio());
      fill(x, y, BRICK - 2, COURSE - 2, warm(grey));
      if (random.ratio() < 0.35) fill(x + Math.round(18 * random.ratio()), y + 1, 10, 11, warm(0.94 * grey));
    }

  const texture = new DataTexture(data, SIDE, SIDE);
  texture.wrapS = texture.wrapT = RepeatWrapping;
  texture.colorSpace = SRGBColorSpace;
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.generateMipmaps = true;
  texture.anisotropy = 2;
  texture.needsUpdate = true;
  return texture;
}
