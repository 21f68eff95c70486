/** What each island is known by: an overgrown temple, a lighthouse, a pirates' camp; and the jetty where one lands. */

import { glow } from '../../../art/kit/glow.ts';
import { GOLD, HALL, type Place } from '../../../art/kit/place.ts';
import type { Point } from '../../../core/motion.ts';
import { hash1 } from '../../../core/random.ts';
import { cylinder } from '../../../core/shapes.ts';

const MOSS = 0x5f8f46;

/** The ruin of a stepped temple in the jungle. */
export function ruin(place: Place): void {
  const tiers = [
    [3.6, 0.8, 0.4, 0x8a8a7a],
    [2.6, 0.7, 1.15, 0x7f8070],
    [1.8, 0.6, 1.8, 0x75776a],
  ] as const;
  for (const [w, h, y, colour] of tiers) {
    place.box([0, y, 0], [w, h, w], colour);
    place.box([0, y + h / 2 - 0.06, 0], [w + 0.14, 0.12, w + 0.14], 0x9a9a88);
  }
  place.cone([0, 2.95, 0], [1.4, 1.8, 1.4], 0x6f7a62);
  for (const y of [2.4, 2.8, 3.2]) place.cyl([0, y, 0], [1.5 - 0.42 * (y - 2), 0.07, 1.5 - 0.42 * (y - 2)], 0x8a8a7a);
  // Steps on the south side, and a dark door at their end.
  for (let i = 0; i < 5; i++) place.box([0, 0.16 + 0.2 * i, 2.25 - 0.22 * i], [0.9, 0.32, 0.26], 0x94927e);
  place.box([0, 1.25, 1.31], [0.6, 0.7, 0.04], 0x2a2a24);
  for (const [x, z, h] of [
    [-2.4, -2.4, 1.6],
    [2.4, -2.4, 0.9],
    [-2.4, 2.4, 1.2],
    [2.6, 2.2, 1.8],
  ] as const) {
    place.cyl([x, h / 2, z], [0.46, h, 0.46], 0x8a8a7a);
    place.cyl([x, 0.08, z], [0.64, 0.16, 0.64], 0x7a7a6a);
    place.cyl([x, h - 0.04, z], [0.56, 0.1, 0.56], 0x9a9a88);
  }
  for (const [x, y, z, s] of [
    [0.9, 0.83, 1.3, 1.1],
    [-1.4, 0.83, -1, 1.3],
    [1, 1.53, -0.9, 0.8],
    [-0.6, 2.12, 0.5, 0.6],
  ] as const)
    place.sph([x, y, z], [s, 0.12, 0.8 * s], MOSS);
  for (const [x, z, y] of [
    [-1.83, 0.6, 0.5],
    [1.83, -0.4, 0.4],
    [0.8, 1.83, 0.45],
  ] as const)
    place.sph([x, y, z], [0.3, 0.9, 0.3], 0x4f7d3a);
  place.box([2, 0.2, -1.2], [1.4, 0.4, 0.5], 0x8a8a7a, [0, 0.6, 0.3]);
}

/** How high over the ground its lamp hangs. */
export const LAMP = 8.5;

export function lighthouse(place: Place, low: boolean): void {
  place.cyl([0, 0.4, 0], [3, 0.8, 3], 0xd8d4c8);
  place.cyl([0, 0.84, 0], [3.2, 0.1, 3.2], 0xb8b4a8);
  const sides = low ? 8 : 14;
  const at = (y: number) => 1.1 - (0.35 * (y - 0.8)) / 7;
  const ring = (y: number, h: number, more: number, colour: number) => {
    const [foot, top] = [at(y - h / 2) + more, at(y + h / 2) + more];
    place.add(cylinder(sides, Math.round((100 * top) / foot) / 100), [0, y, 0], [2 * foot, h, 2 * foot], colour);
  };
  ring(4.3, 7, 0, 0xf4f0e6);
  for (const y of [2.8, 4.8, 6.8]) ring(y, 0.7, 0.02, 0xc83a2a);
  for (const y of [3.8, 5.8]) place.box([0, y, at(y) + 0.01], [0.34, 0.5, 0.08], glow(0xffd890, 0.6));
  place.cyl([0, 7.9, 0], [2.1, 0.16, 2.1], 0x3a3a3a);
  for (let i = 0; i < 10; i++) {
    const a = (2 * Math.PI * i) / 10;
    place.cyl([0.96 * Math.cos(a), 8.2, 0.96 * Math.sin(a)], [0.05, 0.5, 0.05], 0x3a3a3a);
  }
  place.cyl([0, 8.44, 0], [2, 0.05, 2], 0x3a3a3a);
  place.cyl([0, LAMP, 0], [1.1, 1, 1.1], glow(0xfff1b0, 1.9));
  place.cone([0, 9.45, 0], [1.7, 1, 1.7], 0xc83a2a);
  place.sph([0, 10, 0], [0.22, 0.28, 0.22], GOLD);
  place.box([0, 1.4, 1.06], [0.7, 1.2, 0.2], 0x6a4a30);
  place.box([0, 0.3, 1.7], [0.9, 0.6, 0.5], 0xc8c4b8);
}

