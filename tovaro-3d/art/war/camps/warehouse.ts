/*
 * Writes a closed stone house into the pieces of a camp site, then its door, barred windows, roof
 * and signs, and the goods in front. Flat details are boxes that stand a little out of the surface
 * behind them, so their depths must keep their order.
 */
import { BOTH, range } from '../../../core/series.ts';
import { box, HOUSE, lantern } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { barrel, crate, sack } from '../../props/goods.ts';
import type { CampSite } from './camp.ts';
import { plaque, teamFlag } from './props.ts';

/** A store of stone, with goods at its door. */
export function warehouse({ p, look }: CampSite): void {
  box(p, [0, 0.12, 0], [3.9, 0.24, 2.9], HOUSE.stoneDark);
  box(p, [0, 1.2, 0], [3.6, 2.2, 2.6], HOUSE.stone);
  // Joints of the masonry, at heights from 0.5 to 2.1. They stand out of the wall by 0.01.
  for (const i of range(5)) box(p, [0, 0.5 + 0.4 * i, 0], [3.62, 0.03, 2.62], HOUSE.stoneDark);
  for (const x of BOTH) for (const z of BOTH) box(p, [1.78 * x, 1.2, 1.28 * z], [0.24, 2.2, 0.24], HOUSE.stoneDark);

  box(p, [0, 1.04, 1.31], [1.6, 1.84, 0.08], HOUSE.teakDark);
  for (const side of BOTH) {
    // Each leaf runs from 0.02 to 0.68, so a dark gap of 0.04 stays between the two.
    box(p, [0.35 * side, 0.98, 1.34], [0.66, 1.7, 0.08], HOUSE.teak);
    for (const y of [0.5, 1.45]) box(p, [0.35 * side, y, 1.39], [0.62, 0.08, 0.03], HOUSE.iron);
    box(p, [1.3 * side, 1.7, 1.31], [0.3, 0.4, 0.06], 0x2a1a10);
    for (const x of BOTH) box(p, [1.3 * side + 0.06 * x, 1.7, 1.34], [0.03, 0.4, 0.03], HOUSE.iron);
  }

  roofTier(p, [0, 2.3, 0], [4.5, 1.3, 3.4], { colour: HOUSE.tile, trim: HOUSE.gold, hang: true, chofa: true });
  // The board's back lies at 1.76 - 0.06 = 1.7, half the roof's depth, so it sits right before the
  // gable.
  plaque(p, [0, 2.75, 1.76], look, 0.6);
  lantern(p.frame([0.95, 1.95, 1.5], 0, 1.5), [0, 0, 0]);

  crate(p, [-1.4, 0, 1.85]);
  crate(p, [-1.36, 0.5, 1.83], 0.38, 0.4);
  barrel(p, [-0.9, 0, 1.95]);
  sack(p, [1.2, 0, 1.8]);
  sack(p, [1.66, 0, 1.85]);
  teamFlag(p, [2.5, 0, 1.8], 3.2, look);
}
