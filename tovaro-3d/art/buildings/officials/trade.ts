/** Where the town buys and rests: shop, fish market and teahouse. */

import type { Pieces } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { box, cone, cyl, cyl12, lantern, railingZ, sph } from '../../kit/prims.ts';
import { type Builder, CREAM, GOLD, RED, STONE, TEAK } from './official.ts';
import { sign } from './sign.ts';
import { type Hall, type HallLook, thaiHall } from './thai-hall.ts';

const SHOP: HallLook = {
  tiers: 1,
  roofs: [0xc88a30, RED],
  trim: GOLD,
  wall: CREAM,
  plinth: 0.3,
  height: 2.6,
  columns: 5,
  column: TEAK,
  body: 0.78,
  depth: 0.55,
};
const FISH_MARKET: HallLook = {
  ...SHOP,
  roofs: [0x4a6a8a, 0x3a5a7a],
  trim: 0xe8e0c8,
  wall: 0xd8d0bc,
  plinth: 0.2,
  height: 2.4,
  columns: 4,
  body: 0.85,
  depth: 0.5,
};
const TEAHOUSE: HallLook = {
  tiers: 1,
  roofs: [0x8a4a2a, 0x6a3a22],
  trim: GOLD,
  wall: 0xb8885a,
  plinth: 0.4,
  height: 2.4,
  columns: 4,
  column: TEAK,
  body: 0.78,
  lanterns: true,
  stairs: 1.6,
};

const FRUIT = [0xd8702a, 0xc8302a, 0xe8c040] as const;
const FISH = [0x9ab0c0, 0xd8a050, 0xc8603a] as const;

/** Three counters of this width beside the steps, so that the way to the door stays free. */
function counters({ stairs }: Hall, width: number): number[] {
  // The middle of the counter nearest the steps, leaving 0.1 between them. Steps 1.6 wide and
  // counters of 1.2 give 1.5, so the three stand at -2.7, -1.5 and 1.5, the two on the left
  // touching.
  const x = (stairs.w + width) / 2 + 0.1;
  return [-x - width, -x, x];
}

export const shop: Builder = (o) => {
  const { pieces: p, d } = o;
  const hall = thaiHall(o, SHOP);
  const { top, gable, door } = hall;
  sign(p, [0, top + 2.95, gable + 0.08], 3.2, RED);
  for (const [i, x] of counters(hall, 1.2).entries()) {
    box(p, [x, 0.4, d / 2 - 0.45], [1.2, 0.8, 0.7], TEAK);
    // Adding the counter's number shifts the colours by one, so that no two counters begin with
    // the same fruit.
    for (const j of range(3)) sph(p, [x - 0.3 + 0.3 * j, 0.92, d / 2 - 0.45], [0.24, 0.22, 0.24], FRUIT[(i + j) % 3]!);
  }
  return door;
};

export const fishMarket: Builder = (o) => {
  const { pieces: p, d } = o;
  const hall = thaiHall(o, FISH_MARKET);
  for (const [i, x] of counters(hall, 1.4).entries()) {
    box(p, [x, 0.45, d / 2 - 0.4], [1.4, 0.9, 0.8], TEAK);
    // Four fish from x - 0.45 to x + 0.45. There are three colours, so the fourth fish repeats the
    // first one's.
    for (const j of range(4)) sph(p, [x - 0.45 + 0.3 * j, 0.95, d / 2 - 0.4], [0.32, 0.1, 0.12], FISH[(i + j) % 3]!);
  }
  return hall.door;
};

const CRATES = [0xb08850, 0x9a7242, 0xc09a60] as const;

/** Where cargo is kept and counted: the fish market's neighbour, with crates beside its steps. */
export const harbourHall: Builder = (o) => {
  const { pieces: p, w, d } = o;
  // Takes the fish market's shape and colours except for the wall, so changes to FISH_MARKET show
  // here as well.
  const hall = thaiHall(o, { ...FISH_MARKET, wall: CREAM });
  const room = (w - hall.stairs.w) / 2;
  // On narrow plots the crates shrink instead of blocking the steps. With w 6 and steps 1.6 wide,
  // room is 2.2 and the size stays at 0.8; below a room of 1.92 it gets smaller.
  const size = Math.min(0.8, room / 2.4);
  for (const side of BOTH)
    for (const i of range(3)) {
      // Crates 0 and 1 stand side by side, half a crate and one and a half from the margin; crate
      // 2 sits over the joint between them. For w 6 and size 0.8 that is 2.4, 1.6 and 2.0.
      const x = side * (w / 2 - 0.2 - size * (i === 2 ? 1 : i + 0.5));
      const at = [x, size * (i === 2 ? 1.4 : 0.5), d / 2 - 0.6 * size] as const;
      box(p, at, [0.92 * size, i === 2 ? 0.8 * size : size, 0.92 * size], CRATES[i]!, 0.15 * (i - 1));
    }
  return hall.door;
};

/** A hexagonal pavilion with a table. */
function pavilion(p: Pieces): void {
  cyl12(p, [0, 0.2, 0], [2.4, 0.4, 2.4], STONE);
  for (const i of range(6)) {
    // Six posts, 60 degrees apart on a circle of radius 1, inside the edge of the round base.
    const a = (i * Math.PI) / 3;
    cyl(p, [Math.cos(a), 1.25, Math.sin(a)], [0.12, 1.7, 0.12], RED);
  }
  cone(p, [0, 2.45, 0], [3, 0.8, 3], 0x8a4a2a);
  cone(p, [0, 2.95, 0], [1.6, 0.7, 1.6], 0x6a3a22);
  cone(p, [0, 3.45, 0], [0.2, 0.6, 0.2], GOLD);
  cyl12(p, [0, 0.65, 0], [0.8, 0.06, 0.8], TEAK);
}

export const teahouse: Builder = (o) => {
  const { pieces: p, w, d, low } = o;
  const { top, bw, bd, zc, cz, gable, door } = thaiHall(o, TEAHOUSE);
  sign(p, [0, top + 2.75, gable + 0.08], 2.4, 0x6a3a22);

  // A deck around three sides. At the back it opens into the pavilion.
  const [edge, back, front] = [bw / 2 + 0.9, zc - bd / 2 - 0.2, cz + 0.6];
  // The depth at which the pavilion stands. The left railing depends on it too, so both move
  // together.
  const corner = -d / 2 + 1.6;
  // The boards are 0.1 thick around top + 0.02, so one walks at top + 0.07, which is where the
  // tables are set.
  box(p, [0, top + 0.02, (back + front) / 2], [2 * edge, 0.1, front - back], 0x8a5a32);
  for (const side of BOTH) {
    railingZ(p, {
      x: side * edge,
      z: [side < 0 ? corner + 1.1 : back, front],
      y: top + 0.02,
      colour: TEAK,
      h: 0.45,
      gap: 0.5,
    });
    const table = p.frame([side * (w / 2 - 1.2), top + 0.07, front - 0.45]);
    cyl(table, [0, 0.35, 0], [0.8, 0.7, 0.8], TEAK);
    for (const stool of BOTH) cyl(table, [0.6 * stool, 0.25, 0], [0.36, 0.5, 0.36], TEAK);
  }
  // Nine lanterns make eight gaps, so the first and the last hang exactly at the ends of the body.
  // They are left out of the low version.
  if (!low) for (const i of range(9)) lantern(p, [-bw / 2 + (i * bw) / 8, top + 2.15, cz + 0.35]);
  pavilion(p.frame([-w / 2 + 0.2, 0, corner]));
  return door;
};
