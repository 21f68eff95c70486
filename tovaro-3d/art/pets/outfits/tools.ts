/** What pets hold for each work. */

import { Vector3 } from 'three';
import type { Piece } from './pieces.ts';

const WOOD = 0x7a5236;
const POLE = 0x8a6a3a;
const WHITE = 0xf4f0e6;

/**
 * Something to hold, described around the hand at the origin with +y running up the handle.
 */
interface Tool {
  /** It is made standing upright in the hand; this leans it forwards. */
  lean: number;
  /**
   * Places and turns are those before the lean. What reaches below y 0 sticks out under the grip:
   * the handle of `pick` is 0.84 long around y 0.22, so it runs from -0.2 to 0.64.
   */
  pieces: readonly Piece[];
}

/** Where the line is tied to the rod, from the hand. */
export const ROD_TIP = new Vector3(0, 0.95, 0.75);

/**
 * Taking the pieces as typed rest arguments lets each bare array be checked as a `Piece` tuple,
 * with no cast in the table below.
 */
const tool = (lean: number, ...pieces: Piece[]): Tool => ({ lean, pieces });

/**
 * A lean of 0 would leave a tool upright and about 1.57 lays it level, as with `saw`; `fruit` goes
 * past that and points downwards. The rod has to agree with `ROD_TIP`, which is not computed from
 * it: its top is at 0.5 + 1.42 / 2 = 1.21, and leaning by 0.67 brings that to y 1.21 * cos 0.67 =
 * 0.95 and z 1.21 * sin 0.67 = 0.75. Whoever changes its length or lean must move the tip too, or
 * the line starts in the air.
 */
