/** Carts that stand about, and the ox before them. The front is towards +z. */

import type { Pieces } from '../../core/pieces.ts';
import { BOTH, range } from '../../core/series.ts';
import { pyramid } from '../../core/shapes.ts';
import { add, box, cyl, cyl12, sph } from '../kit/prims.ts';

const WOOD = 0x8a6440;
const DARK = 0x5e4028;
const CREAM = 0xd8c8a8;
const MUZZLE = 0x3a2a20;

const ALONG_X = [0, 0, Math.PI / 2] as const;
const ALONG_Z = [Math.PI / 2, 0, 0] as const;

/** How high the load lies. */
export const BED = 0.66;

/** Its bed is `w` wide and `d` deep. Without an ox between them, the shafts rest on the ground. */
export function cart(p: Pieces, w = 0.9, d = 1.3, yoked = false): void {
  const [side, wheel] = [w / 2, w / 2 + 0.07];
  box(p, [0, 0.62, 0], [w, 0.08, d], WOOD);
  const shafts = p.frame([0, 0.62, d / 2 - 0.15], [yoked ? 0 : 0.5, 0, 0]);
  for (const x of BOTH) {
    box(p, [(side - 0.01) * x, 0.74, 0], [0.05, 0.18, d], DARK);
    cyl12(p, [wheel * x, 0.42, 0], [0.84, 0.06, 0.84], DARK, ALONG_X);
    cyl(p, [(wheel + 0.04) * x, 0.42, 0], [0.18, 0.06, 0.18], WOOD, ALONG_X);
    for (const k of range(4))
      box(p, [(wheel + 0.035) * x, 0.42, 0], [0.01, 0.76, 0.05], WOOD, [(k * Math.PI) / 4, 0, 0]);
    cyl(shafts, [0.2 * x, 0, 0.6], [0.05, 1.2, 0.05], DARK, ALONG_Z);
  }
}

/** Under its yoke. */
function ox(p: Pieces): void {
  sph(p, [0, 0.62, 0], [0.55, 0.5, 1], CREAM);
  sph(p, [0, 0.82, 0.15], [0.3, 0.3, 0.3], CREAM);
  sph(p, [0, 0.66, 0.62], [0.3, 0.3, 0.38], CREAM);
  sph(p, [0, 0.6, 0.78], [0.2, 0.16, 0.14], MUZZLE);
  cyl(p, [0, 0.55, -0.5], [0.04, 0.4, 0.04], MUZZLE, [0.15, 0, 0]);
  for (const side of BOTH) {
    add(p, pyramid(), [0.18 * side, 0.86, 0.55], [0.06, 0.24, 0.06], 0xe8e0d0, [0, 0, -0.9 * side]);
    sph(p, [0.13 * side, 0.72, 0.74], [0.05, 0.05, 0.05], 0x1a1210);
    for (const z of [-0.32, 0.32]) cyl(p, [0.18 * side, 0.21, z], [0.1, 0.42, 0.1], CREAM);
  }
  cyl(p, [0, 0.94, 0.36], [0.06, 0.8, 0.06], DARK, ALONG_X);
}

export function oxCart(p: Pieces): void {
  cart(p, 0.9, 1.3, true);
  ox(p.frame([0, 0, 2.15]));
}
