/*
 * Builds a broad trading hull with cabins fore and aft, three lug sails and an open cargo on deck,
 * and returns it as a `Ship`. The hull is laid first, since the trim and the stern windows ask it
 * for its shape. Both cabins are built in frames that start at deck height, whereas masts, lamps
 * and cargo are placed in the ship's own coordinates. No gun is placed here.
 */
import { BOTH, range } from '../../../core/series.ts';
import { box, cyl, sph } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { fishBasket } from '../../props/goods.ts';
import { WAR } from '../model-kit.ts';
import { candle, lamp, sternWindows } from './fittings.ts';
import { eyes, post } from './prow.ts';
import { lugMast } from './sails.ts';
import { layKeel, type Ship } from './ship.ts';

const RED = 0x8a2a1a;

/** The treasure ship: wide, high at both ends, under three sails like fans. */
export function galleon(low: boolean): Ship {
  const [L, H] = [5.6, 0.9];
  const ship = layKeel(low, {
    length: L,
    width: 1.7,
    keel: 0,
    deck: H,
    rail: H + 0.14,
    bow: 0.5,
    stern: 0.6,
    transom: 0.6,
    strakes: [
      [0.26, 0x33241a],
      [0.62, RED],
      [0.68, WAR.gold],
      [0.88, 0x2a6a5a],
      [1, WAR.gold],
    ],
    rails: RED,
    planks: 0xa87a4a,
  });
  const { p, hull } = ship;
  post(ship, 1, 0.45, 0.12, RED);
  eyes(ship, 0.4 * L, 0.68 * H, 0.26);
  for (const side of BOTH)
    for (const i of range(6)) {
      // The plates sit at 0.82 of the rail's height, about 0.85. Asking the hull for its side at
      // that same height and z keeps them on the planks as the hull narrows.
      const [y, z] = [0.82 * (H + 0.14), -1.6 + 0.6 * i];
      box(p, [side * (hull.side(z, y) + 0.01), y, z], [0.03, 0.13, 0.24], WAR.gold);
    }

  // The cabin reaches from z -2.6 to -1.4 in the ship's coordinates, so the lamps at -1.3 hang
  // just before its front wall.
  const aft = p.frame([0, H, -2]);
  box(aft, [0, 0.4, 0], [1.3, 0.8, 1.2], 0x7a2a1a);
  for (const side of BOTH) for (const z of BOTH) box(aft, [0.26 * side, 0.42, 0.6 * z], [0.24, 0.34, 0.04], candle);
  for (const side of BOTH) for (const z of [-0.3, 0, 0.3]) box(aft, [0.65 * side, 0.42, z], [0.04, 0.34, 0.18], candle);
  roofTier(aft, [0, 0.8, 0], [1.8, 0.34, 1.65], { colour: WAR.tile, trim: WAR.gold, hang: true });
  roofTier(aft, [0, 1, 0], [1.3, 0.48, 1.3], { colour: 0xb0442c, trim: WAR.gold, hang: true, chofa: true });
  sternWindows(ship, 4, 0.17);
  for (const side of BOTH) lamp(ship, [0.78 * side, H + 0.62, -1.3], 1.1);

  const fore = p.frame([0, H, 2.02]);
  box(fore, [0, 0.16, 0], [0.66, 0.32, 0.56], 0x7a2a1a);
  box(fore, [0, 0.32, 0], [0.74, 0.04, 0.64], WAR.gold);
  // The planks rise 0.02 above the gold and are 0.08 narrower, which leaves a rim of 0.04 all
  // round.
  box(fore, [0, 0.34, 0], [0.66, 0.04, 0.56], WAR.plank);

  const sails = { cloth: 0xe0a04a, other: 0xc8803a };
  lugMast(ship, 1.4, 3.2, 1.25, sails);
  lugMast(ship, -0.1, 3.9, 1.5, { ...sails, top: 0.5 });
  // The last mast stands in the narrow space between the cabin's back wall at -2.6 and the end of
  // the hull at -2.8.
  lugMast(ship, -2.72, 3, 0.8, sails);
  // Crates, and an open chest among them.
  for (const side of BOTH) {
    box(p, [0.48 * side, H + 0.18, -0.95], [0.42, 0.36, 0.42], WAR.teak);
    // The band is 0.02 wider than the crate, so its faces stand clear of the wood.
    box(p, [0.48 * side, H + 0.18, -0.95], [0.44, 0.06, 0.44], WAR.gold);
  }
  box(p, [0.45, H + 0.14, 0.3], [0.4, 0.28, 0.5], WAR.teakDark);
  // The heaps are centred just above the chest's top at H + 0.28, so about half of each shows. The
  // lid behind them tips outboard.
  for (const z of [0.16, 0.3, 0.44]) sph(p, [0.45, H + 0.29, z], [0.3, 0.14, 0.2], 0xf2c848);
  box(p, [0.68, H + 0.4, 0.3], [0.05, 0.26, 0.5], WAR.teakDark, [0, 0, -0.3]);
  for (const z of [-0.2, 0.6]) fishBasket(ship.p, [-0.5, H, z]);
  cyl(p, [-0.5, H + 0.16, 0.2], [0.26, 0.32, 0.26], 0x3a7a8a);
  return ship;
}
