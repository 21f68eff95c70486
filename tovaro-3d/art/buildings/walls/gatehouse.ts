/** The gatehouse over an opening: white piers with a stepped arch, and a hall of two storeys above it. */

import { BOTH } from '../../../core/series.ts';
import type { GateOpening } from './layout.ts';
import { ENDS, LIDS, TOP, U1, V0, V1 } from './masonry.ts';
import { flagPole, merlonRing, torch } from './ornaments.ts';
import { GATE_HALF_DEPTH as DEPTH, PIER_TILES, PIER_TOP } from './sizes.ts';
import {
  COPING,
  DOOR,
  FLAG_GOLD,
  FLAG_RED,
  GOLD,
  PLINTH,
  RED,
  UPPER_ROOF,
  WHITE,
  WINDOW,
  WOOD,
  type Works,
} from './works.ts';

/** Openings wider than this have no leaves. */
const WIDEST_DOOR = 2.5;

/** Half the opening's width, and half the length over both piers. */
export function gateSpan({ a, b }: GateOpening): { half: number; top: number } {
  // Both a and b belong to the opening, hence the 1: tiles 31 to 33 give a half of 1.5.
  const half = (b - a + 1) / 2;
  return { half, top: half + PIER_TILES };
}

export function gatehouse(works: Works, opening: GateOpening): void {
  const { half, top } = gateSpan(opening);
  // All the parts share the opening's frame: u runs along the wall from the middle of the way, v
  // across it, and heights count from the ground. Hence most parts are built once for each side.
  passage(works, half, top);
  arches(works, half);
  battlements(works, top);
  hall(works, top);
}

/** The piers and what spans the way between them. */
function passage({ walls }: Works, half: number, top: number): void {
  for (const side of BOTH) {
    const jamb = side * half;
    walls.box([jamb, side * (top + 0.08)], [0, 0.55], [-DEPTH - 0.08, DEPTH + 0.08], PLINTH);
    // The last argument names faces to leave out because another part covers them. Here these are
    // the lids, between plinth and coping.
    walls.box([jamb, side * top], [0.55, 3.35], [-DEPTH, DEPTH], WHITE, LIDS);
    // Two corbels, the upper one reaching farther into the way, make the stepped arch. Both give
    // the jamb as their second bound on either side, so that one mask serves left and right.
    walls.box([jamb - side * 0.32, jamb], [2.2, 2.5], [-DEPTH, DEPTH], WHITE, U1 | TOP);
    walls.box([jamb - side * 0.14, jamb], [1.9, 2.5], [-DEPTH, DEPTH], WHITE, U1 | TOP);
    // An open leaf stands against each jamb, as long as half the way is wide but never past the
    // rear of the passage. Ways of one or two tiles get leaves, a way of three does not.
    if (2 * half <= WIDEST_DOOR)
      walls.box(
        [jamb - side * 0.12, jamb],
        [0.02, 1.85],
        [0.08 - DEPTH, Math.min(DEPTH - 0.05, 0.08 - DEPTH + half)],
        DOOR,
      );
  }
  walls.box([-half, half], [2.5, 3.35], [-DEPTH, DEPTH], WHITE, ENDS | TOP);
  walls.box([-top - 0.1, top + 0.1], [3.35, PIER_TOP], [-DEPTH - 0.1, DEPTH + 0.1], COPING, 0);
  walls.box([-top - 0.02, top + 0.02], [3.23, 3.31], [-DEPTH - 0.03, DEPTH + 0.03], GOLD, 0);
}

/** A golden frame around the way on both faces, between torches and long banners. */
function arches(works: Works, half: number): void {
  const { walls, low } = works;
  for (const face of BOTH)
    for (const side of BOTH) {
      const u = side * (half + 0.12);
      walls.bar([u, 0.55], [u, 2.45], { v: face * 0.99, facing: face, width: 0.1, colour: GOLD });
      // From both sides the slanting bars meet over the middle at 3.15. They start 0.05 below the
      // upright's end, so the corner is closed.
      walls.bar([u, 2.4], [0, 3.15], { v: face * 0.99, facing: face, width: 0.11, colour: GOLD });
      // Seen from afar, only the torches on the front remain.
      if (face > 0 || !low) torch(works, side * (half + 0.5), 1.75, face * DEPTH, face);
    }
  if (low) return;
  for (const side of BOTH) {
    const u = side * (half + 1.24);
    // Cloth, rod and stripe lie at growing distances from the wall, so that none of them shares a
    // plane with another and flickers.
    walls.box([u - 0.26, u + 0.26], [1, 3.1], [0.995, 1.025], FLAG_RED);
    walls.box([u - 0.3, u + 0.3], [3.05, 3.15], [0.995, 1.045], GOLD, 0);
    walls.box([u - 0.08, u + 0.08], [1.2, 2.85], [1.025, 1.04], GOLD, LIDS);
  }
}

