/** The colours of a plot's house: by the words of its style, else by its id, so that it always looks the same. */

import { Color } from 'three';
import { clamp } from '../../../core/motion.ts';
import { text } from '../../../core/outside.ts';
import { textHash } from '../../../core/random.ts';
import type { Plot } from '../../../model/types.ts';
import { DOOR } from '../../buildings/houses/house.ts';
import { HOUSE } from '../../kit/prims.ts';

/** In the order in which they are looked for in a style's words. */
const ROOFS = {
  red: 0xb8442a,
  green: 0x3e7a4e,
  thatch: 0xb8964e,
  orange: 0xc8683a,
  blue: 0x3e5e7a,
  wood: 0x6e5a48,
  teal: 0x2f6a6a,
  brown: 0x7a3a2e,
} as const;

type Roof = keyof typeof ROOFS;

const CHINESE: readonly (readonly [RegExp, Roof])[] = [
  [/[茅草]/, 'thatch'],
  [/绿/, 'green'],
  [/红/, 'red'],
];

/** What a house of each level may have when nobody chose; some more often than others. */
const BY_LEVEL: readonly (readonly Roof[])[] = [
  ['thatch', 'thatch', 'wood', 'red', 'orange'],
  ['red', 'green', 'orange', 'thatch', 'red'],
  ['red', 'green', 'teal', 'orange', 'blue'],
  ['wood', 'teal', 'brown', 'blue'],
];

const TIMBER = [0x8a6440, 0x9a7650, 0x6e5038, 0xd8cbb0, 0xa88a5e] as const;
const UNDER_THATCH = [0x9a7650, 0x8a6440, 0xb09070] as const;
const STONE = [0xc9b48e, 0xd8c8a8, 0xb8a890, 0xdcb8a4, 0xe0d4b0] as const;
const WHITE = [0xefe8d8, 0xf2e2b4, 0xdce6ea, 0xdfead2, 0xf0d8d0] as const;
const DOORS = [0x6a3a22, 0x9b2a1e, 0x3a5a7a, 0x3a6a4a, 0x8a5a2a] as const;

interface HouseStyle {
  name: Roof;
  roof: number;
  /** Walls of timber, of stone, and white ones. */
  wall1: number;
  wall2: number;
  wall3: number;
  door: number;
}

/** What all that a plot chooses by itself depends on. */
export const plotKey = ({ id, x, y }: Plot): string => id || `${x},${y}`;

/** One of 100,000 steps from 0 up to 1. */
export const draw = (key: string, k: number): number => (textHash(key, k) % 100000) / 100000;

const pick = <T>(list: readonly T[], key: string, k: number): T => list[Math.floor(draw(key, k) * list.length)]!;

function named(style: string): Roof | undefined {
  const words = style.toLowerCase();
  return (
    (Object.keys(ROOFS) as Roof[]).find((name) => words.includes(name)) ??
    CHINESE.find(([sign]) => sign.test(words))?.[1]
  );
}

export function styleOf(plot: Plot, level: number): HouseStyle {
  const key = plotKey(plot);
  const name =
    named(text(plot.building?.style) || text(plot.style)) ??
    pick(BY_LEVEL[clamp(Math.round(level) || 1, 1, BY_LEVEL.length) - 1]!, key, 1);
  return {
    name,
    roof: ROOFS[name],
    wall1: pick(name === 'thatch' ? UNDER_THATCH : TIMBER, key, 2),
    wall2: pick(STONE, key, 3),
    wall3: pick(WHITE, key, 4),
    door: pick(DOORS, key, 5),
  };
}

/** The shingles, tiles and slates that the builders of houses use. */
const ROOF_COLOURS = [HOUSE.shingle, HOUSE.tile, 0x5e6472, 0x6a707c] as const;

/** The colours to exchange on a house so that it gets this style. */
export function paintOf({ roof, wall1, wall2, wall3, door }: HouseStyle): ReadonlyMap<number, number> {
  return new Map([
    ...ROOF_COLOURS.map((colour) => [colour, roof] as const),
    [HOUSE.tileDark, new Color(roof).multiplyScalar(0.78).getHex()],
    [0x8a6440, wall1],
    [HOUSE.stone, wall2],
    [HOUSE.white, wall3],
    [DOOR, door],
  ]);
}
