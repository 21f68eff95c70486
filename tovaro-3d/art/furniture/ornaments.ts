/** Pots, vases and show pieces that stand on the floor. */

import { glow } from '../kit/glow.ts';
import { GOLD, HALL, type Place, polish, U } from '../kit/place.ts';
import { legs } from './joinery.ts';

const LEAVES = [0x4f7d3a, 0x3e6a30, 0x6a9a48] as const;

/** A leafy plant in a glazed pot, half a metre across. */
export function pottedPlant(place: Place): void {
  const glaze = polish(0x9a5230);
  place.cyl([0, 0.03, 0], [0.3, 0.06, 0.3], glaze);
  place.cone([0, 0.16, 0], [0.42, 0.44, 0.42], glaze, [Math.PI, 0, 0]);
  place.cyl([0, 0.36, 0], [0.42, 0.07, 0.42], glaze);
  place.cyl([0, 0.395, 0], [0.36, 0.01, 0.36], 0x4a3220);
  for (let i = 0; i < 11; i++) {
    const turn = place.at([0, 0.4, 0], [0, 2.4 * i, 0]);
    const lean = 0.14 + 0.07 * i;
    const length = 0.52 - 0.022 * i;
    turn.add(U.sph, [0.4 * length * Math.sin(lean), 0.5 * length, 0], [0.05, length, 0.13], LEAVES[i % 3]!, [
      0,
      0,
      -lean,
    ]);
  }
  for (let i = 0; i < 4; i++) {
    const [x, z] = [0.13 * Math.cos(1.6 * i), 0.13 * Math.sin(1.6 * i)];
    place.sph([x, 0.72 + 0.05 * (i % 2), z], [0.09, 0.08, 0.09], i % 2 ? 0xf2c040 : 0xe8607a);
  }
}

/** Cut flowers in a tall vase. */
export function bouquet(place: Place): void {
  const glaze = polish(0x3a6a9a);
  place.cyl([0, 0.02, 0], [0.17, 0.04, 0.17], glaze);
  place.sph([0, 0.2, 0], [0.24, 0.38, 0.24], glaze);
  place.cyl([0, 0.42, 0], [0.1, 0.18, 0.1], glaze);
  place.cyl([0, 0.51, 0], [0.15, 0.03, 0.15], glaze);
  place.add(U.torus, [0, 0.3, 0], [0.19, 0.19, 0.4], GOLD, [Math.PI / 2, 0, 0]);
  for (let i = 0; i < 9; i++) {
    const out = i === 0 ? 0 : 0.075 + 0.02 * (i % 2);
    const [x, z, y] = [out * Math.cos(2.4 * i), out * Math.sin(2.4 * i), 0.72 - 0.025 * (i % 4)];
    place.cyl([0.6 * x, 0.58, 0.6 * z], [0.012, 0.2, 0.012], LEAVES[1]);
    place.sph([x, y, z], [0.1, 0.085, 0.1], [0xe84a6a, 0xf2c040, 0xffffff][i % 3]!);
    place.sph([x, y + 0.035, z], [0.04, 0.03, 0.04], [0xf2c040, 0xb8602a, 0xf2c040][i % 3]!);
  }
  for (let i = 0; i < 5; i++)
    place.add(U.sph, [0.07 * Math.cos(1.3 * i), 0.6, 0.07 * Math.sin(1.3 * i)], [0.09, 0.03, 0.05], LEAVES[i % 3]!, [
      0,
      -1.3 * i,
      0.5,
    ]);
}

const GEMS = [0x3a8ad8, 0xd83a5a, 0x3ad87a] as const;

/** A gilded tree of arms, hung with necklaces and gems. */
export function jewelStand(place: Place): void {
  place.cyl([0, 0.02, 0], [0.08, 0.04, 0.08], GOLD);
  place.box([0, 0.015, 0], [0.26, 0.03, 0.08], HALL.teakDark);
  place.cyl([0, 0.5, 0], [0.03, 0.96, 0.03], GOLD);
  for (const [y, w] of [
    [0.62, 0.2],
    [0.92, 0.34],
  ] as const) {
    place.cyl([0, y, 0], [0.022, w, 0.022], GOLD, [0, 0, Math.PI / 2]);
    for (const side of [-1, 1]) {
      place.sph([(side * w) / 2, y, 0], [0.04, 0.04, 0.04], GOLD);
      place.add(
        U.torus,
        [(side * w) / 2 - 0.03 * side, y - 0.11, 0],
        [0.09, 0.2, 0.2],
        side < 0 ? GOLD : polish(0xf0e8e0),
      );
      place.add(
        U.cone4,
        [(side * w) / 2 - 0.03 * side, y - 0.23, 0],
        [0.05, 0.07, 0.04],
        polish(GEMS[side < 0 ? 0 : 1]!),
        [Math.PI, 0, 0],
      );
    }
  }
  place.sph([0, 1.02, 0], [0.075, 0.09, 0.075], polish(GEMS[2]));
}

