/** What one sits on. The front is +z, the back at −z. */

import { GOLD, HALL, type Place, U } from '../kit/place.ts';
import { legs } from './joinery.ts';

/**
 * Builds a chair, a sofa and a settee from boxes, spheres and cylinders added to the caller's
 * `place`. A part is given by its middle, its full size, a colour and sometimes a turn in radians,
 * so a box at height 0.42 that is 0.04 thick ends at 0.44. The functions share no state and return
 * nothing. Many neighbouring parts overlap slightly to hide the joint, so moving one means
 * checking what it touches.
 */
export function chair(place: Place, wood: number, dark: number): void {
  legs(place, [0.46, 0.42, 0.46], 0.045, dark);
  place.box([0, 0.42, 0], [0.5, 0.04, 0.5], wood);
  place.box([0, 0.455, 0.01], [0.42, 0.05, 0.42], HALL.red);
  place.box([0, 0.3, 0], [0.4, 0.03, 0.03], dark);
  for (const side of [-1, 1]) {
    place.box([0.215 * side, 0.75, -0.225], [0.045, 0.66, 0.04], dark);
    place.sph([0.215 * side, 1.1, -0.225], [0.06, 0.07, 0.05], GOLD);
  }
  place.box([0, 1.02, -0.232], [0.46, 0.09, 0.035], wood);
  place.box([0, 0.6, -0.228], [0.4, 0.05, 0.03], wood);
  // The slats run from 0.61 to 0.99, so their ends vanish inside the rails at 0.6 and 1.02.
  for (let i = -1; i <= 1; i++) place.box([0.11 * i, 0.8, -0.228], [0.045, 0.38, 0.022], wood);
}

/** A long bench with cushions, 1.74 m wide. */
export function sofa(place: Place, cloth: number, wood: number = HALL.teak): void {
  place.box([0, 0.2, 0], [1.7, 0.1, 0.7], wood);
  legs(place, [1.68, 0.16, 0.68], 0.08, HALL.teakDark);
  place.box([0, 0.62, -0.31], [1.64, 0.62, 0.08], wood);
  place.box([0, 0.94, -0.31], [1.7, 0.06, 0.12], wood);
  for (const side of [-1, 1]) {
    place.box([0.82 * side, 0.42, 0], [0.07, 0.4, 0.68], wood);
    // The arm rests set the full width: 2 × (0.82 + 0.05) = 1.74.
    place.box([0.82 * side, 0.63, 0.01], [0.1, 0.05, 0.7], wood);
    place.sph([0.82 * side, 0.63, 0.34], [0.1, 0.07, 0.04], GOLD);
  }
  for (let i = -1; i <= 1; i++) {
    place.box([0.52 * i, 0.32, 0.04], [0.5, 0.14, 0.6], cloth);
    place.sph([0.52 * i, 0.385, 0.04], [0.48, 0.08, 0.58], cloth);
    place.box([0.52 * i, 0.62, -0.2], [0.48, 0.4, 0.13], cloth, [-0.16, 0, 0]);
  }
  place.box([-0.62, 0.54, 0.02], [0.3, 0.28, 0.1], HALL.gold, [-0.35, 0.5, 0]);
  place.box([0.62, 0.54, 0.02], [0.3, 0.28, 0.1], HALL.cream, [-0.35, -0.5, 0]);
}

/** Upholstered seats of a manor, for one or three; `w` is the width between the arms. */
export function settee(place: Place, w: number, cushions: number, cloth = 0x5a6a4a, light = 0x74845e): void {
  const d = 0.8;
  place.box([0, 0.24, 0], [w, 0.24, d - 0.04], cloth);
  place.box([0, 0.6, -0.31], [w, 0.56, 0.16], cloth);
  place.cyl([0, 0.88, -0.32], [0.18, w, 0.2], cloth, [0, 0, Math.PI / 2]);
  for (const side of [-1, 1]) {
    place.box([(side * w) / 2, 0.38, 0], [0.16, 0.5, d], cloth);
    place.cyl([(side * w) / 2, 0.63, 0], [0.19, d + 0.01, 0.17], cloth, [Math.PI / 2, 0, 0]);
    place.cyl([(side * w) / 2, 0.63, d / 2 + 0.006], [0.12, 0.012, 0.11], GOLD, [Math.PI / 2, 0, 0]);
    for (const z of [-0.3, 0.3]) place.cyl([side * (w / 2 - 0.04), 0.06, z], [0.08, 0.12, 0.08], GOLD);
  }
  // The arms are 0.16 thick and centred on ±w/2, which leaves w − 0.16 inside; 0.18 adds a little
  // play. With w = 1.68 and three cushions the pitch is 0.5 and the middles are −0.5, 0 and 0.5.
  const each = (w - 0.18) / cushions;
  for (let i = 0; i < cushions; i++) {
    const x = (i - (cushions - 1) / 2) * each;
    place.box([x, 0.41, 0.06], [each - 0.03, 0.11, 0.62], light);
    place.sph([x, 0.465, 0.06], [each - 0.06, 0.07, 0.58], light);
    place.box([x, 0.66, -0.21], [each - 0.05, 0.36, 0.1], light, [-0.14, 0, 0]);
    place.sph([x, 0.68, -0.152], [0.03, 0.03, 0.02], HALL.gold);
  }
  const loose = [HALL.red, HALL.gold];
  // A seat with one cushion gets a single red pillow at +x; otherwise red lies at −x and gold at
  // +x, both turned inward.
  for (const [i, side] of (cushions > 1 ? [-1, 1] : [1]).entries())
    place.add(U.box, [side * (w / 2 - 0.28), 0.62, 0.02], [0.32, 0.3, 0.11], loose[i]!, [-0.3, -0.45 * side, 0]);
}
