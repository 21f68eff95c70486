/**
 * The colours that pets hatch in. A pet keeps the very value it hatched with; those of the earlier palette are
 * never changed into today's.
 */

import { parseColor } from '../../../core/outside.ts';
import type { EggColor } from '../types.ts';

/** Pink, mint, sky, lemon, grape, coral, gold. */
const EGG_COLORS = [0xff4fa0, 0x2ee6a6, 0x3db8ff, 0xffd93b, 0x9b6bff, 0xff7a45, 0xffc233] as const;
const LEGACY_EGG_COLORS = [0xff7bac, 0x45cf86, 0x4fb2ff, 0xffd04a, 0xa57cff, 0xff8a5b, 0xffc23d] as const;
const GOLD = 6;
const SKY = 0x3db8ff;

export const isEggColor = (hex: number): boolean =>
  EGG_COLORS.some((color) => color === hex) || LEGACY_EGG_COLORS.some((color) => color === hex);

/** The colour a stored text is drawn in. */
export function eggColorFor(stored: unknown, fallback: number = SKY): EggColor {
  const hex = parseColor(typeof stored === 'string' ? stored : '', -1);
  if (hex < 0) return { hex: fallback };
  return hex === EGG_COLORS[GOLD] || hex === LEGACY_EGG_COLORS[GOLD] ? { hex, gold: true } : { hex };
}
