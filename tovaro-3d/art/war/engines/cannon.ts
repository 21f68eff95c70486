/*
 * Builds a wheeled cannon out of simple shapes in two parts. `cannon` is a generator: it puts up
 * the sides and wheels, yields once, then adds the axle, the beam and the spare balls. It does not
 * build the barrel itself but returns it as a part named `gun`, with a pivot and `gun` as its
 * builder, so the barrel's coordinates are kept apart from the carriage's. In both, `lv` adds
 * ornament and `hi` chooses finer shapes.
 */
import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { box, cone, cylinder, ring, solid, sphere } from '../../../core/shapes.ts';
import { GEM, onPiece } from '../troops/recipe.ts';
import { banner, beam, type EngineContext, iron, type Planning, trim, wheel } from './joinery.ts';
import { barrel, lying } from './shapes.ts';

/** A field cannon on two wheels. */
export function* cannon(c: EngineContext): Planning {
  const { b, hi, lv } = c;
  for (const s of BOTH) {
    b.put(box(), lv === 3 ? 'carve' : 'wood', [0.24 * s, 0.42, 0], [0.1, 0.4, 1.1], { big: true });
    if (lv > 1) for (const z of [-0.4, 0.1, 0.5]) b.put(box(), trim(c), [0.24 * s, 0.42, z], [0.13, 0.43, 0.05]);
    wheel(c, [0.42 * s, 0.4, -0.1], 0.4);
  }
  yield;
  b.put(lying(0, 8), iron(c), [0, 0.4, -0.1], [0.95, 0.08, 0.08], { big: true });
  beam(c, [0, 0.25, -0.85], [0.2, 0.12, 0.9], [-0.25, 0, 0]);
  // Two balls side by side and a third behind the first: x is 0.75, 0.95, 0.75 and z is −0.6,
  // −0.6, −0.8.
  for (let i = 0; i < 3; i++) {
    const at = [0.75 + 0.2 * (i % 2), 0.1, -0.6 - 0.2 * Math.floor(i / 2)] as const;
    b.put(hi ? sphere(8, 6) : sphere(5, 4), 'metal', at, [0.2, 0.2, 0.2], { color: 0x4a4a50 });
  }
  if (lv === 3) banner(c, [-0.24, 0.6, -0.5], 1);
  return { name: 'gun', pivot: [0, 0.62, 0], build: gun };
}

const BRONZE = 0xa8743c;
/** Points forwards and a little up. */
const AIM: Vec3 = [Math.PI / 2 - 0.2, 0, 0];
const MIDDLE: Vec3 = [0, 0.03, 0.25];
/**
 * Finds a place on the tilted barrel, so that fittings follow when `AIM` or `MIDDLE` changes. The
 * second argument is added after the tilt and therefore runs along the gun's own untilted axes.
 */
const along = (at: number, [x, y, z]: Vec3 = [0, 0, 0]) => {
  const [px, py, pz] = onPiece(MIDDLE, AIM, [0, at, 0]);
  return [px + x, py + y, pz + z] as const;
};

function gun({ b, hi, lv }: EngineContext): void {
  const sides = hi ? 16 : 8;
  // A quarter turn less than the barrel, which leaves a lean of −0.2, so the rings tilt along with
  // it.
  const around: Vec3 = [AIM[0] - Math.PI / 2, 0, 0];
  // Smooth as it was cast: the region of bronze shows the plates of armour.
  b.put(barrel(sides), 'ivory', along(0), [1, 1, 1], { color: BRONZE, r: AIM, big: true });
  for (const at of [-0.42, -0.05, 0.3, 0.56])
    b.put(ring(0.08, sides, 3), lv > 1 ? 'gold' : 'bronze', along(at), [0.3, 0.3, 0.3], { r: around });
  if (lv > 1 && hi) b.put(cylinder(16), 'gold', along(0.12), [0.3, 0.16, 0.3], { color: 0xd8a050, r: AIM });
  b.put(hi ? sphere(8, 6) : sphere(5, 4), 'bronze', along(-0.8), [0.12, 0.12, 0.12]);
  for (const s of BOTH) b.put(lying(0, 8), 'bronze', [0.17 * s, 0, 0.2], [0.14, 0.08, 0.08]);
  if (lv < 3) return;
  b.put(ring(0.1, hi ? 14 : 6, 3), 'gold', along(0.72), [0.38, 0.38, 0.38], { r: around });
  for (const s of BOTH)
    b.put(cone(5), 'gold', along(0.62, [0.16 * s, 0.12, 0]), [0.05, 0.22, 0.05], { r: [0, 0, -0.5 * s] });
  b.put(solid(8), 'gem', along(0.4, [0, 0.17, 0]), [0.06, 0.08, 0.06], { color: GEM.red });
}
