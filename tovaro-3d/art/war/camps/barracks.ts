/*
 * Writes one building into the pieces of a camp site, from the ground up: stilts and floor, walls,
 * veranda, roof, then what shows whose house it is. Parts meet only by their numbers, so a changed
 * height or depth has to be carried on to what stands on it or hangs from it.
 */
import { BOTH, range } from '../../../core/series.ts';
import { box, cyl, HOUSE, lantern, steps, windowBox } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import type { CampSite } from './camp.ts';
import { banner, rack, teamFlag } from './props.ts';

const THATCH = 0xc8a860;

/** A long house on stilts, with a veranda and a thatched roof. */
export function barracks({ p, look }: CampSite): void {
  for (const x of [-2.2, -1.1, 0, 1.1, 2.2])
    for (const z of [-1.1, 0.9]) cyl(p, [x, 0.3, z], [0.16, 0.6, 0.16], HOUSE.teakDark);
  box(p, [0, 0.63, 0], [5, 0.12, 2.5], HOUSE.teakLight);
  steps(p, [0, 1.34], { top: 0.6, n: 3, w: 0.9, colour: HOUSE.teak });

  box(p, [0, 1.4, -0.55], [4.8, 1.45, 1.2], HOUSE.wood);
  // Each strip is 0.02 larger than the wall, so it stands out by 0.01 all round and isn't hidden
  // inside.
  for (const y of range(4)) box(p, [0, 0.95 + 0.3 * y, -0.55], [4.82, 0.025, 1.22], HOUSE.teak);
  box(p, [0, 1.28, 0.06], [0.7, 1.2, 0.05], 0x2a1a10);
  for (const x of [-1.9, -1.1, 1.1, 1.9]) windowBox(p, [x, 1.42, 0.06], 0.42, 0.5, HOUSE.teakDark);
  for (const x of [-2.4, -1.2, -0.5, 0.5, 1.2, 2.4]) cyl(p, [x, 1.4, 1.15], [0.1, 1.5, 0.1], HOUSE.teak);
  // Each rail runs from 0.5 to 2.4 and leaves the middle open for the steps.
  for (const side of BOTH) box(p, [1.45 * side, 1, 1.15], [1.9, 0.06, 0.06], HOUSE.teak);

  // The ridge runs along the house.
  const roof = p.frame([0, 0, 0], Math.PI / 2);
  // In the turned frame x runs across the house, so 3.5 spans the floor's depth of 2.5 and 5.7 its
  // length of 5.
  roofTier(roof, [0, 2.08, 0], [3.5, 1.35, 5.7], { colour: THATCH, trim: HOUSE.wood });
  // Each hangs midway between two posts: 1.8 between 1.2 and 2.4, 0.85 between 0.5 and 1.2.
  for (const x of [-1.8, -0.85, 0.85, 1.8]) banner(p, [x, 1.62, 1.22], 0.8, look);
  lantern(p.frame([0, 1.9, 1.2], 0, 1.5), [0, 0, 0]);
  rack(p, [3.2, 0, 0.6], true);
  teamFlag(p, [-3.1, 0, 1.4], 3.2, look);
}