const BLACK = 0x1a1818;

function skull(place: Place, s: number): void {
  place.sph([0, 0, 0], [0.6 * s, 0.55 * s, 0.5 * s], 0xf0ece0);
  place.box([0, -0.26 * s, 0.06 * s], [0.3 * s, 0.18 * s, 0.3 * s], 0xf0ece0);
  for (const side of [-1, 1]) place.sph([0.13 * side * s, 0, 0.22 * s], [0.15 * s, 0.17 * s, 0.1 * s], BLACK);
}

export function camp(place: Place): void {
  place.box([0, 0.9, 0], [3.2, 1.8, 2.4], 0x7a5232);
  for (let i = 0; i < 8; i++) place.box([-1.4 + 0.4 * i, 0.9, 1.21], [0.34, 1.76, 0.04], i % 2 ? 0x84593a : 0x6f4a2c);
  const roof = place.at([0, 1.85, 0]);
  for (const side of [-1, 1]) roof.box([0, 0.5, 0.78 * side], [3.9, 0.12, 2], 0x4a3a28, [0.62 * side, 0, 0]);
  roof.box([0, 1.06, 0], [4, 0.14, 0.3], 0x3a2c1e);
  place.box([0, 0.65, 1.24], [0.8, 1.3, 0.06], 0x3a2416);
  skull(place.at([0, 1.6, 1.3]), 0.6);
  place.cyl([2.6, 2.4, 0], [0.12, 4.8, 0.12], 0x5a3a20);
  place.box([3.3, 4.2, 0], [1.3, 0.85, 0.05], BLACK);
  for (const side of [-1, 1]) place.cyl([3.3, 4.22, 0.04 * side], [0.34, 0.03, 0.34], 0xf0ece0, [Math.PI / 2, 0, 0]);
  for (const [x, z] of [
    [-2.2, 1.2],
    [-2.6, 0.4],
    [-1.9, -0.6],
  ] as const) {
    place.cyl([x, 0.4, z], [0.56, 0.8, 0.56], 0x8a5a2a);
    for (const y of [0.18, 0.62]) place.cyl([x, y, z], [0.6, 0.07, 0.6], 0x4a4a4a);
  }
  place.box([1.2, 0.25, 2.4], [0.9, 0.5, 0.6], 0x7a4220);
  place.cyl([1.2, 0.5, 2.4], [0.58, 0.9, 0.4], 0x8a4c24, [0, 0, Math.PI / 2]);
  place.box([1.2, 0.42, 2.71], [0.2, 0.24, 0.05], GOLD);

  const wreck = place.at([-4.6, 0.5, -2.6], [0, 0.5, 0.35]);
  wreck.box([0, 0, 0], [1.8, 1, 4.4], 0x4a3020);
  for (const y of [-0.25, 0.05, 0.35]) wreck.box([0.91, y, 0], [0.04, 0.2, 4.3], 0x5a3c28);
  wreck.box([0, 0.52, 0], [1.6, 0.06, 4.2], 0x6a4a32);
  wreck.cyl([0, 1.9, 0.4], [0.16, 3, 0.16], 0x5a3a20, [0.25, 0, 0]);
  wreck.box([0.1, 2.3, 0.75], [1.5, 1.1, 0.04], 0x2a2624, [0.25, 0.1, 0.12]);
  for (const [x, z, colour] of [
    [3.4, -2.2, 0xb89a6a],
    [1, -3.2, 0x9a7a5a],
  ] as const) {
    place.cone([x, 0.8, z], [2.1, 1.6, 2.1], colour);
    place.box([x, 0.45, z + 0.66], [0.5, 0.9, 0.05], 0x4a3a2a, [-0.55, 0, 0]);
  }
  const fire = place.at([-1.2, 0, 3.6]);
  for (let i = 0; i < 8; i++) {
    const a = (Math.PI * i) / 4;
    fire.sph([0.66 * Math.cos(a), 0.1, 0.66 * Math.sin(a)], [0.34, 0.26, 0.3], 0x7a766c);
  }
  for (const turn of [0, 1.05, 2.1]) fire.cyl([0, 0.12, 0], [0.12, 0.9, 0.12], 0x5a3a20, [Math.PI / 2, turn, 0]);
  fire.cone([0, 0.4, 0], [0.55, 0.7, 0.55], glow(0xff7a20, 1.2));
  fire.cone([0.05, 0.35, 0.05], [0.3, 0.5, 0.3], glow(0xffc050, 1.6));
  for (const side of [-1, 1]) fire.cyl([0.75 * side, 0.45, 0], [0.08, 0.9, 0.08], 0x5a3a20);
  fire.cyl([0, 0.9, 0], [0.06, 1.6, 0.06], 0x5a3a20, [0, 0, Math.PI / 2]);
  for (const [x, y, z] of [
    [3, 0.3, 1.4],
    [3.65, 0.3, 1.5],
    [3.05, 0.3, 2.05],
    [3.7, 0.3, 2.15],
    [3.35, 0.9, 1.75],
  ] as const) {
    place.box([x, y, z], [0.6, 0.6, 0.6], 0x8a6440, [0, 0.1 * x, 0]);
    place.box([x, y, z], [0.64, 0.1, 0.64], 0x6a4a30, [0, 0.1 * x, 0]);
  }
  place.cyl([0.6, 1.3, -4.6], [0.26, 2.6, 0.26], 0x5a3a20);
  skull(place.at([0.6, 2.8, -4.6]), 1);
  for (let i = 0; i < 9; i++) place.cone([-3.4 + 0.55 * i, 0.65, 5.2], [0.32, 1.3 + 0.3 * hash1(i, 3), 0.32], 0x7a5a3a);
  place.box([-1.2, 0.5, 5.32], [4.8, 0.1, 0.08], 0x5a3c26);
}

