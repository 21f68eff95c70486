/** Spears and shields. */

import type { Vec3 } from '../../../core/pieces.ts';
import { cone, ring, solid, sphere } from '../../../core/shapes.ts';
import type { Region } from '../atlas-cells.ts';
import { PART } from '../builder.ts';
import { GEM, metalOf, RED, type Recipe, WHITE } from './recipe.ts';
import { patch, plate, rod } from './shapes.ts';

/** A spear with the middle of its shaft at (x, y0, z0), leaning forwards. */
export function spear({ b, hi, lv }: Recipe, x: number, y0: number, z0: number, length: number, tilt: number): void {
  // The point at a distance `d` from the middle along the tilted shaft. For a length of 1.6 and a
  // tilt of 0.25 from (0.78, 0.21), the tip at d = 0.8 lies at about y = 1.56 and z = 0.41.
  const on = (d: number): Vec3 => [x, y0 + d * Math.cos(tilt), z0 + d * Math.sin(tilt)];
  const lean: Vec3 = [tilt, 0, 0];
  const tip = length / 2;
  b.add(rod(hi ? 6 : 4), 'wood', WHITE, on(0), [0.035, length, 0.035], lean, PART.weapon);
  const blade: Vec3 = lv === 1 ? [0.06, 0.22, 0.06] : [0.09, 0.32, 0.03];
  // Half the blade's length puts its base on the tip; 0.02 less sinks it in and hides the joint.
  b.add(cone(4), 'metal', WHITE, on(tip + blade[1] / 2 - 0.02), blade, lean, PART.weapon);
  if (!hi) return;
  b.add(cone(6), 'cloth', RED, on(tip - 0.07), [0.1, 0.14, 0.1], lean, PART.weapon);
  if (lv === 1) return;
  b.add(rod(6), metalOf(lv), WHITE, on(tip), [0.055, 0.05, 0.055], lean, PART.weapon);
  if (lv === 3) b.add(solid(8), 'gem', GEM.blue, on(tip + 0.04), [0.05, 0.06, 0.05], lean, PART.weapon);
}

/**
 * Looked up by `lv - 1`, here and in RIM, so levels have to be 1, 2 or 3.
 */
const FACE: readonly Region[] = ['rattan', 'bronze', 'carve'];
const RIM: readonly Region[] = ['rope', 'metal', 'gold'];

/** A round shield that faces where `turn` looks: 0 is ahead, positive towards +x. */
export function roundShield(
  { b, hi, lv, team }: Recipe,
  x: number,
  y: number,
  z: number,
  turn: number,
  size = 0.46,
): void {
  const [sin, cos] = [Math.sin(turn), Math.cos(turn)];
  // Goes `u` across the face, `v` up and `out` along the way it looks. With a turn of 0, `out` is
  // simply +z.
  const on = (u: number, v: number, out: number): Vec3 => [x + u * cos + out * sin, y + v, z - u * sin + out * cos];
  const r: Vec3 = [0, turn, 0];
  b.add(plate(hi ? 16 : 7), FACE[lv - 1]!, WHITE, on(0, 0, 0), [size, size, 0.04], r, PART.shield);
  const field = 0.66 * size;
  // Moved 0.012 outwards, since at the same depth the two discs would flicker through each other.
  b.add(plate(hi ? 16 : 7), 'cape', team, on(0, 0, 0.012), [field, field, 0.04], r, PART.shield);
  if (!hi) return;
  b.add(ring(0.05, 16, 5), RIM[lv - 1]!, WHITE, on(0, 0, 0.015), [size, size, size], r, PART.shield);
  const boss = 0.26 * size;
  b.add(
    patch(8, 5, 0, 1, 2, 0, [0, 0.4]),
    lv === 3 ? 'gold' : 'metal',
    WHITE,
    on(0, 0, 0.02),
    [boss, boss, boss],
    r,
    PART.shield,
  );
  if (lv < 3) return;
  b.add(solid(8), 'gem', GEM.red, on(0, 0, 0.02 + boss / 2), [0.05, 0.05, 0.05], r, PART.shield);
  for (const u of [-1, 1])
    for (const v of [-1, 1]) {
      // Puts the four gems on the diagonals at 0.33 of the size from the middle, which is just the
      // edge of the coloured field.
      const d = 0.33 * size * Math.SQRT1_2;
      b.add(solid(8), 'gem', GEM.green, on(d * u, d * v, 0.025), [0.04, 0.04, 0.04], r, PART.shield);
    }
}

/** Holds a weapon, or the bow. */
export function paw({ b, hi }: Recipe, fur: number, at: Vec3, part: number = PART.weapon): void {
  // The part decides what the paw moves with, so it must match the part of the thing it holds.
  if (hi) b.add(sphere(7, 5), 'fur', fur, at, [0.15, 0.12, 0.14], undefined, part);
}
