/** Horses, and the soldiers who ride them. */

import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { box, cone, sphere } from '../../../core/shapes.ts';
import { PART } from '../builder.ts';
import { paw, spear } from './arms.ts';
import { helmet } from './headgear.ts';
import { horseTack } from './horse-tack.ts';
import { type Recipe, recipe, type Shaping, WHITE } from './recipe.ts';
import { hose, patch, rod } from './shapes.ts';
import { FUR, soldierBody } from './soldier.ts';

/** Coat, mane and socks by look level; without socks the legs keep the coat's colour. */
const BREEDS = [
  [0x8a5a32, 0x1e140e, 0],
  [0x3a2a22, 0x1e140e, 0xf0ece4],
  [0xf2eee4, 0xe8e0d0, 0],
] as const;

/** A horse as cavalry has it, without its rider. */
export function warHorse(k: Recipe): void {
  const [coat, mane, socks] = BREEDS[k.lv - 1]!;
  horseBody(k, coat, mane, socks);
  horseTack(k);
}

export function* horseGeo(lod: number, lv: number, team: number): Shaping {
  const k = recipe(lod, lv, team);
  const [coat, mane, socks] = BREEDS[lv - 1]!;
  horseBody(k, coat, mane, socks);
  yield;
  horseTack(k);
  yield;
  const rider = k.b.mark();
  yield* soldierBody(k, FUR, { riding: true });
  yield;
  helmet(k);
  k.b.xform(rider, [0, 1.2, -0.06], 0.85);
  spear(k, 0.35, 1.8, 0.12, 2.1, 0.7);
  paw(k, FUR, [0.33, 1.58, -0.06]);
  yield;
  return yield* k.b.assemble();
}

export function horseBody(k: Recipe, coat: number, mane: number, socks = 0, joints = k.hi): void {
  const { b, hi } = k;
  const ball = (w: number, h: number) =>
    hi ? sphere(w, h) : sphere(Math.max(5, Math.floor(w / 2)), Math.max(3, Math.floor(h / 2)));
  b.add(ball(12, 8), 'fur', coat, [0, 1.04, 0.02], [0.54, 0.6, 1]);
  b.add(ball(10, 7), 'fur', coat, [0, 1.08, 0.44], [0.5, 0.62, 0.52]);
  b.add(ball(10, 7), 'fur', coat, [0, 1.1, -0.42], [0.56, 0.62, 0.56]);
  b.add(rod(hi ? 10 : 5, 0.34, 0.5), 'fur', coat, [0, 1.42, 0.66], [0.3, 0.7, 0.38], [0.62, 0, 0]);
  b.add(ball(10, 7), 'fur', coat, [0, 1.74, 0.98], [0.24, 0.26, 0.42], [0.95, 0, 0]);
  b.add(ball(7, 5), 'fur', coat, [0, 1.585, 1.12], [0.19, 0.2, 0.32], [0.8, 0, 0]);
  for (const side of BOTH) {
    b.add(cone(hi ? 5 : 3), 'fur', coat, [0.07 * side, 1.96, 0.9], [0.06, 0.16, 0.05], [-0.25, 0, -0.18 * side]);
    const eye = hi ? patch(6, 4, 0, 1, 1, side / 2) : patch(3, 3, 0, 1, 1, side / 2);
    b.add(eye, 'eye', WHITE, [0.103 * side, 1.78, 1], [0.04, 0.075, 0.07]);
    if (!hi) continue;
    b.add(ball(8, 6), 'fur', coat, [0.15 * side, 1.02, 0.44], [0.22, 0.44, 0.34], [0.2, 0, 0]);
    b.add(ball(8, 6), 'fur', coat, [0.17 * side, 1.04, -0.42], [0.24, 0.5, 0.42], [-0.2, 0, 0]);
    b.add(sphere(5, 3), 'fur', 0x1a1210, [0.045 * side, 1.525, 1.225], [0.03, 0.035, 0.03]);
  }
  maneAndTail(k, mane);
  for (const side of BOTH) {
    leg(k, coat, socks || coat, 0.16 * side, 0.45, joints);
    leg(k, coat, socks || coat, 0.17 * side, -0.45, joints);
  }
}

const TAIL: readonly Vec3[] = [
  // It begins inside the rump, which has few faces from afar and is smaller then.
  [0, 1.2, -0.52],
  [0, 1.25, -0.72],
  [0, 1.12, -0.86],
  [0, 0.82, -0.9],
  [0, 0.55, -0.86],
];

function maneAndTail({ b, hi }: Recipe, color: number): void {
  const locks = hi ? 6 : 2;
  for (let i = 0; i < locks; i++) {
    const t = hi ? i / 5 : 0.25 + 0.5 * i;
    const at: Vec3 = [0, 1.8 - 0.48 * t, 0.8 - 0.38 * t];
    b.add(box(), 'fur', color, at, [0.05, hi ? 0.15 : 0.33, 0.13], [0.67, 0, 0], PART.cloth);
  }
  b.add(hose(TAIL, 0.07, hi ? 8 : 3, hi ? 6 : 3), 'fur', color, [0, 0, 0], [1, 1, 1], undefined, PART.cloth);
  if (!hi) return;
  b.add(cone(5), 'fur', color, [0, 1.88, 1.02], [0.09, 0.2, 0.06], [2.3, 0, 0], PART.cloth);
  b.add(sphere(6, 5), 'fur', color, [0, 0.5, -0.85], [0.17, 0.38, 0.17], [-0.1, 0, 0], PART.cloth);
}

/** Diagonal pairs step together. */
function leg({ b, hi }: Recipe, coat: number, sock: number, x: number, z: number, joints: boolean): void {
  const part = x < 0 === z > 0 ? PART.legA : PART.legB;
  const sides = hi ? 6 : 4;
  const front = z > 0;
  const bone = (top: number, foot: number, color: number, p: Vec3, s: Vec3, tip = 0) =>
    b.add(rod(sides, top, foot), 'fur', color, p, s, [tip, 0, 0], part);
  const joint = (h: number, color: number, p: Vec3, s: Vec3) =>
    b.add(hi ? sphere(6, h) : sphere(4, 3), 'fur', color, p, s, undefined, part);
  if (front) {
    bone(0.5, 0.38, coat, [x, 0.78, z], [0.18, 0.42, 0.2], 0.05);
    bone(0.42, 0.36, sock, [x, 0.32, z + 0.01], [0.1, 0.46, 0.1]);
  } else {
    bone(0.5, 0.36, coat, [x, 0.8, z - 0.03], [0.2, 0.42, 0.24], 0.28);
    bone(0.42, 0.36, sock, [x, 0.32, z - 0.08], [0.1, 0.46, 0.1], 0.06);
  }
  if (joints) {
    if (front) joint(5, coat, [x, 0.56, z + 0.01], [0.145, 0.15, 0.155]);
    else joint(5, coat, [x, 0.58, z - 0.09], [0.15, 0.16, 0.18]);
    joint(4, sock, [x, 0.12, front ? z + 0.02 : z - 0.08], [0.11, 0.1, 0.11]);
  }
  const hoof: Vec3 = [x, 0.04, front ? z + 0.03 : z - 0.06];
  b.add(rod(sides, 0.42, 0.5), 'leather', 0x2a1a12, hoof, [0.12, 0.08, 0.13], undefined, part);
}
