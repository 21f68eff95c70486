/** Where one cooks and warms oneself. Whoever builds the room lights the fires, at the point that each names. */

import type { Vec3 } from '../../core/pieces.ts';
import { GOLD, HALL, type Place, polish, U } from '../kit/place.ts';
import { books, jar } from './goods.ts';

const SOOT = 0x2a211a;
const IRON = polish(0x3a3028);
const COPPER = polish(0xb8703a);
const AWAY = [Math.PI / 2, 0, 0] as const;

/** A round stove of clay or stone with a pot on top. */
export function roundStove(place: Place, colour: number, rim: number): Vec3 {
  // The body is told from the two rims by its height of 0.35, so that number must change here and
  // in the test below together.
  for (const [y, h, w] of [
    [0.06, 0.12, 0.88],
    [0.35, 0.5, 0.82],
    [0.63, 0.08, 0.88],
  ] as const)
    place.cyl([0, y, 0], [w, h, w], y === 0.35 ? colour : rim);
  // The mouth with its fire, and a ledge for the wood.
  place.box([0, 0.3, 0.37], [0.36, 0.34, 0.12], rim);
  place.box([0, 0.29, 0.415], [0.26, 0.25, 0.04], SOOT);
  place.box([0, 0.12, 0.41], [0.42, 0.05, 0.1], rim);
  for (const side of [-1, 1]) place.cyl([0.06 * side, 0.18, 0.4], [0.05, 0.14, 0.05], HALL.teak, [1.2, 0.3 * side, 0]);
  place.cyl([0, 0.75, 0], [0.6, 0.2, 0.6], IRON);
  place.sph([0, 0.68, 0], [0.58, 0.2, 0.58], IRON);
  place.add(U.torus, [0, 0.85, 0], [0.6, 0.6, 0.5], IRON, AWAY);
  // The surface of the food ends at 0.86, a little over the pot's own top, so it isn't hidden; the
  // pieces are centred at that height and look half sunk.
  place.cyl([0, 0.855, 0], [0.54, 0.01, 0.54], 0xd8b878);
  for (const [x, z, tone] of [
    [-0.1, 0.05, 0x7a9a3a],
    [0.12, -0.06, 0xc8502a],
    [0.02, 0.14, 0xe8d8a0],
  ] as const)
    place.sph([x, 0.86, z], [0.1, 0.04, 0.08], tone);
  place.cyl([0.14, 0.98, -0.08], [0.03, 0.34, 0.03], HALL.bamboo, [0.3, 0, -0.5]);
  // The fire's point is in the stove's own space. A caller who has moved or turned the place must
  // apply the same change to it.
  return [0, 0.17, 0.42];
}

/** A wok with something in it, on its ring. */
export function wok(place: Place): void {
  place.add(U.torus, [0, 0.02, 0], [0.46, 0.46, 0.6], IRON, AWAY);
  // The cone is turned tip down to form the bowl. It reaches its full width at 0.18, where the
  // torus covers the edge and the food fills the top.
  place.cone([0, 0.08, 0], [0.56, 0.2, 0.56], IRON, [Math.PI, 0, 0]);
  place.add(U.torus, [0, 0.17, 0], [0.56, 0.56, 0.3], IRON, AWAY);
  place.cyl([0, 0.165, 0], [0.5, 0.01, 0.5], 0xc89a3a);
  for (let i = 0; i < 5; i++)
    place.sph(
      [0.15 * Math.cos(2.4 * i), 0.17, 0.15 * Math.sin(2.4 * i)],
      [0.1, 0.05, 0.07],
      i % 2 ? 0x5f8f45 : 0xe07a4a,
    );
  place.cyl([-0.33, 0.19, 0], [0.035, 0.22, 0.035], HALL.teakLight, [0, 0, 1.3]);
}

/** A tiled kitchen along a wall: wok and pot on the fire, jars on the shelf above. */
export function kitchen(place: Place): Vec3 {
  place.box([0, 0.45, 0], [1.6, 0.9, 0.7], HALL.white);
  place.box([0, 0.05, 0.01], [1.62, 0.1, 0.7], HALL.stoneDark);
  place.box([0, 0.92, 0], [1.7, 0.05, 0.8], HALL.teakDark);
  // Eight steps of 0.2 fill the 1.6 of the front exactly, and tiles of 0.17 leave joints of 0.03.
  // The sum of column and row makes the chequered pattern.
  for (let i = 0; i < 8; i++)
    for (let j = 0; j < 2; j++)
      place.box([(i - 3.5) * 0.2, 0.68 + 0.15 * j, 0.352], [0.17, 0.12, 0.012], (i + j) % 2 ? 0x3f7080 : 0xd8cfb8);
  for (const x of [-0.4, 0.4]) {
    place.box([x, 0.33, 0.352], [0.44, 0.4, 0.02], HALL.stoneDark);
    // The dark opening ends at 0.368, just in front of its frame at 0.362; level with it, the two
    // would flicker.
    place.box([x, 0.32, 0.358], [0.34, 0.32, 0.02], SOOT);
  }
  // The logs are stored in the right-hand opening, from 0.28 to 0.52. The fire belongs in the left
  // one, under the wok, which is why the returned point has x = -0.4.
  for (let i = 0; i < 4; i++) place.cyl([0.28 + 0.08 * i, 0.22, 0.34], [0.07, 0.1, 0.07], 0xb98a54, AWAY);
  wok(place.at([-0.38, 0.95, 0.02]));
  const pot = place.at([0.4, 0.95, 0]);
  pot.cyl([0, 0.1, 0], [0.34, 0.2, 0.34], COPPER);
  pot.sph([0, 0.2, 0], [0.32, 0.1, 0.32], COPPER);
  pot.sph([0, 0.26, 0], [0.06, 0.05, 0.06], GOLD);
  for (const side of [-1, 1]) pot.add(U.torus, [0.18 * side, 0.13, 0], [0.09, 0.09, 0.3], COPPER);
  // The shelf's back is at -0.4, level with the rear edge of the worktop, so both meet the same
  // wall.
  wallShelf(place.at([0, 1.6, -0.4]), 1.5);
  return [-0.4, 0.18, 0.36];
}

