/** What stands around a battle on land: the country, the wall that goes on, the houses of a town, the rocks of a pass. */

import type { Pieces } from '../../../core/pieces.ts';
import { box } from '../../../core/shapes.ts';
import { type FieldOptions, REACH } from './ground.ts';
import { SIZE, WAY_IN } from './relief.ts';
import { type Draw, house, karst, planter, stage, treeAt } from './scenery.ts';

export interface Battlefield {
  low: boolean;
  siege: boolean;
  city: boolean;
  pass: boolean;
  /** Whether a wall stands at `wallX`. */
  walled: boolean;
  wallX: number;
  wallH: number;
  capture: FieldOptions['capture'];
  /** Half the length and width of what is fought on. */
  fx: number;
  fz: number;
  height(x: number, z: number): number;
}

function country(p: Pieces, field: Battlefield, draw: Draw): void {
  const { low, siege, city, pass, walled, wallX, fx, fz, height } = field;
  const plant = planter(p);
  for (let i = 0; i < (low ? 36 : 80); i++) {
    const x = (draw() - 0.5) * 120;
    const z = (draw() - 0.5) * 80;
    const fighting = Math.abs(x) < fx + WAY_IN && Math.abs(z) < fz + 2;
    const behindWall = siege && x > wallX && Math.abs(z) < fz + 10;
    const inWall = walled && Math.abs(x - wallX) < 2.5;
    const inRocks = pass && x > wallX - 16 && Math.abs(z) < fz + 12;
    if (fighting || behindWall || inWall || inRocks || (city && x > wallX - 1 && x < fx + 20)) continue;
    const size = 1 + draw();
    plant(treeAt(x, z), [x, height(x, z) - 0.05, z], 1.2 * size, 6 * draw());
  }
  for (let i = 0; i < 7; i++) {
    const [x, z] = [-60 + 20 * i, -40 - 5 * draw()];
    const [w, h] = [18 + 8 * draw(), 10 + 6 * draw()];
    karst(p, [x, height(x, z) - 2, z], [0.7 * w, 1.2 * h, 12], i);
  }
}

/** The wall goes on to both sides: up to a rock in the hills, and out of the picture. */
function longWall(p: Pieces, { wallX, wallH, fz, height }: Battlefield): void {
  const stretch = (z: number, long: number) => {
    const top = height(wallX, z) + wallH;
    p.place(box(), 0xa8a090, [wallX, top - (wallH + 1) / 2, z], [1, wallH + 1, long + 0.02]);
    return top;
  };
  for (const side of [-1, 1]) {
    const edge = side < 0 ? 42 : SIZE[1] / 2;
    for (let along = fz - 2.3; along < edge; along += 2.4) {
      const z = side * (along + 1.2);
      const top = stretch(z, 2.4);
      for (const step of [-0.6, 0.6]) p.place(box(), 0x948c7c, [wallX - 0.35, top + 0.22, z + step], [0.3, 0.44, 0.5]);
    }
    if (side < 0) continue;
    // There the land lies level.
    const far = REACH * edge;
    stretch((edge + far) / 2, far - edge);
  }
  karst(p, [wallX, height(wallX, -43) - 2, -43], [11, 13, 9], 2);
}

/** Two rows of houses along the field. */
function streets(p: Pieces, { low, wallX, fx, fz, height }: Battlefield, draw: Draw): void {
  for (const side of [-1, 1])
    for (let x = wallX + 2.5; x < fx + 14; x += 2.6) {
      if (draw() < 0.12) continue;
      const [w, h] = [1.8 + 0.6 * draw(), 1.5 + 1.6 * draw()];
      const z = side * (fz + 1.6 + 0.6 * draw());
      house(p, [x, height(x, z), z], [w, h, 2.2]);
      if (low || draw() >= 0.7) continue;
      const behind = z + 3 * side;
      house(p, [x + 0.6, height(x + 0.6, behind), behind], [w, 1.6 + 2 * draw(), 2.4]);
    }
}

/** The share of a town's plots without a house, and half the width of the street that leads to its gate. */
const [GARDENS, STREET] = [0.22, 2.2];

/** The houses that the wall protects, in rows on both sides of their street; trees stand in the gardens. */
function town(p: Pieces, { low, city, fx, fz, height }: Battlefield, draw: Draw): void {
  const plant = planter(p);
  const apart = low ? 4.8 : 3.4;
  for (let row = fx + WAY_IN; row < fx + 20; row += apart)
    for (const side of [-1, 1])
      for (let at = STREET; at < fz + (city ? 5 : 3); at += apart) {
        const [x, z] = [row + 0.5 * draw(), side * (at + 1 + 0.4 * draw())];
        const [w, h] = [2 + 0.8 * draw(), 1.4 + (city ? 2 : 1) * draw()];
        if (draw() < GARDENS) plant('broad', [x, height(x, z) - 0.05, z], 1.2 + 0.6 * draw(), 6 * draw());
        else house(p, [x, height(x, z), z], [0.8 * w, h, w]);
      }
}

function gorge(p: Pieces, { low, wallX, fx, fz }: Battlefield, draw: Draw): void {
  for (const side of [-1, 1])
    for (let x = wallX - 12; x < fx + 14; x += low ? 6.4 : 3.2) {
      const k = (1 + 0.8 * draw()) * (low ? 0.8 : 1);
      // The higher, the farther out: none hides a row of the field.
      const [at, out] = [x + draw(), fz + 4.6 * k + draw() + (low ? 1 : 0)];
      karst(p, [at, 0, side * out], [5.5 * k, 6.8 * k, 5.5 * k], 6 * draw());
    }
}

/** Squads stand on it, and their marks lie on the ground: paving higher than they are would bury both. */
function prize(p: Pieces, { low, pass, capture }: Battlefield): void {
  if (!capture) return;
  const [{ x, z, r }, sides] = [capture, low ? 20 : 40];
  if (pass) stage(p, [x, 0, z], 0xb8a880, { sides, top: r + 0.8, foot: r + 1, h: 0.012 });
  else {
    stage(p, [x, 0, z], 0xc8bca4, { sides, top: r + 0.9, foot: r + 1.1, h: 0.012 });
    stage(p, [x, 0, z], 0xb0a48c, { sides: low ? 12 : 24, top: 1, foot: 1.1, h: 0.022 });
  }
}

/** In portions. All of them draw from the same dice: their order shows. */
export function* surround(p: Pieces, field: Battlefield, draw: Draw): Generator<void> {
  country(p, field, draw);
  yield;
  if (field.walled) longWall(p, field);
  if (field.city) streets(p, field, draw);
  yield;
  if (field.walled) town(p, field, draw);
  if (field.pass) gorge(p, field, draw);
  prize(p, field);
}
