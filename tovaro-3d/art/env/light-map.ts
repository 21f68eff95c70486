/** The lamplight on the ground, painted once into a picture instead of lit by real lights. */

import { DataTexture, LinearFilter, RepeatWrapping, Vector2 } from 'three';
import { wrap } from '../../core/motion.ts';

/** Tiles along a chunk's side. */
export const CHUNK_TILES = 32;

/** One light: its place, reach in tiles, colour (0 to 255 each) and strength (0 to 1). */
export interface LightSource {
  x: number;
  z: number;
  r: number;
  c: readonly [number, number, number];
  a: number;
}

/** The light on one chunk: a square of pixels, red, green, blue and nothing, its first row at the north edge. */
export interface LightMap {
  x0: number;
  z0: number;
  pixels: Uint8ClampedArray;
}

/** How much of a light arrives, by the square of the distance as a share of its reach: looked up, not computed. */
const STEPS = 1024;
const FALLOFF = Float32Array.from({ length: STEPS + 1 }, (_, i) => falloff(Math.sqrt(i / STEPS)));

let sum = new Float32Array(0);

/** A picture of `size` × `size` pixels; null without lights. */
export function paintLightMap(lights: readonly LightSource[], x0: number, z0: number, size: number): LightMap | null {
  if (lights.length === 0) return null;
  if (sum.length !== size * size * 3) sum = new Float32Array(size * size * 3);
  else sum.fill(0);
  const scale = size / CHUNK_TILES;
  for (const { x, z, r, c, a } of lights) {
    const [cx, cy, reach] = [(x - x0) * scale - 0.5, (z - z0) * scale - 0.5, r * scale];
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
  for (let i = 0; i < size * size; i++) for (let c = 0; c < 3; c++) pixels[i * 4 + c] = sum[i * 3 + c]!;
  return { x0, z0, pixels };
}

/** 0.55 at 35 % of the radius, then ever more gently to nothing: light that ends abruptly shows its rim. */
function falloff(distance: number): number {
  if (distance >= 1) return 0;
  return distance < 0.35 ? 1 - (0.45 / 0.35) * distance : 0.55 * ((1 - distance) / 0.65) ** 1.7;
}

/** The picture holds this many chunks a side, and begins anew beyond them: more than are ever drawn around a place. */
const CHUNKS = 8;
export const LIGHT_TILES = CHUNKS * CHUNK_TILES;

/** The light maps of all chunks in one picture, so that all ground is one material. */
export class LightSheet {
  readonly texture: DataTexture;
  /** The picture repeats: it says nothing of chunks whose middle is half its size or more away from here. */
  readonly centre = new Vector2();
  private readonly side: number;
  private readonly pixels: Uint8ClampedArray;
  /** What is painted in each place, row by row. */
  private readonly shown = new Array<LightMap | null>(CHUNKS * CHUNKS).fill(null);

  /** `size` is that of the light maps. */
  constructor(private readonly size: number) {
    this.side = CHUNKS * size;
    this.pixels = new Uint8ClampedArray(this.side * this.side * 4);
    this.texture = new DataTexture(new Uint8Array(this.pixels.buffer), this.side, this.side);
    this.texture.magFilter = this.texture.minFilter = LinearFilter;
    this.texture.wrapS = this.texture.wrapT = RepeatWrapping;
    this.texture.needsUpdate = true;
  }

  /** Shows the light on the ground around a place; what was there before goes out. */
  show(maps: Iterable<LightMap>, x: number, z: number): void {
    this.centre.set(x, z);
    const wanted = new Array<LightMap | null>(CHUNKS * CHUNKS).fill(null);
    for (const map of maps) {
      const [dx, dz] = [map.x0 + CHUNK_TILES / 2 - x, map.z0 + CHUNK_TILES / 2 - z];
      if (Math.max(Math.abs(dx), Math.abs(dz)) < LIGHT_TILES / 2) wanted[placeOf(map)] = map;
    }
    for (const [place, map] of wanted.entries()) if (map !== this.shown[place]) this.paint(place, map);
  }

  private paint(place: number, map: LightMap | null): void {
    this.shown[place] = map;
    const { size, side, pixels, texture } = this;
    const corner = Math.floor(place / CHUNKS) * size * side + (place % CHUNKS) * size;
    for (let row = 0; row < size; row++) {
      const at = (corner + row * side) * 4;
      if (map) pixels.set(map.pixels.subarray(row * size * 4, (row + 1) * size * 4), at);
      else pixels.fill(0, at, at + size * 4);
      texture.addUpdateRange(at, size * 4);
    }
    texture.needsUpdate = true;
  }
}

function placeOf({ x0, z0 }: LightMap): number {
  return wrap(z0 / CHUNK_TILES, CHUNKS) * CHUNKS + wrap(x0 / CHUNK_TILES, CHUNKS);
}
