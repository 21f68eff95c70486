/** The five crowns, from silver at the bottom of the ladder to black at its top. */

import type { CrownId } from '../types.ts';

export interface CrownStyle {
  /** 3 and up have arches, 4 and up a velvet cap and a full ring of large stones. */
  tier: number;
  band: number;
  trim: number;
  /** In the order in which the stones take them. */
  gems: readonly number[];
  /** The big centre stone. */
  top: number;
  velvet: number;
}

export const CROWNS: Record<CrownId, CrownStyle> = {
  silver: {
    tier: 1,
    band: 0xe6ebf5,
    trim: 0xffffff,
    gems: [0x3d7dff, 0x9fd2ff],
    top: 0x3d7dff,
    velvet: 0x2d4fa8,
  },
  gold: {
    tier: 2,
    band: 0xf2c45a,
    trim: 0xfff0b0,
    gems: [0xff2e55, 0x2f7dff, 0x1fbf64],
    top: 0xff2e55,
    velvet: 0xc8233f,
  },
  purplegold: {
    tier: 3,
    band: 0x7a3fd6,
    trim: 0xf2c45a,
    gems: [0xc780ff, 0xffd86b],
    top: 0xb46bff,
    velvet: 0x5b2aa8,
  },
  diamond: {
    tier: 4,
    band: 0xf4f6fc,
    trim: 0xffffff,
    gems: [0xffffff, 0xe6fbff],
    top: 0xffffff,
    velvet: 0x7a5cff,
  },
  black: {
    tier: 5,
    band: 0x16131c,
    trim: 0xc9a24a,
    gems: [0xff1f3d, 0xff1f3d, 0xffb21f],
    top: 0xff1f3d,
    velvet: 0x3a0d18,
  },
};