/** From the landing place to its jetty: boats stop beside it. */
export const jettyBeside = (to: Point): Point => (to.x ? { x: 0, y: 1.15 } : { x: 1.15, y: 0 });

/** A flag on the beach, and planks to the tile where boats stop; `to` is the way there. */
export function landing(place: Place, to: Point, jettyY: number, pirates: boolean): void {
  place.cyl([0, 1.2, 0], [0.08, 2.4, 0.08], 0x6a4a30);
  place.sph([0, 2.44, 0], [0.14, 0.14, 0.14], GOLD);
  place.box([0.42, 2.08, 0], [0.8, 0.5, 0.03], pirates ? BLACK : 0xd84a2a);
  place.box([0.42, 2.08, 0], [0.8, 0.1, 0.035], pirates ? 0x8a8a84 : 0xf2e6c8);
  place.box([0, 0.9, 0.25], [0.7, 0.4, 0.05], 0x9a7a50);
  place.cyl([0, 0.5, 0.2], [0.06, 1, 0.06], 0x6a4a30);

  const beside = jettyBeside(to);
  const jetty = place.at([beside.x, jettyY, beside.y]);
  // From the sand to where the boat lies.
  const along = Boolean(to.x);
  const way = Math.sign(along ? to.x : to.y) || 1;
  const length = Math.max(Math.abs(to.x), Math.abs(to.y));
  for (let i = 0; 0.28 * i < length + 1.1; i++) {
    const at = way * (0.28 * i - 0.9);
    jetty.box(
      along ? [at, 0.18, 0.5 * to.y] : [0, 0.18, at],
      along ? [0.26, 0.08, 0.9] : [0.9, 0.08, 0.26],
      i % 2 ? 0x8a6440 : 0x7c5a38,
    );
  }
  for (const side of [-1, 1])
    jetty.cyl([0.9 * to.x + 0.35 * side, -0.05, 0.9 * to.y + 0.35 * side], [0.12, 0.9, 0.12], HALL.teakDark);
}
