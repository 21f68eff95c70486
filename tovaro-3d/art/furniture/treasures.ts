/** Pieces of furniture that exist only once in this form; the front is +z. */

import { GOLD, HALL, type Place, polish, U } from '../kit/place.ts';
import { archTop, gable } from '../kit/shapes.ts';

/**
 * Builds a rosewood cabinet and a floor seat with a bolster, both from layered solids. Ornament is
 * placed a few millimetres in front of the surface that carries it, so depth order matters:
 * pulling a panel forward can swallow the gold on it. The two dark paints are shared by the
 * cabinet's parts, while the seat has its own plain colours further down.
 */
const ROSEWOOD = polish(0x5a1e1a);
const DARK = polish(0x3e120e);

/** Two carved doors, a crest and claw feet. */
export function rosewoodCabinet(place: Place): void {
  place.box([0, 0.97, -0.1], [1.08, 1.56, 0.54], ROSEWOOD);
  for (const side of [-1, 1]) {
    // A frame for one door, so that the panel, ring and flower below are given from the door's
    // middle and serve both sides.
    const door = place.at([0.27 * side, 0.97, 0.18]);
    door.box([0, 0, 0], [0.5, 1.46, 0.02], DARK);
    door.box([0, 0, 0.012], [0.38, 1.22, 0.014], ROSEWOOD);
    door.add(U.torus, [0, 0, 0.02], [0.26, 0.62, 0.25], GOLD);
    for (const y of [-0.43, 0, 0.43]) door.add(U.box, [0, y, 0.024], [0.09, 0.09, 0.02], GOLD, [0, 0, Math.PI / 4]);
    for (let i = 0; i < 6; i++) {
      const a = (Math.PI * i) / 3;
      // Six petals, 60° apart; the turn by `a` points the long side of each one outward.
      door.add(U.sph, [0.08 * Math.cos(a), 0.1 * Math.sin(a), 0.02], [0.09, 0.05, 0.015], GOLD, [0, 0, a]);
    }
    place.sph([0.05 * side, 0.95, 0.21], [0.05, 0.06, 0.04], GOLD);
    for (const z of [0.14, -0.32]) {
      place.box([0.48 * side, 0.1, z], [0.11, 0.17, 0.11], DARK);
      place.sph([0.48 * side, 0.035, z + 0.04], [0.12, 0.07, 0.11], GOLD);
    }
  }
  place.box([0, 1.79, -0.1], [1.2, 0.08, 0.62], DARK);
  place.box([0, 1.845, -0.1], [1.2, 0.03, 0.62], GOLD);
  place.add(archTop(), [0, 1.85, 0.14], [0.98, 0.62, 0.04], DARK);
  // The smaller arch stands 15 mm further forward, which leaves the dark one visible as a border.
  place.add(archTop(), [0, 1.85, 0.155], [0.8, 0.48, 0.03], ROSEWOOD);
  for (let i = -2; i <= 2; i++)
    place.add(U.sph, [0.07 * i, 1.97 - 0.01 * Math.abs(i), 0.178], [0.05, 0.17, 0.02], GOLD, [0, 0, -0.35 * i]);
  place.sph([0, 2.17, 0.14], [0.08, 0.09, 0.06], GOLD);
  place.box([0, 0.19, 0.185], [1.0, 0.03, 0.02], GOLD);
}

const LEATHER = 0x8a5230;
const SADDLE = 0x6e3e22;
const RED = 0xb02a1e;

/** A seat on the floor with a three-sided bolster, as one leans on in Thai houses. */
export function leatherCushion(place: Place): void {
  place.box([0, 0.07, 0.22], [1.0, 0.13, 0.7], LEATHER);
  for (const x of [-0.33, 0, 0.33]) {
    place.add(U.sph, [x, 0.125, 0.22], [0.31, 0.06, 0.64], LEATHER);
    // Half the pitch of 0.33 to the left of a pad's middle, where two pads meet.
    place.box([x - 0.165, 0.137, 0.22], [0.012, 0.012, 0.62], HALL.cream);
  }
  for (const z of [-0.13, 0.57]) place.box([0, 0.07, z], [1.02, 0.15, 0.03], RED);
  for (const side of [-1, 1]) {
    place.box([0.51 * side, 0.07, 0.22], [0.03, 0.15, 0.72], RED);
    // The quarter turn about y makes the triangle's width run along z. These ends are larger than
    // the bolster's 0.62 by 0.52 and show as a red rim.
    place.add(gable(), [0.46 * side, 0, -0.3], [0.66, 0.55, 0.03], RED, [0, Math.PI / 2, 0]);
    place.add(U.cone4, [0.478 * side, 0.2, -0.3], [0.16, 0.02, 0.16], GOLD, [0, 0, (-side * Math.PI) / 2]);
    place.box([0.62 * side, 0.12, 0.15], [0.25, 0.23, 0.36], SADDLE);
    place.box([0.62 * side, 0.12, 0.335], [0.26, 0.24, 0.02], RED);
    place.sph([0.62 * side, 0.12, 0.345], [0.1, 0.1, 0.02], GOLD);
  }
  place.add(gable(), [0, 0, -0.3], [0.62, 0.52, 0.9], LEATHER, [0, Math.PI / 2, 0]);
  // The slope of the bolster's front, from half its base and its height: about 0.54 radians from
  // upright. Halfway up, the face lies at z = −0.3 + 0.31 / 2 = −0.145, where the seams are
  // centred.
  const lean = Math.atan2(0.31, 0.52);
  for (let i = 0; i < 4; i++) place.box([(i - 1.5) * 0.226, 0.27, -0.145], [0.014, 0.5, 0.014], SADDLE, [-lean, 0, 0]);
  place.box([0, 0.27, -0.143], [0.88, 0.014, 0.014], SADDLE);
}
