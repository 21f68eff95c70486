/*
 * Builds the skiff: `layKeel` makes the hull from a plan first, because the posts, gun, sail, oars
 * and lantern are then added to that same ship, with heights taken from the rail height `H`.
 */
import { BOTH, range } from '../../../core/series.ts';
import { box, cyl } from '../../kit/prims.ts';
import { WAR } from '../model-kit.ts';
import { lanternPole, ram } from './fittings.ts';
import { gun } from './guns.ts';
import { eyes, post } from './prow.ts';
import { lateenMast, pennant } from './sails.ts';
import { layKeel, type Ship, tagged } from './ship.ts';

const HULL = 0x9a6432;
const BLUE = 0x1f5e8a;

/** Long and narrow, with a lateen sail and eight oars. */
export function skiff(low: boolean): Ship {
  const L = 3.8;
  const H = 0.48;
  const ship = layKeel(low, {
    length: L,
    width: 0.72,
    keel: -0.18 * H,
    deck: 0.84 * H,
    rail: H,
    bow: 0.3,
    stern: 0.2,
    strakes: [
      [0.35, 0x5a3018],
      [0.62, HULL],
      [0.86, BLUE],
      [1, WAR.gold],
    ],
    rails: HULL,
    planks: 0xa87a4a,
  });
  const { p, hull } = ship;
  post(ship, 1, 0.65, 0.075, HULL);
  post(ship, -1, 0.5, 0.065, HULL);
  eyes(ship, 0.39 * L, 0.62 * H, 0.14);
  ram(ship, 0.8);
  gun(ship, [0, 0.84 * H, 0.3 * L], 0, 1.05);
  lateenMast(ship, -0.1, 2.3, 1.2, { y0: 0.8 * H, cloth: 0xf4e8cc, hem: BLUE, top: 0.5 });
  for (const i of range(4))
    for (const side of BOTH) {
      const z = -0.9 + 0.5 * i;
      // `rowingSkiff` picks the oars out by `oar`, so both pieces of each must be added inside
      // this call.
      tagged(ship, { oar: side, whole: `oar ${side} ${i}` }, () => {
        // Starts 0.06 outside the hull at this `z`. The mirrored turn swings the lower end
        // outboard: the blade, 0.78 down the shaft, lands about 0.63 further out.
        const oar = p.frame([side * (hull.beam(z) + 0.06), H + 0.03, z], [0.5, 0, 0.95 * side]);
        cyl(oar, [0, -0.25, 0], [0.035, 0.95, 0.035], WAR.teakLight);
        box(oar, [0, -0.78, 0], [0.02, 0.26, 0.11], BLUE);
      });
    }
  for (const z of [-0.5, 0.3]) {
    box(p, [0.18, 1.05 * H, z], [0.09, 0.2, 0.14], WAR.red);
    for (const i of range(3)) cyl(p, [0.18, 1.4 * H, z - 0.04 + 0.04 * i], [0.015, 0.3, 0.015], WAR.teakLight);
  }
  pennant(ship, [0, H, -0.42 * L], 0.8, WAR.red);
  lanternPole(ship, [0, H, -0.36 * L], 0.55);
  // Replaces the midship spot from `layKeel`: behind the gun at z = 1.14 and slightly to one side.
  ship.bow = [-0.1, 0.85 * H, 0.45];
  return ship;
}
