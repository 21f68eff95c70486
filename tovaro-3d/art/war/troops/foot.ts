/** Soldiers on foot. */

import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { box, cone, ring, solid } from '../../../core/shapes.ts';
import type { Region } from '../atlas-cells.ts';
import { PART } from '../builder.ts';
import { paw, roundShield, spear } from './arms.ts';
import { helmet } from './headgear.ts';
import { CREAM, GEM, metalOf, onPiece, RED, type Recipe, recipe, type Shaping, WHITE } from './recipe.ts';
import { rod } from './shapes.ts';
import { FUR, soldierBody } from './soldier.ts';

/**
 * The spear goes to the +x side and the shield to the -x side. Control returns to the caller
 * between the portions, and the geometry exists only once the last step has assembled the pieces.
 */
export function* infantryGeo(lod: number, lv: number, team: number): Shaping {
  const k = recipe(lod, lv, team);
  yield* soldierBody(k, FUR);
  yield;
  helmet(k);
  yield;
  spear(k, 0.41, 0.78, 0.21, 1.6, 0.25);
  // Lies on the line of the tilted shaft, about 0.36 below its middle, so a change to the spear's
  // place or tilt must move the paw too.
  paw(k, FUR, [0.39, 0.42, 0.12]);
  roundShield(k, -0.44, 0.36, 0.14, -0.7);
  yield;
  return yield* k.b.assemble();
}

export function* archerGeo(lod: number, lv: number, team: number): Shaping {
  const k = recipe(lod, lv, team);
  yield* soldierBody(k, 0xf0d8b0, { cape: lv === 3 });
  yield;
  helmet(k);
  yield;
  bow(k);
  arrow(k);
  // This paw holds the bow, whose pieces are PART.shield, so it takes that part instead of the
  // usual one for weapons.
  paw(k, 0xf0d8b0, [-0.4, 0.45, 0.4], PART.shield);
  quiver(k);
  yield;
  return yield* k.b.assemble();
}

const BOW: readonly Region[] = ['wood', 'leather', 'carve'];

/** Where the arrow's end is, seen from the bow. */
const NOCK = -0.2;

/** It stands upright on the −x side and bulges forwards. */
function bow({ b, hi, lv }: Recipe): void {
  const [x, y, z] = [-0.38, 0.45, 0.06];
  // The bow is an arc of 0.9π with a radius of 0.36. Its ends therefore lie about 0.356 above and
  // below the middle and 0.056 ahead of it.
  const [reach, ahead] = [0.36 * Math.sin(0.45 * Math.PI), 0.36 * Math.cos(0.45 * Math.PI)];
  // The thickness is divided by 0.72 because the scale below multiplies it again, which leaves
  // 0.03.
  const arc = ring(0.03 / 0.72, hi ? 14 : 6, hi ? 4 : 3, 0.9 * Math.PI);
  const upright: Vec3 = [0, -Math.PI / 2, -0.45 * Math.PI];
  b.add(arc, BOW[lv - 1]!, WHITE, [x, y, z], [0.72, 0.72, 0.72], upright, PART.shield);
  // The string is drawn back to the arrow's end.
  const [drawn, middle] = [Math.atan2(ahead - NOCK, reach), z + (ahead + NOCK) / 2];
  // Half of the string, from an end of the bow to the arrow's end: 0.256 back and 0.356 down give
  // about 0.44.
  const length = Math.hypot(ahead - NOCK, reach);
  for (const end of BOTH) {
    const at: Vec3 = [x + 0.02, y + (reach / 2) * end, middle];
    b.add(rod(3, 0.5, 0.5, true), 'rope', CREAM, at, [0.012, length, 0.012], [drawn * end, 0, 0], PART.shield);
  }
  if (!hi) return;
  b.add(rod(6), 'leather', WHITE, [x, y, z + 0.36], [0.055, 0.14, 0.055], undefined, PART.shield);
  if (lv === 1) return;
  for (const side of [-1, 1])
    b.add(
      cone(5),
      metalOf(lv),
      WHITE,
      [x, y + reach * side, z + ahead],
      [0.045, 0.09, 0.045],
      [side > 0 ? -0.3 : Math.PI + 0.3, 0, 0],
      PART.shield,
    );
  if (lv === 3) b.add(solid(8), 'gem', GEM.red, [x, y, z + 0.4], [0.04, 0.05, 0.04], undefined, PART.shield);
}

