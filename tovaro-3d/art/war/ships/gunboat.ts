/*
 * Builds a small gun vessel on a low hull and returns it as a `Ship`. After `layKeel` come the
 * stems, the guns, the mast and the deck cargo, then a cabin aft in its own frame. Each call to
 * `gun` also enters a muzzle in `ship.guns`: the heavy bow gun goes in before the six of the
 * broadside, so their order follows the calls.
 */
import { BOTH, range } from '../../../core/series.ts';
import { box } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { barrel } from '../../props/goods.ts';
import { WAR } from '../model-kit.ts';
import { lamp } from './fittings.ts';
import { gun, shot, turntable } from './guns.ts';
import { eyes, post } from './prow.ts';
import { squareMast } from './sails.ts';
import { layKeel, type Ship } from './ship.ts';

const HULL = 0x6a4426;
const RED = 0x9a2a1a;

/** Low and wide, built around the long gun at its bow. */
export function gunboat(low: boolean): Ship {
  const L = 4.8;
  const H = 0.66;
  // The deck lies at about 0.55 and the rail at 0.63, so H itself, which scales the keel and the
  // eyes, is above both.
  const d = 0.84 * H;
  const ship = layKeel(low, {
    length: L,
    width: 1.45,
    keel: -0.18 * H,
    deck: d,
    rail: d + 0.08,
    bow: 0.35,
    stern: 0.3,
    strakes: [
      [0.32, 0x33241a],
      [0.58, HULL],
      [0.64, WAR.gold],
      [0.92, RED],
      [1, HULL],
    ],
    rails: WAR.teakDark,
    planks: WAR.plank,
  });
  const { p } = ship;
  post(ship, 1, 0.5, 0.1, HULL);
  post(ship, -1, 0.45, 0.09, HULL);
  eyes(ship, 0.37 * L, 0.75 * H, 0.2);

  turntable(ship, [0, d, 0.28 * L], 0.95);
  // Raised by 0.08 to stand on the turntable. The muzzle comes out near z 2.15, still behind the
  // bow end at 2.4.
  gun(ship, [0, d + 0.08, 0.28 * L], 0, 1.35, true);
  for (const side of BOTH)
    for (const i of range(3)) gun(ship, [0.36 * side, d, -0.9 + 0.75 * i], (side * Math.PI) / 2, 0.95);
  squareMast(ship, -0.6, 2.6, 1.5, { y0: d, cloth: 0xb03a24, hem: WAR.gold, top: 0.6 });
  for (const side of BOTH) shot(ship, [0.3 * side, d, 0.97]);
  for (const [x, z] of [
    [0.42, -1.3],
    [-0.42, -1.3],
    [0.24, -1.42],
  ] as const)
    barrel(ship.p, [x, d, z], 0.45);

  const house = p.frame([0, d, -1.85]);
  box(house, [0, 0.28, 0], [0.8, 0.56, 0.62], 0x7a2f1c);
  for (const side of BOTH) {
    for (const z of BOTH) box(house, [0.4 * side, 0.28, 0.31 * z], [0.06, 0.56, 0.06], WAR.gold);
    box(house, [0.4 * side, 0.32, 0], [0.03, 0.2, 0.24], 0x16110c);
  }
  box(house, [0, 0.24, 0.31], [0.28, 0.46, 0.03], 0x16110c);
  roofTier(house, [0, 0.56, 0], [1.12, 0.3, 0.94], { colour: WAR.tile, trim: WAR.gold, hang: true });
  roofTier(house, [0, 0.74, 0], [0.8, 0.34, 0.7], { colour: 0xb0442c, trim: WAR.gold, hang: true, chofa: true });
  for (const side of BOTH) lamp(ship, [0.5 * side, d + 0.42, -1.36], 0.9);
  ship.bow = [0.32, d + 0.05, 1.62];
  return ship;
}
