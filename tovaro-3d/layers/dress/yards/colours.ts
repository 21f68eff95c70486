/** The colours of what stands in yards. */

import { glow } from '../../../art/kit/glow.ts';

export const YARD = {
  brick: 0x9a4a32,
  brickDark: 0x6e3424,
  stone: 0x9a9284,
  iron: 0x4a4a50,
  steel: 0x8a8e94,
  coal: 0x2a2624,
  wood: 0x7a5232,
  woodDark: 0x5a3a22,
  woodLight: 0xa8784a,
  straw: 0xc9a85a,
  clay: 0xb0643a,
  clayDark: 0x8a4a2a,
  water: 0x4a7a9a,
  white: 0xf2ede2,
  gold: 0xd9a83a,
  red: 0xc0392b,
} as const;

export const CLOTH = [0xc0392b, 0xe8b84a, 0x2a6a9a, 0x7a2a6a, 0x2a7a5a, 0xe8732a] as const;

export const EMBERS = glow(0xff8a2a, 1.3);
export const LANTERN = glow(0xe8702a, 0.9);
