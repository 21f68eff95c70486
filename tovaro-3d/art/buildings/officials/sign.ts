/** Boards over doors: most bear no words, for what a building sells or does shows around it. */

import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { createBoards, written } from '../../kit/boards.ts';
import { add, box } from '../../kit/prims.ts';
import { GOLD } from './official.ts';

/** A board with a golden field. */
export function sign(p: Pieces, [x, y, z]: Vec3, w: number, colour: number): void {
  box(p, [x, y, z], [w, 0.5, 0.08], colour);
  box(p, [x, y, z + 0.045], [w - 0.12, 0.38, 0.02], GOLD);
}

/** The green cross of those who heal, on a face at depth `z`. */
export function cross(p: Pieces, [x, y, z]: Vec3, length: number, thick: number): void {
  box(p, [x, y, z], [length, thick, 0.02], 0x2a8a5a);
  box(p, [x, y, z], [thick, length, 0.02], 0x2a8a5a);
}

const boards = createBoards(256, true);

export interface Lettering {
  /** The board's height by its width. */
  high?: number;
  /** Colours as CSS texts. */
  ground?: string;
  letters?: string;
  frame?: string;
}

/** A board with words, facing +z, its back at depth `z`. All of a town's are drawn with one picture. */
export function lettered(
  p: Pieces,
  [x, y, z]: Vec3,
  w: number,
  text: string,
  { high = 0.25, ground = '#5a1a10', letters = '#f2d27a', frame = '#e8b840' }: Lettering = {},
): void {
  const height = 256 * high;
  const look = {
    sheet: [256, height],
    background: ground,
    frame,
    lines: [{ text, size: 0.6 * height, color: letters, y: 0.52 * height }],
  } as const;
  const { shape, material } = boards.board(JSON.stringify(look), 1 / high, written(look));
  box(p, [x, y, z], [w, high * w, 0.06], 0x4a2e1a);
  add(p, shape, [x, y, z + 0.035], [w, high * w, 1], { material, tint: 0xffffff });
}
