/** What armies bring along: flag poles, stretchers and tents. They stand on the ground and look towards +z. */

import { Mesh } from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { box, cone, cylinder, sphere } from '../../../core/shapes.ts';
import { Builder } from '../builder.ts';
import { gablet, grained, lying } from '../engines/shapes.ts';
import { SENT_TEAM } from '../skins/looks.ts';
import { atlasMaterial } from '../skins/troop-material.ts';
import { CREAM, WHITE } from '../troops/recipe.ts';
import { FUR } from '../troops/soldier.ts';

/** The height of a flag pole. */
export const POLE = 2.2;

function pole(b: Builder): void {
  // Pieces are placed by their middle, so half the height puts the foot of the pole at 0.
  b.add(cylinder(6), 'wood', 0xc89868, [0, POLE / 2, 0], [0.05, POLE, 0.05]);
  b.add(sphere(6, 4), 'gold', WHITE, [0, POLE + 0.02, 0], [0.11, 0.08, 0.11]);
  b.add(cone(5), 'gold', WHITE, [0, POLE + 0.13, 0], [0.07, 0.18, 0.07]);
}

/** A wounded soldier under the legion's blanket, between two poles. */
function stretcher(b: Builder): void {
  for (const side of BOTH) b.add(lying(2, 6), 'wood', WHITE, [0.32 * side, 0.55, 0], [0.05, 0.05, 2.2]);
  b.add(box(), 'rope', CREAM, [0, 0.56, 0], [0.64, 0.04, 1.3]);
  // The body reaches to z = 0.46 but the blanket below only to 0.27, so the head end with the ears
  // stays uncovered. The blanket is also wider, 0.56 against 0.46, and thus lies over the body.
  b.add(sphere(8, 6), 'fur', FUR, [0, 0.74, 0.1], [0.46, 0.34, 0.72]);
  for (const side of BOTH)
    b.add(cone(4), 'fur', FUR, [0.13 * side, 0.86, 0.42], [0.12, 0.2, 0.1], [0.9, 0, -0.2 * side]);
  b.add(sphere(8, 5), 'cloth', SENT_TEAM, [0, 0.71, -0.12], [0.56, 0.36, 0.78]);
  b.add(cylinder(8), 'fur', WHITE, [0, 0.76, 0.3], [0.41, 0.1, 0.32], [Math.PI / 2 - 0.3, 0, 0]);
}

const WIDE = 1.5;
const HIGH = 1.2;
const DEEP = 1.7;

function tent(b: Builder): void {
  // The slope from the ground to the ridge, about 1.42, and 0.12 more so that the two sheets
  // overlap at the ridge.
  const length = Math.hypot(HIGH, WIDE / 2) + 0.12;
  const lean = Math.atan2(WIDE / 2, HIGH);
  for (const side of BOTH) {
    // Halfway up the slope, between (0.75, 0) and (0, 1.2) for the right side. Turning by `lean`,
    // about 32 degrees, brings the top of the sheet to the ridge.
    const at: Vec3 = [(side * WIDE) / 4, HIGH / 2, 0];
    b.add(box(), 'cloth', SENT_TEAM, at, [0.03, length, DEEP], [0, 0, side * lean]);
    // Cloth folded back from the way in.
    b.add(box(), 'fur', CREAM, [0.2 * side, 0.44, 0.49 * DEEP], [0.09, 0.86, 0.03], [0, 0, 0.3 * side]);
    // Here `side` picks front or back, not left or right.
    b.add(box(), 'wood', WHITE, [0, HIGH / 2, 0.5 * DEEP * side], [0.05, HIGH + 0.2, 0.05]);
    for (const end of BOTH)
      b.add(box(), 'wood', WHITE, [0.6 * WIDE * side, 0.06, 0.42 * DEEP * end], [0.05, 0.18, 0.05], [0, 0, 0.4 * side]);
  }
  // The dark wall makes the entrance look open. Both end walls are a little smaller than the tent
  // and set inwards, so they do not stick out through the cloth.
  b.add(gablet(), 'fur', 0x3a2a20, [0, 0, 0.47 * DEEP], [0.96 * WIDE, 0.97 * HIGH, 1]);
  b.add(gablet(), 'fur', SENT_TEAM, [0, 0, -0.47 * DEEP], [0.96 * WIDE, 0.97 * HIGH, 1]);
  b.add(grained(2), 'gold', WHITE, [0, HIGH + 0.03, 0], [0.05, 0.05, DEEP + 0.1]);
}

const PROPS = { pole, stretcher, tent };
export type PropKind = keyof typeof PROPS;

/** Cloth takes the colour of each instance. */
export function prop(kind: PropKind, low: boolean): Mesh {
  // The shape is built anew at each call, while the material is shared by all props of a tier.
  const b = new Builder();
  PROPS[kind](b);
  return new Mesh(b.done(), atlasMaterial(low));
}
