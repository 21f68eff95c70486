/** Where the town is served: post office, school and clinic. */

import type { Pieces } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { flag } from '../../kit/flag.ts';
import { box, cyl, cyl12, pot, sph, windowBox } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { type Builder, GOLD, GREEN, RED, STONE, TEAK, WHITE } from './official.ts';
import { cross, sign } from './sign.ts';
import { type HallLook, thaiHall } from './thai-hall.ts';

const POST_RED = 0xb0261a;
const BAMBOO = 0xc9a46a;
const LINEN = 0xe8e0c8;

/**
 * The other two looks are spread from this one, so a change here reaches them wherever they set no
 * value of their own: the school's trim and wall, and all but roofs, trim and body of the clinic.
 */
const POST_OFFICE: HallLook = {
  tiers: 1,
  roofs: [RED, 0x8e3422],
  trim: GOLD,
  wall: WHITE,
  plinth: 0.35,
  height: 2.6,
  columns: 4,
  column: WHITE,
  body: 0.78,
};
const SCHOOL: HallLook = {
  ...POST_OFFICE,
  tiers: 2,
  roofs: [0x9a3a2a, GREEN],
  plinth: 0.4,
  height: 2.8,
  columns: 5,
  column: TEAK,
  body: 0.8,
};
const CLINIC: HallLook = { ...POST_OFFICE, roofs: [0x3a7a5a, GREEN], trim: LINEN, body: 0.8 };

function clockTower(p: Pieces): void {
  const INK = 0x2a2018;
  box(p, [0, 3.1, 0], [1.6, 6.2, 1.6], WHITE);
  for (const y of [1.2, 3.4]) box(p, [0, y, 0], [1.66, 0.18, 1.66], POST_RED);
  box(p, [0, 6.26, 0], [1.9, 0.12, 1.9], GOLD);
  // One dial is built facing +z and repeated at quarter turns. Rim, dial and hands come forward in
  // small steps, so that none hides the next.
  for (const i of range(4)) {
    const face = p.frame([0, 5.3, 0], (i * Math.PI) / 2);
    box(face, [0, 0, 0.81], [1.07, 1.07, 0.04], GOLD);
    box(face, [0, 0, 0.82], [0.95, 0.95, 0.04], 0xf8f4e8);
    // The frame turns about the dial's middle, and the hand is shifted along it, from -0.03 to
    // 0.37. Without the shift it would spin about its own centre.
    box(face.frame([0, 0, 0.84], [0, 0, 0.5]), [0, 0.17, 0], [0.06, 0.4, 0.04], INK);
    box(face.frame([0, 0, 0.84], [0, 0, -1.2]), [0, 0.11, 0], [0.05, 0.28, 0.04], INK);
  }
  roofTier(p, [0, 6.3, 0], [2.3, 1.6, 2.3], { colour: RED, trim: GOLD, hang: true, chofa: true });
  // The mast begins where the roof ends, at 6.3 + 1.6 = 7.9.
  cyl(p, [0, 8.2, 0], [0.04, 0.6, 0.04], 0x3a3a3a);
  box(p, [0.15, 8.4, 0], [0.4, 0.12, 0.02], GOLD);
}

export const postOffice: Builder = (o) => {
  const { pieces: p, w, d } = o;
  // The hall is built first, since its measures place the sign, the tower and the red band. Its
  // door is handed on unchanged.
  const { top, bw, zc, front, gable, door } = thaiHall(o, POST_OFFICE);
  sign(p, [0, top + 2.95, gable + 0.08], 2.6, POST_RED);
  cyl12(p, [w / 2 - 1.2, 0.6, d / 2 - 0.8], [0.6, 1.2, 0.6], POST_RED);
  sph(p, [w / 2 - 1.2, 1.2, d / 2 - 0.8], [0.62, 0.36, 0.62], POST_RED);
  // The tower is 0.8 wide to either side, so a centre 0.9 from the hall's left end keeps it within
  // the hall's width.
  clockTower(p.frame([-bw / 2 + 0.9, 0, zc + 0.2]));
  box(p, [0, top + 2.35, front + 0.03], [bw, 0.16, 0.03], POST_RED);
  return door;
};

export const school: Builder = (o) => {
  const { door } = thaiHall(o, SCHOOL);
  flag(o, -o.w / 2 + 0.8, o.d / 2 - 0.8, 4.5, 0xc8302a);
  return door;
};

/** A small ward at the front, around its own middle on the floor's height. */
function ward(p: Pieces, floor: number): void {
  // Height 0 is the ward's floor, so its base reaches down by the floor's height. The caller must
  // lift the frame by that same height, or the base hangs in the air or sinks into the ground.
  box(p, [0, -floor / 2, 0], [2.9, floor, 2.7], STONE);
  box(p, [0, 1, 0], [2.6, 2, 2.4], 0xe8efe2);
  box(p, [0, 0.12, 0], [2.64, 0.24, 2.44], TEAK);
  roofTier(p, [0, 2, 0], [3.4, 0.9, 3.2], { colour: 0x3a6a5a, trim: LINEN, hang: true });
  windowBox(p, [0, 1.1, 1.21], 0.8, 0.7, LINEN);
}

/** Herbs dry under a bamboo roof. */
function herbShed(p: Pieces, low: boolean): void {
  const HERBS = [0x6a8a3a, 0xc8a04a, 0x8a5a3a] as const;
  for (const x of BOTH) for (const z of BOTH) cyl(p, [x, 1.1, 0.45 * z], [0.1, 2.2, 0.1], BAMBOO);
  for (const i of range(6)) box(p, [-1.1 + 0.44 * i, 2.22, 0], [0.06, 0.06, 1.3], BAMBOO);
  for (const i of range(4)) pot(p, -0.75 + 0.5 * i, 0.05);
  if (low) return;
  // Two rows of five below the bars, with the colours taking turns: i = 7 hangs in the middle of
  // the front row in the second colour. i % 3 stays within the three herbs, so the lookup finds a
  // value.
  for (const i of range(10))
    box(p, [-0.9 + 0.45 * (i % 5), 1.85, i < 5 ? -0.3 : 0.3], [0.12, 0.5, 0.12], HERBS[i % 3]!);
}

export const clinic: Builder = (o) => {
  const { pieces: p, w, d, low } = o;
  const { top, bw, zc, front, gable, ridge, door } = thaiHall(o, CLINIC);
  box(p, [0, top + 2.95, gable + 0.08], [0.9, 0.9, 0.08], WHITE);
  cross(p, [0, top + 2.95, gable + 0.13], 0.6, 0.18);
  ward(p.frame([bw / 2 - 0.6, top, front + 0.9]), top);
  herbShed(p.frame([-w / 2 + 1.2, 0, d / 2 - 0.5]), low);
  // High on the ridge, to be seen from every street.
  cyl12(p, [0, ridge + 0.4, zc], [0.9, 0.1, 0.9], WHITE, [Math.PI / 2, 0, 0]);
  // The disc's faces lie 0.05 from its middle, so the crosses at 0.06 stand clear of them, one to
  // the front and one to the back.
  for (const face of BOTH) cross(p, [0, ridge + 0.4, zc + 0.06 * face], 0.55, 0.16);
  return door;
};
