/** What a ship is built on: timber ways down to the water, props, a scaffold, and bunting when it is done. */

import type { Box3 } from 'three';
import { box, cone, cyl, HOUSE } from '../../../art/kit/prims.ts';
import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';

const BAMBOO = 0xc8a868;
/** The ways run down towards the bow. */
export const SLOPE = 0.08;
const LENGTH = 7;
/** Where keels lie. */
export const BED = 0.34;

function ways(p: Pieces): void {
  for (const side of BOTH) box(p, [0.45 * side, 0.18, 0.6], [0.18, 0.14, LENGTH], HOUSE.teak, [SLOPE, 0, 0]);
  for (const k of range(11)) {
    const z = 0.64 * k - 2.6;
    box(p, [0, 0.11 - SLOPE * (z - 0.6), z], [1.5, 0.12, 0.18], HOUSE.teakDark);
  }
}

/** Blocks that wait for a keel. */
function cradle(p: Pieces): void {
  for (const k of range(3)) {
    const z = 1.3 * k - 1.3;
    box(p, [0, 0.3, z], [1, 0.16, 0.2], HOUSE.teakLight);
    for (const side of BOTH) box(p, [0.42 * side, 0.44, z], [0.16, 0.2, 0.2], HOUSE.teak, [0, 0, 0.4 * side]);
  }
}

/** Props lean against the hull. */
function props(p: Pieces, { max }: Box3): void {
  const out = 0.55 * max.x + 0.25;
  for (const k of range(4))
    for (const side of BOTH) {
      const z = max.z * (0.36 * k - 0.55);
      box(p, [out * side, 0.4, z], [0.1, 0.95, 0.1], HOUSE.teakDark, [0, 0, 0.55 * side]);
    }
}

/** Poles and two floors of boards on both sides, as high as what stands. */
function scaffold(p: Pieces, { min, max }: Box3, height: number): void {
  const [x, h] = [max.x + 0.4, Math.min(2.6, Math.max(1.3, height + 0.5))];
  const [from, to] = [0.75 * min.z, 0.7 * max.z];
  const middle = (from + to) / 2;
  for (const side of BOTH) {
    for (const k of range(5)) cyl(p, [x * side, h / 2, from + ((to - from) * k) / 4], [0.06, h, 0.06], BAMBOO);
    for (const y of [0.45 * h, 0.88 * h]) {
      box(p, [(x - 0.12) * side, y, middle], [0.26, 0.04, to - from], HOUSE.wood);
      cyl(p, [(x + 0.04) * side, y + 0.26, middle], [0.045, to - from, 0.045], BAMBOO, [Math.PI / 2, 0, 0]);
    }
  }
  cyl(p, [0, 0.88 * h, from], [0.05, 2 * x, 0.05], BAMBOO, [0, 0, Math.PI / 2]);
  // A ladder to the upper floor, and planks for tomorrow.
  for (const side of BOTH)
    box(p, [-x - 0.3, 0.44 * h, 0.12 * side], [0.04, 0.95 * h, 0.05], HOUSE.teakLight, [0, 0, -0.25]);
  for (const k of range(4)) box(p, [-x - 0.28, (k + 0.9) * 0.19 * h, 0], [0.04, 0.03, 0.26], HOUSE.teakLight);
  for (const k of range(4))
    box(p, [x + 0.6 + 0.1 * (k % 2), 0.06 + 0.07 * k, -0.4], [0.3, 0.06, 1.8], k % 2 ? HOUSE.teakLight : HOUSE.wood);
}

const BUNTING = [0xd8382a, 0xe8b83a, 0xf2ece0] as const;

/** Pennants on ropes between poles, on both sides. */
function bunting(p: Pieces, { min, max }: Box3): void {
  const x = max.x + 0.35;
  const [from, to] = [0.8 * min.z, 0.75 * max.z];
  const at = (t: number): Vec3 => [0, 2.2 - 0.5 * Math.sin(Math.PI * t), from + (to - from) * t];
  for (const side of BOTH) {
    const line = p.frame([x * side, 0, 0]);
    for (const z of [from, to]) cyl(line, [0, 1.12, z], [0.06, 2.24, 0.06], HOUSE.teakDark);
    for (const k of range(12)) {
      const [a, b] = [at(k / 12), at((k + 1) / 12)];
      const middle = at((k + 0.5) / 12);
      const dip = Math.atan2(a[1] - b[1], b[2] - a[2]);
      box(line, middle, [0.015, 0.015, Math.hypot(b[1] - a[1], b[2] - a[2])], HOUSE.teakLight, [dip, 0, 0]);
      cone(line, [0, middle[1] - 0.13, middle[2]], [0.02, 0.24, 0.2], BUNTING[k % 3]!, [Math.PI, 0, 0]);
    }
  }
}

/** The ship's own extent is told in the slipway's frame, with the height of what stands of it. */
export function slipway(p: Pieces, ship: { extent: Box3; height: number; complete: boolean } | null): void {
  ways(p);
  if (!ship) {
    cradle(p);
    return;
  }
  props(p, ship.extent);
  if (ship.complete) bunting(p, ship.extent);
  else scaffold(p, ship.extent, ship.height);
}
