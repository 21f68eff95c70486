/** The open places of a camp: where the legion trains, and where its flag flies. */

import { BOTH, range } from '../../../core/series.ts';
import { pyramid } from '../../../core/shapes.ts';
import { add, box, cone, cyl, HOUSE } from '../../kit/prims.ts';
import type { CampSite } from './camp.ts';
import { dummy, rack, target, teamFlag } from './props.ts';

/**
 * The colour of the training floor.
 */
const SAND = 0xd8c090;

/**
 * The sand goes to `ground` and all else to `p`, so that fire can reach the fence and the stand
 * but not the floor. What stands on the sand starts at its top, 0.06.
 */
export function trainingGround({ p, ground, look }: CampSite): void {
  box(ground, [0, 0.03, 0], [5, 0.06, 3.6], SAND);
  for (const z of BOTH)
    for (const i of range(9)) {
      // Nine posts from -2.4 to 2.4; the fifth, i = 4, falls on 0.
      const x = 0.6 * i - 2.4;
      // The way in.
      if (z > 0 && i === 4) continue;
      cyl(p, [x, 0.32, 1.76 * z], [0.08, 0.64, 0.08], HOUSE.teak);
    }
  for (const y of [0.28, 0.52]) {
    box(p, [0, y, -1.76], [5, 0.05, 0.05], HOUSE.teak);
    // In front the rail is in two halves, each from 0.6 to 2.5, so the gap ends at the posts
    // beside it.
    for (const side of BOTH) box(p, [1.55 * side, y, 1.76], [1.9, 0.05, 0.05], HOUSE.teak);
  }
  for (const x of [-0.7, 0.1]) dummy(p, [x, 0.06, -0.9]);
  for (const x of [1.1, 2]) target(p, [x, 0.06, -1.1]);

  const stand = p.frame([-1.85, 0.06, -0.1]);
  box(stand, [0, 0.35, 0], [1.1, 0.7, 1.2], HOUSE.teakLight);
  // Each step's middle is at half its height, so all stand on the ground while their tops go down:
  // 0.56, 0.34, 0.12.
  for (const i of range(3)) box(stand, [0.65 + 0.18 * i, 0.28 - 0.11 * i, 0], [0.2, 0.56 - 0.22 * i, 0.6], HOUSE.teak);
  for (const x of BOTH) for (const z of BOTH) cyl(stand, [0.48 * x, 1.15, 0.52 * z], [0.07, 0.9, 0.07], HOUSE.teak);
  add(stand, pyramid(), [0, 1.85, 0], [1.5, 0.55, 1.6], HOUSE.tile);
  cone(stand, [0, 2.22, 0], [0.08, 0.3, 0.08], HOUSE.gold);

  rack(p, [1.5, 0.06, 0.9], false);
  teamFlag(p, [2.4, 0.06, 1.76], 2.8, look);
}

/**
 * A stepped plinth under one large flag.
 */
export function flagpole({ p, look }: CampSite): void {
  box(p, [0, 0.2, 0], [1.3, 0.4, 1.3], HOUSE.stone);
  box(p, [0, 0.5, 0], [0.9, 0.2, 0.9], HOUSE.stoneDark);
  box(p, [0, 0.62, 0], [0.95, 0.04, 0.95], HOUSE.gold);
  // Stays from the corners to the pole.
  for (const x of BOTH)
    for (const z of BOTH) cyl(p, [0.25 * x, 1.22, 0.25 * z], [0.025, 1.3, 0.025], 0xc8a868, [-0.36 * z, 0, 0.36 * x]);
  // The pole starts inside the gilded plate, which lies from 0.6 to 0.64, so no gap shows at its
  // foot.
  teamFlag(p, [0, 0.6, 0], 4.2, look, 1.8);
}
