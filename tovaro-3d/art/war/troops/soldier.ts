/** The body of every soldier: one of the town's round pets in cloth, bronze or gold. */

import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { box, cone, solid, sphere } from '../../../core/shapes.ts';
import { PART } from '../builder.ts';
import { GEM, metalOf, type Recipe, stripOf, WHITE } from './recipe.ts';
import { cloak, dome, patch, plate, rod, spike } from './shapes.ts';

/** The fur of foot soldiers and riders. */
export const FUR = 0xe8c8a0;

export function* soldierBody(k: Recipe, fur: number, { cape = true, riding = false } = {}): Generator<void, void> {
  const { b, hi, lv } = k;
  b.add(hi ? sphere(14, 9) : sphere(8, 6), 'fur', fur, [0, 0.38, 0], [0.66, 0.6, 0.62], undefined, 0, 2);
  for (const side of BOTH) {
    const out = -0.2 * side;
    b.add(cone(hi ? 7 : 4), 'fur', fur, [0.16 * side, 0.72, -0.02], [0.17, 0.27, 0.12], [0, 0, out]);
    if (hi) b.add(cone(5), 'fur', 0xf0a0a0, [0.163 * side, 0.715, 0.015], [0.1, 0.2, 0.08], [0, 0, out]);
    // The front half only, so that the whole eye of the picture looks ahead.
    const eye = hi ? patch(7, 5, 0, 1, 1) : patch(4, 3, 0, 1, 1);
    b.add(eye, 'eye', WHITE, [0.11 * side, 0.45, 0.29], [0.08, 0.09, 0.04]);
    // Riders leave the walking to their mounts.
    const foot = riding ? PART.rigid : side < 0 ? PART.legA : PART.legB;
    b.add(
      hi ? sphere(8, 5) : sphere(5, 3),
      'fur',
      fur,
      [0.15 * side, 0.045, 0.26],
      [0.17, 0.09, 0.24],
      [0, 0, 0],
      foot,
    );
  }
  if (hi) b.add(sphere(6, 4), 'fur', 0xf0a8a0, [0, 0.405, 0.312], [0.045, 0.032, 0.03]);
  yield;
  if (lv === 1) tunic(k);
  else {
    armour(k);
    yield;
    if (cape) hangCape(k, riding);
    else shawl(k);
  }
}

function tunic({ b, hi, team }: Recipe): void {
  const sides = hi ? 14 : 6;
  b.add(rod(sides, 0.47, 0.53, true), 'cloth', team, [0, 0.145, 0], [0.7, 0.17, 0.66]);
  const front = hi ? patch(12, 3, 0.56, 0.86, 1.2) : patch(6, 2, 0.56, 0.86, 1.2);
  b.add(front, 'cloth', team, [0, 0.38, 0.005], [0.68, 0.63, 0.64]);
  b.add(rod(sides, 0.5, 0.5, true, [0, 0.2]), 'rope', WHITE, [0, 0.24, 0], [0.675, 0.05, 0.635]);
}

function armour({ b, hi, lv, team }: Recipe): void {
  const metal = metalOf(lv);
  const sides = hi ? 16 : 8;
  const times = hi ? 4 : 2;
  const chest = patch(sides, hi ? 4 : 2, 0.52, 0.82, 2, 0, stripOf(lv, 0.5));
  b.add(chest, metal, WHITE, [0, 0.38, 0], [0.71, 0.65, 0.67], undefined, 0, times);
  b.add(
    rod(sides, 0.5, 0.56, true, stripOf(lv, 0.27)),
    metal,
    WHITE,
    [0, 0.155, 0],
    [0.7, 0.15, 0.66],
    undefined,
    0,
    times,
  );
  b.add(rod(sides, 0.56, 0.57, true), 'cloth', team, [0, 0.055, 0], [0.73, 0.075, 0.69]);
  b.add(rod(sides, 0.5, 0.5, true, [0, 0.2]), lv === 3 ? 'gold' : 'leather', WHITE, [0, 0.235, 0], [0.71, 0.06, 0.67]);
  for (const side of BOTH)
    for (let layer = 0; layer < (hi ? lv : 1); layer++) {
      const size = 0.27 - 0.02 * layer;
      const lean = -(0.6 + 0.15 * layer) * side;
      const x = (0.27 + 0.025 * layer) * side;
      b.add(
        dome(hi ? 8 : 5, 2, stripOf(lv, 0.3)),
        metal,
        WHITE,
        [x, 0.5 - 0.05 * layer, 0],
        [size, 0.15, size],
        [0, 0, lean],
      );
    }
  if (!hi) return;
  b.add(box(), 'cloth', team, [0, 0.13, 0.358], [0.2, 0.16, 0.02], [-0.2, 0, 0]);
  b.add(plate(10, stripOf(lv, 0.25)), metal, WHITE, [0, 0.235, 0.35], [0.1, 0.1, 0.03]);
  b.add(plate(10, stripOf(lv, 0.25)), metal, WHITE, [0, 0.325, 0.33], [0.1, 0.1, 0.03]);
  if (lv < 3) return;
  const gem = solid(8);
  for (const [x, color] of [
    [-0.1, GEM.green],
    [0, GEM.red],
    [0.1, GEM.green],
  ] as const)
    b.add(gem, 'gem', color, [x, 0.235, 0.365 - 2 * x * x], [0.045, 0.045, 0.03]);
  b.add(gem, 'gem', GEM.red, [0, 0.325, 0.348], [0.05, 0.05, 0.03]);
  for (const side of BOTH)
    b.add(spike(), 'gold', WHITE, [0.38 * side, 0.58, 0], [0.15, 0.24, 0.05], [0, 0, -0.5 * side]);
}

/** Shows the legion to those behind who look down on the army: most of what they see else is metal. */
function shawl({ b, hi, team }: Recipe): void {
  const back = hi ? patch(10, 4, 0.22, 0.53, 1.1, 1) : patch(4, 2, 0.22, 0.53, 1.1, 1);
  // Its few faces would sink into the fur.
  const loose = hi ? 1 : 1.1;
  b.add(back, 'cape', team, [0, 0.38, 0], [0.69 * loose, 0.63 * loose, 0.65 * loose]);
}

/** A rider's streams behind, above the horse's back. */
function hangCape({ b, hi, lv, team }: Recipe, riding: boolean): void {
  const long = lv === 3;
  // Two strips a fold: with one, every corner would lie on the cloth's middle.
  const [w, h, folds, strips] = long ? [0.62, 0.5, 5, 10] : [0.5, 0.36, 3, 5];
  const tip = riding ? 0.8 : 0.2;
  const at: Vec3 = [0, 0.58 - (h / 2) * Math.cos(tip), -0.33 - (h / 2) * Math.sin(tip)];
  b.add(cloak(w, h, folds, hi ? strips : 2, hi ? 4 : 1), 'cape', team, at, [1, 1, 1], [tip, 0, 0], PART.cloth);
  if (!hi || !long) return;
  for (const side of BOTH)
    b.add(patch(6, 4, 0, 1, 2, 0, [0, 0.3]), 'gold', WHITE, [0.19 * side, 0.57, -0.25], [0.07, 0.07, 0.17]);
}
