/** Level 3: a white house of two storeys with a teak colonnade, a balcony and tiered roofs with golden tips. */

import { box, bush, HOUSE, lantern, pot, railing, railingZ, steps, windowBox } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import type { House } from './house.ts';

export function whiteHouse({ pieces: p, extras, lit }: House): void {
  box(p, [0, 0.08, -0.15], [3.2, 0.16, 2.8], HOUSE.stoneDark);
  box(p, [0, 0.8, -0.45], [2.7, 1.3, 1.9], HOUSE.white);
  // A band 0.01 proud of the walls on all sides; at equal size the two surfaces would flicker.
  box(p, [0, 0.2, -0.45], [2.72, 0.12, 1.92], HOUSE.teak);
  box(p, [0, 0.62, 0.51], [0.5, 0.9, 0.03], HOUSE.teakDark);
  for (const x of [-0.85, 0.85]) windowBox(p, [x, 0.85, 0.51], 0.42, 0.5, HOUSE.teakDark, lit);

  // The colonnade stands on the plinth's top at 0.16. Its railings close the outer bays and leave
  // the middle one, from -0.45 to 0.45, open for the door and the step.
  for (const x of [-1.35, -0.45, 0.45, 1.35]) {
    box(p, [x, 0.85, 0.85], [0.1, 1.38, 0.1], HOUSE.teak);
    box(p, [x, 1.5, 0.85], [0.16, 0.06, 0.16], HOUSE.gold);
  }
  railing(p, { x: [-1.35, -0.45], y: 0.16, z: 0.85, colour: HOUSE.teak, h: 0.28 });
  railing(p, { x: [0.45, 1.35], y: 0.16, z: 0.85, colour: HOUSE.teak, h: 0.28 });
  steps(p, [0, 1], { top: 0.16, n: 1, w: 0.8, colour: HOUSE.stoneDark });
  roofTier(p, [0, 1.48, -0.2], [3.3, 0.42, 2.7], { colour: HOUSE.tile, trim: HOUSE.gold, hang: true });

  // The upper storey starts at 1.55, inside the lower roof, which rises from 1.48 to 1.9 and so
  // hides the walls' foot.
  box(p, [0, 2.05, -0.55], [2.2, 1, 1.5], HOUSE.white);
  for (const x of [-0.6, 0.6]) windowBox(p, [x, 2.1, 0.21], 0.36, 0.42, HOUSE.teakDark, lit);
  // The balcony rides on the ridge of the roof below.
  box(p, [0, 1.79, 0.5], [1.6, 0.32, 0.6], HOUSE.teak);
  // The balcony's box ends at 1.79 + 0.16 = 1.95, where its railings stand. The side rails run
  // back to the upper front wall at z 0.2.
  railing(p, { x: [-0.78, 0.78], y: 1.95, z: 0.78, colour: HOUSE.teak, h: 0.28 });
  for (const x of [-0.78, 0.78]) railingZ(p, { x, z: [0.21, 0.78], y: 1.95, colour: HOUSE.teak, h: 0.28 });
  roofTier(p, [0, 2.55, -0.55], [2.7, 1.25, 2.1], { colour: HOUSE.tile, trim: HOUSE.gold, chofa: true, hang: true });
  roofTier(p, [0, 2.62, 0.6], [1.9, 0.9, 0.5], { colour: HOUSE.tile, trim: HOUSE.gold, chofa: true });
  for (const x of [-0.42, 0.42]) lantern(p, [x, 1.25, 0.6]);

  if (!extras.yard) bush(p, -1.7, 1.2, 0.8);
  // This corner gives way to a teleport or a shop, the left one to a yard.
  if (!extras.teleport && !extras.shop) bush(p, 1.75, 1, 0.9);
  for (const x of [-0.55, 0.55]) pot(p, x, 1.15);
}