function battlements(works: Works, top: number): void {
  const plan = [-top - 0.05, top + 0.05, -DEPTH - 0.05, DEPTH + 0.05] as const;
  merlonRing(works, plan, PIER_TOP, { edges: V0 | V1, colour: WHITE, cap: GOLD });
  for (const side of BOTH) {
    const u = side * (top - 0.3);
    flagPole(works, [u, PIER_TOP, 0.725], 2.3, side, [FLAG_RED, FLAG_GOLD], 1.15);
    // The rear flags are lower, with the colours swapped, and are missing in the low version.
    if (!works.low) flagPole(works, [u, PIER_TOP, -0.725], 1.7, side, [FLAG_GOLD, FLAG_RED], 0.85);
  }
}

/** Half the length of the lower and of the upper storey. */
const storeys = (top: number) => [top - 0.55, Math.max(0.9, 0.55 * (top - 0.55))] as const;

function hall(works: Works, top: number): void {
  const { walls, roof, low } = works;
  // The roofs take their lengths from these two, so a wider gate stretches the hall but leaves its
  // heights alone.
  const [lower, upper] = storeys(top);
  walls.box([-lower, lower], [PIER_TOP, 4.8], [-0.675, 0.675], WOOD);
  walls.box([-upper, upper], [5.65, 6.5], [-0.425, 0.425], WOOD);
  if (!low) {
    windows(works, lower);
    for (const side of BOTH) {
      for (const face of BOTH) walls.post([side * upper, face * 0.425], 0.07, [5.65, 6.5], RED, LIDS);
      walls.box([-0.22, 0.22], [5.85, 6.3], [side * 0.43, side * 0.445], GOLD, 0);
    }
  }
  // Each storey carries two roofs, a long one and a shorter, steeper one above it. The pairs must
  // not cross: where the second ends, at v 1.2685, it is at 5.05 and the first at about 4.88.
  saddle(works, lower + 0.55, 1.475, 4.75, 5.7, roof);
  saddle(works, 0.78 * lower, 1.2685, 5.05, 6.05, UPPER_ROOF);
  saddle(works, upper + 0.45, 0.975, 6.45, 7.3, roof);
  saddle(works, 0.7 * upper, 0.82875, 6.73, 7.6, UPPER_ROOF);
  finial(works);
}

/** Columns along both faces, with a golden window between each two. */
function windows({ walls }: Works, lower: number): void {
  // Bays are about 0.85 wide, and there are at least three. A lower of 1.95 gives 3.9 / 0.85,
  // rounded to 5 bays of 0.78 each.
  const bays = Math.max(3, Math.round((2 * lower) / 0.85));
  for (const face of BOTH)
    for (let i = 0; i <= bays; i++) {
      const u = -lower + (2 * lower * i) / bays;
      walls.post([u, face * 0.675], 0.07, [PIER_TOP, 4.8], RED, LIDS);
      // There is one column more than there are bays, so the last one has no window after it.
      if (i === bays) continue;
      const middle = u + lower / bays;
      walls.box([middle - 0.16, middle + 0.16], [3.93, 4.5], [face * 0.68, face * 0.695], GOLD, 0);
      walls.box([middle - 0.11, middle + 0.11], [3.98, 4.45], [face * 0.695, face * 0.705], WINDOW, 0);
    }
}

/** A saddle roof with a golden ridge that ends in curved horns. */
function saddle({ walls, low }: Works, u: number, v: number, eaves: number, ridge: number, colour: number): void {
  walls.gable([u, v], [eaves, ridge], colour, GOLD, WOOD);
  walls.box([-u, u], [ridge - 0.02, ridge + 0.06], [-0.05, 0.05], GOLD);
  // From afar the ridge is enough; the horns are left out.
  if (low) return;
  for (const side of BOTH) {
    walls.post([side * u, 0], 0.05, [ridge, ridge + 0.32], GOLD);
    walls.spike([side * (u + 0.06), 0], 0.05, [ridge + 0.32, ridge + 0.5], GOLD);
  }
}

function finial({ walls }: Works): void {
  // Must equal the ridge of the topmost roof in hall. The four steps add 0.6, so the spike starts
  // at 8.2.
  let y = 7.6;
  for (const [half, high] of [
    [0.26, 0.18],
    [0.2, 0.16],
    [0.15, 0.14],
    [0.11, 0.12],
  ] as const) {
    walls.post([0, 0], half, [y, y + high], GOLD);
    y += high;
  }
  walls.spike([0, 0], 0.1, [y, 9.2], GOLD);
}
