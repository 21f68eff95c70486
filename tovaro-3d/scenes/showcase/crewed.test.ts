/*
 * Checks the crew stations of the navy kinds against the guns on deck and against one another,
 * measured flat in x and z.
 */
import { expect, test } from 'vitest';
import { NAVY_KINDS } from '../../art/war/ships/navy.ts';
import { navyMarks } from '../../art/war/ships/shapes.ts';
import { STATIONS } from './crewed.ts';

test.each(NAVY_KINDS)('nobody on the %s stands in a gun or in a neighbour', (kind) => {
  const { bow, guns } = navyMarks(kind, true);
  const crew = STATIONS[kind];
  for (const [i, [x, z]] of crew.entries()) {
    for (const { p, dir, heavy } of guns) {
      // Those below deck are in nobody's way.
      if (p[1] < bow[1]) continue;
      // From the muzzle back to the breech.
      const back = (p[0] - x) * dir[0] + (p[2] - z) * dir[2];
      // Clamping gives the point of the barrel nearest to the sailor: one standing before the
      // muzzle is measured from the muzzle itself.
      const along = Math.max(0, Math.min(heavy ? 1.3 : 0.7, back));
      expect(Math.hypot(p[0] - along * dir[0] - x, p[2] - along * dir[2] - z)).toBeGreaterThan(0.25);
    }
    // Only later sailors are compared, so each pair is checked once.
    for (const [ox, oz] of crew.slice(i + 1)) expect(Math.hypot(ox - x, oz - z)).toBeGreaterThan(0.4);
  }
});
