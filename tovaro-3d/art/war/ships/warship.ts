/*
 * Builds the warship on a hull from `layKeel`, which must come first since all else is added to
 * that ship. Heights on deck start from `d`, those of the gun ports from `H`. Most pieces go
 * straight into the ship's frame, while the boarding bridge is a `part` that damage tilts as a
 * whole.
 */
import { BOTH, range } from '../../../core/series.ts';
import { box, cone, cyl } from '../../kit/prims.ts';
import { WAR } from '../model-kit.ts';
import { candle, lamp, ram, shields, sternWindows } from './fittings.ts';
import { gun, port } from './guns.ts';
import { eyes, post } from './prow.ts';
import { pennant, squareMast } from './sails.ts';
import { layKeel, part, type Ship } from './ship.ts';

const HULL = 0x7a4e30;
const CASTLE = 0x7a2f1c;

/** The fleet's wall: two decks of guns, shields, and a bridge to board with. */
export function warship(low: boolean): Ship {
  const L = 5.8;
  const H = 1.15;
  const d = 0.84 * H;
  const ship = layKeel(low, {
    length: L,
    width: 1.9,
    keel: -0.18 * H,
    deck: d,
    rail: d + 0.16,
    bow: 0.45,
    stern: 0.5,
    transom: 0.5,
    strakes: [
      [0.2, 0x33241a],
      [0.44, HULL],
      [0.5, WAR.teakDark],
      [0.74, HULL],
      [0.8, WAR.gold],
      [1, 0x8a2216],
    ],
    rails: WAR.teakDark,
    planks: 0x9a6e48,
  });
  const { p } = ship;
  post(ship, 1, 0.75, 0.12, HULL);
  eyes(ship, 0.41 * L, 0.62 * H, 0.28);
  ram(ship, 1.4);
  for (const side of BOTH) {
    for (const i of range(5)) port(ship, side, -1.5 + 0.75 * i, 0.3 * H, 1.05);
    // The upper row sits 0.35 further forward, so its ports fall between those of the lower row.
    for (const i of range(5)) port(ship, side, -1.15 + 0.75 * i, 0.58 * H, 1.05);
  }
  for (const side of BOTH) shields(ship, side, -1.2, 1.6, d + 0.1, 6);
  squareMast(ship, 0.95, 3.4, 1.7, { y0: d, cloth: 0x8a2216, hem: WAR.gold, emblem: true, top: 0.6 });
  squareMast(ship, -0.7, 3, 1.5, { y0: d, cloth: 0x8a2216, hem: WAR.gold, top: 0.5 });

  // Hinged near the deck: the turn of -1 radian lifts the far end, 1.25 along the plank, by about
  // 1.05. The spike below that end tilts with it, but the ropes belong to `p` and do not.
  const bridge = part(ship, 'arm', [0, d + 0.12, 0.36 * L], [-1, 0, 0]);
  box(bridge, [0, 0, 0.6], [0.5, 0.06, 1.3], WAR.teakLight);
  for (const i of range(4)) box(bridge, [0, 0.04, 0.15 + 0.3 * i], [0.5, 0.03, 0.05], WAR.teakDark);
  cone(bridge, [0, -0.12, 1.25], [0.1, 0.3, 0.1], WAR.iron, [Math.PI, 0, 0]);
  for (const side of BOTH) cyl(p, [0.2 * side, d + 1, 0.38 * L], [0.025, 1.3, 0.025], WAR.rope, [0.5, 0, 0]);
  gun(ship, [0, d, 0.3 * L - 0.3], 0);

  // Only the castle's boxes use this frame; the stern's flag and lamps are placed in the ship's
  // own, so moving the castle means moving them too.
  const aft = p.frame([0, d, -2.1]);
  box(aft, [0, 0.42, 0], [1.34, 0.84, 1.1], CASTLE);
  box(aft, [0, 0.86, 0], [1.46, 0.06, 1.22], WAR.gold);
  box(aft, [0, 0.9, 0], [1.38, 0.04, 1.14], WAR.plank);
  for (const side of BOTH)
    for (const i of range(4)) box(aft, [0.64 * side, 1, -0.42 + 0.28 * i], [0.14, 0.2, 0.16], CASTLE);
  for (const side of BOTH) box(aft, [0.36 * side, 0.45, 0.55], [0.22, 0.3, 0.04], candle);
  sternWindows(ship, 4);
  pennant(ship, [0, d + 0.9, -2.5], 1.4, WAR.red, 0.8);
  for (const side of BOTH) lamp(ship, [0.55 * side, d + 1.15, -2.62], 1.2);
  // Off the centre line, because the deck gun stands on it at z = 1.44.
  ship.bow = [0.42, d + 0.05, 1.75];
  return ship;
}
