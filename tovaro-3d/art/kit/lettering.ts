/** Boards with words in the streets. All of a town's are on one picture, and drawn together. */

import type { Pieces, Vec3 } from '../../core/pieces.ts';
import { createBoards, written } from './boards.ts';
import { add, box, HOUSE } from './prims.ts';

const boards = createBoards(256, true);

interface Lettering {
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
  box(p, [x, y, z], [w, high * w, 0.06], HOUSE.teakDark);
  add(p, shape, [x, y, z + 0.035], [w, high * w, 1], { material, tint: 0xffffff });
}
