/** What pets wear on their heads for each work, around the middle of the brim. */

import type { Vec3 } from '../../../core/pieces.ts';
import type { ResolvedLook } from '../types.ts';
import type { Piece } from './pieces.ts';

/** A work hat goes over the cap or crown of the look. */
export const hatSize = ({ crown, worn }: ResolvedLook): Vec3 =>
  crown !== '' || worn.includes('star_cap') ? [1.2, 1.6, 1.2] : [1, 1, 1];

/**
 * The dome is centred on z 0 but the brim sits 0.05 forward, so the brim reaches out further over
 * the brow than at the back of the head. Each call makes a new list, which the hats for work
 * spread into their own before adding what sets them apart.
 */
const hardHat = (color: number): Piece[] => [
  ['sphere', color, [0, 0.06, 0], [0.8, 0.54, 0.76]],
  ['cylinder', color, [0, 0.02, 0.05], [0.96, 0.05, 0.94]],
];

/**
 * A piece that touches another is placed by hand, so moving or turning one means working out the
 * other again. The bobble of `nightcap` shows how: the cone is 0.6 high around [0.08, 0.32] and
 * leans by 0.3 towards +x, so its tip lies at x 0.08 + 0.3 * sin 0.3 = 0.17 and y 0.32 + 0.3 * cos
 * 0.3 = 0.61, just where the sphere at [0.18, 0.62] covers it. `satisfies` checks every list and
 * still keeps the exact names as keys.
 */
export const HATS = {
  miner: [
    ...hardHat(0xf2c030),
    ['cylinder', 0x3a3a3e, [0, 0.15, 0.4], [0.17, 0.1, 0.17], [Math.PI / 2, 0, 0]],
    ['sphere', 0xfff2b0, [0, 0.15, 0.45], [0.13, 0.13, 0.05]],
  ],
  builder: [...hardHat(0xf08a2a), ['box', 0xf8f0e0, [0, 0.2, 0], [0.1, 0.28, 0.64]]],
  straw: [
    ['cone', 0xd8b870, [0, 0.18, 0], [1.35, 0.42, 1.35]],
    ['cylinder', 0xb8964e, [0, 0.02, 0], [0.7, 0.06, 0.7]],
  ],
  fisher: [
    ['cylinder', 0xd8ccaa, [0, 0.15, 0], [0.7, 0.26, 0.7]],
    ['cylinder', 0xd8ccaa, [0, 0.03, 0], [1.08, 0.04, 1.08]],
    ['cylinder', 0x4a4a4a, [0, 0.08, 0], [0.72, 0.06, 0.72]],
  ],
  bandana: [
    ['sphere', 0xc8302a, [0, -0.05, 0], [1.02, 0.46, 0.98]],
    ['cone', 0xc8302a, [0.09, -0.16, -0.52], [0.14, 0.26, 0.06], [0.3, 0, 0.5]],
    ['cone', 0xc8302a, [-0.09, -0.16, -0.52], [0.14, 0.26, 0.06], [0.3, 0, -0.5]],
  ],
  chef: [
    ['cylinder', 0xffffff, [0, 0.16, 0], [0.62, 0.34, 0.62]],
    ['sphere', 0xffffff, [0, 0.38, 0], [0.8, 0.42, 0.8]],
  ],
  scholar: [
    ['cylinder', 0x1e1e24, [0, 0.08, 0], [0.66, 0.18, 0.66]],
    ['box', 0x1e1e24, [0, 0.19, 0], [0.84, 0.05, 0.84]],
    ['cylinder', 0xd4a640, [0.36, 0.12, 0.36], [0.03, 0.18, 0.03]],
    ['sphere', 0xd4a640, [0.36, 0.02, 0.36], [0.08, 0.1, 0.08]],
  ],
  nightcap: [
    ['cylinder', 0xf4f0ff, [0, 0.03, 0], [0.84, 0.1, 0.82]],
    ['cone', 0x6a7ac8, [0.08, 0.32, -0.02], [0.74, 0.6, 0.72], [0, 0, -0.3]],
    ['sphere', 0xffffff, [0.18, 0.62, -0.02], [0.16, 0.16, 0.16]],
  ],
  postman: [
    ['cylinder', 0x2a4a8a, [0, 0.11, 0], [0.78, 0.22, 0.78]],
    ['cylinder', 0xe8c040, [0, 0.05, 0], [0.8, 0.05, 0.8]],
    ['box', 0x1e2a48, [0, 0.02, 0.42], [0.52, 0.04, 0.24], [0.15, 0, 0]],
  ],
  goggles: [
    ['ring', 0x3a3a3e, [-0.16, -0.06, 0.44], [0.24, 0.24, 0.3], [-0.7, -0.2, 0]],
    ['ring', 0x3a3a3e, [0.16, -0.06, 0.44], [0.24, 0.24, 0.3], [-0.7, 0.2, 0]],
    ['sphere', 0x8ad8e8, [-0.16, -0.06, 0.43], [0.2, 0.2, 0.06], [-0.7, -0.2, 0]],
    ['sphere', 0x8ad8e8, [0.16, -0.06, 0.43], [0.2, 0.2, 0.06], [-0.7, 0.2, 0]],
    ['band', 0x5a3a22, [0, -0.06, 0], [0.98, 0.07, 0.94], [0.06, 0, 0]],
  ],
} satisfies Record<string, readonly Piece[]>;
