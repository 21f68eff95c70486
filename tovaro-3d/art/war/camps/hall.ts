/*
 * Writes the hall into the pieces of a camp site from bottom to top: plinth and steps, the room
 * with its door and windows, a row of columns in front, three roofs, and last the team's signs.
 * Everything is placed by plain numbers about the middle of the site, so parts that touch have to
 * be moved together.
 */
import { BOTH } from '../../../core/series.ts';
import { box, cyl, HOUSE, lantern, steps, windowBox } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import type { CampSite } from './camp.ts';
import { banner, plaque, teamFlag } from './props.ts';

const RED = 0xa83a26;

/** Where the legion meets: a small hall on a plinth, under stacked roofs. */
export function hall({ p, look }: CampSite): void {
  box(p, [0, 0.33, 0], [4.4, 0.66, 3.2], HOUSE.stone);
  box(p, [0, 0.68, 0], [4.5, 0.06, 3.3], 0xd8cdb2);
  steps(p, [0, 1.72], { top: 0.7, n: 4, w: 1.6, colour: HOUSE.stone });

  box(p, [0, 1.65, -0.25], [3.4, 1.9, 2.1], HOUSE.cream);
  box(p, [0, 0.8, -0.25], [3.46, 0.2, 2.16], HOUSE.teak);
  // The wall ends at z = 0.8. This board reaches 0.83 and the dark door 0.855, so 0.07 of gold
  // shows on either side of the door.
  box(p, [0, 1.42, 0.81], [1.14, 1.46, 0.04], HOUSE.gold);
  box(p, [0, 1.4, 0.83], [1, 1.4, 0.05], 0x2a1a10);
  for (const side of BOTH) {
    windowBox(p, [1.15 * side, 1.7, 0.81], 0.42, 0.7, HOUSE.gold);
    // The quarter turn makes the window face out to its side, just beyond the wall's end at 1.7.
    windowBox(p.frame([1.71 * side, 1.7, -0.25], (side * Math.PI) / 2), [0, 0, 0], 0.5, 0.7, HOUSE.gold);
  }

  for (const x of [-1.95, -0.85, 0.85, 1.95]) {
    cyl(p, [x, 1.7, 1.3], [0.2, 2, 0.2], RED);
    for (const y of [0.78, 2.56]) box(p, [x, y, 1.3], [0.28, 0.14, 0.28], HOUSE.gold);
  }
  box(p, [0, 2.68, 1.3], [4.3, 0.14, 0.2], RED);
  roofTier(p, [0, 2.7, 0.05], [5.1, 0.8, 3.9], { colour: HOUSE.tileDark, trim: HOUSE.gold, hang: true });
  // Each roof is smaller than the one below and starts higher, so the lower eaves stay in sight.
  roofTier(p, [0, 3.08, 0], [4.2, 1.5, 3.3], { colour: HOUSE.tile, trim: HOUSE.gold, hang: true });
  roofTier(p, [0, 3.62, 0], [3.1, 1.45, 2.5], { colour: HOUSE.tileDark, trim: HOUSE.gold, hang: true, chofa: true });

  // Its upper edge, at about 2.62, just meets the beam's underside at 2.61, so it seems to hang
  // there.
  plaque(p, [0, 2.36, 1.44], look, 0.62);
  for (const side of BOTH) {
    // 1.4 is the middle between the columns at 0.85 and 1.95.
    banner(p, [1.4 * side, 1.75, 1.34], 1.2, look);
    lantern(p.frame([2.2 * side, 2.4, 1.7], 0, 1.6), [0, 0, 0]);
  }
  teamFlag(p, [2.8, 0, 2], 4.2, look, 1.1);
}
