/** Where soldiers sleep behind the line. */

import type { Object3D } from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { gable } from '../../kit/shapes.ts';
import { WAR, type WarKit } from '../model-kit.ts';

export function tent(kit: WarKit, model: Object3D, level: number): void {
  const [width, height, depth] = [1.9 + 0.2 * level, 1.3 + 0.15 * level, 2.4];
  const cloth = level === 3 ? WAR.red : WAR.cloth;
  // The cloth starts at 0.12, on top of the ground sheet, so the ridge is at `height + 0.12`. The
  // poles and the gold bar reckon with this.
  kit.put(model, gable(), cloth, [0, 0.12, 0], [width, height, depth]);
  kit.box(model, [0, 0.06, 0], [width - 0.1, 0.12, depth - 0.1], WAR.hide);
  const front = depth / 2;
  kit.put(model, gable(), WAR.char, [0, 0.12, front], [0.36 * width, 0.72 * height, 0.03]);
  // Cloth that is folded back from the way in.
  for (const side of BOTH)
    kit.box(model, [0.21 * width * side, 0.4, front + 0.03], [0.12, 0.62, 0.05], WAR.hide, [0, 0, 0.35 * side]);
  if (level > 1) kit.box(model, [0, height + 0.12, 0], [0.1, 0.06, depth + 0.1], WAR.gold);
  for (const end of BOTH) {
    // Just outside the cloth at either end, and 0.1 higher than the ridge.
    kit.cyl(model, [0, 0.12 + height / 2, 1.02 * front * end], [0.06, height + 0.2, 0.06], WAR.teakDark);
    for (const side of BOTH) {
      const [peg, z] = [0.5 * width + 0.28, 0.8 * front * end];
      kit.box(model, [side * peg, 0.08, z], [0.06, 0.2, 0.06], WAR.teakDark, [0, 0, 0.4 * side]);
      // A rope runs from the peg to the roof.
      const [x, y, out, up] = [0.3 * width, 0.12 + 0.4 * height, peg - 0.3 * width, 0.4 * height - 0.02];
      // `x`, `y` is the upper end, on the slope: at 0.3 of the width from the middle the roof
      // still has 0.4 of its height. At level 1 the rope goes 0.7 out and 0.56 down, so it is
      // about 0.9 long. The box is centred halfway and turned from upright by the angle of that
      // slope.
      const rope: Vec3 = [0.025, Math.hypot(out, up), 0.025];
      kit.box(model, [side * (x + out / 2), y - up / 2, z], rope, WAR.rope, [0, 0, side * Math.atan2(out, up)]);
    }
  }
  kit.flag(model, [0, height + 0.1, -front], 0.8);
}
