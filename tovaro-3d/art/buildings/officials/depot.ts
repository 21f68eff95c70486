/** The city's storehouse, with its loading yard: one lane in, one lane out. */

import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { pyramid } from '../../../core/shapes.ts';
import { T } from '../../../services/text/text.ts';
import { flag } from '../../kit/flag.ts';
import { lettered } from '../../kit/lettering.ts';
import { add, box, cone, cyl, cyl12, HOUSE, sph } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { BED, cart } from '../../props/carts.ts';
import { barrel, crate, sack } from '../../props/goods.ts';
import { type Builder, CREAM, GOLD, RED, STONE, TEAK } from './official.ts';

/** The model as it is built: its middle and its extent. */
const MIDDLE = [0.2875, 2.325] as const;
/**
 * With the middle above, this says that the model spans -7 to 7.575 in x and -4.8 to 9.45 in z.
 * depot() fits the model to its plot by these numbers, so a part that goes beyond them would leave
 * the plot.
 */
const EXTENT = [14.575, 14.25] as const;

/** The plinth's top, and the wall that faces the yard. */
const TOP = 0.8;
/**
 * Follows from the hall's middle and depth: -1.5 + 5.4 / 2. Change the three together.
 */
const FRONT = 1.2;
const ZC = -1.5;

const CHALK = 0xf2ece0;
const ROPE = 0xc8a868;
const TARPAULIN = 0x4a7088;
const BRASS = 0xb08a3a;
const LYING = [0, 0, Math.PI / 2] as const;

/** Wide windows with slats, on a wall that faces +z. */
function shutters(wall: Pieces, places: readonly number[]): void {
  for (const x of places) {
    box(wall, [x, 0, 0], [1.2, 1.1, 0.06], TEAK);
    for (const i of range(4)) box(wall, [x, 0.24 * i - 0.36, 0.04], [1.04, 0.18, 0.04], 0x5a3a22);
  }
}

function hall(p: Pieces, shut: boolean): void {
  box(p, [0, TOP / 2, -1], [11, TOP, 7], STONE);
  box(p, [0, TOP + 0.02, -1], [11.06, 0.05, 7.06], 0xc8bea6);
  // Four blocks that all stand on the ground, each 0.2 lower and 0.25 further out than the last:
  // the first is as high as the plinth, the fourth 0.2.
  for (const i of range(4)) box(p, [0, 0.4 - 0.1 * i, 2.65 + 0.25 * i], [4, 0.8 - 0.2 * i, 0.3], STONE);

  box(p, [0, 2.3, ZC], [9.4, 3, 5.4], CREAM);
  box(p, [0, TOP + 0.15, ZC], [9.46, 0.3, 5.46], TEAK);
  box(p, [0, 1.97, FRONT + 0.01], [2.9, 2.34, 0.06], GOLD);
  // The same opening, 2.6 by 2.2 from the plinth's top, is what depot() returns as the door. Keep
  // the two alike.
  box(p, [0, 1.9, FRONT + 0.03], [2.6, 2.2, 0.06], shut ? RED : 0x2a1a10);
  if (shut)
    for (const side of BOTH)
      for (const y of [1.2, 1.9, 2.6]) box(p, [0.65 * side, y, FRONT + 0.07], [1.2, 0.08, 0.03], HOUSE.iron);
  for (const side of BOTH) {
    box(p, [3 * side, 2.3, FRONT], [1.2, 1.1, 0.06], TEAK);
    // The front windows repeat the measures of shutters(): 1.94 is 2.3 - 0.36. A change there is
    // needed here too.
    for (const i of range(4)) box(p, [3 * side, 1.94 + 0.24 * i, FRONT + 0.04], [1.04, 0.18, 0.04], 0x5a3a22);
    // A quarter turn to either side lets the shutters face outwards from the end walls, 4.7 from
    // the middle.
    shutters(p.frame([4.7 * side, 2.3, ZC], (side * Math.PI) / 2), [-1.3, 1.3]);
  }
  shutters(p.frame([0, 2.3, ZC - 2.7], Math.PI), [-3.4, -1.13, 1.13, 3.4]);
  for (const x of [-4.3, -2.9, -1.6, 1.6, 2.9, 4.3]) {
    cyl(p, [x, 2.3, 1.95], [0.34, 3, 0.34], RED);
    for (const y of [TOP + 0.1, 3.7]) box(p, [x, y, 1.95], [0.46, 0.16, 0.46], GOLD);
  }
  box(p, [0, 3.84, 1.95], [9.1, 0.2, 0.28], RED);

  const roofs = [HOUSE.tileDark, HOUSE.tile, HOUSE.tileDark, HOUSE.tile];
  // The rows hold y, width, depth and height, while roofTier takes width, height and depth. The
  // lowest roof is shifted forward by 0.55 instead of 0.1, so that its front edge at 2.75 covers
  // the columns at 1.95. The upper two alone get chofa.
  for (const [i, [y, w, d, h]] of (
    [
      [3.75, 10.9, 7.4, 0.9],
      [4.25, 9.4, 6.6, 1.8],
      [5.2, 6.9, 5, 1.7],
      [6.1, 4.4, 3.4, 1.5],
    ] as const
  ).entries())
    roofTier(p, [0, y, ZC + (i ? 0.1 : 0.55)], [w, h, d], { colour: roofs[i]!, trim: GOLD, hang: true, chofa: i > 1 });
  // The rings start on the top roof's ridge, 6.1 + 1.5 = 7.6, so they must move with it.
  for (const i of range(3)) cyl12(p, [0, 7.66 + 0.13 * i, ZC], [0.5 - 0.12 * i, 0.14, 0.5 - 0.12 * i], GOLD);
  cone(p, [0, 8.45, ZC], [0.2, 1, 0.2], GOLD);
  lettered(p, [0, 4.5, 2.82], 2.6, T('中央大仓'));
}

