/** Battlefields on land: an open field, a siege, a city's gate, a mountain pass. */

import type { Group, Mesh } from 'three';
import { finish } from '../../../core/frame.ts';
import { smooth01 } from '../../../core/motion.ts';
import { MinStd } from '../../../core/random.ts';
import { paintGroundAtlas } from '../../env/ground-atlas.ts';
import { groundNoise } from '../../env/ground-noise.ts';
import { terrainMaterial } from '../../env/terrain-material.ts';
import { addProps, blend, type FieldOptions, layGround, type Painter, rgb } from './ground.ts';
import { fieldExtent, inField, reliefOf, SIZE } from './relief.ts';
import { type Battlefield, surround } from './surroundings.ts';
import { buildWaterField } from './water.ts';

const GRASS = rgb(0x6a9a42);
const MEADOW = rgb(0x8ab050);
const DIRT = rgb(0xb8a070);
const PAVING = rgb(0xb8aa90);
const ROCK = rgb(0x8a8472);

function fieldOf({
  cols,
  rows,
  siege = false,
  low = false,
  wallX = 0,
  wallH = 1.85,
  ...more
}: FieldOptions): Battlefield {
  const { terrain = 'field' } = more;
  const [city, pass] = [terrain === 'city', terrain === 'pass'];
  const capture = city || pass ? more.capture : null;
  const [fx, fz] = fieldExtent(cols, rows);
  const height = reliefOf({ cols, rows, terrain, wallX, capture });
  return { low, siege, city, pass, walled: siege && !pass, wallX, wallH, capture, fx, fz, height };
}

const paint =
  ({ pass, walled, wallX, fx, fz, height }: Battlefield): Painter =>
  (x, z) => {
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
        Math.min(0.8, 0.2 * (beside - 1.5)) * smooth01((x - wallX + 14) / 6) * (1 - 0.85 * smooth01((beside - 8) / 4)),
      );
    return [height(x, z), colour];
  };

/** Builds the ground and its surroundings into an empty group, and gives the ground. */
export const buildField = (...args: Parameters<typeof shapeField>): Mesh => finish(shapeField(...args));

/** Builds the ground and its surroundings in portions. */
export function* shapeField(group: Group, options: FieldOptions): Generator<void, Mesh> {
  if (options.terrain === 'sea' || options.terrain === 'island') return yield* buildWaterField(group, options);
  const field = fieldOf(options);
  const { low, walled, wallX, fx, fz } = field;
  // A city's ground behind the wall is paved.
  const end = walled ? wallX - 1 : 2 * fx;
  // What the material shows is there already, unless the page has just begun.
  while (!paintGroundAtlas(low)) yield;
  groundNoise();
  yield;
  const ground = yield* layGround(group, {
    size: SIZE,
    material: terrainMaterial({ low, patch: { x: fx, z: fz, end } }),
    segments: low ? [52, 36] : [104, 72],
    paint: paint(field),
  });
  const dice = new MinStd(options.seed ?? 9);
  yield* addProps(group, (p) => surround(p, field, () => dice.unit()));
  return ground;
}
