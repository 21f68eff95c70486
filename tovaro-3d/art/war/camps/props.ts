/** What stands about in a legion's camp, and shows whose camp it is. */

import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { plane } from '../../../core/shapes.ts';
import { add, box, cone, cyl, cyl12, HOUSE, sph } from '../../kit/prims.ts';
import { cloth, flagPaint, type TeamLook } from '../flags/team-flag.ts';

const STRAW = 0xd8c890;
const CANVAS = 0xc8b890;

/** A flag `w` wide on a pole of height `h`, flying towards +x. */
export function teamFlag(p: Pieces, [x, y, z]: Vec3, h: number, look: TeamLook, w = 0.9): void {
  cyl(p, [x, y + h / 2, z], [0.07, h, 0.07], HOUSE.teakDark);
  sph(p, [x, y + h + 0.05, z], [0.13, 0.13, 0.13], HOUSE.gold);
  add(p, cloth(), [x + 0.04, y + h - 0.4 * w, z], [w, 0.75 * w, 1], flagPaint(look, 0.08 * w));
}

/** The emblem on a golden board; `s` is its width. */
export function plaque(p: Pieces, [x, y, z]: Vec3, look: TeamLook, s = 0.7): void {
  box(p, [x, y, z - 0.03], [1.1 * s, 0.85 * s, 0.06], HOUSE.gold);
  add(p, plane(), [x, y, z + 0.01], [s, 0.75 * s, 1], flagPaint(look));
}

/** A long cloth with the emblem, hanging from a bar in front of a wall or between posts. */
export function banner(p: Pieces, [x, y, z]: Vec3, h: number, look: TeamLook): void {
  box(p, [x, y + h / 2, z], [0.54, 0.05, 0.05], HOUSE.gold);
  box(p, [x, y, z], [0.42, h, 0.02], look.color);
  for (const side of BOTH) box(p, [x + 0.19 * side, y, z], [0.03, h, 0.03], HOUSE.gold);
  add(p, plane(), [x, y + h / 2 - 0.3, z + 0.02], [0.42, 0.32, 1], flagPaint(look));
  cone(p, [x, y - h / 2 - 0.05, z], [0.42, 0.12, 0.03], HOUSE.gold, [Math.PI, 0, 0]);
}

/** Poles against a bar, with iron points or without. */
export function rack(pieces: Pieces, at: Vec3, points: boolean): void {
  const p = pieces.frame(at);
  for (const side of BOTH) box(p, [0.5 * side, 0.32, 0], [0.07, 0.64, 0.07], HOUSE.teakDark);
  box(p, [0, 0.6, 0], [1.1, 0.06, 0.08], HOUSE.teakDark);
  for (const i of range(4)) {
    const x = 0.24 * i - 0.36;
    cyl(p, [x, 0.62, 0.1], [0.035, 1.24, 0.035], HOUSE.teakLight, [-0.12, 0, 0]);
    if (points) cone(p, [x, 1.33, 0.015], [0.09, 0.22, 0.05], HOUSE.iron, [-0.12, 0, 0]);
  }
}

export function dummy(pieces: Pieces, at: Vec3): void {
  const p = pieces.frame(at);
  cyl(p, [0, 0.6, 0], [0.08, 1.2, 0.08], HOUSE.teakDark);
  cyl(p, [0, 0.95, 0], [0.07, 0.8, 0.07], HOUSE.teakDark, [0, 0, Math.PI / 2]);
  sph(p, [0, 0.85, 0], [0.38, 0.54, 0.32], CANVAS);
  sph(p, [0, 1.26, 0], [0.25, 0.26, 0.25], CANVAS);
  for (const y of [0.72, 0.98]) cyl12(p, [0, y, 0], [0.39, 0.04, 0.33], HOUSE.red);
}

export function target(pieces: Pieces, at: Vec3): void {
  const p = pieces.frame(at);
  const lean = -0.15;
  for (const side of BOTH) box(p, [0.3 * side, 0.5, -0.1], [0.06, 1, 0.06], HOUSE.teakDark, [lean, 0, 0]);
  box(p, [0, 0.5, -0.5], [0.06, 1.05, 0.06], HOUSE.teakDark, [0.5, 0, 0]);
  const face = p.frame([0, 0.78, 0], [lean, 0, 0]);
  for (const [i, [r, colour]] of (
    [
      [0.42, STRAW],
      [0.36, 0xf2ece0],
      [0.24, 0xc0301a],
      [0.12, 0xf2ece0],
      [0.05, 0xc0301a],
    ] as const
  ).entries())
    cyl12(face, [0, 0, 0.012 * i], [2 * r, 0.06, 2 * r], colour, [Math.PI / 2, 0, 0]);
}
