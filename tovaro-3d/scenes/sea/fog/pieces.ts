/** The squares in which the chart is explored, and the ways in which the host writes down which of them are. */

import { type Also, finite, list, type Unread } from '../../../core/outside.ts';
import type { FogRecord } from '../../../records.ts';

/** Pieces along each side of the chart, and tiles along each side of a piece. */
export const FOG_N = 40;
export const PIECE = 16;
export const FOG_SPAN = FOG_N * PIECE;
export const PIECES = FOG_N * FOG_N;

/** Those for which a test holds. */
const where = (lit: (piece: number) => boolean): number[] =>
  Array.from({ length: PIECES }, (_, piece) => piece).filter(lit);

/** Four pieces a digit, the first in the highest bit. */
const fromHex = (text: string) =>
  where((piece) => {
    const digit = Number.parseInt(text[piece >> 2] ?? '', 16);
    return ((digit >> (3 - (piece & 3))) & 1) === 1;
  });

const fromDigits = (text: string) => where((piece) => text[piece] === '1');

/** Eight pieces a byte, the first in the lowest bit. */
function fromBase64(text: string): number[] {
  let bytes: string;
  try {
    bytes = atob(text);
  } catch {
    return [];
  }
  return where((piece) => ((bytes.charCodeAt(piece >> 3) >> (piece & 7)) & 1) === 1);
}

/** Squares may also come as one text, in several writings. */
export type OutsideFog = Unread<FogRecord & Also<'bits' | 'format' | 'cols' | 'total' | 'chunk'>>;

/** The pieces that a record of the host tells as explored. */
export function litPieces({ bits, lit, cols, total, chunk, format }: OutsideFog): number[] {
  const named = list(lit).map((piece) => finite(piece, -1));
  const known = named.filter((piece) => Number.isInteger(piece) && piece >= 0 && piece < PIECES);
  if (typeof bits !== 'string') return known;
  if (cols || total || chunk || format === 'hex') return [...fromHex(bits), ...known];
  return [...(/^[01]*$/.test(bits) ? fromDigits(bits) : fromBase64(bits)), ...known];
}
