/** The boats that feed the town. */

import { BOTH } from '../../../core/series.ts';
import { box, cyl } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { fishBasket } from '../../props/goods.ts';
import { WAR } from '../model-kit.ts';
import { hangingNet, lamp, lanternPole, netHeap } from './fittings.ts';
import { eyes, garland, post } from './prow.ts';
import { lugMast } from './sails.ts';
import { layKeel, type Ship } from './ship.ts';

const CREAM = 0xf2ece0;

/**
 * The hull comes first, because the fittings are placed against the ship that `layKeel` returns.
 * Here z runs from the stern at -L/2 to the bow at L/2, and the deck lies at y = H.
 */
export function boat(low: boolean): Ship {
  const [L, H] = [2.6, 0.45];
  const ship = layKeel(low, {
    length: L,
    width: 0.8,
    keel: 0,
    deck: H,
    rail: H + 0.06,
    bow: 0.22,
    stern: 0.12,
    strakes: [
      [0.3, 0xb0442c],
      [0.62, 0x2a8ab0],
      [0.7, 0xf0b83a],
      [0.9, CREAM],
      [1, 0x2a8ab0],
    ],
    rails: 0xb0442c,
    planks: WAR.plank,
  });
  const { p } = ship;
  post(ship, 1, 0.42, 0.065, 0x2a8ab0);
  post(ship, -1, 0.2, 0.06, 0x2a8ab0);
  eyes(ship, 0.38 * L, 0.72 * H, 0.13);
  garland(ship, 0.42, 0.06);
  cyl(p, [0, 1, 0.2], [0.06, 1.2, 0.06], WAR.teakDark);
  // A quarter turn about x lays the yard along z, from -0.3 to 0.7, so the 0.9 wide net ends 0.05
  // short of each tip.
  cyl(p, [0, 1.52, 0.2], [0.045, 1, 0.045], WAR.teakDark, [Math.PI / 2, 0, 0]);
  hangingNet(ship, [0, 1.5, 0.2], 0.9, 0.6);
  netHeap(ship, [0.05, H, -0.5], 0.75);
  fishBasket(ship.p, [0.16, H, 0.68], 0.75);
  // The oar is built upright in a frame tipped by one radian, which sends its lower end down and
  // aft: the blade's centre lands near y 0.27, z -1.7, behind the stern at -1.3.
  const oar = p.frame([0, H + 0.14, -1.2], [1, 0, 0]);
  cyl(oar, [0, -0.1, 0], [0.04, 0.9, 0.04], WAR.teakLight);
  box(oar, [0, -0.6, 0], [0.03, 0.26, 0.13], 0xb0442c);
  lanternPole(ship, [0, H, -0.95], 0.5);
  return ship;
}

export function bigShip(low: boolean): Ship {
  const [L, H] = [4.2, 0.7];
  const ship = layKeel(low, {
    length: L,
    width: 1.3,
    keel: 0,
    deck: H,
    rail: H + 0.1,
    bow: 0.35,
    stern: 0.2,
    transom: 0.45,
    strakes: [
      [0.3, 0xb0442c],
      [0.68, 0x2a6a9a],
      [0.74, CREAM],
      [0.9, 0xe8c040],
      [1, 0x2a6a9a],
    ],
    rails: CREAM,
    planks: WAR.plank,
  });
  const { p } = ship;
  post(ship, 1, 0.5, 0.09, 0x2a6a9a);
  eyes(ship, 0.39 * L, 0.7 * H, 0.19);
  garland(ship, 0.5, 0.08);

  // In this frame y = 0 is the deck and the front wall stands at z = 0.4. The lamp below is given
  // the ship instead, so its place counts from amidships.
  const house = p.frame([0, H, -1.35]);
  box(house, [0, 0.3, 0], [0.86, 0.6, 0.8], 0xe8dcc0);
  for (const side of BOTH) box(house, [0.43 * side, 0.36, 0], [0.03, 0.22, 0.44], 0x3a4a54);
  box(house, [0.2, 0.36, 0.4], [0.26, 0.22, 0.03], 0x3a4a54);
  box(house, [-0.2, 0.26, 0.4], [0.26, 0.5, 0.03], WAR.teak);
  roofTier(house, [0, 0.6, 0], [1.2, 0.34, 1.15], { colour: WAR.tile, trim: WAR.gold, hang: true, chofa: true });
  lamp(ship, [0.5, H + 0.5, -0.8]);

  lugMast(ship, 0.6, 2.6, 1.4, { cloth: CREAM, other: 0xe8d8b4, battens: 3, top: 0.35 });
  // The posts carry a yard from z 0.93 to 1.77, and the net, 0.7 wide around z 1.35, fits between
  // them.
  for (const z of [0.98, 1.72]) cyl(p, [0, H + 0.45, z], [0.05, 0.9, 0.05], WAR.teakDark);
  cyl(p, [0, H + 0.86, 1.35], [0.04, 0.84, 0.04], WAR.teakDark, [Math.PI / 2, 0, 0]);
  hangingNet(ship, [0, H + 0.84, 1.35], 0.7, 0.5);
  netHeap(ship, [0.12, H, 1.25], 0.8);
  for (const [x, z] of [
    [0.38, -0.5],
    [0.38, -0.1],
    [-0.38, -0.3],
  ] as const)
    fishBasket(ship.p, [x, H, z]);
  return ship;
}
