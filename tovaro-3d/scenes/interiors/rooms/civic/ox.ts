/** A patient ox under its yoke. It stands on its origin and looks towards +z. */

import { HALL, type Place, U } from '../../../../art/kit/place.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import type { RoomKit } from '../../kit/kit.ts';

const COAT = 0xa06a42;
const PALE = 0xe8cfae;
const HOOF = 0x3a2a20;

export function ox(kit: RoomKit, place: Place): void {
  place.sph([0, 0.84, 0], [0.84, 0.78, 1.5], COAT);
  place.sph([0, 0.88, -0.4], [0.82, 0.78, 0.74], COAT);
  place.sph([0, 1.16, 0.38], [0.4, 0.36, 0.46], shaded(COAT, 0.92));
  place.sph([0, 0.64, 0.1], [0.6, 0.5, 1], PALE);
  // Each leg is stacked with overlaps so that no gap shows. The hoof, 0.09 high and centred at
  // 0.045, spans 0 to 0.09 and so rests on the floor; the pale band starts at 0.07, inside it.
  for (const x of [-0.24, 0.24])
    for (const z of [-0.48, 0.42]) {
      place.sph([x, 0.58, z], [0.28, 0.44, 0.3], COAT);
      place.cyl([x, 0.32, z], [0.19, 0.5, 0.2], COAT);
      place.cyl([x, 0.15, z], [0.18, 0.16, 0.19], PALE);
      place.cyl([x, 0.045, z + 0.01], [0.22, 0.09, 0.24], HOOF);
    }
  // The tilt of 0.12 about x swings the lower end back by about 0.04, to z -0.82, which is where
  // the tuft below is placed.
  place.cyl([0, 0.72, -0.78], [0.05, 0.66, 0.05], shaded(COAT, 0.8), [0.12, 0, 0]);
  place.sph([0, 0.38, -0.82], [0.1, 0.18, 0.1], HOOF);
  // A quarter turn about z lays the upright cylinder across the neck. It then reaches from x -0.6
  // to 0.6, where the red balls cap its ends.
  place.cyl([0, 1.22, 0.62], [0.1, 1.2, 0.1], HALL.teakDark, [0, 0, Math.PI / 2]);
  for (const side of [-1, 1]) {
    place.cyl([0.22 * side, 1, 0.62], [0.035, 0.46, 0.035], HALL.teakLight);
    place.sph([0.6 * side, 1.22, 0.62], [0.13, 0.13, 0.13], HALL.red);
  }
  // Pieces in here are placed relative to the neck at [0, 1.06, 0.72], so garland and bell turn
  // with the head.
  const head = place.moving(
    [0, 1.06, 0.72],
    (part) => {
      part.sph([0, -0.04, 0.02], [0.44, 0.5, 0.5], COAT);
      const face = part.at([0, 0.06, 0.28]);
      face.sph([0, 0, 0], [0.54, 0.5, 0.46], COAT);
      face.sph([0, -0.15, 0.16], [0.42, 0.28, 0.28], PALE);
      for (const side of [-1, 1]) {
        face.sph([0.09 * side, -0.12, 0.285], [0.055, 0.04, 0.03], 0x8a5a4a);
        face.sph([0.16 * side, 0.05, 0.185], [0.1, 0.14, 0.06], HALL.ink);
        face.sph([0.17 * side, 0.085, 0.215], [0.035, 0.045, 0.02], 0xffffff);
        face.add(U.sph, [0.34 * side, 0.08, -0.02], [0.26, 0.12, 0.07], shaded(COAT, 0.9), [0, 0, -0.25 * side]);
        // The first cone leans outwards and the second turns up again near its tip. Multiplying
        // both offset and lean by side mirrors the pair.
        face.cone([0.22 * side, 0.27, -0.03], [0.1, 0.22, 0.1], 0xf0e6d2, [0, 0, -0.9 * side]);
        face.cone([0.32 * side, 0.42, -0.03], [0.08, 0.26, 0.08], 0xf0e6d2, [0, 0, 0.12 * side]);
      }
      face.sph([0, 0.22, 0.08], [0.2, 0.12, 0.18], 0x7a4a2a);
      // A garland, and a bell below it.
      for (let i = 0; i < 9; i++) {
        // Dividing by 8 lets nine beads cover the half circle with both ends included. Bead 4
        // hangs lowest, at -0.3, just above the bell.
        const a = Math.PI * (i / 8);
        part.sph([0.27 * Math.cos(a), -0.06 - 0.24 * Math.sin(a), 0.1], [0.11, 0.1, 0.11], i % 2 ? 0xf2b83a : 0xe8862a);
      }
      part.cone([0, -0.38, 0.14], [0.13, 0.14, 0.13], HALL.gold);
    },
    undefined,
    true,
  );
  // The angles are set from t and not added up, so they can't drift. The unequal rates keep nod
  // and turn from falling into step.
  kit.anim((t) => {
    head.rotation.set(0.05 * Math.sin(0.8 * t), 0.14 * Math.sin(0.45 * t + 1.3), 0);
  });
}