function arrow({ b, hi }: Recipe): void {
  const ahead: Vec3 = [Math.PI / 2, 0, 0];
  // The shaft runs from z = -0.15 to 0.47, so its back end meets the drawn string at about -0.14.
  // The arrow is PART.weapon and the bow is not, which lets it move on its own.
  b.add(rod(hi ? 5 : 3), 'wood', WHITE, [-0.34, 0.45, 0.16], [0.018, 0.62, 0.018], ahead, PART.weapon);
  b.add(cone(4), 'metal', WHITE, [-0.34, 0.45, 0.5], [0.05, 0.1, 0.05], ahead, PART.weapon);
  if (!hi) return;
  // Two vanes, crossed at a right angle.
  for (const turn of [0, Math.PI / 2])
    b.add(box(), 'cloth', RED, [-0.34, 0.45, -0.1], [0.07, 0.1, 0.006], [Math.PI / 2, turn, 0], PART.weapon);
}

function quiver({ b, hi, lv }: Recipe): void {
  const at: Vec3 = [0.14, 0.5, -0.32];
  const tip: Vec3 = [0.25, 0, -0.45];
  b.add(rod(hi ? 8 : 4), lv === 3 ? 'carve' : 'leather', WHITE, at, [0.13, 0.42, 0.13], tip);
  if (!hi) return;
  const mouth = lv === 1 ? 'rope' : metalOf(lv);
  // `onPiece` takes the offset in the quiver's own leaning frame, so the rim stays at the mouth if
  // `tip` changes.
  b.add(rod(8), mouth, WHITE, onPiece(at, tip, [0, 0.2, 0]), [0.15, 0.04, 0.15], tip);
  for (let i = 0; i < 5; i++) {
    // About a fifth of a full turn, which spreads the five arrows evenly around the mouth.
    const angle = 1.26 * i;
    const place = onPiece(at, tip, [0.035 * Math.sin(angle), 0.27, 0.035 * Math.cos(angle)]);
    b.add(box(), 'cloth', i % 2 === 0 ? RED : CREAM, place, [0.012, 0.12, 0.04], [tip[0], angle, tip[2]]);
  }
}

export function* engineerGeo(lod: number, lv: number, team: number): Shaping {
  const k = recipe(lod, lv, team);
  const { b, hi } = k;
  yield* soldierBody(k, 0xd8b890, { cape: lv === 3 });
  yield;
  helmet(k);
  yield;
  b.add(box(), 'leather', WHITE, [0, 0.235, 0.395], [0.34, 0.26, 0.03], [-0.15, 0, 0]);
  const swing: Vec3 = [0.5, 0, -0.25];
  // Just beyond the upper end of the handle, along the same lean. It is a fixed point and does not
  // follow a change to the handle or to `swing`.
  const head: Vec3 = [0.57, 0.86, 0.38];
  b.add(rod(hi ? 6 : 4), 'wood', WHITE, [0.47, 0.5, 0.2], [0.04, 0.8, 0.04], swing, PART.weapon);
  paw(k, 0xd8b890, [0.43, 0.41, 0.15]);
  b.add(box(), 'metal', WHITE, head, [0.18, 0.1, 0.1], swing, PART.weapon);
  b.add(ring(0.22, hi ? 12 : 6, hi ? 5 : 3), 'rope', WHITE, [0, 0.42, -0.33], [0.3, 0.3, 0.5], [0.15, 0, 0]);
  // Low detail stops here with a finished soldier; the bands on the hammer and the box at the side
  // are for near views only.
  if (!hi) return yield* b.assemble();
  if (lv > 1)
    for (const x of [-0.06, 0.06])
      b.add(box(), metalOf(lv), WHITE, onPiece(head, swing, [x, 0, 0]), [0.025, 0.115, 0.115], swing, PART.weapon);
  b.add(box(), 'wood', WHITE, [-0.41, 0.2, -0.02], [0.12, 0.14, 0.2]);
  b.add(box(), lv === 3 ? 'gold' : 'metal', WHITE, [-0.41, 0.28, -0.02], [0.13, 0.025, 0.21]);
  b.add(rod(5), 'wood', WHITE, [-0.41, 0.34, 0.03], [0.025, 0.16, 0.025], [0.3, 0, 0.2]);
  yield;
  return yield* b.assemble();
}
