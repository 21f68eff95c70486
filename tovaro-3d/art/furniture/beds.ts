/** What one sleeps on. All are long along x with the head at −x; the pillow comes last, so that sleepers find it. */

import { GOLD, glass, HALL, type Place, U } from '../kit/place.ts';
import { archTop } from '../kit/shapes.ts';

/**
 * A quarter turn about y: a shape's width then runs across the bed and its thickness along it.
 */
const SIDEWAYS = [0, Math.PI / 2, 0] as const;
const STRAW = 0xd0b882;

/** A pillow as Thai houses have them: three-sided, with gilded ends. */
function wedge(place: Place, length: number, colour: number): void {
  // The quarter turn about x lays the cylinder along z, so its second size, `length`, runs across
  // the mat.
  place.add(U.cyl6, [0, 0.11, 0], [0.26, length, 0.26], colour, [Math.PI / 2, 0, 0]);
  for (const end of [-1, 1])
    place.add(U.cyl6, [0, 0.11, (end * length) / 2], [0.2, 0.02, 0.2], HALL.gold, [Math.PI / 2, 0, 0]);
}

/** A woven mat on the floor, with a folded blanket at its foot. */
export function strawMat(place: Place): void {
  place.box([0, 0.03, 0], [1.9, 0.06, 1.1], STRAW);
  // The stripes are sunk into the mat, whose top is at 0.06, and stand out by 0.006, so that no
  // two faces share a plane. Those with i of 1, 4, 7 and 10 are red.
  for (let i = 0; i < 12; i++)
    place.box([(i - 5.5) * 0.155, 0.062, 0], [0.07, 0.008, 1.0], i % 3 === 1 ? HALL.red : 0xb4985e);
  for (const side of [-1, 1]) place.box([0, 0.055, side * 0.527], [1.89, 0.03, 0.04], HALL.red);
  for (let i = 0; i < 3; i++)
    place.box([0.68 - 0.01 * i, 0.09 + 0.045 * i, 0], [0.4, 0.04, 0.78], [0x2f5a6a, 0x3f7080, 0x2f5a6a][i]!);
  wedge(place.at([-0.7, 0.05, 0]), 0.72, 0x9a2f24);
}

interface BedOptions {
  /** Posts with a canopy of thin cloth. */
  canopy?: boolean;
  /**
   * Leaves out the sheet over the canopy; posts, curtains and rails stay.
   */
  low?: boolean;
}

/**
 * Builds upwards with small overlaps: the frame reaches 0.34, the mattress goes from 0.33 to 0.51
 * and the blanket from 0.505 to 0.545. A change to one height means moving what lies on it.
 */
export function bed(place: Place, wood: number, { canopy = false, low = false }: BedOptions = {}): void {
  const [x, z] = [0.97, 0.6];
  for (const sx of [-1, 1])
    for (const sz of [-1, 1]) {
      place.cyl([sx * x, 0.14, sz * z], [0.11, 0.28, 0.11], wood);
      place.sph([sx * x, 0.07, sz * z], [0.14, 0.1, 0.14], wood);
    }
  place.box([0, 0.27, 0], [2.0, 0.14, 1.3], wood);
  for (const side of [-1, 1]) place.box([0, 0.27, side * 0.652], [1.84, 0.04, 0.012], HALL.gold);
  place.box([0, 0.42, 0], [1.9, 0.18, 1.2], HALL.white);
  // The blanket hangs over both sides and is turned down at the head.
  place.box([0.24, 0.525, 0], [1.4, 0.04, 1.22], HALL.red);
  for (const side of [-1, 1]) place.box([0.24, 0.43, side * 0.615], [1.4, 0.2, 0.02], HALL.red);
  for (const at of [0.1, 0.78]) {
    place.box([at, 0.547, 0], [0.07, 0.008, 1.22], HALL.gold);
    for (const side of [-1, 1]) place.box([at, 0.43, side * 0.627], [0.07, 0.2, 0.006], HALL.gold);
  }
  // Reaches from −0.5 to −0.3 and so covers the blanket's edge at −0.46.
  place.box([-0.4, 0.55, 0], [0.2, 0.03, 1.23], HALL.cream);
  place.box([1.0, 0.4, 0], [0.07, 0.3, 1.3], wood);
  if (canopy) hang(place, wood, low);
  headboard(place, wood);
  // Anything added to the bed belongs before this loop, as the pillows have to be its last parts.
  for (const side of [-1, 1]) {
    place.box([-0.75, 0.56, side * 0.3], [0.3, 0.09, 0.48], HALL.white);
    place.sph([-0.75, 0.585, side * 0.3], [0.34, 0.16, 0.5], HALL.white);
  }
}

function headboard(place: Place, wood: number): void {
  place.box([-1.0, 0.52, 0], [0.07, 0.62, 1.3], wood);
  place.add(archTop(), [-1.0, 0.83, 0], [1.3, 0.66, 0.07], wood, SIDEWAYS);
  // Each smaller arch sits slightly nearer the foot, at −0.962 and then −0.956, so the gold shows
  // as a rim 0.04 wide on either side of the inner wood.
  place.add(archTop(), [-0.962, 0.83, 0], [1.02, 0.48, 0.014], HALL.gold, SIDEWAYS);
  place.add(archTop(), [-0.956, 0.83, 0], [0.94, 0.43, 0.014], wood, SIDEWAYS);
  // Five petals open like a fan: the middle one is upright and highest at 0.9, the outer ones lean
  // outwards by 0.8 and sit at 0.86.
  for (let i = -2; i <= 2; i++)
    place.add(U.sph, [-0.95, 0.86 + 0.02 * (2 - Math.abs(i)), 0.09 * i], [0.02, 0.17, 0.07], HALL.gold, [
      0.4 * i,
      0,
      0,
    ]);
}

function hang(place: Place, wood: number, low: boolean): void {
  const top = 1.98;
  const cloth = 0xf6ecd8;
  for (const sx of [-1, 1]) {
    for (const sz of [-1, 1]) {
      place.cyl([sx, top / 2, sz * 0.65], [0.055, top, 0.055], wood);
      place.sph([sx, top + 0.06, sz * 0.65], [0.09, 0.12, 0.09], GOLD);
      // Curtains gathered at the posts.
      place.cone([0.94 * sx, 1.45, sz * 0.63], [0.17, 0.9, 0.13], cloth);
      place.cone([0.94 * sx, 0.75, sz * 0.63], [0.15, 0.6, 0.12], cloth, [Math.PI, 0, 0]);
      place.cyl([0.94 * sx, 1.02, sz * 0.63], [0.1, 0.05, 0.1], HALL.red);
    }
    place.box([sx, top, 0], [0.05, 0.05, 1.3], wood);
  }
  for (const sz of [-1, 1]) {
    place.box([0, top, 0.65 * sz], [2.0, 0.05, 0.05], wood);
    // Ten flat pieces, 0.19 wide and 0.2 apart, turned to face outwards. The rail hides their
    // upper part, so only the lower edge hangs out as a scalloped border.
    for (let i = 0; i < 10; i++)
      place.add(U.cyl6, [(i - 4.5) * 0.2, top - 0.08, 0.652 * sz], [0.19, 0.02, 0.19], cloth, [Math.PI / 2, 0, 0]);
  }
  if (!low) place.box([0, top + 0.03, 0], [2.0, 0.01, 1.3], glass(cloth, 0.16));
}