/** Jars on a board with brackets; its back on the origin's plane, pans hanging below. */
function wallShelf(place: Place, w: number): void {
  place.box([0, 0.15, 0.15], [w, 0.04, 0.26], HALL.teakDark);
  place.box([0, 0.05, 0.03], [w, 0.1, 0.03], HALL.teak);
  for (const side of [-1, 1])
    place.box([side * (w / 2 - 0.12), 0.06, 0.12], [0.04, 0.05, 0.24], HALL.teak, [0.6, 0, 0]);
  for (let i = 0; i < 5; i++) {
    // The jars keep their spacing whatever `w` is and reach about 0.615 to either side, so the
    // board must be at least 1.23 long to carry them. They stand at 0.17, the top of the board.
    const x = (i - 2) * 0.27;
    jar(place.at([x, 0.17, 0.15]), 0.15 + 0.02 * (i % 2), 0.2, [0x8a4a2a, 0xe8dcc0, 0x2f5a6a][i % 3]!, {
      lid: HALL.teakDark,
    });
  }
  for (let i = 0; i < 4; i++) {
    const x = (i - 1.5) * 0.3;
    place.cyl([x, -0.07, 0.06], [0.02, 0.22, 0.02], IRON);
    // Turned to face the room, the pans shrink from 0.17 to 0.11 across and alternate between iron
    // and copper.
    place.cyl([x, -0.22, 0.06], [0.17 - 0.02 * i, 0.03, 0.17 - 0.02 * i], i % 2 ? COPPER : IRON, AWAY);
  }
}

/** An open fireplace of pale stone, 2.2 m wide, its back to the wall. */
export function fireplace(place: Place): Vec3 {
  const [stone, shade] = [0xe8e0cc, 0xcfc4ac];
  for (const side of [-1, 1]) {
    place.box([0.74 * side, 0.64, 0], [0.42, 1.28, 0.46], stone);
    place.box([0.74 * side, 0.08, 0.02], [0.48, 0.16, 0.5], shade);
    place.box([0.74 * side, 0.68, 0.235], [0.26, 0.8, 0.02], shade);
    place.add(U.cone4, [0.74 * side, 1.0, 0.25], [0.12, 0.12, 0.02], GOLD);
  }
  place.box([0, 1.1, 0], [1.1, 0.36, 0.44], stone);
  place.add(U.sph, [0, 1.12, 0.235], [0.3, 0.2, 0.03], GOLD);
  // The sooty back is 1.1 wide while the pillars stand 1.06 apart, so its edges disappear into
  // them.
  place.box([0, 0.5, -0.18], [1.1, 0.95, 0.08], SOOT);
  place.box([0, 0.02, 0.1], [1.3, 0.04, 0.66], shade);
  // The mantel's top is at 1.33 + 0.04 = 1.37. Candlesticks, books and jar are placed at that
  // number and must move with it.
  place.box([0, 1.33, 0.06], [2.1, 0.08, 0.6], 0xd8cfb8);
  place.box([0, 1.27, 0.04], [1.98, 0.05, 0.54], stone);
  // Two logs lie on the hearth, and the third, higher and turned much further, rests across them.
  for (const [x, y, lean] of [
    [-0.2, 0.1, 0.2],
    [0.2, 0.1, -0.2],
    [0, 0.17, 1.4],
  ] as const)
    place.cyl([x, y, 0.06], [0.1, 0.56, 0.1], HALL.teakDark, [Math.PI / 2, 0, lean]);
  for (const side of [-1, 1]) {
    const stick = place.at([0.86 * side, 1.37, 0.1]);
    stick.cyl([0, 0.02, 0], [0.14, 0.04, 0.14], GOLD);
    stick.cyl([0, 0.12, 0], [0.04, 0.18, 0.04], GOLD);
    stick.cyl([0, 0.21, 0], [0.1, 0.02, 0.1], GOLD);
    stick.cyl([0, 0.29, 0], [0.05, 0.14, 0.05], HALL.white);
  }
  // `books` has a fixed depth of 0.34, so the whole place is scaled by 0.7 to make them shallower,
  // about 0.24. The row shrinks as well, from 0.3 to 0.21 long.
  books(place.at([0.45, 1.37, 0.08], undefined, 0.7), [HALL.red, 0x2a4a6a, 0x3a5a3a, HALL.cream], 0.3, 0.34);
  jar(place.at([-0.45, 1.37, 0.1]), 0.2, 0.3, 0x2f5a8a);
  return [0, 0.16, 0.08];
}
