/** What ships carry on their decks and sides. */

import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { ring, solid } from '../../../core/shapes.ts';
import { glow } from '../../kit/glow.ts';
import { add, box, cone, cyl, cyl12, sph } from '../../kit/prims.ts';
import { WAR } from '../model-kit.ts';
import { facets } from './hull.ts';
import { hang, type Ship } from './ship.ts';

/**
 * A quarter turn about z, which lays an upright cylinder across the ship, along x.
 */
const ACROSS = [0, 0, Math.PI / 2] as const;

/** What shines through a cabin's windows. */
export const candle = glow(0xe09838, 0.7);

/** A bronze spike that grows out of the foot of the stem. */
export function ram({ p, hull }: Ship, s: number): void {
  // `stem` answers with z before y. The spike is 0.9 * s long and centred 0.24 * s ahead of that
  // point, so its base stays buried 0.21 * s behind it and no gap shows.
  const [z, y] = hull.stem(1, 0.16);
  cone(p, [0, y, z + 0.24 * s], [0.24 * s, 0.9 * s, 0.24 * s], WAR.bronze, [Math.PI / 2, 0, 0]);
  // The rings shrink as the spike tapers, from about 0.24 * s to 0.2 * s across, and so stand out
  // around it by much the same width.
  for (const at of [0.02, 0.16])
    cyl(p, [0, y, z + at * s], [0.25 * s - 0.3 * at * s, 0.05 * s, 0.25 * s - 0.3 * at * s], WAR.gold, [
      Math.PI / 2,
      0,
      0,
    ]);
}

/** A lantern with a golden hat. */
export function lamp({ p }: Ship, [x, y, z]: Vec3, s = 1): void {
  sph(p, [x, y, z], [0.13 * s, 0.16 * s, 0.13 * s], glow(0xffb048, 1));
  cone(p, [x, y + 0.1 * s, z], [0.17 * s, 0.08 * s, 0.17 * s], WAR.gold);
  cyl(p, [x, y - 0.085 * s, z], [0.08 * s, 0.03 * s, 0.08 * s], WAR.gold);
}

/**
 * The lamp's foot hangs 0.085 below its centre, so lifting the lamp by 0.08 sets that foot on the
 * tip of the pole.
 */
export function lanternPole(ship: Ship, [x, y, z]: Vec3, height: number): void {
  cyl(ship.p, [x, y + height / 2, z], [0.03, height, 0.03], WAR.teakDark);
  lamp(ship, [x, y + height + 0.08, z]);
}

/** The cabin's windows in a broad stern, lit at night. */
export function sternWindows({ p, hull }: Ship, n: number, size = 0.2): void {
  const [z, y] = hull.stem(-1, 0.78);
  // `side` gives half the breadth, so 1.5 times it spreads the row over three quarters of the
  // stern. With n = 5 the windows stand at -2 to 2 gaps, centred on the keel line.
  const gap = (1.5 * hull.side(-hull.length / 2, y)) / n;
  for (const i of range(n)) {
    const x = gap * (i - (n - 1) / 2);
    box(p, [x, y, z], [0.8 * size + 0.05, size + 0.06, 0.08], WAR.gold);
    // The pane is as deep as its frame but sits 0.02 further aft; without that shift the two back
    // faces would coincide and the gold would fight with the light.
    box(p, [x, y, z - 0.02], [0.8 * size, size, 0.08], candle);
  }
}

/** Round shields along the rail. */
export function shields({ p, hull }: Ship, side: number, z0: number, z1: number, y: number, n: number): void {
  // The first shield stands at `z0` and the last at `z1`, which takes an `n` of at least 2, as n -
  // 1 divides. Asking the hull at each z keeps the row on its curve.
  for (const i of range(n)) {
    const z = z0 + ((z1 - z0) * i) / (n - 1);
    const x = hull.side(z, y) + 0.03;
    cyl12(p, [side * x, y, z], [0.3, 0.05, 0.3], i % 2 ? WAR.red : 0xc8a040, ACROSS);
    add(p, solid(8), [side * (x + 0.03), y, z], [0.1, 0.1, 0.1], i % 2 ? WAR.gold : WAR.red);
  }
}

/** A balustrade on the bulwark that follows the hull. */
export function balustrade({ p, hull }: Ship, z0: number, z1: number, n: number, colour: number): void {
  for (const side of BOTH)
    for (const i of range(n + 1)) {
      // The middle of the handrail at post `k`, slightly inside the bulwark. There are n + 1 posts
      // but only n rails, so the last post starts none.
      const at = (k: number): Vec3 => {
        const z = z0 + ((z1 - z0) * k) / n;
        return [side * (hull.beam(z) - 0.05), hull.top(z) + 0.2, z];
      };
      const [x, y, z] = at(i);
      cyl(p, [x, y - 0.09, z], [0.045, 0.18, 0.045], WAR.teakDark);
      if (i === n) continue;
      const next = at(i + 1);
      const [dx, dy, dz] = [next[0] - x, next[1] - y, next[2] - z];
      // A positive turn about x tips the far end down, hence the minus for a rail that climbs. The
      // extra 0.02 of length closes the joints where the direction changes.
      const turn = [-Math.atan2(dy, dz), Math.atan2(dx, dz), 0] as const;
      box(p, [x + dx / 2, y + dy / 2, z + dz / 2], [0.06, 0.04, Math.hypot(dx, dy, dz) + 0.02], colour, turn);
    }
}

