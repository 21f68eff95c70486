/** A small picture of noise that repeats without a seam, for ground shaders. */

import { DataTexture, LinearFilter, LinearMipmapLinearFilter, RepeatWrapping } from 'three';
import { shared } from '../../core/dispose.ts';
import { tileHash } from '../../core/random.ts';
import { FIELD, type Field, noiseField } from './noise-field.ts';

let noise: DataTexture | undefined;

/** Large, medium and fine blotches in red, green and blue, and white noise in alpha. */
export function groundNoise(): DataTexture {
  noise ??= make();
  return noise;
}

function make(): DataTexture {
  const blotches = (cells: number, key: number) => noiseField(cells, (x, y) => tileHash(x, y, key));
  const both = (a: Field, b: Field) => a.map((value, i) => 0.7 * value + 0.3 * b[i]!);
  const channels = [
    both(blotches(8, 1), blotches(16, 2)),
    both(blotches(32, 3), blotches(64, 4)),
    blotches(128, 5),
    Float32Array.from({ length: FIELD * FIELD }, (_, i) => tileHash(i % FIELD, Math.floor(i / FIELD), 6)),
  ];
  const pixels = new Uint8Array(FIELD * FIELD * 4);
  for (const [c, field] of channels.entries())
    for (let i = 0; i < field.length; i++) pixels[i * 4 + c] = Math.round(255 * field[i]!);
  const texture = new DataTexture(pixels, FIELD, FIELD);
  texture.wrapS = texture.wrapT = RepeatWrapping;
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.generateMipmaps = true;
  texture.needsUpdate = true;
  return shared(texture);
}
