/** A great drum on its stand, with two sticks: for alarms on the tower, and for dancers. */

import { HALL, type Place } from '../../../../art/kit/place.ts';

/**
 * Built upwards from the floor; sizes are diameters, so the twelve studs at radius 0.38 sit right
 * on the edge of the 0.76 hoop.
 */
export function drum(place: Place): void {
  for (const side of [-1, 1]) place.box([0.24 * side, 0.06, 0], [0.1, 0.12, 0.7], HALL.teakDark);
  place.cyl([0, 0.42, 0], [0.7, 0.6, 0.7], HALL.red);
  place.cyl([0, 0.42, 0], [0.74, 0.3, 0.74], HALL.red);
  for (const y of [0.15, 0.7]) place.cyl([0, y, 0], [0.76, 0.06, 0.76], HALL.gold);
  place.cyl([0, 0.735, 0], [0.68, 0.02, 0.68], HALL.cloth);
  for (let i = 0; i < 12; i++) {
    const a = (Math.PI * i) / 6;
    place.sph([0.38 * Math.cos(a), 0.7, 0.38 * Math.sin(a)], [0.04, 0.04, 0.04], HALL.teakDark);
  }
  for (const side of [-1, 1]) {
    // At 0.765 the sticks, 0.03 thick, rest just above the skin, whose top is at 0.745; the
    // opposite turns set them at an angle to each other.
    const stick = place.at([0.08 * side, 0.765, 0], [0, 0.5 * side, 0]);
    stick.cyl([0, 0, 0], [0.03, 0.5, 0.03], HALL.teakLight, [Math.PI / 2, 0, 0]);
    stick.sph([0, 0, -0.25], [0.08, 0.08, 0.08], HALL.red);
  }
}