/** Three glowing crystals on a pedestal. */
export function crystals(place: Place): void {
  place.box([0, 0.04, 0], [0.5, 0.08, 0.5], HALL.teakDark);
  place.box([0, 0.4, 0], [0.38, 0.66, 0.38], HALL.teak);
  place.box([0, 0.76, 0], [0.5, 0.08, 0.5], HALL.teakDark);
  for (const side of [-1, 1]) {
    place.box([0, 0.4, 0.192 * side], [0.24, 0.5, 0.012], HALL.teakDark);
    place.box([0.192 * side, 0.4, 0], [0.012, 0.5, 0.24], HALL.teakDark);
  }
  place.cyl([0, 0.82, 0], [0.36, 0.04, 0.36], GOLD);
  for (const [x, z, h, tone, lean] of [
    [0, 0, 0.44, 0x8ad8ff, 0],
    [-0.1, 0.05, 0.3, 0xb88aff, 0.25],
    [0.1, 0.04, 0.26, 0xffffff, -0.25],
    [0.03, -0.1, 0.22, 0xb88aff, 0.1],
  ] as const) {
    const gem = place.at([x, 0.82, z], [0, 0, lean]);
    gem.cyl([0, 0.33 * h, 0], [0.27 * h, 0.66 * h, 0.27 * h], glow(tone, 0.5));
    gem.cone([0, 0.82 * h, 0], [0.27 * h, 0.34 * h, 0.27 * h], glow(tone, 0.7));
  }
}

/** A copper pot on a small cupboard. */
export function copperPot(place: Place): void {
  const copper = polish(0xb8703a);
  place.box([0, 0.56, 0], [0.6, 0.06, 0.5], HALL.teakDark);
  place.box([0, 0.32, 0], [0.54, 0.42, 0.44], HALL.teak);
  legs(place, [0.56, 0.14, 0.46], 0.05, HALL.teakDark);
  for (const side of [-1, 1]) {
    place.box([0.13 * side, 0.32, 0.222], [0.22, 0.34, 0.014], HALL.teakLight);
    place.sph([0.04 * side, 0.33, 0.235], [0.03, 0.03, 0.02], GOLD);
  }
  place.cyl([0, 0.62, 0], [0.24, 0.06, 0.24], copper);
  place.sph([0, 0.72, 0], [0.4, 0.24, 0.4], copper);
  place.cyl([0, 0.83, 0], [0.28, 0.06, 0.28], copper);
  place.add(U.torus, [0, 0.86, 0], [0.28, 0.28, 0.5], GOLD, [Math.PI / 2, 0, 0]);
  place.cyl([0, 0.845, 0], [0.25, 0.01, 0.25], HALL.ink);
}

/** What nobody has a model for arrives in this. */
export function crate(place: Place): void {
  place.box([0, 0.3, 0], [0.54, 0.54, 0.54], HALL.teak);
  for (const x of [-1, 1])
    for (const z of [-1, 1]) {
      place.box([0.27 * x, 0.3, 0.27 * z], [0.06, 0.6, 0.06], HALL.teakDark);
      place.box([0, 0.3 + 0.27 * x, 0.27 * z], [0.54, 0.06, 0.06], HALL.teakDark);
      place.box([0.27 * z, 0.3 + 0.27 * x, 0], [0.06, 0.06, 0.54], HALL.teakDark);
    }
  for (const side of [-1, 1]) {
    place.box([0, 0.3, 0.275 * side], [0.05, 0.66, 0.02], HALL.teakLight, [0, 0, 0.78]);
    place.box([0.275 * side, 0.3, 0], [0.02, 0.66, 0.05], HALL.teakLight, [0.78, 0, 0]);
  }
  place.box([0, 0.585, 0], [0.5, 0.02, 0.5], HALL.teakLight);
}
