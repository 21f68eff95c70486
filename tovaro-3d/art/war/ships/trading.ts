/** The trawlers that fish off the coast, and the freighter that brings goods from overseas. */

import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { box, cyl, sph } from '../../kit/prims.ts';
import { fishBasket } from '../../props/goods.ts';
import { WAR } from '../model-kit.ts';
import { hangingNet, lamp, netHeap } from './fittings.ts';
import { garland, post } from './prow.ts';
import { layKeel, type Ship } from './ship.ts';

const CREAM = 0xf2ece0;
const GLASS = 0x2a3a46;
const BLUE = 0x1f5f94;
const RUST = 0xa8321e;

/**
 * One colour for each of the eight containers in the freighter's lower layer; the `% 8` there must
 * follow this length.
 */
const CONTAINERS = [0xb8402e, 0x2e7ea8, 0x3a8a5a, 0xd0a02a, 0x8a5a32, 0xd87a30, 0x7f888a, 0x9a4a6a];

/**
 * Here `H` is the height of the deck, not of the rail, so whatever stands on deck is placed from
 * `H` upwards.
 */
export function trawler(low: boolean): Ship {
  const [L, H] = [4, 0.6];
  const ship = layKeel(low, {
    length: L,
    width: 1.4,
    keel: -0.1,
    deck: H,
    rail: H + 0.16,
    bow: 0.42,
    stern: 0.1,
    transom: 0.7,
    strakes: [
      [0.34, BLUE],
      [0.42, 0xd84a34],
      [0.92, CREAM],
      [1, BLUE],
    ],
    rails: 0xd84a34,
    planks: WAR.plank,
  });
  const { p } = ship;
  post(ship, 1, 0.32, 0.08, BLUE);
  garland(ship, 0.32, 0.07);

  // The frame's origin lies on the deck. Boxes are placed by their middles, so walls 0.76 high sit
  // at 0.38.
  const house = p.frame([0, H, -0.95]);
  box(house, [0, 0.38, 0], [0.9, 0.76, 0.82], CREAM);
  box(house, [0, 0.14, 0.01], [0.92, 0.12, 0.84], BLUE);
  for (const side of BOTH) box(house, [0.45 * side, 0.52, 0.02], [0.03, 0.24, 0.5], GLASS);
  for (const x of [-0.24, 0.24]) box(house, [x, 0.52, 0.41], [0.34, 0.24, 0.03], GLASS);
  box(house, [0, 0.81, 0.04], [1.08, 0.08, 1.02], BLUE);
  box(house, [0, 0.87, 0.04], [0.9, 0.05, 0.82], 0xd84a34);
  cyl(house, [-0.26, 1.04, -0.24], [0.14, 0.34, 0.14], 0x3a3a3a);

  cyl(p, [0, H + 1.05, 0.3], [0.08, 2.1, 0.08], WAR.teakDark);
  for (const side of BOTH) {
    // Leans outward by 0.85 radians: from close to the mast at H + 0.64 the boom rises to x = 1.26
    // at H + 1.76.
    cyl(p, [0.62 * side, H + 1.2, 0.3], [0.05, 1.7, 0.05], WAR.teakLight, [0, 0, -0.85 * side]);
    // The stay runs from the mast at about H + 1.94 down to the boom's tip, so its tilt and length
    // must change together with the boom's.
    cyl(p, [0.62 * side, H + 1.86, 0.3], [0.018, 1.28, 0.018], WAR.iron, [0, 0, 1.44 * side]);
    hangingNet(ship, [1.12 * side, H + 1.5, 0.3], 0.5, 0.7);
    for (const z of [-0.1, 0.75]) sph(p, [0.74 * side, H + 0.02, z], [0.2, 0.22, 0.2], 0xff7a20);
  }
  box(p, [0, H + 0.13, 1], [0.62, 0.26, 0.5], 0x2a7a5a);
  box(p, [0, H + 0.28, 1], [0.68, 0.05, 0.56], 0x3a9a6a);
  netHeap(ship, [0.1, H, -1.62], 0.7);
  fishBasket(ship.p, [-0.34, H, 0.42]);
  lamp(ship, [0, H + 2.16, 0.3], 0.8);
  return ship;
}

/**
 * `y` is the height the container stands on. The body ends 0.71 above it, which is why the upper
 * layer is set 0.74 higher.
 */
