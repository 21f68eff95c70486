/** Standing and hanging lamps, and what else hangs from ceilings. */

import { glow, type Paint } from '../kit/glow.ts';
import { GOLD, glass, HALL, type Place, polish, U } from '../kit/place.ts';

const FLAT = [Math.PI / 2, 0, 0] as const;
const around = (i: number, count: number, r: number) =>
  [r * Math.cos((2 * Math.PI * i) / count), r * Math.sin((2 * Math.PI * i) / count)] as const;

/** A pole with a paper shade, or one of glass. */
export function standingLamp(place: Place, metal: Paint, ofGlass: boolean): void {
  place.cyl([0, 0.03, 0], [0.4, 0.06, 0.4], metal);
  place.cyl([0, 0.08, 0], [0.24, 0.06, 0.24], metal);
  place.cyl([0, 0.62, 0], [0.045, 1.1, 0.045], metal);
  for (const y of [0.3, 0.72, 1.08]) place.sph([0, y, 0], [0.09, 0.07, 0.09], GOLD);
  if (ofGlass) {
    place.sph([0, 1.32, 0], [0.2, 0.24, 0.2], glow(0xffe0a0, 1));
    place.sph([0, 1.32, 0], [0.34, 0.38, 0.34], glass(0xfff0c8, 0.35));
  } else {
    place.sph([0, 1.32, 0], [0.34, 0.36, 0.34], glow(0xffd890, 0.9));
    for (const [y, w] of [
      [1.2, 0.29],
      [1.32, 0.345],
      [1.44, 0.29],
    ] as const)
      place.add(U.torus, [0, y, 0], [w, w, 0.12], HALL.red, FLAT);
  }
  place.cyl([0, 1.15, 0], [0.2, 0.03, 0.2], GOLD);
  place.cone([0, 1.53, 0], [0.16, 0.1, 0.16], GOLD);
}

/** Hangs down from the origin: rings of crystals, `w` across. */
export function chandelier(place: Place, w: number, arms: number, low = false): void {
  const crystal = glow(0xffedc8, 1.15);
  const drop = low ? HALL.cream : glass(0xe8f4ff, 0.6);
  place.cyl([0, -0.02, 0], [0.16, 0.04, 0.16], GOLD);
  place.cyl([0, -0.25, 0], [0.02, 0.5, 0.02], GOLD);
  place.sph([0, -0.42, 0], [0.12, 0.14, 0.12], GOLD);
  place.add(U.torus, [0, -0.58, 0], [w, w, 0.4], GOLD, FLAT);
  place.add(U.torus, [0, -0.8, 0], [0.58 * w, 0.58 * w, 0.4], GOLD, FLAT);
  for (let i = 0; i < arms; i++) {
    const [x, z] = around(i, arms, w / 2);
    const turn = (2 * Math.PI * i) / arms;
    place.box([x / 2, -0.5, z / 2], [w / 2, 0.02, 0.02], GOLD, [0, -turn, 0.32]);
    place.cyl([x, -0.53, z], [0.09, 0.03, 0.09], GOLD);
    place.sph([x, -0.46, z], [0.07, 0.12, 0.07], crystal);
    place.cone([x, -0.68, z], [0.05, 0.14, 0.05], drop, [Math.PI, 0, 0]);
  }
  for (let i = 0; i < Math.round(0.6 * arms); i++) {
    const [x, z] = around(i, Math.round(0.6 * arms), 0.29 * w);
    place.sph([x, -0.76, z], [0.06, 0.09, 0.06], crystal);
  }
  place.cone([0, -0.98, 0], [0.1, 0.3, 0.1], drop, [Math.PI, 0, 0]);
}

const SHELL = polish(0xf0e8d8);

/** Shells on cords that hang down from the origin, 0.64 wide. */
export function shellChime(place: Place): void {
  place.cyl([0, -0.1, 0], [0.012, 0.2, 0.012], HALL.ink);
  place.cyl([0, -0.2, 0], [0.03, 0.64, 0.03], HALL.bamboo, [0, 0, Math.PI / 2]);
  for (let k = 0; k < 5; k++) {
    const [x, length] = [-0.28 + 0.14 * k, 0.18 + 0.1 * (k % 2)];
    place.cyl([x, -0.2 - length / 2, 0], [0.008, length, 0.008], HALL.cloth);
    for (let i = 0; i < 2; i++) place.sph([x, -0.24 - length - 0.1 * i, 0], [0.07, 0.09, 0.035], SHELL);
  }
}

const MITHRIL = polish(0xc8d8ec);

/** A crystal in a silver cage on three claws. */
export function mithrilLamp(place: Place): void {
  for (let i = 0; i < 3; i++) {
    const a = (2 * Math.PI * i) / 3;
    place.cone([0.2 * Math.cos(a), 0.08, 0.2 * Math.sin(a)], [0.1, 0.18, 0.1], MITHRIL, [
      0.6 * Math.sin(a),
      0,
      -0.6 * Math.cos(a),
    ]);
  }
  place.cyl([0, 0.14, 0], [0.42, 0.08, 0.42], MITHRIL);
  place.cyl([0, 0.2, 0], [0.26, 0.06, 0.26], MITHRIL);
  place.cyl([0, 0.75, 0], [0.055, 1.15, 0.055], MITHRIL);
  for (const y of [0.45, 1.05]) place.add(U.torus, [0, y, 0], [0.16, 0.16, 0.5], MITHRIL, FLAT);
  place.cone([0, 1.27, 0], [0.34, 0.12, 0.34], MITHRIL, [Math.PI, 0, 0]);
  place.add(U.cone4, [0, 1.66, 0], [0.25, 0.26, 0.25], glow(0x9af0ff, 1.1));
  place.add(U.cone4, [0, 1.44, 0], [0.25, 0.18, 0.25], glow(0x7ad8f4, 1.1), [Math.PI, 0, 0]);
  for (let i = 0; i < 4; i++) {
    const [x, z] = around(i + 0.5, 4, 0.17);
    place.cyl([x, 1.57, z], [0.024, 0.52, 0.024], MITHRIL, [0.6 * z, 0, -0.6 * x]);
  }
  place.cone([0, 1.9, 0], [0.3, 0.18, 0.3], MITHRIL);
  place.sph([0, 2.01, 0], [0.07, 0.07, 0.07], GOLD);
}