export const TOOLS = {
  pick: tool(
    1.3,
    ['cylinder', WOOD, [0, 0.22, 0], [0.07, 0.84, 0.07]],
    ['box', 0x9a9aa2, [0, 0.6, 0], [0.09, 0.09, 0.34]],
    ['cone', 0xd8d8e0, [0, 0.57, 0.26], [0.09, 0.24, 0.09], [1.8, 0, 0]],
    ['cone', 0xd8d8e0, [0, 0.57, -0.26], [0.09, 0.24, 0.09], [-1.8, 0, 0]],
  ),
  axe: tool(
    1.3,
    ['cylinder', WOOD, [0, 0.22, 0], [0.07, 0.84, 0.07]],
    ['box', 0x8a8a94, [0, 0.54, 0.12], [0.06, 0.24, 0.26]],
    ['box', 0xe8e8f0, [0, 0.54, 0.27], [0.05, 0.32, 0.06]],
  ),
  // It ends at `ROD_TIP`.
  rod: tool(0.67, ['cylinder', POLE, [0, 0.5, 0], [0.035, 1.42, 0.035]]),
  hoe: tool(
    1.6,
    ['cylinder', POLE, [0, 0.26, 0], [0.06, 0.9, 0.06]],
    ['box', 0x8a8a90, [0, 0.7, 0.1], [0.22, 0.05, 0.24]],
  ),
  hammer: tool(
    1.2,
    ['cylinder', WOOD, [0, 0.14, 0], [0.06, 0.46, 0.06]],
    ['box', 0x5a5a62, [0, 0.38, 0], [0.16, 0.16, 0.3]],
  ),
  saw: tool(1.57, ['box', WOOD, [0, 0, 0], [0.07, 0.12, 0.16]], ['box', 0xc8c8d0, [0, 0.34, 0.01], [0.03, 0.58, 0.15]]),
  spatula: tool(
    0.9,
    ['cylinder', 0x5a3a22, [0, 0.14, 0], [0.05, 0.42, 0.05]],
    ['box', 0xb0b0b8, [0, 0.42, 0], [0.2, 0.2, 0.03]],
  ),
  pan: tool(
    1.2,
    ['cylinder', 0x5a3a22, [0, 0.04, 0.22], [0.05, 0.3, 0.05], [Math.PI / 2, 0, 0]],
    ['cylinder', 0x3a3a40, [0, 0.04, 0.54], [0.44, 0.07, 0.44]],
    ['cylinder', 0xf0b040, [0, 0.08, 0.54], [0.34, 0.04, 0.34]],
  ),
  book: tool(
    1.1,
    ['box', 0x8a2a30, [0.12, 0.16, 0.2], [0.52, 0.4, 0.03]],
    ['box', WHITE, [-0.01, 0.16, 0.17], [0.23, 0.35, 0.04], [0, 0.15, 0]],
    ['box', WHITE, [0.25, 0.16, 0.17], [0.23, 0.35, 0.04], [0, -0.15, 0]],
  ),
  bricks: tool(
    1.5,
    ['box', 0xa8503a, [0, 0.08, 0.1], [0.4, 0.13, 0.26]],
    ['box', 0xc0624a, [0.02, 0.22, 0.1], [0.38, 0.13, 0.25]],
    ['box', 0xa8503a, [-0.02, 0.36, 0.1], [0.38, 0.13, 0.25]],
  ),
  bowl: tool(
    1.4,
    ['cylinder', 0xd85a4a, [0, 0.05, 0.1], [0.2, 0.06, 0.2]],
    ['sphere', 0xf0e8d8, [0, 0.12, 0.1], [0.4, 0.22, 0.4]],
    ['sphere', 0xffffff, [0, 0.2, 0.1], [0.34, 0.18, 0.34]],
  ),
  shuttle: tool(
    1.2,
    ['cylinder', 0xe0563a, [0, 0.05, 0.12], [0.17, 0.26, 0.17], [0, 0, Math.PI / 2]],
    ['cylinder', WOOD, [0, 0.05, 0.12], [0.07, 0.44, 0.07], [0, 0, Math.PI / 2]],
  ),
  cloth: tool(
    1.2,
    ['cylinder', WOOD, [0, 0.06, 0.1], [0.05, 0.56, 0.05], [0, 0, Math.PI / 2]],
    ['box', 0xe0563a, [0, -0.04, 0.1], [0.46, 0.14, 0.03]],
    ['box', 0xf0c850, [0, -0.15, 0.1], [0.46, 0.08, 0.03]],
    ['box', 0x3a8a9a, [0, -0.27, 0.1], [0.46, 0.16, 0.03]],
  ),
  pot: tool(
    1.2,
    ['sphere', 0xb8623a, [0, 0.14, 0.14], [0.36, 0.32, 0.36]],
    ['cylinder', 0xb8623a, [0, 0.3, 0.14], [0.2, 0.1, 0.2]],
    ['cylinder', 0x8a4426, [0, 0.35, 0.14], [0.27, 0.04, 0.27]],
  ),
  herb: tool(
    0.3,
    ['cone', 0x5a8a3a, [0, 0.14, 0.04], [0.14, 0.34, 0.14]],
    ['cone', 0x7ab04a, [0.08, 0.1, 0.04], [0.1, 0.28, 0.1], [0, 0, -0.5]],
    ['cone', 0x7ab04a, [-0.08, 0.1, 0.04], [0.1, 0.28, 0.1], [0, 0, 0.5]],
  ),
  fruit: tool(
    2.4,
    ['sphere', 0xe8502a, [-0.16, 0.16, 0], [0.26, 0.26, 0.26]],
    ['cone', 0x5a8a3a, [-0.11, 0.32, 0], [0.1, 0.16, 0.04], [0, 0, -0.8]],
  ),
  letter: tool(
    0.2,
    ['box', 0xffffff, [0, 0.12, 0.1], [0.36, 0.25, 0.03]],
    ['sphere', 0xd83a3a, [0, 0.12, 0.12], [0.09, 0.09, 0.03]],
  ),
} satisfies Record<string, Tool>;

/**
 * A plain list without a lean, since it is not held in the hand. The white ball is smaller and
 * sits 0.05 higher than the red one, so it shows only as a cap on top.
 */
export const FLOAT: readonly Piece[] = [
  ['sphere', 0xe8402a, [0, 0.02, 0], [0.14, 0.14, 0.14]],
  ['sphere', 0xffffff, [0, 0.07, 0], [0.1, 0.1, 0.1]],
];
