/** What a war elephant carries: a plain saddle, then a howdah under one canopy, then a gilded one under three. */

import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { box, cone, ring, solid } from '../../../core/shapes.ts';
import { PART } from '../builder.ts';
import { GEM, type Recipe, WHITE } from './recipe.ts';
import { capeGeo, dome, rod, spike } from './shapes.ts';

const MIDDLE = -0.15;
/** The posts' feet stand in the corners of the box. */
const POSTS = [-0.62, 0.32];

/** Fills the gap between the round back and what stands on it. */
function cushion({ b, hi, team }: Recipe): void {
  b.add(dome(hi ? 12 : 7, hi ? 3 : 2), 'cape', team, [0, 1.42, MIDDLE], [1.38, 1.02, 1.5]);
}

export function saddle(k: Recipe): void {
  const { b, hi } = k;
  cushion(k);
  b.add(box(), 'wood', WHITE, [0, 2, MIDDLE], [0.9, 0.16, 0.9]);
  for (const side of BOTH) b.add(box(), 'wood', WHITE, [0.34 * side, 1.8, MIDDLE], [0.1, 0.28, 0.9]);
  b.add(rod(hi ? 12 : 8, 0.5, 0.5, true), 'rope', WHITE, [0, 1.1, MIDDLE], [1.36, 0.06, 1.16], [Math.PI / 2, 0, 0]);
}

export function howdah(k: Recipe): void {
  const { b, hi, lv } = k;
  const rich = lv === 3;
  cushion(k);
  b.add(box(), rich ? 'carve' : 'wood', WHITE, [0, 1.94, MIDDLE], [0.95, 0.44, 1.05]);
  if (hi) {
    for (const y of [1.73, 2.16]) b.add(box(), 'gold', WHITE, [0, y, MIDDLE], [0.99, 0.035, 1.09]);
    for (const side of BOTH)
      b.add(box(), rich ? 'gold' : 'wood', WHITE, [0.44 * side, 2.36, MIDDLE], [0.04, 0.04, 0.96]);
  }
  for (const x of [-0.42, 0.42])
    for (const z of POSTS) b.add(rod(hi ? 6 : 4), rich ? 'gold' : 'wood', WHITE, [x, 2.66, z], [0.05, 1.02, 0.05]);
  const tiers = rich ? 3 : 1;
  for (let i = 0; i < tiers; i++) canopy(k, 3.32 + 0.27 * i, 1.35 - 0.36 * i, i === 0);
  const top = 3.32 + 0.27 * tiers;
  b.add(spike(hi ? 8 : 4), 'gold', WHITE, [0, top + 0.12, MIDDLE], [0.09, 0.5, 0.09]);
  if (!rich) return;
  if (hi) {
    b.add(solid(8), 'gem', GEM.red, [0, top + 0.38, MIDDLE], [0.06, 0.08, 0.06]);
    for (const i of [0, 1])
      b.add(
        ring(0.12, 10, 4),
        'gold',
        WHITE,
        [0, top - 0.06 + 0.08 * i, MIDDLE],
        [0.16 - 0.05 * i, 0.16 - 0.05 * i, 0.16],
        [Math.PI / 2, 0, 0],
      );
  }
  banner(k);
}

function canopy({ b, hi, lv, team }: Recipe, y: number, w: number, lowest: boolean): void {
  const [cloth, color] = lowest ? (['cape', team] as const) : (['capar', WHITE] as const);
  b.add(cone(4, true), cloth, color, [0, y, MIDDLE], [w, 0.34, 1.05 * w]);
  if (!hi) return;
  const eave: Vec3 = [w * Math.SQRT1_2, 0.04, 1.05 * w * Math.SQRT1_2];
  b.add(box(), 'gold', WHITE, [0, y - 0.17, MIDDLE], eave);
  if (lv < 3) return;
  for (const x of BOTH)
    for (const z of BOTH)
      b.add(
        cone(4),
        'gold',
        WHITE,
        [(eave[0] / 2 + 0.02) * x, y - 0.1, MIDDLE + (eave[2] / 2 + 0.02) * z],
        [0.04, 0.16, 0.04],
        [0.45 * z, 0, -0.45 * x],
      );
}

/** It flies backwards from its pole. */
function banner({ b, hi, team }: Recipe): void {
  const [x, z] = [-0.42, -0.62];
  b.add(rod(hi ? 6 : 4), 'gold', WHITE, [x, 3.4, z], [0.03, 1.6, 0.03]);
  const cloth = hi ? capeGeo(0.5, 0.36, 3, 5, 3) : capeGeo(0.5, 0.36, 3, 2, 1);
  b.add(cloth, 'cloth', team, [x, 3.95, z - 0.18], [1, 1, 1], [0, Math.PI / 2, Math.PI / 2], PART.cloth);
}
