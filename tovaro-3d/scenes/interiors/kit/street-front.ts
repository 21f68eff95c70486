/**
 * What one sees of a building from the street: its roof, and the garden before it, which tall pictures show. Everything
 * lies outside the doors, so nobody sees it from inside.
 */

import { bush, Y } from '../../../art/furniture/garden.ts';
import { glow } from '../../../art/kit/glow.ts';
import { GOLD, HALL, Place, U } from '../../../art/kit/place.ts';
import { shaded } from '../../../art/kit/tones.ts';
import { tileHash } from '../../../core/random.ts';
import { plane } from '../../../core/shapes.ts';
import type { RoomSize } from './kit.ts';
import { tree } from './neighbours.ts';
import { afterDark } from './sky.ts';

/** How far the street goes on before the doors. */
const STREET = 12;
const STEP = 0.16;
const TILT = (35 * Math.PI) / 180;
const COURSE = 0.36;
const COURSES = 9;
const TILE = 0.44;
const PATH = 2.4;
const FLAG = 0.5;
/** How far before the doors the stream runs. */
const BANK = 5;
const BLOOMS = [Y.pink, Y.yellow, Y.white] as const;

/** Glazed tiles with a green hem, as on every better house of the town, and trees behind the ridge. */
function roof(place: Place, W: number, dim: (colour: number) => number): void {
  const slope = place.at([0, 0, 0], [TILT - Math.PI / 2, 0, 0]);
  const [wide, high] = [W + 1.4, COURSES * COURSE];
  for (let row = 0; row < COURSES; row++) {
    const hem = row < 2 || row === COURSES - 1;
    const count = Math.round(wide / TILE) + (row % 2);
    for (let i = 0; i < count; i++) {
      const colour = shaded(hem ? 0x3f7a4a : 0xc8683a, 0.93 + 0.12 * tileHash(i, row, 6));
      const at = [(i + 0.5 - count / 2) * TILE, (row + 0.5) * COURSE, 0.03] as const;
      // Each course lies on the one below.
      slope.add(plane(), at, [TILE - 0.012, COURSE, 1], dim(colour), [0.07, 0, 0]);
    }
  }
  slope.box([0, high / 2, -0.03], [wide, high, 0.04], dim(0x8a4a2a));
  slope.box([0, high + 0.04, 0.05], [wide, 0.16, 0.2], GOLD);
  place.box([0, 0, -0.4], [wide, 0.7, 0.06], dim(HALL.redDeep));
  place.box([0, -0.05, 0.02], [wide, 0.2, 0.08], dim(HALL.red));
  place.box([0, 0.08, 0.04], [wide, 0.06, 0.08], GOLD);
  const leaves = Math.round(wide / 0.3);
  for (let i = 0; i < leaves; i++)
    place.add(U.cone4, [((i + 0.5) / leaves - 0.5) * wide, -0.24, 0.03], [0.28, 0.2, 0.04], GOLD, [Math.PI, 0, 0]);
  for (const [i, x] of [-0.42, -0.2, 0.12, 0.34].entries()) {
    const s = 2.6 + 0.7 * (i % 2);
    place.sph([x * W, 1.9 + 0.3 * (i % 3), -11 - i], [1.3 * s, s, s], dim(i % 2 ? 0x7fae74 : 0x93bd86));
  }
}

