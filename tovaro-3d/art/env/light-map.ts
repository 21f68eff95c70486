/** The lamplight on a chunk's ground, painted once into a small picture instead of lit by real lights. */

import { DataTexture, LinearFilter } from 'three';

/** Tiles along a light map's side, also for a chunk that the map's edge cuts short. */
export const CHUNK_TILES = 32;

export type LightMap = DataTexture;

/** One light: its place, reach in tiles, colour (0 to 255 each) and strength (0 to 1). */
export interface LightSource {
  x: number;
  z: number;
  r: number;
  c: readonly [number, number, number];
  a: number;
}

/** How much of a light arrives, by the square of the distance as a share of its reach: looked up, not computed. */
const STEPS = 1024;
const FALLOFF = Float32Array.from({ length: STEPS + 1 }, (_, i) => falloff(Math.sqrt(i / STEPS)));

let sum = new Float32Array(0);

/**
 * A picture of `size` × `size` pixels whose first row is the chunk's north edge; null without lights. The
 * outermost pixels' centres lie on the chunk's edges, so that neighbours meet in equal light.
 */
export function paintLightMap(lights: readonly LightSource[], x0: number, z0: number, size: number): LightMap | null {
  if (lights.length === 0) return null;
  if (sum.length !== size * size * 3) sum = new Float32Array(size * size * 3);
  else sum.fill(0);
  const scale = (size - 1) / CHUNK_TILES;
  for (const { x, z, r, c, a } of lights) {
    const [cx, cy, reach] = [(x - x0) * scale, (z - z0) * scale, r * scale];
    const nearer = STEPS / (reach * reach);
    const right = Math.min(size - 1, cx + reach);
    const bottom = Math.min(size - 1, cy + reach);
    for (let py = Math.max(0, Math.ceil(cy - reach)); py <= bottom; py++)
      for (let px = Math.max(0, Math.ceil(cx - reach)); px <= right; px++) {
        const step = Math.round(((px - cx) * (px - cx) + (py - cy) * (py - cy)) * nearer);
        if (step >= STEPS) continue;
        const strength = a * FALLOFF[step]!;
        const at = (py * size + px) * 3;
        sum[at]! += c[0] * strength;
        sum[at + 1]! += c[1] * strength;
        sum[at + 2]! += c[2] * strength;
      }
  }
  const pixels = new Uint8ClampedArray(size * size * 4);
  for (let i = 0; i < size * size; i++) {
    pixels[i * 4] = sum[i * 3]!;
    pixels[i * 4 + 1] = sum[i * 3 + 1]!;
    pixels[i * 4 + 2] = sum[i * 3 + 2]!;
    pixels[i * 4 + 3] = 255;
  }
  const map = new DataTexture(new Uint8Array(pixels.buffer), size, size);
  map.magFilter = map.minFilter = LinearFilter;
  map.needsUpdate = true;
  return map;
}

/** 0.55 at 35 % of the radius, then ever more gently to nothing: light that ends abruptly shows its rim. */
function falloff(distance: number): number {
  if (distance >= 1) return 0;
  return distance < 0.35 ? 1 - (0.45 / 0.35) * distance : 0.55 * ((1 - distance) / 0.65) ** 1.7;
}
