/** What stands in yards with a roof of its own. */

import { GOLD, type Place, U } from '../kit/place.ts';
import { gable } from '../kit/shapes.ts';
import { Y } from './garden.ts';

/** A pyramid roof of tiles with a gilded edge, its eaves `w` across at height `y`. */
export function hipRoof(place: Place, y: number, w: number, h: number, d = w): void {
  // A four-sided cone has its corners on a circle: its sides are shorter.
  const side = Math.SQRT2;
  place.add(U.cone4, [0, y + h / 2, 0], [w * side, h, d * side], Y.red);
  place.box([0, y, 0], [w, 0.035, d], Y.gold);
}

/** An open pavilion to sit in, small enough for the yard of a hut. */
export function sala(yard: Place): void {
  const place = yard.at([0, 0, 0], undefined, 0.9);
  place.box([0, 0.06, 0], [1.8, 0.12, 1.8], Y.stone);
  place.box([0, 0.18, 0], [1.68, 0.12, 1.68], Y.woodL);
  for (let i = 0; i < 6; i++) place.box([(i - 2.5) * 0.27, 0.242, 0], [0.25, 0.012, 1.64], i % 2 ? Y.woodL : 0xa06c3e);
  for (const x of [-1, 1])
    for (const z of [-1, 1]) {
      place.box([0.76 * x, 1.2, 0.76 * z], [0.11, 1.95, 0.11], Y.red);
      place.box([0.76 * x, 0.3, 0.76 * z], [0.15, 0.1, 0.15], GOLD);
      place.box([0.76 * x, 2.08, 0.76 * z], [0.15, 0.1, 0.15], GOLD);
      place.add(U.cone4, [0.66 * x, 2.0, 0.76 * z], [0.18, 0.24, 0.05], Y.gold, [Math.PI, 0, 0]);
    }
  // A low railing on three sides, and cushions inside.
  for (const side of [-1, 1]) {
    place.box([0.76 * side, 0.55, 0], [0.05, 0.05, 1.46], Y.woodD);
    for (let i = 0; i < 6; i++) place.box([0.76 * side, 0.4, (i - 2.5) * 0.24], [0.03, 0.3, 0.03], Y.woodL);
    place.box([0.36 * side, 0.28, -0.3], [0.5, 0.08, 0.5], Y.red);
  }
  place.box([0, 0.55, -0.76], [1.46, 0.05, 0.05], Y.woodD);
  for (let i = 0; i < 6; i++) place.box([(i - 2.5) * 0.24, 0.4, -0.76], [0.03, 0.3, 0.03], Y.woodL);
  place.box([0, 2.18, 0], [1.74, 0.1, 1.74], Y.gold);
  hipRoof(place, 2.26, 2.1, 0.5);
  place.box([0, 2.6, 0], [0.74, 0.16, 0.74], Y.woodL);
  hipRoof(place, 2.68, 1.1, 0.42);
  for (const x of [-1, 1])
    for (const z of [-1, 1]) place.cone([1.02 * x, 2.36, 1.02 * z], [0.07, 0.24, 0.07], GOLD, [0.45 * z, 0, -0.45 * x]);
  place.cone([0, 3.2, 0], [0.1, 0.34, 0.1], GOLD);
  place.sph([0, 3.08, 0], [0.13, 0.1, 0.13], GOLD);
}

export function spiritHouse(place: Place): void {
  place.cyl([0, 0.05, 0], [0.36, 0.1, 0.36], Y.stone);
  place.cyl([0, 0.6, 0], [0.14, 1.0, 0.14], Y.white);
  place.cyl([0, 1.06, 0], [0.24, 0.08, 0.24], GOLD);
  place.box([0, 1.12, 0], [0.56, 0.05, 0.52], Y.white);
  place.box([0, 1.15, 0], [0.5, 0.02, 0.46], Y.red);
  place.box([0, 1.3, -0.03], [0.3, 0.28, 0.26], Y.white);
  place.box([0, 1.27, 0.102], [0.12, 0.2, 0.012], 0x5a2a18);
  for (const side of [-1, 1]) {
    place.cyl([0.17 * side, 1.3, 0.14], [0.03, 0.28, 0.03], GOLD);
    place.sph([0.2 * side, 1.19, 0.2], [0.06, 0.06, 0.06], Y.yellow);
    place.cyl([0.1 * side, 1.18, 0.21], [0.03, 0.05, 0.03], 0xe05050);
  }
  for (const [y, w, h] of [
    [1.45, 0.5, 0.24],
    [1.56, 0.34, 0.24],
  ] as const) {
    place.add(gable(), [0, y, -0.02], [w, h, w], Y.red);
    for (const end of [-1, 1]) {
      place.add(gable(), [0, y, -0.02 + (end * w) / 2], [w + 0.04, h + 0.02, 0.02], GOLD);
      place.cone([0, y + h + 0.05, -0.02 + (end * w) / 2], [0.03, 0.14, 0.03], GOLD, [0.5 * end, 0, 0]);
    }
  }
  place.add(U.torus, [0, 1.08, 0], [0.4, 0.4, 0.7], Y.yellow, [Math.PI / 2, 0, 0]);
}
