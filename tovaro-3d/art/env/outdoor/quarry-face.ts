/** The worked face of a quarry: three tiers, hewn block by block, along its north edge. */

import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { tileHash } from '../../../core/random.ts';
import { range } from '../../../core/series.ts';
import { cone, plane } from '../../../core/shapes.ts';
import { add, box } from '../../kit/prims.ts';
import type { Quarry } from './quarries.ts';
import { CHISELLED, HOLE } from './quarry-pit.ts';
import { IRON, rock } from './tools.ts';

const STONES = [0xa89e8a, 0x9e9480, 0xb0a690] as const;
const STRATA = [0xb8ae98, 0x9a907c, 0xaea490] as const;
const BOULDER = 0x8f8574;

/** How much narrower than the quarry, how high and how deep, and where the middle and the foot are. */
const TIERS = [
  { less: -0.6, height: 1, depth: 1.1, z: -0.55, y: 0 },
  { less: 0.4, height: 1, depth: 1, z: -1.5, y: 1 },
  { less: 1.8, height: 0.9, depth: 0.9, z: -2.35, y: 2 },
] as const;

export function rockFace(pieces: Pieces, { x0, x1, y0 }: Quarry, low: boolean): void {
  const width = x1 - x0;
  const seed = 7 * x0 + y0;
  const p = pieces.frame([x0 + width / 2, 0, y0]);
  for (const [t, tier] of TIERS.entries()) {
    const across = width - tier.less;
    const n = Math.max(3, Math.round(across / 1.6));
    for (const i of range(n)) {
      const x = (across / n) * (i + 0.5) - across / 2;
      block(p.frame([x, tier.y, tier.z]), t, i, across / n, tileHash(seed + i, t, 21), low);
    }
  }
  for (const i of range(9)) {
    const x = 1 - width / 2 + (i * (width - 2)) / 8;
    const at = [x, 2.9 + 0.2 * tileHash(seed, i, 2), -2.7 - 0.5 * tileHash(seed, i, 3)] as const;
    rock(p, at, [0.9, 0.5, 0.7], BOULDER, i);
  }
  // One block is being split, with the wedges still in the crack.
  const split = p.frame([-0.18 * width, 1.3, -0.5]);
  box(split, [0, 0, 0], [1.3, 0.6, 0.7], 0xc0b090);
  box(split, [0.66, 0, 0], [0.02, 0.6, 0.7], 0x2e261e);
  box(split, [0.85, -0.02, -0.02], [0.36, 0.6, 0.7], 0xb8a888);
  for (const i of range(4))
    add(split, cone(4), [0.66, 0.36, 0.17 * i - 0.25], [0.05, 0.12, 0.05], IRON, [Math.PI, 0, 0]);
}

/** `h` from 0 to 1 is the block's own: no two reach equally far. */
function block(at: Pieces, t: number, i: number, width: number, h: number, low: boolean): void {
  const { height: most, depth } = TIERS[t]!;
  const height = most * (0.92 + 0.16 * h);
  const p = at.frame([0, 0, 0.16 * (h - 0.5)]);
  box(p, [0, height / 2, 0], [width + 0.02, height, depth], STONES[(i + t) % 3]!);
  const mark = ([x, y, z]: Vec3, [w, tall]: readonly [number, number], colour: number, lean = 0) =>
    p.place(plane(), colour, [x, y, depth / 2 + z], [w, tall, 1], [0, 0, lean]);
  for (const band of range(3))
    mark([0, (height * (band + 0.5)) / 3, 0.01], [width - 0.04, height / 3 - 0.04], STRATA[(band + i + t) % 3]!);
  mark([-width / 2, height / 2, 0.02], [0.03, height], 0x6a604e);
  if (low) return;
  for (const k of range(3))
    mark(
      [0.3 * (k - 1) * width, height / 2, 0.02],
      [0.018, 0.55 * height],
      CHISELLED,
      0.3 + 0.5 * tileHash(i, k + 3 * t, 2),
    );
  if ((i + t) % 2) return;
  for (const k of range(4)) mark([(0.24 * k - 0.36) * width, height - 0.08, 0.02], [0.06, 0.11], HOLE);
  const loose = [0.35 + 0.3 * h, 0.18, 0.3] as const;
  rock(p, [0.6 * (h - 0.5) * width, height + 0.07, -0.3 * depth], loose, BOULDER, i + t);
}
