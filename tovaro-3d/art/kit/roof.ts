/** The gable roofs of the town: plain shingles, or tiles with upturned eaves and curled finials. */

import { clamp } from '../../core/motion.ts';
import type { Pieces, Vec3 } from '../../core/pieces.ts';
import type { Paint } from './glow.ts';
import { add, box, cone, sph } from './prims.ts';
import { gable } from './shapes.ts';

interface RoofLook {
  colour: Paint;
  /** The ridge, the barge boards and the ornaments. */
  trim: Paint;
  /** Upturned tips at the eaves' corners. */
  hang?: boolean;
  /** Curled finials at both ends of the ridge. */
  chofa?: boolean;
}

/** The height of a row of tiles on the slope. */
const COURSE = 0.3;

/** One tier on the middle of its base; its size is (x, y, z) with the eaves. */
export function roofTier(
  pieces: Pieces,
  [x, y, z]: Vec3,
  [w, h, d]: Vec3,
  { colour, trim, hang, chofa }: RoofLook,
): void {
  const p = x === 0 ? pieces : pieces.frame([x, 0, 0]);
  box(p, [0, y + h + 0.015, z], [0.07, 0.05, d + 0.02], trim);
  const slope = Math.hypot(w / 2, h);
  const courses = clamp(Math.round(slope / COURSE), 2, 12);
  add(p, gable(courses), [0, y, z], [w, h, d], colour);
  const angle = Math.atan2(h, w / 2);
  for (const end of [1, -1]) {
    const edge = z + end * (d / 2 + 0.02);
    for (const side of [1, -1]) {
      box(p, [(side * w) / 4, y + h / 2, edge], [slope + 0.04, 0.07, 0.05], trim, [0, 0, -side * angle]);
      if (hang) cone(p, [side * (w / 2 + 0.02), y + 0.08, edge], [0.07, 0.22, 0.07], trim, [0, 0, -side * 0.5]);
    }
    if (!chofa) continue;
    const tip = z + (end * d) / 2;
    cone(p, [0, y + h + 0.16, tip + 0.06 * end], [0.07, 0.36, 0.07], trim, [0.55 * end, 0, 0]);
    sph(p, [0, y + h + 0.32, tip + 0.15 * end], [0.07, 0.07, 0.07], trim);
  }
}
