/** What the plain troops and their small copies have in common. */

import { clamp } from '../../../core/motion.ts';

/** By level, 1 to 3. */
export const METAL = [0x9a7a4a, 0xb87a3a, 0xe0b040] as const;
export const CLOTH = [0x8a6a4a, 0x3a5a8a, 0x9a2a1a] as const;
export const COAT = [0x8a5a32, 0x6a4a2a, 0xe8e0d0] as const;

export const BODY = 0xd9b38c;
export const DARK = 0x2a2018;
export const STEEL = 0xc8ccd4;
export const GREY = 0x8a8a92;
export const EAR = 0x7a7a82;
export const RATTAN = 0xc8a060;

export const levelOf = (level: number) => clamp(Math.round(level), 1, 3);
export const ofLevel = <T>(table: readonly [T, T, T], level: number): T => table[level - 1]!;
