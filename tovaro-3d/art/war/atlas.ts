/** The common picture of soldiers, mounts and engines: their detail is painted, not modelled. */

import { CanvasTexture, DataTexture, SRGBColorSpace, type Texture } from 'three';
import { shared } from '../../core/dispose.ts';
import { MinStd } from '../../core/random.ts';
import { REGIONS, type Region } from './atlas-cells.ts';
import { SIDE } from './skins/brush.ts';
import { patterns } from './skins/patterns.ts';

const ACROSS = 4;
const SIZE = ACROSS * SIDE;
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

export interface TroopAtlas {
  readonly canvas: HTMLCanvasElement;
  readonly map: Texture;
  /** Made at the first use, as is `orm`: the low tier has no use for them. */
  readonly normal: Texture;
  /** Green is the roughness, blue the metalness. */
  readonly orm: Texture;
}

let atlas: TroopAtlas | undefined;

/** The picture, painted at the first call and kept for the page's run. */
export function troopAtlas(): TroopAtlas {
  atlas ??= painted();
  return atlas;
}

function painted(): TroopAtlas {
  const color = canvas();
  const relief = canvas();
  relief.fillStyle = '#808080';
  relief.fillRect(0, 0, SIZE, SIZE);
  const draws = new MinStd(5);
  for (const [i, region] of REGIONS.entries()) {
    for (const g of [color, relief]) {
      g.save();
      g.translate((i % ACROSS) * SIDE, Math.floor(i / ACROSS) * SIDE);
      g.beginPath();
      g.rect(0, 0, SIDE, SIDE);
      g.clip();
    }
    patterns[region]({ color, relief, random: () => draws.unit() });
    for (const g of [color, relief]) g.restore();
  }
  const map = asTexture(color.canvas);
  map.colorSpace = SRGBColorSpace;
  let normal: Texture | undefined;
  let orm: Texture | undefined;
  return {
    canvas: color.canvas,
    map,
    get normal() {
      normal ??= asTexture(embossed(relief));
      return normal;
    },
    get orm() {
      orm ??= surfaces();
      return orm;
    },
  };
}

function canvas(): CanvasRenderingContext2D {
  const element = document.createElement('canvas');
  element.width = element.height = SIZE;
  return element.getContext('2d', { willReadFrequently: true })!;
}

function asTexture(picture: HTMLCanvasElement): Texture {
  const texture = new CanvasTexture(picture);
  texture.anisotropy = 4;
  return shared(texture);
}

/** The relief turned into directions, in its own canvas. */
function embossed(relief: CanvasRenderingContext2D): HTMLCanvasElement {
  const picture = relief.getImageData(0, 0, SIZE, SIZE);
  const pixels = new Uint32Array(picture.data.buffer);
  const heights = new Uint8Array(pixels.length);
  for (let i = 0; i < pixels.length; i++) heights[i] = pixels[i]!;
  const last = SIZE - 1;
  const k = DEPTH / 255;
  const byte = (value: number) => Math.round(127.5 + value);
  for (let y = 0, at = 0; y < SIZE; y++) {
    const row = y * SIZE;
    const above = ((y - 1) & last) * SIZE;
    const below = ((y + 1) & last) * SIZE;
    for (let x = 0; x < SIZE; x++, at++) {
      const across = heights[row + ((x + 1) & last)]! - heights[row + ((x - 1) & last)]!;
      const down = heights[below + x]! - heights[above + x]!;
      const up = 127.5 / Math.sqrt(k * k * (across * across + down * down) + 1);
      pixels[at] = (255 << 24) | (byte(up) << 16) | (byte(k * down * up) << 8) | byte(-k * across * up);
    }
  }
  relief.putImageData(picture, 0, 0);
  return relief.canvas;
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