function ladenCart(pieces: Pieces, x: number, z: number, turn: number): void {
  const p = pieces.frame([x, 0, z], turn);
  cart(p, 1.2, 1.8);
  // Two by two on the cart's bed: i % 2 picks the column and i >> 1 the row. The crate goes behind
  // them in +z.
  for (const i of range(4)) sack(p, [(i % 2) * 0.5 - 0.25, BED, 0.55 * (i >> 1) - 0.5]);
  crate(p, [0, BED, 0.62], 0.45);
}

/** A pet that carries a sack on its head. */
function porter(pieces: Pieces, x: number, z: number, turn: number, colour: number): void {
  // The yard's surface is at 0.04, and so is the ground for all that stands on it.
  const p = pieces.frame([x, 0.04, z], turn);
  sph(p, [0, 0.3, 0], [0.62, 0.56, 0.58], colour);
  for (const side of BOTH) {
    cone(p, [0.16 * side, 0.56, 0.02], [0.15, 0.2, 0.12], colour, [0, 0, -0.3 * side]);
    sph(p, [0.1 * side, 0.36, 0.27], [0.055, 0.07, 0.04], HOUSE.ink);
    sph(p, [0.14 * side, 0.05, 0.08], [0.16, 0.12, 0.2], colour);
  }
  sph(p, [0, 0.76, -0.05], [0.62, 0.36, 0.42], 0xd8c890);
}

function yard(p: Pieces): void {
  box(p, [0, 0.02, 6.2], [14, 0.04, 6.5], 0xb8a888);
  for (const i of range(12)) box(p, [1.18 * i - 6.5, 0.04, 6.2], [0.04, 0.01, 6.5], 0x9a8a6a);
  for (const side of BOTH) {
    // A ramp from the plinth to the yard: 2.1 long at a tilt of 0.38, it falls by about 0.78.
    box(p, [4.2 * side, 0.38, 3.45], [1.6, 0.1, 2.1], HOUSE.teak, [0.38, 0, 0]);
    // The battens keep to the ramp's slope, since 0.186 / 0.465 = 0.4 is the tangent of 0.38. A
    // new tilt needs new steps here.
    for (const i of range(4))
      box(p, [4.2 * side, 0.7 - 0.186 * i, 2.8 + 0.465 * i], [1.6, 0.05, 0.06], HOUSE.teakDark, [0.38, 0, 0]);
  }
  ladenCart(p, -4.2, 5.8, 0.1);
  ladenCart(p, 3.9, 6.5, -0.4);
  for (const x of [-1.95, -1.28]) crate(p, [x, 0.04, 4.55], 0.6, 0.1 * x);
  crate(p, [-1.6, 0.64, 4.6], 0.5, -0.25);
  // Three sacks below and two above, shifted by half a gap: i = 3 lies at 1.35, between those at
  // 1.1 and 1.6.
  for (const i of range(5)) sack(p, [1.1 + 0.5 * (i % 3) + (i > 2 ? 0.25 : 0), i > 2 ? 0.38 : 0.04, 4.6]);
  for (const i of range(3)) barrel(p, [5.95 + 0.5 * i, 0.04, 4.75 + 0.2 * (i % 2)]);
}

