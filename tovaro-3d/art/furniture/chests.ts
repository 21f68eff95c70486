/** Chests and cabinets. */

import { GOLD, HALL, type Place, polish, U } from '../kit/place.ts';
import { archTop } from '../kit/shapes.ts';

/** A chest with a rounded lid; its lock faces +x. */
export function chest(place: Place, body: number, fine = false): void {
  // `fine` only swaps the paints of bands, plinth and trim; every size stays the same, so both
  // kinds of chest take up the same room.
  const band = fine ? GOLD : polish(0x8a7a5a);
  const dark = fine ? HALL.redDeep : HALL.teakDark;
  place.box([0, 0.22, 0], [0.76, 0.4, 0.6], body);
  place.box([0, 0.03, 0], [0.8, 0.06, 0.63], dark);
  place.box([0, 0.42, 0], [0.8, 0.04, 0.63], dark);
  place.add(archTop(), [0, 0.44, 0], [0.78, 0.34, 0.6], body);
  for (const z of [-0.22, 0.22]) {
    // The bands rise from the same 0.44 as the lid, the top of the trim board, but measure 0.81 by
    // 0.37 against its 0.78 by 0.34. That margin keeps them clear of its surface.
    place.add(archTop(), [0, 0.44, z], [0.81, 0.37, 0.06], band);
    place.box([0, 0.22, z], [0.785, 0.42, 0.06], band);
  }
  place.box([0.395, 0.4, 0], [0.03, 0.15, 0.13], band);
  place.sph([0.41, 0.37, 0], [0.02, 0.05, 0.04], HALL.ink);
  for (const end of [-1, 1]) place.add(U.torus, [0, 0.28, 0.31 * end], [0.14, 0.14, 0.3], band);
}

/** A wardrobe with two doors, 1 m wide. */
export function cabinet(place: Place, wood: number, field: number): void {
  place.box([0, 0.9, -0.1], [0.94, 1.62, 0.5], wood);
  place.box([0, 0.05, -0.09], [1.0, 0.1, 0.56], wood);
  place.box([0, 1.74, -0.09], [1.0, 0.08, 0.57], wood);
  place.add(U.cone4, [0, 1.83, -0.09], [0.62, 0.1, 0.3], wood);
  for (const side of [-1, 1]) {
    // Each door is 0.42 wide with its middle 0.235 from the centre line, so it runs from 0.025 to
    // 0.445 and leaves a 0.05 strip of body between the two.
    const door = place.at([0.235 * side, 0.9, 0.155]);
    door.box([0, 0, 0.004], [0.42, 1.5, 0.02], field);
    for (const y of [-0.4, 0.36]) {
      // Depths are stepped so that nothing shares a plane: in the door's own space the field ends
      // at 0.014, this panel at 0.023 and the lozenge at 0.032.
      door.box([0, y, 0.016], [0.31, y < 0 ? 0.52 : 0.62, 0.014], wood);
      door.add(U.box, [0, y, 0.022], [0.11, 0.11, 0.02], GOLD, [0, 0, Math.PI / 4]);
    }
    place.sph([0.05 * side, 0.92, 0.18], [0.045, 0.045, 0.03], GOLD);
    place.box([0.46 * side, 0.9, 0.158], [0.03, 1.56, 0.02], GOLD);
  }
}
