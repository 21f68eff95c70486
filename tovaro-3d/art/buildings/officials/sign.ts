/** Boards over doors. They bear no words: what a building sells or does shows around it. */

import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { box } from '../../kit/prims.ts';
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
