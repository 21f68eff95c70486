/** How the market's own vendors look: a look of the server is a lane and a number that counts from 1. */

import { lookup } from '../../../core/outside.ts';

export type Ears = 'cat' | 'dog' | 'bunny' | 'bear' | 'mouse';
export type Hat = 'cone' | 'cloth' | 'band' | 'flower' | 'cap' | 'smith' | 'none';
type Build = 'big' | 'small' | 'old' | '';

export interface VendorLook {
  fur: number;
  ears: Ears;
  hat: Hat;
  top: number;
  skirt: number;
  /** What it holds. */
  prop: string;
  build: Build;
  apron?: number;
}

type Row = readonly [
  fur: number,
  ears: Ears,
  hat: Hat,
  top: number,
  skirt: number,
  prop: string,
  build?: Build,
  apron?: number,
];

const LOOKS: Readonly<Record<string, readonly Row[]>> = {
  material: [
    [0xc8935a, 'bear', 'cone', 0x6a7a3a, 0x5a4a32, 'logs', 'big'],
    [0xe8c8a0, 'dog', 'band', 0x2a6a9a, 0x3a3a4a, 'stone'],
    [0xdcdcd4, 'bear', 'cone', 0x8a6a4a, 0x4a3a2a, 'bamboo', 'old'],
    [0xf2b8c8, 'cat', 'cloth', 0xc8402a, 0x7a2a5a, 'rope'],
    [0x9a6a3a, 'dog', 'cap', 0x4a6a4a, 0x3a3a3a, 'shovel'],
    [0x5a4a3a, 'bear', 'band', 0xd8a040, 0x3a4a6a, 'ore', 'big'],
    [0xf0e0c8, 'bunny', 'flower', 0xe8a0c0, 0x8a5aa0, 'brick'],
    [0xd8a060, 'mouse', 'none', 0x3a8a6a, 0x5a4a32, 'sack', 'small'],
    [0xe8e4dc, 'cat', 'cloth', 0x6a3a8a, 0x3a2a4a, 'basket', 'old'],
  ],
  food: [
    [0xe4e0d8, 'cat', 'cloth', 0x2a7a6a, 0x5a3a2a, 'steamer', 'old'],
    [0xf2c8a0, 'bunny', 'cloth', 0xe85a3a, 0x3a5a8a, 'ladle', '', 0xf4ece0],
    [0xf0a860, 'cat', 'flower', 0xf0a020, 0x7a3a2a, 'fruit'],
    [0x8a5a3a, 'bear', 'band', 0xf4ece0, 0x3a3a3a, 'skewer', 'big', 0xc8402a],
    [0xffe0a0, 'bunny', 'flower', 0xf2d040, 0x5aa04a, 'mango', 'small'],
    [0xb07a4a, 'dog', 'cap', 0x4a7aa8, 0x3a3a3a, 'noodle', '', 0xf4ece0],
    [0xf8d8e0, 'cat', 'cloth', 0x40a0c0, 0xa04070, 'coconut'],
    [0xd8d4cc, 'mouse', 'cone', 0x7a5a3a, 0x4a3a2a, 'fan', 'old'],
    [0xffd0e0, 'bunny', 'flower', 0xff8ab0, 0xf4ece0, 'tea', 'small'],
  ],
  tool: [
    [0x6a4a32, 'bear', 'smith', 0x5a5a5a, 0x3a3a3a, 'hammer', 'big', 0x7a4a2a],
    [0xc89a6a, 'dog', 'band', 0x7a5a2a, 0x3a3a3a, 'saw', '', 0x8a5a32],
    [0xe8c8a0, 'cat', 'cap', 0x2a5a8a, 0x4a4a4a, 'pick'],
    [0xa87a4a, 'dog', 'cone', 0x8a3a2a, 0x5a4a32, 'halter'],
    [0xd0ccc4, 'bear', 'cloth', 0x6a4a8a, 0x3a3a3a, 'hook', 'old'],
    [0x9a8a7a, 'mouse', 'none', 0x5a6a5a, 0x3a3a3a, 'whetstone'],
    [0xf0b070, 'cat', 'band', 0x3a7a3a, 0x3a3a3a, 'axe'],
    [0x4a3a2a, 'bear', 'cap', 0xa86a2a, 0x3a3a3a, 'rope', 'big'],
  ],
  furniture: [
    [0xb8865a, 'dog', 'band', 0x8a5a32, 0x3a3a3a, 'chisel', '', 0x6a4a2a],
    [0xdcd8d0, 'cat', 'cone', 0x5a8a5a, 0x4a3a2a, 'rattan', 'old'],
    [0xf6d8c0, 'bunny', 'flower', 0x70b0d0, 0x3a5a8a, 'cloth'],
    [0xa86a3a, 'bear', 'cap', 0xc8783a, 0x5a3a2a, 'vase', '', 0x9a6a4a],
    [0xf2b0b8, 'cat', 'cloth', 0xd04a6a, 0x5a2a5a, 'cloth'],
    [0xd8d0c4, 'bear', 'none', 0x6a5a3a, 0x3a3a3a, 'stool', 'old'],
    [0xffe4c8, 'bunny', 'flower', 0xb080d0, 0xf4ece0, 'basket'],
    [0xd8984a, 'mouse', 'band', 0xc8302a, 0xe0b040, 'lantern'],
  ],
  general: [
    [0xc08a50, 'dog', 'cone', 0x3a6a8a, 0x5a4a32, 'pole', 'big'],
    [0xffd8e0, 'bunny', 'flower', 0xf4f0e8, 0xe86a8a, 'garland', 'small'],
    [0xe0dcd4, 'cat', 'cloth', 0x4a8a4a, 0x8a3a5a, 'krathong', 'old'],
    [0x9a7a4a, 'bear', 'cone', 0x6a8a3a, 0x4a3a2a, 'seeds'],
    [0xf8d0b0, 'cat', 'cloth', 0xe0a030, 0x3a5a8a, 'fruit'],
    [0xd4d0c8, 'dog', 'none', 0xe8b84a, 0x8a3a2a, 'incense', 'old'],
    [0xf0b860, 'mouse', 'band', 0x3a9ac8, 0x3a3a3a, 'kite'],
    [0x7a5a3a, 'bear', 'cap', 0xc83a2a, 0xe0b040, 'drum', 'big'],
  ],
};

export function vendorSpec(look: string, lane: string): VendorLook {
  const [, named, number] = /^npc_([a-z]+)_(\d+)$/.exec(look) ?? [];
  const rows = lookup(LOOKS, named, lookup(LOOKS, lane, LOOKS.general!));
  const index = number === undefined ? 0 : Math.max(0, Number(number) - 1) % rows.length;
  const [fur, ears, hat, top, skirt, prop, build = '', apron] = rows[index]!;
  return { fur, ears, hat, top, skirt, prop, build, ...(apron !== undefined && { apron }) };
}
