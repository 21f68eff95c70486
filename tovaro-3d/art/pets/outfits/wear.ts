/** What pets wear for each work, around the round belly and without hiding the face. */

import type { Piece } from './pieces.ts';

export const WEAR = {
  lifeRing: [['ring', 0xf06a2a, [0, 0.27, 0], [1.12, 1.08, 0.9], [Math.PI / 2, 0, 0]]],
  apron: [
    ['band', 0x7a4a2a, [0, 0.4, 0], [1.25, 0.05, 1.2]],
    ['sphere', 0x7a4a2a, [0, 0.3, 0.2], [0.84, 0.54, 0.84]],
    ['box', 0x9a6a42, [0, 0.27, 0.59], [0.24, 0.12, 0.05], [0.15, 0, 0]],
  ],
  basket: [
    ['cylinder', 0xb8964e, [0, 0.72, -0.7], [0.46, 0.46, 0.4]],
    ['cylinder', 0x8a6a3a, [0, 0.92, -0.7], [0.5, 0.06, 0.44]],
    ['sphere', 0x6aa84a, [0, 0.94, -0.7], [0.42, 0.2, 0.36]],
  ],
  belt: [
    ['band', 0x6a4a2a, [0, 0.3, 0], [1.16, 0.09, 1.1]],
    ['box', 0xe8c040, [0, 0.3, 0.55], [0.14, 0.12, 0.04]],
  ],
} satisfies Record<string, readonly Piece[]>;
