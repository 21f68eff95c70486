/** What the fields give, and what it is handled with. */

import { HALL, type Place, U } from '../kit/place.ts';

export const RICE = 0xe8c668;
const STRAW = 0xd8b45a;

/** Ears of rice, bound together, hanging from the origin. */
export function sheaf(place: Place): void {
  place.cyl([0, -0.06, 0], [0.02, 0.14, 0.02], HALL.ink);
  place.cone([0, -0.28, 0], [0.22, 0.36, 0.2], STRAW);
  place.cyl([0, -0.17, 0], [0.12, 0.05, 0.12], HALL.red);
  for (let i = 0; i < 6; i++) {
    const ear = place.at([0, -0.3, 0], [0, (i * Math.PI) / 3, 0]);
    ear.sph([0.075, -0.2, 0], [0.06, 0.2, 0.06], RICE);
  }
}

/** A flat basket in which rice is thrown and caught, on a wall. */
export function winnowingTray(place: Place, w: number): void {
  place.cyl([0, 0, 0.02], [w, 0.03, w], HALL.bamboo, [Math.PI / 2, 0, 0]);
  for (const share of [0.8, 0.55, 0.3]) place.add(U.torus, [0, 0, 0.035], [share * w, share * w, 0.2], 0xa8824a);
  place.add(U.torus, [0, 0, 0.03], [w, w, 1], 0x8a6434);
}
