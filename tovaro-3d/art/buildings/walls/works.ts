/** The site of one chunk's walls: where its parts are written, and in which colours. */

import { Triangles } from '../../../core/triangles.ts';
import { type Coat, Masonry } from './masonry.ts';

/** What the walls take from the city's palette. */
export interface WallPalette {
  tile: Readonly<Record<string, number>>;
  roof: number;
}

export const STONE = 0xd9caa6;
export const WHITE = 0xf3ecdd;
export const RED = 0x8e2a1e;
export const WOOD = 0x5a2c1a;
export const WINDOW = 0x2a1a12;
export const UPPER_ROOF = 0xc4572e;
export const GOLD = 0xd4a640;
export const BRASS = 0xa8782c;
export const IRON = 0x2e2620;
export const DOOR = 0x6a3a1c;
export const FLAG_RED = 0xc0392b;
export const FLAG_GOLD = 0xe8c25a;
export const WALK_STONE = 0xa39274;

/** Red earth at the wall's foot, and the stone that a wall walk lies on. */
export const PLINTH: Coat = { colour: 0x6a4432, top: 0xbfae8e, brick: true };
export const COPING: Coat = { colour: STONE, top: WALK_STONE };

export interface Works {
  walls: Masonry;
  /** Flags and flames. */
  flutter: Triangles;
  brick: Coat;
  roof: number;
  low: boolean;
}

export function openWorks({ tile, roof }: WallPalette, low: boolean): Works {
  return {
    walls: new Masonry(true),
    flutter: new Triangles({ extra: { aWave: 3, aEmit: 1 } }),
    brick: { colour: tile.W ?? 0x9b4a33, brick: true },
    roof,
    low,
  };
}