function container(ship: Ship, [x, y, z]: Vec3, colour: number): void {
  const at = ship.p.frame([x, y, z]);
  box(at, [0, 0.36, 0], [1.04, 0.7, 1.1], colour);
  box(at, [0, 0.03, 0], [1.08, 0.05, 1.14], 0x3a3a3a);
  // In low detail a container is just its two boxes.
  if (ship.low) return;
  // Ribs on the long sides, and a door with its bars.
  for (const side of BOTH)
    for (const k of range(4)) box(at, [0.53 * side, 0.37, 0.27 * (k - 1.5)], [0.04, 0.6, 0.07], colour);
  for (const k of [-0.24, 0.24]) {
    box(at, [k, 0.37, 0.56], [0.44, 0.58, 0.02], colour);
    box(at, [k, 0.37, 0.58], [0.03, 0.56, 0.02], 0xd8d4c8);
  }
}

export function freighter(low: boolean): Ship {
  const [L, H] = [8.9, 1.28];
  const ship = layKeel(low, {
    length: L,
    width: 2.75,
    keel: -0.35,
    deck: H,
    rail: H + 0.3,
    bow: 0.75,
    stern: 0.15,
    transom: 0.82,
    strakes: [
      [0.42, RUST],
      [0.48, CREAM],
      [0.93, 0x2c4450],
      [1, CREAM],
    ],
    rails: CREAM,
    planks: 0x9a8a72,
  });
  const { p } = ship;
  garland(ship, 0.3, 0.12);

  const bridge = p.frame([0, H, -3.15]);
  box(bridge, [0, 0.75, 0], [2, 1.5, 1.4], CREAM);
  for (const y of [0.5, 1.1])
    for (const side of BOTH) for (const z of [-0.4, 0, 0.4]) box(bridge, [side, y, z], [0.03, 0.26, 0.26], GLASS);
  for (const k of range(4)) box(bridge, [-0.72 + 0.48 * k, 1.02, 0.7], [0.3, 0.3, 0.03], GLASS);
  box(bridge, [0, 1.53, 0], [2.7, 0.08, 1.6], 0xc83a2a);
  box(bridge, [0, 1.9, -0.08], [1.7, 0.7, 1.1], CREAM);
  // Wider than the wheelhouse by 0.02 a side and 0.03 further forward, so the glass shows at the
  // front and sides but stays inside the back wall.
  box(bridge, [0, 1.98, -0.05], [1.74, 0.3, 1.1], GLASS);
  box(bridge, [0, 2.29, -0.05], [2, 0.1, 1.4], 0xc83a2a);
  // The funnel, its band and its cap. The band is wider than the funnel, 0.58 against 0.55, or it
  // would vanish inside.
  for (const [y, h, w, colour] of [
    [2.75, 0.9, 0.55, 0xe0a828],
    [3, 0.24, 0.58, 0xc83a2a],
    [3.25, 0.14, 0.5, 0x2a2a2a],
  ] as const)
    cyl(bridge, [0, y, -0.35], [w, h, w], colour);
  for (const side of BOTH) lamp(ship, [1.3 * side, H + 1.72, -2.72]);

  for (const row of range(4))
    for (const side of BOTH) {
      // Counts 0 to 7: row 2 gives 4 for side -1 and 5 for side 1.
      const k = 2 * row + (side + 1) / 2;
      const z = -1.78 + 1.23 * row;
      container(ship, [0.58 * side, H, z], CONTAINERS[k]!);
      // Leaves two gaps in the upper layer: row 1 on side -1 and row 2 on side 1, where `row +
      // side` is 0 and 3. Shifting the colour by 3 keeps it different from the container below.
      if ((row + side + 3) % 3 !== 0) container(ship, [0.58 * side, H + 0.74, z], CONTAINERS[(k + 3) % 8]!);
    }
  // Both posts stand just clear of the containers, which reach from z = -2.35 to 2.48.
  for (const z of [-2.42, 2.78]) {
    cyl(p, [0, H + 1.5, z], [0.15, 3, 0.15], 0xe0b020);
    for (const side of BOTH) cyl(p, [0.45 * side, H + 2.35, z], [0.07, 1.9, 0.07], 0xe0b020, [0, 0, -0.55 * side]);
  }
  for (const side of BOTH) sph(p, [0.42 * side, H + 0.18, 3.3], [0.44, 0.36, 0.44], 0xd8c890);
  cyl(p, [0, H + 1.05, 3.85], [0.08, 1.7, 0.08], WAR.teakDark);
  lamp(ship, [0, H + 1.95, 3.85]);
  return ship;
}
