/** Plants and small things that gardens share, around a place on the ground. */

import type { Pieces } from '../../../core/pieces.ts';
import { solid } from '../../../core/shapes.ts';
import { glow } from '../../kit/glow.ts';
import { box, cyl } from '../../kit/prims.ts';
import { wire } from '../../kit/shapes.ts';
import { clump } from '../leaves.ts';

interface Tree {
  size: number;
  crown: number;
  /** Its colour, where it bears any. */
  fruit: number | null;
  /** The place and height of fruit `i`, as shares of the size. */
  hang(i: number): readonly [angle: number, height: number];
}

export function fruitTree(p: Pieces, x: number, z: number, { size: s, crown, fruit, hang }: Tree): void {
  p.place(wire(), 0x7a5636, [x, 0.4 * s, z], [0.11 * s, 0.8 * s, 0.11 * s]);
  p.place(clump(false), crown, [x, 0.98 * s, z], [0.8 * s, 0.72 * s, 0.8 * s], 7 * x);
  p.place(clump(false), crown, [x + 0.18 * s, 0.82 * s, z - 0.12 * s], [0.52 * s, 0.46 * s, 0.52 * s], 1 + 5 * z);
  if (fruit === null) return;
  for (let i = 0; i < 4; i++) {
    const [a, y] = hang(i);
    p.place(solid(8), fruit, [x + 0.38 * s * Math.cos(a), y * s, z + 0.38 * s * Math.sin(a)], 0.1);
  }
}

const BLOOMS = [0xe84a6a, 0xf2c030, 0xf0f0f0, 0xb06ad8, 0xff8a3a] as const;

/** A framed bed with one row of flowers. */
export function flowerBed(p: Pieces, x: number, z: number, wide: number, frame: number, seed: number): void {
  box(p, [x, 0.07, z], [wide, 0.12, 0.34], frame);
  box(p, [x, 0.12, z], [wide - 0.06, 0.04, 0.28], 0x5a3a24);
  const n = Math.round(wide / 0.13);
  for (let i = 0; i < n; i++) {
    const px = x - wide / 2 + 0.08 + (i * (wide - 0.16)) / Math.max(1, n - 1);
    p.place(solid(8), 0x5a9a42, [px, 0.18, z], [0.15, 0.14, 0.22], i);
    p.place(solid(8), BLOOMS[(i + Math.floor(5 * seed)) % 5]!, [px, 0.26, z + 0.03 * (i % 2)], 0.1, 2 * i);
  }
}

/** A red lantern on a post, knee-high beside a path. */
export function pathLantern(p: Pieces, x: number, z: number): void {
  cyl(p, [x, 0.28, z], [0.04, 0.56, 0.04], 0x3a2a1a);
  box(p, [x, 0.6, z], [0.14, 0.16, 0.14], glow(0xd84a2a));
}
