/** The town's heart, red and gold: nagas along the stairs, guardians, flags and a spire; and the temple. */

import type { Pieces } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { flag } from '../../kit/flag.ts';
import { box, bush, cone, cyl12, sph } from '../../kit/prims.ts';
import { type Builder, GOLD, GREEN, type Official, RED, STONE, WHITE } from './official.ts';
import { type Hall, type HallLook, thaiHall } from './thai-hall.ts';

const NAGA = 0x3f7a4a;

const TEMPLE: HallLook = {
  tiers: 3,
  roofs: [RED, GREEN],
  trim: GOLD,
  wall: WHITE,
  plinth: 1.1,
  height: 3.8,
  columns: 10,
  column: WHITE,
  body: 0.6,
  depth: 0.55,
  lanterns: true,
  gilded: true,
};
/**
 * Only what differs from the temple is given; a change to TEMPLE's colours, plinth or columns
 * changes the town hall too.
 */
const TOWN_HALL: HallLook = { ...TEMPLE, tiers: 4, height: 4.2, body: 0.8, depth: 0.58 };

/** Two water serpents lie along the stairs, their heads raised at the foot. */
function nagas(p: Pieces, { top, stairs }: Hall): void {
  // Each step counts for 0.2 of depth. Five steps and a floor at 1.1 give a run of 1.4, a body
  // 1.78 long and a tilt of about 38 degrees, with the front end down.
  const run = 0.2 * stairs.n + 0.4;
  const length = Math.hypot(run, top);
  const fall = Math.atan2(top, run);
  const foot = stairs.z + run - 0.1;
  for (const side of BOTH) {
    const x = side * (stairs.w / 2 + 0.25);
    const z = stairs.z + run / 2 - 0.2;
    box(p, [x, top / 2 + 0.18, z], [0.22, 0.22, length], NAGA, [fall, 0, 0]);
    box(p, [x, top / 2 + 0.3, z], [0.12, 0.06, length], GOLD, [fall, 0, 0]);
    box(p, [x, 0.55, foot], [0.26, 1.1, 0.26], NAGA);
    cone(p, [x, 1.25, foot + 0.05], [0.5, 0.5, 0.5], GOLD);
    sph(p, [x, 1.1, foot + 0.15], [0.3, 0.26, 0.34], NAGA);
  }
}

/** A crowned guardian on a stone seat, as high above the ground as the hall's floor. */
function guardian(p: Pieces, floor: number): void {
  box(p, [0, 0.2, 0], [0.9, 0.4, 0.9], STONE);
  // The seat stands on the ground, so its middle is half its height: a floor at 1.1 makes it 1.95
  // high, centred at 0.975. The body above sinks 0.02 into it, which leaves no gap.
  box(p, [0, (floor + 0.85) / 2, 0], [0.7, floor + 0.85, 0.7], STONE);
  sph(p, [0, floor + 1.18, 0], [0.6, 0.7, 0.6], GOLD);
  sph(p, [0, floor + 1.6, 0.06], [0.36, 0.36, 0.36], GOLD);
  cone(p, [0, floor + 1.92, 0.03], [0.24, 0.45, 0.24], GOLD);
}

function spire(p: Pieces, z: number, foot: number): void {
  // Carries the top of the last ring upwards, so rings can be added or resized without touching
  // the cone. These four take up 1.18, and the cone adds 1.8.
  let y = foot;
  for (const [d, h] of [
    [1.1, 0.35],
    [0.84, 0.3],
    [0.64, 0.28],
    [0.44, 0.25],
  ] as const) {
    cyl12(p, [0, y + h / 2, z], [d, h, d], GOLD);
    y += h;
  }
  cone(p, [0, y + 0.9, z], [0.3, 1.8, 0.3], GOLD);
}

export const townHall: Builder = (o: Official) => {
  const { pieces: p, w, d } = o;
  // The hall comes first: serpents, guardians, spire and flags are all placed by the measures it
  // returns.
  const hall = thaiHall(o, TOWN_HALL);
  const { top, bw, zc, front, cz, ridge } = hall;
  nagas(p, hall);
  for (const side of BOTH) {
    guardian(p.frame([side * (bw / 2 + 0.2), 0, cz + 1.6]), top);
    bush(p, side * (w / 2 - 1), d / 2 - 1, 1.2);
    bush(p, side * (w / 2 - 2.2), d / 2 - 0.9);
  }
  // The foot lies 0.49 below the ridge, so the widest ring, 0.35 high, ends under it and the spire
  // seems to grow out of the roof.
  spire(p, zc, ridge - 0.49);
  flag(o, -bw / 2 - 1.3, front + 2.6, 5, 0xc8302a);
  flag(o, bw / 2 + 1.3, front + 2.6, 5, 0x2a4a9a);
  return hall.door;
};

export const temple: Builder = (o) => thaiHall(o, TEMPLE).door;
