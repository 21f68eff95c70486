/** The cloth and metal that a war elephant wears. */

import { BOTH } from '../../../core/series.ts';
import { solid } from '../../../core/shapes.ts';
import { GEM, metalOf, type Recipe, stripOf, WHITE } from './recipe.ts';
import { patch, spike } from './shapes.ts';

/**
 * Level 1 wears none of this. In low detail only the cloth on the flanks remains, and the gems and
 * side spikes are for level 3 alone.
 */
export function elephantArmour({ b, hi, lv }: Recipe): void {
  if (lv === 1) return;
  for (const side of BOTH) {
    const flank = hi ? patch(14, 3, 0.12, 0.54, 1, side / 2) : patch(6, 2, 0.12, 0.54, 1, side / 2);
    // Slightly wider and higher than the body's 1.35 by 1.15, so that the cloth lies over the
    // hide.
    b.add(flank, 'capar', WHITE, [0, 1.15, -0.05], [1.42, 1.25, 1.55]);
  }
  if (!hi) return;
  b.add(patch(10, 2, 0.35, 0.7, 0.7), 'capar', WHITE, [0, 1.1, 0.7], [1, 1, 0.9]);
  // On the forehead, small enough to leave the eyes free.
  b.add(
    patch(12, 4, 0, 0.22, 2, 0, stripOf(lv, 0.5)),
    metalOf(lv),
    WHITE,
    [0, 1.35, 1.05],
    [0.92, 0.92, 0.88],
    [0.8, 0, 0],
    0,
    2,
  );
  b.add(spike(6), 'gold', WHITE, [0, 1.86, 1.1], [0.09, 0.26, 0.09]);
  if (lv < 3) return;
  const gem = solid(8);
  b.add(gem, 'gem', GEM.red, [0, 1.66, 1.375], [0.13, 0.16, 0.08]);
  b.add(gem, 'gem', GEM.red, [0, 2, 1.1], [0.06, 0.08, 0.06]);
  for (const side of BOTH) {
    b.add(gem, 'gem', GEM.green, [0.15 * side, 1.67, 1.31], [0.07, 0.08, 0.06]);
    // The turn changes sign with the side, so both spikes lean outwards.
    b.add(spike(), 'gold', WHITE, [0.22 * side, 1.8, 1.1], [0.07, 0.3, 0.07], [0, 0, -0.6 * side]);
  }
}