function lane(p: Pieces, side: number, word: string, ground: string): void {
  const x = 4.2 * side;
  // The layers rise in thin steps so that they do not flicker: yard to 0.04, lane to 0.06, dashes
  // to 0.07.
  box(p, [x, 0.05, 6.8], [1.9, 0.02, 5.2], 0x9a8460);
  for (const edge of BOTH)
    for (const i of range(5)) box(p, [x + 0.9 * edge, 0.065, 4.6 + 1.1 * i], [0.08, 0.01, 0.6], CHALK);
  // To the hall on the way in, and away from it on the way out.
  for (const z of [4.55, 8.3]) add(p, pyramid(), [x, 0.07, z], [0.6, 0.9, 0.01], CHALK, [(side * Math.PI) / 2, 0, 0]);
  const post = p.frame([5.5 * side, 0, 9.1]);
  box(post, [0, 0.9, 0], [0.08, 1.8, 0.08], HOUSE.teakDark);
  lettered(post, [0, 1.75, 0.05], 0.66, word, { high: 0.62, ground, letters: '#ffffff', frame: '#f2ece0' });
}

/** Where loads are weighed. */
function scales(pieces: Pieces): void {
  const p = pieces.frame([2, 0.04, 7.6]);
  box(p, [0, 0.9, 0], [0.08, 1.8, 0.08], HOUSE.teakDark);
  cyl(p, [0, 1.7, 0], [0.05, 1.4, 0.05], BRASS, LYING);
  for (const side of BOTH) {
    cyl(p, [0.6 * side, 1.5, 0], [0.02, 0.4, 0.02], ROPE);
    cyl12(p, [0.6 * side, 1.3, 0], [0.4, 0.04, 0.4], BRASS);
  }
}

/** How its boom stands: leaning out, and turned towards the yard's middle. */
const LEAN = 0.8;
const BOOM = 4;

/** With a net of goods on its rope. */
function crane(pieces: Pieces): void {
  const p = pieces.frame([6.5, 0.04, 3.7], -0.75);
  cyl(p, [0, 2.2, 0], [0.26, 4.4, 0.26], HOUSE.teak);
  for (const side of BOTH) box(p, [0.35 * side, 0.6, 0], [0.12, 1.4, 0.12], HOUSE.teakDark, [0, 0, 0.4 * side]);
  // The boom is built upright in a frame that leans, so its foot stays on the mast at 2.6 and its
  // tip is at height BOOM of that frame.
  const arm = p.frame([0, 2.6, 0], [LEAN, 0, 0]);
  cyl(arm, [0, BOOM / 2, 0], [0.18, BOOM, 0.18], HOUSE.teakLight);
  box(arm, [0, BOOM, 0], [0.3, 0.16, 0.3], HOUSE.teakDark);

  // The tip once more, in the crane's upright frame, because stay and rope start there but do not
  // lean with the boom. It comes to about 5.39 high and 2.87 out.
  const [high, far] = [2.6 + BOOM * Math.cos(LEAN), BOOM * Math.sin(LEAN)];
  // From the boom's tip back to the mast at 4.3, as a step in y and one in z.
  const stay = [4.3 - high, -far] as const;
  // A turn about x by this angle brings an upright cylinder onto that line. It needs y as the
  // second argument, as the cylinder starts along y. The stay is then as long as the step and
  // centred halfway along it.
  const slant: Vec3 = [Math.atan2(stay[1], stay[0]), 0, 0];
  cyl(p, [0, (4.3 + high) / 2, far / 2], [0.03, Math.hypot(...stay), 0.03], ROPE, slant);
  // Straight below the tip, so that the rope hangs plumb.
  const load = p.frame([0, 1.5, far]);
  cyl(load, [0, (high - 1.5) / 2, 0], [0.03, high - 1.5, 0.03], ROPE);
  sph(load, [0, 0, 0], [0.9, 0.75, 0.9], 0xb89a68);
  for (const i of range(3)) box(load, [0.26 * (i - 1), 0.22, 0.1 * (i % 2)], [0.34, 0.34, 0.34], HOUSE.teakLight, i);
  const winch = p.frame([0, 0.75, 0.3]);
  cyl(winch, [0, 0, 0], [0.32, 0.6, 0.32], HOUSE.teakDark, LYING);
  for (const side of BOTH) box(winch, [0.33 * side, -0.12, 0], [0.06, 0.6, 0.4], HOUSE.teak);
}

