/** The pet general: gold from head to foot, with a crown of five tiers and a curved sword. */

import type { BufferGeometry } from 'three';
import { finish } from '../../../core/frame.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { ring, solid } from '../../../core/shapes.ts';
import { PART } from '../builder.ts';
import { paw, roundShield } from './arms.ts';
import { crown } from './headgear.ts';
import { GEM, onPiece, type Recipe, recipe, type Shaping, WHITE } from './recipe.ts';
import { blade, rod, spike } from './shapes.ts';
import { soldierBody } from './soldier.ts';

const SIZE = 1.3;

export const generalGeo = (...args: Parameters<typeof shapeGeneral>): BufferGeometry => finish(shapeGeneral(...args));

export function* shapeGeneral(team: number, fur = 0xf2c890): Shaping {
  const k = recipe(0, 3, team);
  const { b } = k;
  yield* soldierBody(k, fur);
  yield;
  crown(b, { y: 0.6, r0: 0.22, tiers: 5, region: 'gold', near: true, gems: true });
  for (const side of BOTH) {
    b.add(spike(), 'gold', WHITE, [0.22 * side, 0.62, -0.02], [0.07, 0.32, 0.03], [0, 0, -0.5 * side]);
    b.add(solid(8), 'gem', GEM.blue, [0.21 * side, 0.57, 0.03], [0.05, 0.06, 0.05]);
  }
  necklace(k);
  yield;
  sword(k);
  yield;
  paw(k, fur, [0.4, 0.36, 0.17]);
  roundShield(k, -0.44, 0.36, 0.14, -0.7, 0.5);
  b.xform(0, [0, 0, 0], SIZE);
  yield;
  return yield* b.assemble();
}

function necklace({ b }: Recipe): void {
  b.add(ring(0.03, 20, 4), 'gold', WHITE, [0, 0.335, 0], [0.67, 0.63, 0.6], [Math.PI / 2, 0, 0]);
  for (let i = 0; i < 9; i++) {
    const a = 0.225 * i - 0.9;
    const at: Vec3 = [0.3 * Math.sin(a), 0.33 - 0.02 * Math.cos(1.4 * a), 0.29 * Math.cos(a) + 0.01];
    b.add(solid(8), 'gem', i % 2 === 0 ? GEM.red : GEM.green, at, [0.045, 0.05, 0.045]);
  }
}

function sword({ b }: Recipe): void {
  const turn: Vec3 = [0.5, 0, -0.35];
  const on = (d: number) => onPiece([0.4, 0.35, 0.16], turn, [0, d, 0]);
  b.add(blade(), 'metal', WHITE, on(0.12), [0.6, 0.6, 1], turn, PART.weapon);
  b.add(rod(8), 'gold', WHITE, on(0.1), [0.13, 0.03, 0.06], turn, PART.weapon);
  b.add(rod(6), 'cloth', 0xb02018, on(0.02), [0.04, 0.15, 0.04], turn, PART.weapon);
  b.add(solid(8), 'gem', GEM.red, on(-0.06), [0.06, 0.06, 0.06], turn, PART.weapon);
}
