/** What guards and lights these places, and where their people live. */

import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { pyramid } from '../../../core/shapes.ts';
import { fire } from '../../kit/fire.ts';
import { glow } from '../../kit/glow.ts';
import { add, box, cyl, cyl12, lantern, sph } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { lampPost } from '../../props/lamp-posts.ts';
import { ladder } from '../outdoor/tools.ts';
import { GOLD, STONE, TIMBER, TIMBER_DARK, type Yard } from './yard.ts';

const THATCH = 0xc8a050;
const TILE = 0xa83e2a;

/** A watchtower with a platform at height `h`. From the third band on it stands on stone, and a lamp hangs in it. */
function tower({ pieces, band }: Yard, x: number, z: number, h: number): void {
  const p = pieces.frame([x, 0, z]);
  const foot = band > 2 ? 1 : 0;
  if (foot > 0) {
    box(p, [0, 0.5, 0], [1.15, 1, 1.15], STONE);
    box(p, [0, 1.03, 0], [1.25, 0.08, 1.25], TIMBER_DARK);
  }
  for (const sx of BOTH)
    for (const sz of BOTH) {
      box(p, [0.42 * sx, (foot + h) / 2, 0.42 * sz], [0.12, h - foot, 0.12], TIMBER_DARK, [-0.03 * sz, 0, 0.03 * sx]);
      box(p, [0.55 * sx, h + 0.55, 0.55 * sz], [0.08, 1.1, 0.08], TIMBER_DARK);
    }
  for (const side of BOTH) {
    box(p, [0, (foot + h) / 2, 0.44 * side], [0.07, 1.15, 0.05], TIMBER, [0, 0, 0.85 * side]);
    box(p, [0.6 * side, h + 0.28, 0], [0.06, 0.44, 1.3], TIMBER);
    box(p, [0, h + 0.28, 0.6 * side], [1.26, 0.44, 0.06], TIMBER);
  }
  box(p, [0, h, 0], [1.36, 0.12, 1.36], 0x9a744a);
  ladder(p, [0, 0, 0.95], h, 0.17);
  const roof = band === 4 ? GOLD : band === 3 ? TILE : THATCH;
  box(p, [0, h + 1.1, 0], [1.5, 0.07, 1.5], band === 4 ? TILE : TIMBER_DARK);
  add(p, pyramid(), [0, h + 1.5, 0], [1.75, 0.78, 1.75], roof);
  sph(p, [0, h + 1.93, 0], [0.14, 0.2, 0.14], GOLD);
  if (band > 2) lantern(p, [0, h + 0.72, 0]);
}

/** A hut whose door looks towards +z. */
export function hut(
  pieces: Pieces,
  [x, z]: readonly [number, number],
  [w, h, d]: Vec3,
  wall: number,
  roof: number,
  trim = TIMBER_DARK,
): void {
  const p = pieces.frame([x, 0, z]);
  box(p, [0, 0.06, 0], [w + 0.16, 0.12, d + 0.16], STONE);
  box(p, [0, 0.1 + h / 2, 0], [w, h, d], wall);
  for (const side of BOTH) box(p, [0.5 * w * side, 0.1 + h / 2, 0.5 * d], [0.07, h, 0.07], trim);
  const door = 0.7 * h;
  box(p, [-0.12 * w, 0.12 + door / 2, d / 2 + 0.01], [0.36, door, 0.04], 0x3a2618);
  if (w > 1.1) box(p, [0.28 * w, 0.1 + 0.58 * h, d / 2 + 0.01], [0.26, 0.26, 0.04], glow(0xffc870, 0.5));
  roofTier(p, [0, 0.08 + h, 0], [w + 0.5, 0.42 * w + 0.1, d + 0.4], { colour: roof, trim });
}

function brazier(yard: Yard, x: number, z: number): void {
  const { pieces } = yard;
  cyl(pieces, [x, 0.35, z], [0.2, 0.7, 0.2], STONE);
  cyl12(pieces, [x, 0.76, z], [0.46, 0.16, 0.46], 0x4a4a50);
  fire(yard, [x, 0.8, z], 0.7);
}

/** Two towers of stone under golden roofs, and a lintel between them. */
function gatehouse({ pieces, radius }: Yard): void {
  const p = pieces.frame([0, 0, radius]);
  for (const side of BOTH) {
    const x = 1.35 * side;
    box(p, [x, 1.7, 0], [1.2, 3.4, 1.2], STONE);
    for (const y of [0.5, 1.2, 1.9, 2.6]) box(p, [x, y, 0], [1.22, 0.035, 1.22], 0x857c6c);
    box(p, [x, 3.46, 0], [1.5, 0.14, 1.5], TIMBER);
    for (const sx of BOTH) for (const sz of BOTH) box(p, [x + 0.62 * sx, 3.85, 0.62 * sz], [0.1, 0.7, 0.1], TILE);
    roofTier(p, [x, 4.15, 0], [2, 0.95, 2], { colour: GOLD, trim: TILE, hang: true, chofa: true });
    lantern(p, [0.6 * side, 2.35, 0.42]);
    // The leaves stand open.
    box(p, [0.72 * side, 1.25, -0.7], [0.1, 2.4, 1], 0x7a4a26);
    for (const y of [0.6, 1.8]) box(p, [0.66 * side, y, -0.7], [0.03, 0.1, 1], 0x4a4a50);
  }
  box(p, [0, 2.85, 0], [1.6, 0.4, 0.6], TIMBER_DARK);
  box(p, [0, 2.85, 0.31], [1.3, 0.24, 0.04], GOLD);
  roofTier(p.frame([0, 0, 0], Math.PI / 2), [0, 3.05, 0], [1, 0.42, 1.5], { colour: TILE, trim: GOLD });
}

/** What comes with the band and its steps, whatever is worked there. */
export function* defend(yard: Yard): Generator<void, void> {
  const { band, step, radius: r } = yard;
  if (band === 2 && step > 1) tower(yard, 0.62 * r, -0.5 * r, 2.6);
  if (band === 3) {
    tower(yard, -0.62 * r, 0.5 * r, 3);
    if (step > 1) tower(yard, 0.62 * r, 0.5 * r, 3);
  }
  if (band === 4) {
    gatehouse(yard);
    yield;
    if (step > 2) for (const side of BOTH) tower(yard, 0.68 * r * side, -0.58 * r, 3.4);
  }
  yield;
  if (step < 4) return;
  const lamp = (x: number, z: number) => lampPost(yard.pieces, { x, z, kind: 'roadside', yaw: x > 0 ? Math.PI : 0 });
  if (band === 1) lamp(1.1, r + 0.2);
  else if (band === 2) for (const side of BOTH) lamp(0.6 * side, r + 0.45);
  else for (const side of BOTH) brazier(yard, (band === 3 ? 1.5 : 2.5) * side, r + (band === 3 ? 0.5 : 0.95));
}
