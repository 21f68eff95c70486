import type { Pieces } from '../../core/pieces.ts';
import { BOTH } from '../../core/series.ts';
import { box, cyl, HOUSE } from '../kit/prims.ts';

const ALONG_X = [0, 0, Math.PI / 2] as const;
const ALONG_Z = [Math.PI / 2, 0, 0] as const;

/** Bamboo around a building site of this width, from its back to its front, with boards to stand on along the front. */
export function scaffold(p: Pieces, w: number, front: number, back: number, h: number): void {
  const x = w / 2;
  for (const px of [-x, 0, x]) for (const z of [back, front]) cyl(p, [px, h / 2, z], [0.06, h, 0.06], HOUSE.bamboo);
  for (const y of [0.35 * h, 0.7 * h]) {
    for (const z of [back, front]) cyl(p, [0, y, z], [0.05, w, 0.05], HOUSE.bamboo, ALONG_X);
    for (const side of BOTH)
      cyl(p, [x * side, y, (front + back) / 2], [0.05, front - back, 0.05], HOUSE.bamboo, ALONG_Z);
    box(p, [0, y + 0.04, front], [w, 0.04, 0.3], HOUSE.wood);
  }
  // A brace across the left half of the front.
  const [run, rise] = [x, 0.7 * h];
  cyl(p, [-x / 2, 0.35 * h, front], [0.04, Math.hypot(run, rise), 0.04], HOUSE.bamboo, [0, 0, Math.atan2(run, rise)]);
}
