/** The household's altar: a seated figure on two tiers, with flowers, candles and incense. */

import { glow } from '../kit/glow.ts';
import { GOLD, HALL, type Place, U } from '../kit/place.ts';
import { archTop } from '../kit/shapes.ts';
import { lotus } from './plants.ts';

/**
 * Stacks a gilded altar from the floor up: a red chest with a gold top at 0.83, a smaller tier on
 * it, then the figure before its back panel. `shrine` is the entry; it opens a frame on the upper
 * tier with `place.at` and lets `seatedFigure` build there from its own origin. The offerings
 * stand on the lower top, so their heights follow from 0.83. Changing a tier's height means moving
 * what rests on it by hand.
 */
const AWAY = [Math.PI / 2, 0, 0] as const;

/** About 0.75 m high, facing +z. */
export function seatedFigure(place: Place): void {
  place.cyl([0, 0.03, 0], [0.5, 0.06, 0.4], GOLD);
  for (let i = 0; i < 12; i++) {
    const a = (2 * Math.PI * i) / 12;
    place.sph([0.22 * Math.cos(a), 0.07, 0.17 * Math.sin(a)], [0.11, 0.07, 0.09], GOLD);
  }
  place.add(U.sph, [0, 0.15, 0.03], [0.48, 0.14, 0.3], GOLD);
  for (const side of [-1, 1]) {
    // The turn swings the outer ends towards +z, so the two flattened spheres read as folded legs.
    place.add(U.sph, [0.17 * side, 0.16, 0.06], [0.22, 0.11, 0.2], GOLD, [0, -0.5 * side, 0]);
    place.add(U.sph, [0.15 * side, 0.36, 0.02], [0.08, 0.28, 0.1], GOLD, [0.1, 0, 0.3 * side]);
  }
  place.sph([0, 0.2, 0.13], [0.18, 0.05, 0.1], GOLD);
  place.add(U.sph, [0, 0.33, -0.01], [0.26, 0.36, 0.18], GOLD);
  place.cyl([0, 0.52, 0], [0.08, 0.08, 0.08], GOLD);
  place.sph([0, 0.6, 0.01], [0.16, 0.19, 0.16], GOLD);
  place.sph([0, 0.7, 0], [0.1, 0.08, 0.1], GOLD);
  place.cone([0, 0.79, 0], [0.045, 0.14, 0.045], GOLD);
}

export function shrine(place: Place): void {
  place.box([0, 0.4, 0], [1.5, 0.72, 0.64], HALL.red);
  place.box([0, 0.04, 0], [1.6, 0.08, 0.7], HALL.redDeep);
  place.box([0, 0.8, 0], [1.7, 0.06, 0.72], GOLD);
  for (let i = -1; i <= 1; i++) {
    place.box([0.48 * i, 0.41, 0.325], [0.4, 0.52, 0.012], HALL.redDeep);
    place.add(U.box, [0.48 * i, 0.41, 0.332], [0.15, 0.15, 0.02], GOLD, [0, 0, Math.PI / 4]);
  }
  place.box([0, 0.98, -0.12], [0.96, 0.3, 0.42], HALL.red);
  place.box([0, 1.15, -0.12], [1.06, 0.05, 0.48], GOLD);
  // Seven points hang at a pitch of 0.14: the half turn about x sends the tips down, and their
  // broad ends hide in the gold slab above.
  for (let i = 0; i < 7; i++)
    place.add(U.cone4, [(i - 3) * 0.14, 1.07, 0.094], [0.11, 0.13, 0.02], GOLD, [Math.PI, 0, 0]);
  // Behind the figure a gilded leaf shines.
  place.box([0, 1.5, -0.3], [0.72, 0.66, 0.03], HALL.redDeep);
  place.add(archTop(), [0, 1.82, -0.298], [0.72, 0.72, 0.03], HALL.redDeep);
  place.add(U.torus, [0, 1.72, -0.275], [0.56, 0.66, 0.3], GOLD);
  // The slab's top is at 1.15 + 0.025 = 1.175, so the figure's base sinks 5 mm into it.
  seatedFigure(place.at([0, 1.17, -0.12]));
  for (const side of [-1, 1]) {
    place.cyl([0.6 * side, 0.85, 0.16], [0.13, 0.04, 0.13], GOLD);
    place.cyl([0.6 * side, 0.97, 0.16], [0.055, 0.2, 0.055], HALL.white);
    place.sph([0.6 * side, 1.11, 0.16], [0.04, 0.09, 0.04], glow(0xffb850, 1.2));
    lotus(place.at([0.68 * side, 0.83, -0.12], undefined, 0.85), 0x2f5a8a);
  }
  place.cyl([0, 0.87, 0.2], [0.16, 0.09, 0.16], GOLD);
  for (let i = -1; i <= 1; i++) {
    place.cyl([0.03 * i, 1.0, 0.2], [0.01, 0.2, 0.01], HALL.red, [0, 0, -0.12 * i]);
    // The embers sit on the tips of the fanned sticks: 0.03 + 0.1 · sin 0.12 is about 0.042.
    place.sph([0.042 * i, 1.1, 0.2], [0.016, 0.02, 0.016], glow(0xff6a2a, 1.2));
  }
  for (const side of [-1, 1]) place.add(U.torus, [0.3 * side, 0.845, 0.2], [0.17, 0.17, 1], 0xf2c84a, AWAY);
}
