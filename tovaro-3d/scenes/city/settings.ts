/** The numbers and colours that the whole city scene shares. */

import { lookup } from '../../core/outside.ts';
import type { Quality } from '../../core/quality.ts';

/** Chunk edge in tiles. */
export const CH = 32;

/** The default view: distance in tiles, pitch in radians. */
export const DEF_D = 15;
export const DEF_P = 0.65;
/** Closer than this the camera looks at the pet's face. */
export const NEAR_D = 8;
/** The overview begins half a tile beyond this distance … */
export const OV_ON = 40;
/** … and beyond this one only the plane of the whole city is drawn. */
export const LITE_OFF = 220;
export const FOV = 55;

export interface TierSettings {
  /** Chunks around the camera's that stay built. */
  radius: number;
  overviewMax: number;
  overviewRadius: number;
  /** Cap of the pixel ratio, and the number of pixels a picture may have. */
  ratioCap: number;
  pixelBudget: number;
  /** Side of the sun's shadow map on a real GPU; 0 is none. */
  shadow: number;
}

export const TIERS: Record<Quality, TierSettings> = {
  low: { radius: 1, overviewMax: 70, overviewRadius: 2, ratioCap: 0.75, pixelBudget: 400_000, shadow: 0 },
  medium: { radius: 2, overviewMax: 90, overviewRadius: 3, ratioCap: 1.5, pixelBudget: 700_000, shadow: 1024 },
  high: { radius: 2, overviewMax: 90, overviewRadius: 3, ratioCap: 2, pixelBudget: 2_200_000, shadow: 2048 },
};

/** The ratio of drawn to device-independent pixels for an element of this size. */
export function pixelRatioFor(tier: Quality, width: number, height: number): number {
  const { ratioCap, pixelBudget } = TIERS[tier];
  return Math.max(
    0.35,
    Math.min(ratioCap, devicePixelRatio || 1, Math.sqrt(pixelBudget / Math.max(1, width * height))),
  );
}

/** Colours by tile character, and by name for roofs, trim, walls, timber and sky. */
export interface Palette {
  tile: Readonly<Record<string, number>>;
  roof: number;
  gold: number;
  white: number;
  wood: number;
  sky: number;
}

const thai: Palette = {
  tile: {
    q: 0x8f8574,
    r: 0x4f7f84,
    p: 0x8a6a48,
    k: 0x9e865f,
    g: 0x8a9a5b,
    R: 0xc8b089,
    W: 0x9b4a33,
    G: 0x6e3424,
    O: 0xd6c39a,
    P: 0xb9ab7d,
    f: 0x94ad5e,
    F: 0x4d6a3b,
    M: 0x8b7f6c,
    c: 0xd8c596,
    s: 0x3e6b82,
    w: 0x4e88a3,
    m: 0x6d6357,
    b: 0x8a6845,
  },
  roof: 0xa8432f,
  gold: 0xc99a2e,
  white: 0xebe3d0,
  wood: 0x7a5536,
  sky: 0xbfd6e0,
};

const medieval: Palette = {
  tile: {
    ...thai.tile,
    g: 0x7d8f5a,
    R: 0xb8ad96,
    W: 0x8c8a84,
    G: 0x5c5a55,
    O: 0xcfc6b0,
    P: 0xb3a984,
    f: 0x9aad62,
    F: 0x466340,
    M: 0x857d70,
    c: 0xd4c79e,
    s: 0x3d6478,
    w: 0x4f7f99,
    m: 0x69645c,
    b: 0x7a6248,
  },
  roof: 0x6b4a3a,
  gold: 0x8c7a5a,
  white: 0xd9d4c6,
  wood: 0x6e5438,
  sky: 0xc9d3d8,
};

export function paletteOf(theme: unknown): Palette {
  return lookup({ thai, medieval }, theme, medieval);
}

/** The colour a tile has on the ground and on maps; walls and gates stand on gate-coloured ground. */
export function groundColor(palette: Palette, tile: string): number {
  return lookup(palette.tile, tile === 'W' ? 'G' : tile, palette.tile.g!);
}

const LOW: Record<string, number> = { s: -0.25, w: -0.18, r: -0.18, c: -0.04, p: 0.12 };

/** The height of a tile's ground. */
export function groundHeight(tile: string): number {
  return LOW[tile] ?? 0;
}

/** Official buildings that never hide the pet from the camera. */
export const OPEN_KINDS = new Set([
  'board',
  'market',
  'plaza',
  'gate',
  'stalls',
  'teleport',
  'field',
  'farm',
  'garden',
  'park',
  'square',
  'camp_office',
  'parade_ground',
]);