/** Goods that wait for their cart: crates under a tarpaulin, and sacks. */
function stacks(p: Pieces): void {
  for (const l of range(3))
    for (const i of range(4 - l)) {
      // Layers of four, three and two, each shifted by half a crate's spacing: the second starts
      // at -1.78, at a height of 0.64.
      const at: Vec3 = [0.64 * i + 0.32 * l - 2.1, 0.04 + 0.6 * l, 7.7];
      // The front row lacks its top layer. A crate is placed by its foot but a box by its middle,
      // hence the extra 0.3 for the row behind.
      if (l < 2) crate(p, at, 0.6);
      box(p, [at[0], at[1] + 0.3, 7.1], [0.6, 0.6, 0.6], HOUSE.teakLight);
    }
  box(p, [-1.14, 1.86, 7.4], [1.4, 0.04, 1.3], TARPAULIN);
  // The cloth's sides follow the pile's edge, which climbs 0.6 for every 0.32 inwards: the
  // arctangent of that is 1.08.
  for (const side of BOTH) box(p, [1.03 * side - 1.14, 1.27, 7.4], [1.36, 0.04, 1.3], TARPAULIN, [0, 0, -1.08 * side]);
  for (const l of range(3)) for (const i of range(5 - 2 * l)) sack(p, [6.4 + 0.42 * (i - 2 + l), 0.04 + 0.34 * l, 7.9]);
}

export const depot: Builder = (o) => {
  const { pieces, w, d, low, record } = o;
  // One scale for all axes, the smaller of the two ratios, so that the model keeps its shape and
  // fits both ways. A plot of 14.575 by 14.25 gives 1.
  const s = Math.min(w / EXTENT[0], d / EXTENT[1]);
  // The shift is in the plot's units, so the model's middle is scaled before it is taken away.
  const [x, z] = [-MIDDLE[0] * s, -MIDDLE[1] * s];
  const p = pieces.frame([x, 0, z], 0, s);
  // Shut when drawn low or when the record says false outright; a record without the field counts
  // as open.
  hall(p, low || record.enterable === false);
  yard(p);
  lane(p, -1, T('进'), '#2a7a3a');
  lane(p, 1, T('出'), '#a83a26');
  porter(p, -2.7, 5.1, 0.4, 0xf2a3b8);
  porter(p, 2.6, 4.9, -0.7, 0x7fb2e5);
  porter(p, 0.5, 5.4, Math.PI, 0xe8c25a);
  porter(p, -3.9, 3.9, Math.PI - 0.1, 0xf0a35e);
  scales(p);
  // Beside the steps.
  for (const side of BOTH) flag({ ...o, pieces: p }, 2.6 * side, 3.1, 3.4, RED);
  crane(p);
  stacks(p);
  // The door goes back in the plot's units, so the model's numbers are scaled and shifted here by
  // hand. The 0.07 puts it just in front of the leaves, which end at 0.06.
  return { x, y: TOP * s, z: z + (FRONT + 0.07) * s, w: 2.6 * s, h: 2.2 * s };
};
