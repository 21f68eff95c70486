/** What stands on tables and counters. Each stands on its origin. */

import type { Paint } from '../kit/glow.ts';
import { GOLD, HALL, type Place, polish, U } from '../kit/place.ts';

/**
 * Builds small wares from a few solids each, with the lowest part resting on y = 0, so a caller
 * only needs a frame on the table top. `teapot` and `balance` open a scaled frame first, which
 * resizes positions and parts together while the foot stays on the origin; `abacus` opens a tilted
 * one. The other functions write straight into the caller's `place`. This paint is made once and
 * serves as the default for cups.
 */
const CHINA = polish(0xf2ece0);

export function cup(place: Place, colour: Paint = CHINA): void {
  place.cyl([0, 0.035, 0], [0.09, 0.07, 0.09], colour);
  // The drink is narrower than the cup and ends 5 mm above its rim, so it shows as a disc with a
  // border.
  place.cyl([0, 0.072, 0], [0.068, 0.006, 0.068], 0x9a6a2a);
}

export function teapot(place: Place, colour = 0x7a3a22, size = 1): void {
  const glaze = polish(colour);
  const pot = place.at([0, 0, 0], undefined, size);
  pot.cyl([0, 0.015, 0], [0.16, 0.03, 0.16], glaze);
  pot.sph([0, 0.11, 0], [0.25, 0.19, 0.25], glaze);
  pot.cyl([0, 0.2, 0], [0.13, 0.025, 0.13], glaze);
  pot.sph([0, 0.23, 0], [0.05, 0.05, 0.05], GOLD);
  pot.cone([0.16, 0.13, 0], [0.06, 0.17, 0.06], glaze, [0, 0, -0.9]);
  pot.add(U.torus, [-0.14, 0.12, 0], [0.13, 0.13, 0.3], glaze);
}

/** A brass urn with a tap and a domed lid. */
export function urn(place: Place): void {
  const brass = polish(HALL.brass);
  place.cyl([0, 0.03, 0], [0.3, 0.06, 0.3], brass);
  place.cyl([0, 0.25, 0], [0.34, 0.38, 0.34], brass);
  place.cyl([0, 0.45, 0], [0.38, 0.04, 0.38], GOLD);
  // The lower half of this sphere is hidden in the body and collar; only the upper half shows, as
  // the dome.
  place.sph([0, 0.46, 0], [0.32, 0.2, 0.32], brass);
  place.sph([0, 0.59, 0], [0.07, 0.07, 0.07], GOLD);
  place.cyl([0, 0.14, 0.2], [0.04, 0.12, 0.04], GOLD, [Math.PI / 2, 0, 0]);
  place.box([0, 0.18, 0.22], [0.1, 0.02, 0.02], HALL.ink);
}

/** A balance with two pans. */
export function balance(place: Place, size = 1): void {
  const scale = place.at([0, 0, 0], undefined, size);
  scale.cyl([0, 0.02, 0], [0.24, 0.04, 0.18], GOLD);
  scale.cyl([0, 0.24, 0], [0.03, 0.46, 0.03], GOLD);
  scale.sph([0, 0.49, 0], [0.06, 0.07, 0.06], GOLD);
  scale.box([0, 0.44, 0], [0.56, 0.02, 0.02], GOLD, [0, 0, 0.07]);
  for (const side of [-1, 1]) {
    // The pans follow the beam's tilt: 0.27 · sin 0.07 is about 0.02, so the +x pan hangs at 0.22
    // and the other at 0.18.
    const y = 0.2 + 0.02 * side;
    // The two cords lean against each other and meet at the beam's end: 0.125 · sin 0.3 is about
    // 0.037, which cancels the offset of 0.035.
    for (const lean of [-1, 1])
      scale.cyl([0.27 * side + 0.035 * lean, y + 0.12, 0], [0.008, 0.25, 0.008], GOLD, [0, 0, 0.3 * lean]);
    scale.cyl([0.27 * side, y, 0], [0.2, 0.025, 0.2], GOLD);
  }
}

