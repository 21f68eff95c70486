/** A stone quarry with all that its people need: scaffold and derrick, sled, cart, and the yard where blocks are dressed. */

import type { Pieces } from '../../../core/pieces.ts';
import { tileHash } from '../../../core/random.ts';
import { BOTH, range } from '../../../core/series.ts';
import { box, cyl, cyl12 } from '../../kit/prims.ts';
import { basket } from '../../props/goods.ts';
import { type Quarry, STEP, YARD_TURN } from './quarries.ts';
import { rockFace } from './quarry-face.ts';
import { digPit } from './quarry-pit.ts';
import {
  ALONG_X,
  ALONG_Z,
  BAMBOO,
  blocks,
  DARK,
  IRON,
  ladder,
  mallet,
  pick,
  ROPE,
  rock,
  rubble,
  STONE,
  stoneCart,
  WOOD,
} from './tools.ts';

const ROLLER = 0x9a7448;
const CHIPS = 0xd8ccb0;

export function* largeQuarry(pieces: Pieces, quarry: Quarry, low: boolean): Generator<void, void> {
  const { x0, y0, x1, y1, level, free, crew } = quarry;
  const [width, depth, middle] = [x1 - x0, y1 - y0, (x0 + x1) / 2];
  const seed = 7 * x0 + y0;
  const south = Math.min(y1 - 1, y0 + 3);
  const floor = (x: number, z: number) => -STEP * level(Math.floor(x), Math.floor(z));

  digPit(pieces, quarry, low);
  yield;
  rockFace(pieces, quarry, low);
  yield;
  const foot = floor(middle + 0.22 * width, y0 + 0.5);
  scaffold(pieces.frame([middle + 0.22 * width, foot, y0]), 2.2 - foot);
  derrick(pieces.frame([x1 - 3, 0, south + 0.1], Math.PI));
  const { sled: drag } = crew;
  sled(pieces.frame([drag.x, drag.y, drag.z], drag.yaw));
  const [px, pz] = free(x1 - 1.6, y1 - 1.6);
  blocks(pieces, px, pz, [3, 2, 2]);
  const [dx, dz] = free(middle + 0.05 * width, y1 - 1.3);
  dressingYard(pieces.frame([dx, 0, dz], YARD_TURN), seed, low);
  yield;
  const [cx, cz] = free(x0 + 1.2, y1 - 1);
  stoneCart(pieces, cx, cz, 0.2 - Math.PI / 2);
  for (const [i, [x, z]] of (
    [
      [x0 + 1.5, y0 + 2],
      [middle + 1.2, y0 + 1.8],
      [x1 - 1, y0 + 4.2],
      [middle - 2.5, y1 - 2.4],
    ] as const
  ).entries()) {
    const [tx, tz] = free(x, z);
    const spot = pieces.frame([tx, floor(tx, tz), tz]);
    if (i % 2) basket(spot, [0, 0, 0], 0xb8a888);
    else pick(spot, 0, 0, i);
    rubble(spot, 0.5, 0.3, low ? 2 : 5, seed + 13 * i);
  }
  for (const i of range(low ? 3 : 6)) {
    const [a, b, c] = [7, 8, 9].map((k) => tileHash(seed, i, k)) as [number, number, number];
    const [x, z] = free(x0 + 1 + a * (width - 2), y0 + 1.5 + b * (depth - 3));
    // Along the pit's rim stands a railing.
    const dug = (dx: number, dz: number) => floor(x + dx, z + dz) < 0;
    if (BOTH.some((u) => BOTH.some((v) => dug(0.7 * u, 0.6 * v) !== dug(0, 0)))) continue;
    const colour = [0x9a8e78, 0xa89c84, 0x8a806c][i % 3]!;
    rock(pieces, [x, floor(x, z) + 0.2, z], [0.6 + 0.5 * c, 0.45, 0.55], colour, i);
  }
}

/** Against the face, `top` high. */
export function scaffold(p: Pieces, top: number): void {
  for (const x of BOTH) for (const z of [0.2, 0.85]) cyl(p, [0.6 * x, top / 2, z], [0.06, top, 0.06], BAMBOO);
  for (let y = 0.95; y < top; y += 0.95) {
    box(p, [0, y, 0.52], [1.4, 0.05, 0.7], WOOD);
    cyl(p, [0, y + 0.35, 0.88], [0.035, 1.3, 0.035], BAMBOO, ALONG_X);
  }
  ladder(p, [-0.95, 0, 0.75], top - 0.2, 0.22);
}

/** An A-frame with a block on its rope, and the winch behind it. */
export function derrick(p: Pieces): void {
  for (const side of BOTH) {
    cyl(p, [0.58 * side, 1.38, 0], [0.1, 2.9, 0.1], WOOD, [0, 0, 0.22 * side]);
    cyl(p, [0.4 * side, 1.22, -0.5], [0.07, 2.7, 0.07], DARK, [0.4, 0, 0.1 * side]);
  }
  box(p, [0, 2.75, 0], [0.5, 0.12, 0.14], DARK);
  box(p, [0, 2.72, 0.22], [0.08, 0.08, 0.5], DARK);
  cyl12(p, [0, 2.6, 0.35], [0.26, 0.06, 0.26], DARK, ALONG_X);
  cyl(p, [0, 1.6, 0.35], [0.02, 2.1, 0.02], ROPE);
  box(p, [0, 0.35, 0.35], [0.7, 0.4, 0.5], STONE);
  for (const side of BOTH) box(p, [0.2 * side, 0.355, 0.35], [0.04, 0.43, 0.53], ROPE);
  const winch = p.frame([0, 0, -1.3]);
  for (const side of BOTH) box(winch, [0.45 * side, 0.35, 0], [0.08, 0.7, 0.4], WOOD);
  cyl(winch, [0, 0.55, 0], [0.24, 0.9, 0.24], ROLLER, ALONG_X);
  for (const k of [0, 1]) box(winch, [0.54, 0.55, 0], [0.04, 0.6, 0.05], DARK, [(k * Math.PI) / 2 + 0.4, 0, 0]);
  // From the drum to the pulley.
  cyl(winch, [0, 1.6, 0.78], [0.02, 2.6, 0.02], ROPE, [0.64, 0, 0]);
}

