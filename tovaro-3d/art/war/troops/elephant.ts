/** Elephants: wild, saddled, and with their crew of war. */

import type { BufferGeometry } from 'three';
import { finish } from '../../../core/frame.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { cone, ring, sphere } from '../../../core/shapes.ts';
import { PART } from '../builder.ts';
import { elephantArmour } from './elephant-armour.ts';
import { elephantRiders } from './elephant-riders.ts';
import { howdah, saddle } from './howdah.ts';
import { metalOf, type Recipe, recipe, type Shaping, WHITE } from './recipe.ts';
import { hose, patch, rod, spike } from './shapes.ts';

interface ElephantOptions {
  /**
   * Without it the shaping ends after the tusks: no armour, no saddle, no riders, whatever
   * `riders` says.
   */
  tack?: boolean;
  /** They need tack. */
  riders?: boolean;
  tusks?: boolean;
}

/**
 * The path of the trunk from the face down. `body` puts the tip at the last of these points with
 * numbers of its own, so both must change together.
 */
const TRUNK: readonly Vec3[] = [
  [0, 1.3, 1.3],
  [0, 0.95, 1.62],
  [0, 0.55, 1.6],
  [0, 0.3, 1.45],
];

/**
 * Runs all portions at once, for callers that cannot wait; the generator below hands back control
 * between them.
 */
export const elephantGeo = (...args: Parameters<typeof shapeElephant>): BufferGeometry =>
  finish(shapeElephant(...args));

export function* shapeElephant(lod: number, lv: number, team: number, options: ElephantOptions = {}): Shaping {
  const { tack = true, riders = true, tusks = true } = options;
  const k = recipe(lod, lv, team);
  body(k);
  yield;
  legs(k, tack);
  if (tusks) ivory(k, tack);
  yield;
  // A wild elephant is complete here.
  if (!tack) return yield* k.b.assemble();
  elephantArmour(k);
  yield;
  if (lv === 1) saddle(k);
  else howdah(k);
  yield;
  if (riders) yield* elephantRiders(k);
  yield;
  return yield* k.b.assemble();
}

function body({ b, hi }: Recipe): void {
  const none: Vec3 = [0, 0, 0];
  b.add(hi ? sphere(16, 12) : sphere(8, 6), 'hide', WHITE, [0, 1.1, 0], [1.35, 1.15, 1.85], none, 0, 2);
  b.add(hi ? sphere(14, 10) : sphere(6, 5), 'hide', WHITE, [0, 1.35, 1.05], [0.85, 0.85, 0.8]);
  for (const side of BOTH) {
    const ear = hi ? sphere(10, 6) : sphere(5, 3);
    b.add(ear, 'hide', 0xe8d8d8, [0.5 * side, 1.4, 0.92], [0.12, 0.75, 0.6], [0, -0.3 * side, 0], PART.ears);
    const eye = hi ? patch(6, 4, 0, 1, 1) : patch(4, 3, 0, 1, 1);
    b.add(eye, 'eye', WHITE, [0.3 * side, 1.5, 1.29], [0.09, 0.1, 0.05], [-0.2, 0.8 * side, 0]);
  }
  b.add(cone(hi ? 6 : 4), 'hide', WHITE, [0, 1, -0.95], [0.08, 0.5, 0.08], [-2.7, 0, 0]);
  // The hose and the tip carry the same part, or the tip would come off when the trunk moves.
  b.add(hose(TRUNK, 0.13, hi ? 10 : 4, hi ? 7 : 4), 'hide', WHITE, none, [1, 1, 1], none, PART.trunk);
  if (hi) b.add(sphere(7, 5), 'hide', 0xe8d8d8, [0, 0.3, 1.45], [0.25, 0.16, 0.25], [0.9, 0, 0], PART.trunk);
}

/** Diagonal pairs step together. */
function legs({ b, hi, lv }: Recipe, tack: boolean): void {
  for (const x of [-0.38, 0.38])
    for (const z of [-0.55, 0.55]) {
      // Both signs alike give legA, so (-0.38, -0.55) and (0.38, 0.55) step together and the other
      // two are legB.
      const part = x < 0 === z < 0 ? PART.legA : PART.legB;
      // Stands on the ground and reaches 0.85 high, well into the belly, whose underside is at
      // about 0.53.
      b.add(rod(hi ? 10 : 5, 0.5, 0.56), 'hide', WHITE, [x, 0.425, z], [0.34, 0.85, 0.34], undefined, part);
      if (!hi) continue;
      const nails = patch(8, 2, 0.3, 0.7, 0.9);
      b.add(nails, 'ivory', 0xd8ccb0, [x, 0.045, z + 0.01], [0.39, 0.11, 0.39], undefined, part);
      if (tack && lv > 1)
        b.add(ring(0.07, 12, 4), metalOf(lv), WHITE, [x, 0.18, z], [0.37, 0.37, 0.5], [Math.PI / 2, 0, 0], part);
    }
}

function ivory({ b, hi, lv }: Recipe, tack: boolean): void {
  // A little more than a quarter turn, so the tusks point forwards and slightly down.
  const ahead: Vec3 = [1.9, 0, 0];
  for (const side of BOTH) {
    b.add(cone(hi ? 8 : 4), 'ivory', WHITE, [0.22 * side, 0.95, 1.5], [0.09, 0.5, 0.09], ahead);
    // The middle of the gold lies 0.155 further along the tusk's own line, so its point ends just
    // beyond the ivory. A new angle or place for the tusk needs new numbers here.
    if (hi && tack && lv === 3) b.add(spike(6), 'gold', WHITE, [0.22 * side, 0.9, 1.647], [0.045, 0.21, 0.045], ahead);
  }
}