/** A written sheet. */
export function sheet(place: Place, [w, d]: readonly [number, number] = [0.34, 0.46]): void {
  place.box([0, 0.004, 0], [w, 0.008, d], HALL.white);
  // The lines lie directly on the paper, whose top is at 0.008. Their spacing and length scale
  // with the sheet; their thickness does not.
  for (let i = 0; i < 4; i++) place.box([0, 0.009, (i - 1.5) * 0.18 * d], [0.7 * w, 0.002, 0.016], 0x8a8070);
}

export function stamp(place: Place, base: number = HALL.red): void {
  place.cyl([0, 0.03, 0], [0.12, 0.06, 0.12], base);
  place.cyl([0, 0.1, 0], [0.05, 0.1, 0.05], HALL.teakDark);
  place.sph([0, 0.16, 0], [0.08, 0.08, 0.08], HALL.teakDark);
}

/** An ink pot with a brush leaning in it. */
export function ink(place: Place): void {
  place.cyl([0, 0.035, 0], [0.09, 0.07, 0.09], HALL.ink);
  place.cyl([0.04, 0.13, 0], [0.014, 0.24, 0.014], HALL.bamboo, [0, 0, -0.35]);
}

/** An open book. */
export function openBook(place: Place): void {
  place.box([0, 0.012, 0], [0.48, 0.02, 0.32], HALL.redDeep);
  for (const side of [-1, 1]) place.box([0.115 * side, 0.034, 0], [0.22, 0.028, 0.29], HALL.white, [0, 0, 0.07 * side]);
}

export function mortar(place: Place): void {
  place.cyl([0, 0.03, 0], [0.18, 0.06, 0.18], HALL.stoneDark);
  place.cyl([0, 0.11, 0], [0.25, 0.13, 0.25], HALL.stone);
  place.cyl([0, 0.177, 0], [0.19, 0.008, 0.19], 0x4f6b3a);
  place.cyl([0.05, 0.23, 0], [0.05, 0.24, 0.05], HALL.stoneDark, [0, 0, -0.35]);
}

/** Beads on rods in a frame, leaning back a little. */
export function abacus(place: Place, w = 0.42): void {
  // The tilt lowers the back edge by about 0.14 · sin 0.12 = 0.017; the lift of 0.02 keeps it
  // above the table.
  const frame = place.at([0, 0.02, 0], [-0.12, 0, 0]);
  for (const side of [-1, 1]) {
    frame.box([0, 0.015, 0.13 * side], [w, 0.03, 0.025], HALL.teakDark);
    frame.box([(side * w) / 2, 0.015, 0], [0.025, 0.03, 0.28], HALL.teakDark);
  }
  for (let row = -1; row <= 1; row++) {
    frame.box([0, 0.015, 0.075 * row], [w, 0.008, 0.008], HALL.bamboo);
    for (let i = 0; i < 6; i++) {
      // The last one, two or three beads of the rows −1, 0 and 1 are pushed right by 0.14 · w,
      // exactly one bead's pitch (0.84 · w / 6), and painted red.
      const gap = i > 3 - row ? 0.14 * w : 0;
      const x = (i / 6 - 0.46) * 0.84 * w + gap;
      frame.sph([x, 0.02, 0.075 * row], [0.045, 0.04, 0.055], i > 3 - row ? HALL.red : 0x3a2a1a);
    }
  }
}

/** A bag of coins tied with red string; some lie beside it. */
export function purse(place: Place, colour = 0xc8a060): void {
  place.sph([0, 0.08, 0], [0.2, 0.17, 0.18], colour);
  place.cyl([0, 0.16, 0], [0.07, 0.03, 0.07], HALL.red);
  place.cone([0, 0.19, 0], [0.12, 0.08, 0.11], colour, [Math.PI, 0, 0]);
  for (let i = 0; i < 3; i++)
    place.cyl([0.13 + 0.02 * i, 0.01 + 0.014 * (i % 2), 0.08 - 0.05 * i], [0.05, 0.012, 0.05], GOLD);
}