/** A rough block on its way, resting on rollers. */
function sled(p: Pieces): void {
  for (const side of BOTH) {
    box(p, [0.4 * side, 0.28, 0], [0.12, 0.1, 1.6], WOOD);
    cyl(p, [0.2 * side, 0.3, 1.1], [0.025, 0.75, 0.025], ROPE, [Math.PI / 2, 0, 0.55 * side]);
  }
  for (const z of BOTH) {
    box(p, [0, 0.37, 0.55 * z], [1, 0.08, 0.1], DARK);
    cyl(p, [0, 0.11, 0.6 * z], [0.22, 1.2, 0.22], ROLLER, ALONG_X);
  }
  cyl(p, [0, 0.11, 0], [0.22, 1.2, 0.22], ROLLER, ALONG_X);
  box(p, [0, 0.7, 0], [0.8, 0.6, 1.1], 0xbcae90);
}

export function dressingYard(p: Pieces, seed: number, low: boolean): void {
  box(p, [0, 0.01, 0], [2.4, 0.02, 1.6], CHIPS);
  for (const side of BOTH) cyl(p, [0.35 * side, 0.11, 0], [0.2, 1.1, 0.2], ROLLER, ALONG_Z);
  box(p, [0, 0.46, 0], [0.9, 0.5, 0.7], 0xc0b294);
  box(p, [0.15, 0.77, 0], [0.55, 0.12, 0.6], 0xd0c4a8);
  box(p, [-0.3, 0.712, 0], [0.02, 0.006, 0.7], 0x6a5c48);
  mallet(p, [0.6, 0.02, 0.55], 0.8);
  box(p, [0.85, 0.04, 0.3], [0.04, 0.04, 0.26], IRON, 0.4);
  basket(p, [-1, 0, 0.5], CHIPS);
  rubble(p, 0.2, -0.6, low ? 3 : 8, seed + 5);
}

/** A single face in the rock, where there is no room or need for more. */
export function smallQuarry(pieces: Pieces, x: number, y: number, low: boolean): void {
  const h = tileHash(x, y, 11);
  const p = pieces.frame([x + 0.5, 0, y - 0.9], 0.5 * (h - 0.5), 1.5);
  box(p, [0, 0.4, -0.3], [2.2, 0.8, 0.9], 0xb4a486);
  box(p, [0, 1.1, -0.9], [1.7, 0.7, 0.8], 0xaa9a7c);
  for (const [w, ys, z] of [
    [2.2, [0.27, 0.55], 0.151],
    [1.7, [0.97, 1.25], -0.499],
  ] as const)
    for (const at of ys) box(p, [0, at, z], [w, 0.02, 0.012], 0x7a6c56);
  rock(p, [0.2, 1.6, -1.4], [1.4, 0.6, 0.9], 0x8f8574, 6 * h);
  rubble(p, 0.4, 0.8, low ? 2 : 5, 3 * x + y);
  const cut = pieces.frame([x + 1.7, 0, y + 1], 3 * h, 1.2);
  blocks(cut, 0, 0, [2, h < 0.5 ? 2 : 1, 2]);
  if (low) return;
  for (const i of range(7)) box(p, [0.3 * i - 0.9, 0.72, 0.15], [0.06, 0.1, 0.012], 0x3e342a);
  basket(p, [-1, 0, 0.9], 0xb8a888);
  pick(p, -0.6, 1.2, 0.5);
  if (h < 0.4) smallSled(pieces.frame([x - 0.9, 0, y + 1.4], 4 * h));
  else if (h > 0.7) smallDerrick(pieces.frame([x + 0.7, 0, y + 0.1], 0.3));
}

function smallSled(p: Pieces): void {
  for (const side of BOTH) box(p, [0.32 * side, 0.26, 0], [0.1, 0.08, 1.3], WOOD);
  for (const z of [-0.45, 0, 0.45]) cyl(p, [0, 0.11, z], [0.2, 1, 0.2], ROLLER, ALONG_X);
  box(p, [0, 0.55, 0], [0.7, 0.5, 0.9], 0xbcae90);
}

function smallDerrick(p: Pieces): void {
  for (const side of BOTH) cyl(p, [0.45 * side, 1.1, 0], [0.08, 2.3, 0.08], WOOD, [0, 0, 0.22 * side]);
  box(p, [0, 2.15, 0], [0.4, 0.1, 0.12], DARK);
  cyl(p, [0, 1.5, 0], [0.02, 1.2, 0.02], ROPE);
  box(p, [0, 0.75, 0], [0.5, 0.32, 0.4], STONE);
}

/** A growing pile: four blocks to a layer, the lowest first, around its middle. */
export function pileOf(p: Pieces, from: number, to: number): void {
  for (let i = from; i < to; i++) {
    const [layer, j] = [i >> 2, i % 4];
    const at = [0.46 * ((j % 2) - 0.5), 0.14 + 0.285 * layer, 0.34 * ((j >> 1) - 0.5)] as const;
    box(p, at, [0.44, 0.28, 0.32], 0xc8baa0, layer % 2 ? 0.04 : -0.03);
  }
}
