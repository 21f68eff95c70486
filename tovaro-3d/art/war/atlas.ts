/** The common picture of soldiers, mounts and engines: their detail is painted, not modelled. */

import { DataTexture, LinearFilter, LinearMipmapLinearFilter, SRGBColorSpace, type Texture } from 'three';
import { shared } from '../../core/dispose.ts';
import { finish } from '../../core/frame.ts';
import { MinStd } from '../../core/random.ts';
import { REGIONS, type Region } from './atlas-cells.ts';
import { fill, SIDE } from './skins/brush.ts';
import { patterns } from './skins/patterns.ts';

const ACROSS = 4;
const SIZE = ACROSS * SIDE;
/** How many rows are worked on at a time. */
const BAND = 16;
/** How steep the painted relief stands out. */
const DEPTH = 2.2;

/** Roughness and metalness. */
const SURFACE: Readonly<Record<Region, readonly [number, number]>> = {
  fur: [0.9, 0],
  cloth: [0.85, 0],
  gold: [0.3, 0.22],
  metal: [0.3, 0.5],
  wood: [0.75, 0],
  eye: [0.15, 0],
  hide: [0.9, 0],
  capar: [0.7, 0.1],
  ivory: [0.4, 0],
  rope: [0.95, 0],
  leather: [0.6, 0],
  bronze: [0.4, 0.3],
  gem: [0.08, 0.2],
  rattan: [0.8, 0],
  cape: [0.75, 0],
  carve: [0.4, 0.3],
};

interface TroopAtlas {
  /** What `map` shows, for whoever wants to look at it. */
  readonly canvas: HTMLCanvasElement;
  readonly map: Texture;
  /** Made at the first use, as is `orm`: the low tier has no use for them. */
  readonly normal: Texture;
  /** Green is the roughness, blue the metalness. */
  readonly orm: Texture;
}

/** What is made once: in portions, or at once by whoever can't wait. */
function once<T>(make: () => Generator<void, T>) {
  let work: Generator<void, T> | undefined;
  let made: { value: T } | undefined;
  function* job(): Generator<void> {
    while (!made) {
      work ??= make();
      const step = work.next();
      if (step.done) made = { value: step.value };
      else yield;
    }
  }
  const get = (): T => {
    finish(job());
    return made!.value;
  };
  return { job, get };
}

const pictures = once(paint);
const normal = once(function* () {
  return asTexture(yield* embossed(pictures.get().heights));
});
let orm: Texture | undefined;
let canvas: HTMLCanvasElement | undefined;

const atlas: TroopAtlas = {
  get canvas() {
    return (canvas ??= shown(pictures.get().pixels));
  },
  get map() {
    return pictures.get().map;
  },
  get normal() {
    return normal.get();
  },
  get orm() {
    return (orm ??= surfaces());
  },
};

/** The picture, painted when it is first looked at and kept for the page's run. */
export const troopAtlas = (): TroopAtlas => atlas;

/** Paints it in small portions, for those who know that they will need it. */
export function* paintAtlas(low: boolean): Generator<void> {
  yield* pictures.job();
  if (!low) yield* normal.job();
}

/**
 * Each cell is painted on a small canvas and copied from there: a large one takes longer to come into being than a
 * frame can wait. Rows run upwards, as on the GPU.
 */
function* paint() {
  const pixels = new Uint32Array(SIZE * SIZE);
  const heights = new Uint8Array(SIZE * SIZE);
  const color = brush();
  yield;
  const relief = brush();
  yield;
  const draws = new MinStd(5);
  for (const [i, region] of REGIONS.entries()) {
    for (const g of [color, relief]) g.save();
    fill(color, '#ffffff');
    fill(relief, '#808080');
    patterns[region]({ color, relief, random: () => draws.unit() });
    for (const g of [color, relief]) g.restore();
    yield;
    const corner = (SIZE - 1 - Math.floor(i / ACROSS) * SIDE) * SIZE + (i % ACROSS) * SIDE;
    const painted = pixelsOf(color);
    yield;
    for (let y = 0; y < SIDE; y++) {
      pixels.set(painted.subarray(y * SIDE, (y + 1) * SIDE), corner - y * SIZE);
      if (y % BAND === BAND - 1) yield;
    }
    const raised = pixelsOf(relief);
    yield;
    for (let y = 0; y < SIDE; y++) {
      for (let x = 0; x < SIDE; x++) heights[corner - y * SIZE + x] = raised[y * SIDE + x]! & 255;
      if (y % BAND === BAND - 1) yield;
    }
  }
  const map = asTexture(pixels);
  map.colorSpace = SRGBColorSpace;
  return { pixels, heights, map };
}

function brush(): CanvasRenderingContext2D {
  const element = document.createElement('canvas');
  element.width = element.height = SIDE;
  const g = element.getContext('2d', { willReadFrequently: true })!;
  // The first stroke on a canvas takes longer than those that follow.
  fill(g, '#ffffff');
  return g;
}

const pixelsOf = (g: CanvasRenderingContext2D) => new Uint32Array(g.getImageData(0, 0, SIDE, SIDE).data.buffer);

function shown(pixels: Uint32Array<ArrayBuffer>): HTMLCanvasElement {
  const element = document.createElement('canvas');
  element.width = element.height = SIZE;
  const g = element.getContext('2d')!;
  for (let row = 0; row < SIZE; row++)
    g.putImageData(
      new ImageData(new Uint8ClampedArray(pixels.buffer, 4 * row * SIZE, 4 * SIZE), SIZE),
      0,
      SIZE - 1 - row,
    );
  return element;
}

function asTexture(pixels: Uint32Array<ArrayBuffer>): Texture {
  const texture = new DataTexture(new Uint8Array(pixels.buffer), SIZE, SIZE);
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.generateMipmaps = true;
  texture.anisotropy = 4;
  texture.needsUpdate = true;
  return shared(texture);
}

/** The relief turned into directions. */
function* embossed(heights: Uint8Array): Generator<void, Uint32Array<ArrayBuffer>> {
  const pixels = new Uint32Array(SIZE * SIZE);
  const last = SIZE - 1;
  const k = DEPTH / 255;
  const byte = (value: number) => Math.round(127.5 + value);
  yield;
  for (let y = 0; y < SIZE; y++) {
    const row = y * SIZE;
    const above = ((y + 1) & last) * SIZE;
    const below = ((y - 1) & last) * SIZE;
    for (let x = 0; x < SIZE; x++) {
      const across = heights[row + ((x + 1) & last)]! - heights[row + ((x - 1) & last)]!;
      const down = heights[below + x]! - heights[above + x]!;
      const up = 127.5 / Math.sqrt(k * k * (across * across + down * down) + 1);
      pixels[row + x] = (255 << 24) | (byte(up) << 16) | (byte(k * down * up) << 8) | byte(-k * across * up);
    }
    if (y % BAND === BAND - 1) yield;
  }
  return pixels;
}

/** One pixel for each cell, since a cell is of one stuff. Its first row lies at v = 0. */
function surfaces(): Texture {
  const data = new Uint8Array(ACROSS * ACROSS * 4);
  for (const [i, region] of REGIONS.entries()) {
    const [roughness, metalness] = SURFACE[region];
    const row = ACROSS - 1 - Math.floor(i / ACROSS);
    data.set([255, Math.round(255 * roughness), Math.round(255 * metalness), 255], (row * ACROSS + (i % ACROSS)) * 4);
  }
  const texture = new DataTexture(data, ACROSS, ACROSS);
  texture.needsUpdate = true;
  return shared(texture);
}
