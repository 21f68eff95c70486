/*
 * Builds a large warship from the hull upwards and returns it as a `Ship`. `layKeel` has to run
 * first, because the later calls add to that ship and some ask its hull where the sides are. Ports
 * and the bow gun also enter their muzzles in `ship.guns`, so placing one changes both the look
 * and the list of shots. The pavilion is built in a frame of its own on the deck, while its lamps
 * and pennants use the ship's coordinates.
 */
import { BOTH, range } from '../../../core/series.ts';
import { box, cone, cyl } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { WAR } from '../model-kit.ts';
import { balustrade, candle, lamp, sternWindows } from './fittings.ts';
import { gun, port, turntable } from './guns.ts';
import { naga } from './naga.ts';
import { pennant, squareMast } from './sails.ts';
import { layKeel, type Ship } from './ship.ts';

const CRIMSON = 0x8a1e14;

/** The admiral's: three decks of guns behind a golden naga, and a pavilion on the stern. */
export function flagship(low: boolean): Ship {
  const L = 7.2;
  const H = 1.55;
  // The deck comes to about 1.3 and the keel to -0.28. Port heights below are shares of H, not of
  // the deck.
  const d = 0.84 * H;
  const ship = layKeel(low, {
    length: L,
    width: 2.3,
    keel: -0.18 * H,
    deck: d,
    rail: d + 0.14,
    bow: 0.6,
    stern: 0.75,
    transom: 0.5,
    strakes: [
      [0.18, 0x33241a],
      [0.4, CRIMSON],
      [0.43, WAR.gold],
      [0.6, 0x7a1a12],
      [0.63, WAR.gold],
      [0.84, CRIMSON],
      [1, WAR.gold],
    ],
    rails: CRIMSON,
    planks: WAR.plank,
  });
  const { p } = ship;
  naga(ship, 1.25, 0.17);
  // Three rows of six ports a side, 36 in all. The middle row starts 0.32 further forward, so its
  // ports stand between those above and below.
  for (const side of BOTH)
    for (const [y, z] of [
      [0.22, -2],
      [0.42, -1.68],
      [0.62, -2],
    ] as const)
      for (const i of range(6)) port(ship, side, z + 0.72 * i, y * H, 0.9);
  turntable(ship, [0, d, 0.3 * L], 1);
  // The lift of 0.08 is the height of the turntable, so the gun's wheels rest on its top.
  gun(ship, [0, d + 0.08, 0.3 * L], 0, 1.45, true);
  balustrade(ship, -1.4, 2.2, 10, WAR.gold);

  const sails = { y0: d, cloth: 0xf4e8cc, hem: 0xa82a1c, emblem: true };
  squareMast(ship, 1.6, 4, 1.9, { ...sails, top: 0.7 });
  squareMast(ship, 0.1, 4.6, 2.2, { ...sails, top: 0.9 });
  squareMast(ship, -1.4, 3.6, 1.7, { ...sails, top: 0.6 });
  // Each rope is 3 long and leans inwards: from x 0.97 just above the deck to x 0.03 near its
  // mast, whose z it shares but for 0.06.
  for (const side of BOTH)
    for (const z of [1.6, 0.1, -1.4])
      cyl(p, [0.5 * side, d + 1.45, z - 0.06], [0.025, 3, 0.025], WAR.rope, [0, 0, 0.32 * side]);

  const hall = p.frame([0, d, -2.65]);
  box(hall, [0, 0.06, 0], [1.36, 0.12, 1.4], 0x5a1a12);
  box(hall, [0, 0.62, 0], [1.1, 0.9, 1], CRIMSON);
  for (const side of BOTH) {
    for (const z of BOTH) cyl(hall, [0.62 * side, 0.66, 0.62 * z], [0.1, 1.08, 0.1], WAR.red);
    for (const i of range(3)) box(hall, [0.54 * side, 0.68, 0.3 * (i - 1)], [0.03, 0.5, 0.16], candle);
  }
  box(hall, [0, 0.6, 0.51], [0.4, 0.8, 0.04], WAR.gold);
  // The dark leaf is smaller than the gold behind it and reaches 0.02 further out, which leaves a
  // gold frame around the door.
  box(hall, [0, 0.57, 0.53], [0.3, 0.7, 0.04], 0x2a1a10);
  box(hall, [0, 1.2, 0], [1.7, 0.06, 1.6], WAR.gold);
  roofTier(hall, [0, 1.2, 0], [2.1, 0.42, 1.95], { colour: 0x8e3422, trim: WAR.gold, hang: true });
  roofTier(hall, [0, 1.42, 0], [1.6, 0.5, 1.6], { colour: 0xb0442c, trim: WAR.gold, hang: true });
  roofTier(hall, [0, 1.68, 0], [1.1, 0.62, 1.25], { colour: 0x8e3422, trim: WAR.gold, hang: true, chofa: true });
  cone(hall, [0, 2.7, 0], [0.14, 0.9, 0.14], WAR.gold);
  sternWindows(ship, 5);
  for (const side of BOTH) {
    lamp(ship, [0.9 * side, d + 1.02, -1.85], 1.1);
    pennant(ship, [0.52 * side, d + 0.1, -3.46], 1.9, side > 0 ? WAR.red : WAR.gold, 0.7);
  }
  // The admiral's carpet.
  box(p, [0.38, d + 0.01, 2.6], [0.34, 0.04, 0.6], WAR.red);
  // This point lies just above the carpet, whose top is at d + 0.03, and to the side of the bow
  // gun.
  ship.bow = [0.4, d + 0.04, 2.7];
  return ship;
}
