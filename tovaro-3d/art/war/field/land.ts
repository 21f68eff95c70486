/** Battlefields on land: an open field, a siege, a city's gate, a mountain pass. */

import type { Group, Mesh } from 'three';
import { finish } from '../../../core/frame.ts';
import { smooth01 } from '../../../core/motion.ts';
import { MinStd } from '../../../core/random.ts';
import { box } from '../../../core/shapes.ts';
import { terrainMaterial } from '../../env/terrain-material.ts';
import { addProps, blend, type FieldOptions, layGround, REACH, rgb } from './ground.ts';
import { fieldExtent, inField, reliefOf, SIZE } from './relief.ts';
import { house, karst, planter, stage, treeAt } from './scenery.ts';
import { buildWaterField } from './water.ts';

const GRASS = rgb(0x6a9a42);
const MEADOW = rgb(0x8ab050);
const DIRT = rgb(0xb8a070);
const PAVING = rgb(0x9a948a);
const ROCK = rgb(0x8a8472);

/** Builds the ground and its surroundings into an empty group, and gives the ground. */
export const buildField = (...args: Parameters<typeof shapeField>): Mesh => finish(shapeField(...args));

/** The same in portions. */
export function* shapeField(group: Group, options: FieldOptions): Generator<void, Mesh> {
  const { cols, rows, siege = false, low = false, wallX = 0, wallH = 1.85, seed = 9, terrain = 'field' } = options;
  if (terrain === 'sea' || terrain === 'island') return buildWaterField(group, options);
  const [city, pass] = [terrain === 'city', terrain === 'pass'];
  const walled = siege && !pass;
  const capture = city || pass ? options.capture : null;
  const [fx, fz] = fieldExtent(cols, rows);
  const height = reliefOf({ cols, rows, terrain, wallX, capture });

  // A city's ground behind the wall is paved.
  const end = walled ? wallX - 1 : 2 * fx;
  const ground = layGround(group, {
    size: SIZE,
    material: terrainMaterial({ low, patch: { x: fx, z: fz, end } }),
    segments: low ? [52, 36] : [104, 72],
    paint(x, z) {
      // The last rows reach far out, and would show it as stripes.
      const rim = smooth01((SIZE[0] / 2 - Math.abs(x)) / 8) * smooth01((SIZE[1] / 2 - Math.abs(z)) / 8);
      const n = (Math.sin(1.3 * x) * Math.cos(1.1 * z) * rim + 1) / 2;
      let colour = blend(blend(GRASS, MEADOW, 0.5 * n), DIRT, 0.62 * inField(x, z, fx, fz));
      const beside = Math.abs(z) - fz;
      if (walled && x > wallX + 0.6) {
        // The paving frays out into the meadows.
        const edge = 3 * n + Math.sin(0.4 * (x + z));
        const paved = smooth01((10 - edge - beside) / 5) * smooth01((fx + 21 - edge - x) / 5);
        colour = blend(colour, PAVING, 0.75 * Math.min(1, (x - wallX) / 2) * paved);
      }
      // Slopes are bare, what lies above them is green.
      if (pass && beside > 1.5)
        colour = blend(
          colour,
          ROCK,
          Math.min(0.8, 0.2 * (beside - 1.5)) *
            smooth01((x - wallX + 14) / 6) *
            (1 - 0.85 * smooth01((beside - 8) / 4)),
        );
      return [height(x, z), colour];
    },
  });

  yield;
  const dice = new MinStd(seed);
  const draw = () => dice.unit();
  addProps(group, (p) => {
    const plant = planter(p);
    for (let i = 0; i < (low ? 36 : 80); i++) {
      const x = (draw() - 0.5) * 120;
      const z = (draw() - 0.5) * 80;
      const fighting = Math.abs(x) < fx + 2 && Math.abs(z) < fz + 2;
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

    // The wall goes on to both sides: up to a rock in the hills, and out of the picture.
    if (walled) {
      for (const side of [-1, 1]) {
        const edge = side < 0 ? 42 : SIZE[1] / 2;
        const stretch = (z: number, long: number) => {
          const top = height(wallX, z) + wallH;
          p.place(box(), 0xa8a090, [wallX, top - (wallH + 1) / 2, z], [1, wallH + 1, long + 0.02]);
          return top;
        };
        for (let along = fz - 2.3; along < edge; along += 2.4) {
          const z = side * (along + 1.2);
          const top = stretch(z, 2.4);
          for (const step of [-0.6, 0.6])
            p.place(box(), 0x948c7c, [wallX - 0.35, top + 0.22, z + step], [0.3, 0.44, 0.5]);
        }
        if (side < 0) continue;
        // There the land lies level.
        const far = REACH * edge;
        stretch((edge + far) / 2, far - edge);
      }
      karst(p, [wallX, height(wallX, -43) - 2, -43], [11, 13, 9], 2);
    }
    if (city)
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
    if (walled) {
      const many = low ? 0.5 : 1;
      for (let i = 0; i < many * (city ? 16 : 22); i++) {
        const x = fx + (city ? 2 + 12 * draw() : 1.5 + 14 * draw());
        const z = (draw() - 0.5) * (2 * fz + (city ? 10 : 6));
        const w = 1.6 + 1.4 * draw();
        const h = city ? 1.6 + 2.4 * draw() : 1.4 + 1.4 * draw();
        house(p, [x, height(x, z), z], [w, h, w]);
      }
    }
    if (pass)
      for (const side of [-1, 1])
        for (let x = wallX - 12; x < fx + 14; x += low ? 6.4 : 3.2) {
          const k = (1 + 0.8 * draw()) * (low ? 0.8 : 1);
          // Low and far enough to hide no row of the field.
          const [at, out] = [x + draw(), fz + 4.8 + 3 * draw() + (low ? 1 : 0)];
          karst(p, [at, 0, side * out], [5.5 * k, 6.8 * k, 5.5 * k], 6 * draw());
        }
    if (capture) {
      const [{ x, z, r }, sides] = [capture, low ? 20 : 40];
      // Squads stand on it, and their marks lie on the ground: paving higher than they are would bury both.
      if (pass) stage(p, sides, r + 0.8, r + 1, 0.012, [x, 0, z], 0xb8a880);
      else {
        stage(p, sides, r + 0.9, r + 1.1, 0.012, [x, 0, z], 0xc8bca4);
        stage(p, low ? 12 : 24, 1, 1.1, 0.022, [x, 0, z], 0xb0a48c);
      }
    }
  });
  return ground;
}