/** A path of flags between bushes in bloom. */
function path(street: Place, W: number, dim: (colour: number) => number, low: boolean): void {
  street.add(plane(true), [0, -0.02, STREET / 2], [3 * W, 1, STREET], dim(0x86a566));
  street.add(plane(true), [0, -0.01, STREET / 2], [PATH + 0.1, 1, STREET], dim(0x9a8a6a));
  for (let row = 0; row < STREET / FLAG; row++) {
    const count = 4 + (row % 2);
    for (let i = 0; i < count; i++) {
      const tone = shaded(0xb8aa90, 0.92 + 0.12 * tileHash(i, row, 9));
      const at = [(i + 0.5 - count / 2) * (PATH / count), 0, (row + 0.5) * FLAG] as const;
      street.add(plane(true), at, [PATH / count - 0.03, 1, FLAG - 0.03], dim(tone));
    }
  }
  const garden = new Place(street.pieces.painted({ get: dim }));
  for (let i = 0; i < (low ? 6 : 12); i++) {
    const side = i % 2 ? 1 : -1;
    // Along the house, and along the path.
    const [x, z] = i % 4 < 2 ? [1.75 + 0.42 * i, 0.5] : [PATH / 2 + 0.4, 0.4 + 0.34 * i];
    bush(garden, side * (x + 0.2 * tileHash(i, 3)), z, 0.9 + 0.4 * tileHash(i, 4), BLOOMS[i % 3]!);
  }
  // Whoever looks into a broad room from before its doors looks between them.
  const aside = Math.max(3.9, 0.38 * W);
  for (const side of [-1, 1]) tree(garden.at([side * aside + 0.2, 0, 2.6 - 0.3 * side]), 1.1);
  for (const side of [-1, 1]) lamp(garden.at([side * (PATH / 2 + 0.2), 0, 2.5]));
  stream(garden, W);
}

function lamp(place: Place): void {
  place.cyl([0, 0.45, 0], [0.09, 0.9, 0.09], HALL.teakDark);
  place.sph([0, 1.02, 0], [0.32, 0.34, 0.32], glow(0xffc870, 0.6));
  place.cyl([0, 1.2, 0], [0.14, 0.05, 0.14], HALL.red);
}

/** It runs between the garden and the lane; a bridge leads over it. */
function stream(garden: Place, W: number): void {
  const at = garden.at([0, 0, BANK]);
  at.add(plane(true), [0, 0.004, 0], [3 * W, 1, 2.3], 0xb9c07a);
  at.add(plane(true), [0, 0.01, 0], [3 * W, 1, 1.9], 0x5aa2b0);
  for (let i = 0; i < 18; i++) {
    const x = (i % 2 ? 1 : -1) * (PATH / 2 + 0.4 + 3.6 * tileHash(i, 1));
    const [z, s] = [1.4 * (tileHash(i, 2) - 0.5), 0.24 + 0.2 * tileHash(i, 5)];
    at.cyl([x, 0.012 + 0.002 * (i % 7), z], [s, 0.012, 0.86 * s], i % 3 ? Y.leaf : 0x6aa04e);
    if (i % 4 === 0) at.sph([x, 0.07, z], [0.17, 0.14, 0.17], Y.pink);
  }
  const planks = 9;
  for (let i = 0; i < planks; i++) {
    const z = ((i + 0.5) / planks - 0.5) * 2.6;
    const tone = shaded(HALL.teakLight, 0.94 + 0.14 * tileHash(i, 7));
    at.box([0, 0.12 - 0.05 * z * z, z], [PATH - 0.2, 0.06, 2.6 / planks - 0.03], tone);
  }
  for (const side of [-1, 1]) {
    const rail = at.at([side * (PATH / 2 - 0.12), 0, 0]);
    rail.box([0, 0.62, 0], [0.1, 0.08, 2.7], HALL.red);
    for (const z of [-1.3, 0, 1.3]) {
      rail.box([0, 0.36, z], [0.14, 0.72, 0.14], HALL.red);
      rail.sph([0, 0.78, z], [0.15, 0.15, 0.15], HALL.gold);
    }
  }
}

const dimmed = (night: number) => (colour: number) => afterDark(shaded(colour, 0.95), night);

/** `z` is where the floor ends, and `night` how dark it is, 0 to 1. */
export function buildEaves(room: Place, { W, H }: RoomSize, z: number, night: number): void {
  roof(room.at([0, H + 0.3, z - 0.8]), W, dimmed(night));
}

export function buildStreet(room: Place, { W }: RoomSize, z: number, night: number, low: boolean): void {
  const dim = dimmed(night);
  const street = room.at([0, -STEP, z]);
  street.box([0, STEP / 2 - 0.01, 0.02], [W, STEP, 0.1], dim(HALL.stone));
  path(street, W, dim, low);
}
