/** What grows and grazes on the farms. */

import type { Pieces } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { ring, sphere } from '../../../core/shapes.ts';
import { box, cyl, sph, cone as spike } from '../../kit/prims.ts';
import { blade } from '../leaves.ts';
import { stirred } from '../stirring.ts';

/** The higher, the more it bends. */
const bending = (amount: number) => (_: number, y: number) => [amount * Math.max(0, y), 0] as const;

export const rice = () =>
  stirred(
    'rice',
    (p) => {
      for (const i of range(5)) {
        // Five steps of 1.26 radians make a full turn, so the blades stand evenly around the
        // clump.
        const a = 1.26 * i;
        // Tilts a blade outwards, the way it already stands from the middle: at a = 0 it leans
        // towards +x.
        const lean = [0.22 * Math.sin(a), 0, -0.22 * Math.cos(a)] as const;
        const at = [0.06 * Math.cos(a), 0, 0.06 * Math.sin(a)] as const;
        p.place(blade(), i % 2 ? 0x7ab84a : 0x8ccf5a, at, [0.09, 0.46 + 0.05 * (i % 3), 0.09], lean);
      }
    },
    bending(0.12),
  );

export const pineapple = () =>
  stirred(
    'pineapple',
    (p) => {
      for (const i of range(7)) {
        const a = 0.9 * i;
        const lean = [0.9 * Math.sin(a), 0, -0.9 * Math.cos(a)] as const;
        // All seven leaves start from one point and lean by 0.9 radians, which opens a flat
        // rosette below the fruit.
        p.place(blade(), i % 2 ? 0x4f8a3a : 0x6a9a44, [0, 0.02, 0], [0.1, 0.42, 0.1], lean);
      }
      p.place(sphere(6, 4), 0xd8a03a, [0, 0.28, 0], [0.16, 0.24, 0.16]);
      for (const i of range(3))
        p.place(blade(), 0x5a8a3a, [0, 0.37, 0], [0.06, 0.17, 0.06], [0.3 * Math.sin(2 * i), 0, 0.3 * Math.cos(2 * i)]);
    },
    bending(0.05),
  );

export const scarecrow = () =>
  stirred(
    'scarecrow',
    (p) => {
      const [wood, straw] = [0x6a4a30, 0xd8b860];
      cyl(p, [0, 0.8, 0], [0.06, 1.6, 0.06], wood);
      cyl(p, [0, 1.25, 0], [0.05, 1, 0.05], wood, [0, 0, Math.PI / 2]);
      box(p, [0, 1.15, 0], [0.4, 0.45, 0.16], 0x9a4a3a);
      sph(p, [0, 1.55, 0], [0.24, 0.26, 0.24], 0xd8c08a);
      spike(p, [0, 1.75, 0], [0.6, 0.22, 0.6], straw);
      // The cones lie with their tips towards the body, so the straw spreads at the ends of the
      // arms.
      for (const side of BOTH) spike(p, [0.55 * side, 1.22, 0], [0.1, 0.18, 0.1], straw, [0, 0, (side * Math.PI) / 2]);
    },
    bending(0.04),
  );

const HIDE = 0x6a625e;

/**
 * The origin is the neck, so that the caller can set the head on the body with one frame.
 */
function buffaloHead(p: Pieces): void {
  sph(p, [0.28, 0, 0], [0.55, 0.42, 0.42], HIDE);
  sph(p, [0.5, -0.08, 0], [0.26, 0.24, 0.3], 0x8a807a);
  for (const side of BOTH) {
    const horn = p.frame([0.15, 0.16, 0.16 * side], [side * 0.9, side * -0.5, 0]);
    horn.place(ring(0.09, 6, 4, Math.PI), 0xd8d0b8, [0, 0, 0.1 * side], 0.46, [0, 0, -0.4]);
    sph(p, [0.42, 0.1, 0.17 * side], [0.06, 0.06, 0.06], 0x14100e);
  }
}

/** Looks towards +x. Its head goes down to graze, and its tail swings. */
export const buffalo = () =>
  stirred(
    'buffalo',
    (p) => {
      sph(p, [0, 0.75, 0], [1.5, 0.85, 0.8], HIDE);
      for (const x of BOTH) for (const z of BOTH) cyl(p, [0.48 * x, 0.3, 0.24 * z], [0.18, 0.6, 0.18], 0x544c48);
      buffaloHead(p.frame([0.66, 0.92, 0]));
      cyl(p, [-0.76, 0.7, 0], [0.05, 0.5, 0.05], 0x544c48);
    },
    (x, y) => {
      // Starts from 0 at x = 0.7, so the neck does not tear from the body. A point at x = 1.2
      // moves by -0.375, and the muzzle farther still.
      if (x > 0.7) return [0, -0.75 * (x - 0.7)];
      // Only the tail's lower part swings: 0.15 at its end at height 0.45, and 0.015 just below
      // 0.9, so its root seems fixed.
      return [x < -0.7 && y < 0.9 ? 0.3 * (0.95 - y) : 0, 0];
    },
  );
