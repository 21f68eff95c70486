/** What towers and gatehouses have in common: battlements, pavilions, torches and flag poles. */

import { flag, flame } from './flutter.ts';
import { type Coat, ENDS, LIDS, TOP, U0, U1, V0, V1 } from './masonry.ts';
import { BRASS, GOLD, IRON, RED, STONE, UPPER_ROOF, WHITE, WOOD, type Works } from './works.ts';

/** A rectangle seen from above. */
type Plan = readonly [u0: number, u1: number, v0: number, v1: number];

/** A block with a pointed cap that reaches a little over it. */
export function merlon({ walls }: Works, [u0, u1, v0, v1]: Plan, y: number, coat: Coat | number, cap = STONE): void {
  walls.box([u0, u1], [y, y + 0.42], [v0, v1], coat, LIDS);
  walls.pyramid([u0 - 0.02, u1 + 0.02], [y + 0.42, y + 0.62], [v0 - 0.02, v1 + 0.02], cap);
}

/** Merlons along the edges of a platform, plain ones: bricks would not fit their small faces. */
export function merlonRing(
  works: Works,
  [u0, u1, v0, v1]: Plan,
  y: number,
  { edges = ENDS | V0 | V1, colour = works.brick.colour, cap = STONE } = {},
): void {
  const step = works.low ? 0.9 : 0.5;
  const half = works.low ? 0.17 : 0.13;
  const row = (from: number, to: number, plan: (middle: number) => Plan) => {
    const n = Math.max(1, Math.round((to - from) / step));
    for (let i = 0; i < n; i++) merlon(works, plan(from + ((to - from) * (i + 0.5)) / n), y, colour, cap);
  };
  if (edges & V1) row(u0, u1, (u) => [u - half, u + half, v1 - 0.2, v1]);
  if (edges & V0) row(u0, u1, (u) => [u - half, u + half, v0, v0 + 0.2]);
  // The corners belong to the rows along u.
  if (edges & U1) row(v0 + 0.3, v1 - 0.3, (v) => [u1 - 0.2, u1, v - half, v + half]);
  if (edges & U0) row(v0 + 0.3, v1 - 0.3, (v) => [u0, u0 + 0.2, v - half, v + half]);
}

/** An open hall under a stepped roof with a golden spire. */
export function pavilion({ walls, roof, low }: Works, u: number, v: number, y: number, size: number, tiers: number) {
  const r = size / 2;
  if (low) walls.post([u, v], r - 0.15, [y, y + 0.7], WHITE);
  else
    for (const du of [-1, 1])
      for (const dv of [-1, 1]) walls.post([u + du * (r - 0.12), v + dv * (r - 0.12)], 0.06, [y, y + 0.85], RED, LIDS);
  let eaves = y + (low ? 0.7 : 0.85);
  let reach = r + 0.3;
  for (let i = 0; i < tiers; i++) {
    const last = i === tiers - 1;
    const high = (0.55 - 0.08 * i) * (last ? 1.6 : 1);
    walls.post([u, v], reach, [eaves - 0.06, eaves], GOLD, TOP);
    walls.spike([u, v], reach, [eaves, eaves + high], i % 2 === 0 ? roof : UPPER_ROOF);
    eaves += last ? high : 0.62 * high;
    if (last) break;
    reach *= 0.62;
    walls.post([u, v], 0.7 * reach, [eaves - 0.1, eaves + 0.1], WOOD, LIDS);
    eaves += 0.1;
  }
  walls.post([u, v], 0.05, [eaves - 0.15, eaves + 0.25], GOLD);
  walls.spike([u, v], 0.07, [eaves + 0.25, eaves + 0.65], GOLD);
}

/** A burning brazier on a bracket; the wall's face lies at `v` and looks to the side that `facing` names. */
export function torch({ walls, flutter }: Works, u: number, y: number, v: number, facing: 1 | -1): void {
  walls.box([u - 0.04, u + 0.04], [y - 0.25, y], [v, v + 0.22 * facing], IRON, 0);
  walls.box([u - 0.09, u + 0.09], [y, y + 0.1], [v + 0.14 * facing, v + 0.32 * facing], BRASS, 0);
  const out = v + 0.23 * facing;
  flame(flutter, walls.x(u, out), y + 0.08, walls.z(u, out), 1.35);
}

/** A pole with a flag that flies along the wall. */
export function flagPole(
  { walls, flutter, low }: Works,
  [u, y, v]: readonly [number, number, number],
  height: number,
  towards: number,
  bands: readonly [upper: number, lower: number],
  size: number,
): void {
  const top = y + height;
  walls.post([u, v], 0.035, [y, top], WOOD);
  walls.spike([u, v], 0.06, [top, top + 0.16], GOLD);
  const [ax, az] = walls.along;
  flag(flutter, {
    at: [walls.x(u, v), top - 0.04, walls.z(u, v)],
    towards: [ax * towards, az * towards],
    length: 0.95 * size,
    height: 0.55 * size,
    bands,
    segments: low ? 2 : 4,
  });
}
