/** Warships of the old style: dark planks, iron hoops, red sails. */

import { BOTH, range } from '../../../core/series.ts';
import { box } from '../../kit/prims.ts';
import { WAR } from '../model-kit.ts';
import { ballista, candle, hoops, lamp, ram, shields, sternWindows } from './fittings.ts';
import { port } from './guns.ts';
import { eyes, post } from './prow.ts';
import { lugMast, pennant } from './sails.ts';
import { layKeel, type Ship } from './ship.ts';

const TAR = 0x2a1c14;
/**
 * `lugMast` has 4 battens unless told otherwise, which makes 5 panels: the first, third and fifth
 * in `cloth`, the two between in `other`.
 */
const SAILS = { cloth: 0x7a2018, other: 0x5a1612 };

export function warFast(low: boolean): Ship {
  const [L, H] = [3.6, 0.6];
  // The shares of the strakes must rise and end at 1, for each strake starts where the one before
  // ended, and the rail sits on share 1.
  const ship = layKeel(low, {
    length: L,
    width: 0.95,
    keel: 0,
    deck: H,
    rail: H + 0.08,
    bow: 0.35,
    stern: 0.3,
    strakes: [
      [0.3, TAR],
      [0.74, 0x4a3628],
      [0.94, 0x8a2418],
      [1, 0x4a3628],
    ],
    rails: TAR,
    planks: 0x7a5636,
  });
  post(ship, 1, 0.5, 0.08, 0x4a3628);
  post(ship, -1, 0.4, 0.07, 0x4a3628);
  eyes(ship, 0.39 * L, 0.62 * H, 0.16);
  hoops(ship, 5);
  ram(ship, 1);
  for (const side of BOTH) shields(ship, side, -1, 0.95, H + 0.02, 5);
  // The height counts from 0, not from the deck: the pole is 2.6 − 0.6 = 2 long.
  lugMast(ship, 0.1, 2.6, 1.1, { ...SAILS, top: 0.4 });
  ballista(ship, [0, H, 1.05], 0);
  ballista(ship, [0, H, -1.25], Math.PI);
  pennant(ship, [-0.18, H, -1.45], 1.2, WAR.red);
  return ship;
}

export function warMain(low: boolean): Ship {
  const [L, H] = [5.4, 1];
  // With this transom the stern keeps 1 − (0.92 − 0.5) = 0.58 of the width, against 0.08 without
  // one.
  const ship = layKeel(low, {
    length: L,
    width: 1.8,
    keel: 0,
    deck: H,
    rail: H + 0.14,
    bow: 0.4,
    stern: 0.45,
    transom: 0.5,
    strakes: [
      [0.26, TAR],
      [0.66, 0x443024],
      [0.72, WAR.bronze],
      [0.9, 0x7a2018],
      [1, 0x443024],
    ],
    rails: TAR,
    planks: 0x6a4c30,
  });
  const { p } = ship;
  post(ship, 1, 0.6, 0.12, 0x443024);
  eyes(ship, 0.4 * L, 0.6 * H, 0.26);
  hoops(ship, 7);
  ram(ship, 1.5);
  for (const side of BOTH) {
    for (const i of range(5)) port(ship, side, -1.2 + 0.6 * i, 0.62, 1.1);
    shields(ship, side, -0.9, 1.5, H + 0.06, 6);
  }
  // The castle's pieces count from the deck at z = −1.85, but lamps, mast and pennant take the
  // ship's own coordinates: −2.35 is −0.5 in here, level with the rearmost battlements.
  const aft = p.frame([0, H, -1.85]);
  box(aft, [0, 0.45, 0], [1.36, 0.9, 1.2], 0x4a3628);
  box(aft, [0, 0.92, 0], [1.46, 0.05, 1.3], WAR.gold);
  for (const side of BOTH) {
    for (const i of range(4)) box(aft, [0.64 * side, 1.04, -0.5 + 0.33 * i], [0.18, 0.22, 0.2], 0x4a3628);
    box(aft, [0.35 * side, 0.45, 0.61], [0.2, 0.3, 0.03], candle);
    lamp(ship, [0.6 * side, H + 1.3, -2.35], 1.1);
  }
  // The planks end 0.015 above the gold slab and are narrower, so a gold rim of 0.04 shows at each
  // side.
  box(aft, [0, 0.94, 0], [1.38, 0.04, 1.22], 0x6a4c30);
  sternWindows(ship, 3);
  lugMast(ship, 1.15, 3.5, 1.5, { ...SAILS, top: 0.7 });
  lugMast(ship, -0.45, 3.1, 0.9, SAILS);
  ballista(ship, [0, H, 1.95], 0);
  pennant(ship, [0, H + 0.95, -2.3], 1.5, WAR.red, 0.7);
  return ship;
}