const NET = 0x5a7a6a;
const FLOAT = 0xf08a2a;

/** A net in a heap, with its floats. */
export function netHeap({ p }: Ship, [x, y, z]: Vec3, s = 1): void {
  for (const [dx, dz, r] of [
    [0, 0, 1],
    [0.2, 0.12, 0.7],
    [-0.18, -0.1, 0.75],
  ] as const)
    add(p, solid(20), [x + s * dx, y + 0.06 * s, z + s * dz], [0.55 * s * r, 0.4 * s * r, 0.55 * s * r], NET);
  for (const i of range(4)) {
    // Steps of 1.6 radians are just over a quarter turn, so four floats go almost once around the
    // heap.
    const a = 1.6 * i;
    add(
      p,
      solid(20),
      [x + 0.32 * s * Math.cos(a), y + 0.09 * s, z + 0.3 * s * Math.sin(a)],
      [0.11 * s, 0.09 * s, 0.11 * s],
      FLOAT,
    );
  }
}

/** A net hung up to dry along the ship, `w` wide and `h` high below `y`. */
export function hangingNet(ship: Ship, [x, y, z]: Vec3, w: number, h: number): void {
  const [columns, rows] = ship.low ? [3, 2] : [5, 4];
  // A knot as [z, y]. Each row sags by up to 0.05 in the middle and not at the ends, the top row
  // included.
  const knot = (i: number, j: number) =>
    [z + w * (i / columns - 0.5), y - (h * j) / rows - 0.05 * Math.sin((Math.PI * i) / columns)] as const;
  const corners: number[] = [];
  // Two crossing threads a cell make a diamond mesh: 40 threads in the full net, 12 in the low
  // one.
  for (const i of range(columns))
    for (const j of range(rows))
      for (const [from, to] of [
        [knot(i, j), knot(i + 1, j + 1)],
        [knot(i + 1, j), knot(i, j + 1)],
      ] as const) {
        // Threads are bands with two faces: so thin that nobody sees their edge.
        const [a, b, c, d] = [from, to, to, from].map(([at, up], k): Vec3 => [x, up + (k < 2 ? -0.01 : 0.01), at]);
        // The same two triangles follow again in reverse order, so that the band shows from either
        // side.
        corners.push(...[a!, b!, c!, a!, c!, d!, a!, c!, b!, a!, d!, c!].flat());
      }
  // The first number is 0 at the top edge and grows with the depth below it: 0.6 down it is 0.048.
  hang(ship, facets(corners), NET, (_, at) => [0.08 * Math.max(0, y - at), 0]);
  for (const i of range(4)) add(ship.p, solid(20), [x, y - h - 0.03, z + w * (i / 3 - 0.5)], [0.09, 0.08, 0.09], FLOAT);
}

/** Iron hoops around the planks. */
export function hoops({ p, hull }: Ship, n: number): void {
  for (const side of BOTH)
    for (const i of range(n)) {
      // Hoops spread over the middle 70 percent of the length, from -0.35 to 0.35 of it; `n` must
      // be at least 2.
      const z = hull.length * (0.7 * (i / (n - 1)) - 0.35);
      // `low` is a height here, not the ship's level of detail: the hoop starts 45 percent of the
      // way up from keel to rail.
      const [low, high] = [hull.keel + 0.45 * (hull.rail - hull.keel), hull.top(z)];
      const [x0, x1] = [hull.side(z, low), hull.side(z, high)];
      const lean = Math.atan2(x1 - x0, high - low);
      // The box follows the straight line between the two points on the hull, and the sign of
      // `side` makes its top lean outwards on both sides.
      box(
        p,
        [side * ((x0 + x1) / 2 + 0.025), (low + high) / 2, z],
        [0.03, 1.02 * Math.hypot(x1 - x0, high - low), 0.09],
        WAR.iron,
        [0, 0, -side * lean],
      );
    }
}

/** A bow as large as two men, on its stand. */
export function ballista({ p }: Ship, at: Vec3, turn: number): void {
  const own = p.frame(at, turn);
  box(own, [0, 0.15, 0], [0.12, 0.3, 0.12], WAR.teakDark);
  box(own, [0, 0.32, 0.1], [0.08, 0.08, 0.7], WAR.teakLight);
  add(own, ring(0.045, 8, 4, Math.PI), [0, 0.34, 0.2], [0.7, 0.42, 0.7], WAR.teakDark, [Math.PI / 2, 0, 0]);
  cyl(own, [0, 0.34, 0.16], [0.02, 0.7, 0.02], WAR.rope, ACROSS);
  // The bolt's shaft ends at z 0.7 and its head begins at 0.67, so the two overlap without a gap.
  cyl(own, [0, 0.38, 0.4], [0.03, 0.6, 0.03], WAR.iron, [Math.PI / 2, 0, 0]);
  cone(own, [0, 0.38, 0.74], [0.07, 0.14, 0.07], WAR.iron, [Math.PI / 2, 0, 0]);
}
