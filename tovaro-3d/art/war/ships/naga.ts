/** The golden serpent that rises from the flagship's stem. */

import { BOTH, range } from '../../../core/series.ts';
import { solid, sphere } from '../../../core/shapes.ts';
import { glow } from '../../kit/glow.ts';
import { add, cone, sph } from '../../kit/prims.ts';
import { WAR } from '../model-kit.ts';
import { stem, sweep, taper } from './prow.ts';
import { hang, type Ship } from './ship.ts';

const SCALES = 0x2a6a4a;

/**
 * The path from `stem` carries it all: it holds 4 points on the hull and 8 curling on above, and
 * the neck, the scales and the head are placed along it.
 */
export function naga(ship: Ship, rise: number, radius: number): void {
  const neck = stem(ship, 1, rise, 8);
  const { p, low } = ship;
  hang(
    ship,
    sweep(neck, (t) => radius * taper(t), 8),
    WAR.gold,
  ).userData.bears = true;
  // Scales on its breast, and a comb of flames down its nape.
  for (const [i, [z, y]] of neck.entries()) {
    // The first four points lie on the hull's own stem, so scales start with the first piece that
    // rises above it. This also keeps `neck[i - 1]` within the path.
    if (i < 4) continue;
    const [z0, y0] = neck[i - 1]!;
    // The angle from upright towards the bow, so that the joint's y runs along the neck, its +z to
    // the breast and its −z to the nape.
    const up = Math.atan2(z - z0, y - y0);
    const r = radius * taper(i / neck.length);
    const joint = p.frame([0, (y + y0) / 2, (z + z0) / 2], [up, 0, 0]);
    cone(joint, [0, 0.06, -1.2 * r], [0.07, 0.3, 0.2], WAR.gold, [-0.5, 0, 0]);
    if (!low) add(joint, solid(20), [0, 0, 0.62 * r], [1.4 * r, 0.17, 1.2 * r], i % 2 ? SCALES : WAR.red);
  }

  const [z, y] = neck.at(-1)!;
  // The last factor is 1 at a radius of 0.17, and a thicker neck gets a larger head.
  const head = p.frame([0, y + 0.06, z + 0.02], [0.12, 0, 0], radius / 0.17);
  add(head, sphere(8, 6), [0, 0.04, 0.02], [0.3, 0.28, 0.36], WAR.gold);
  // Jaws that open towards the enemy, and a tongue between them.
  cone(head, [0, 0.08, 0.3], [0.2, 0.42, 0.14], WAR.gold, [1.3, 0, 0]);
  // A quarter turn, about 1.57, would point straight ahead: the upper jaw at 1.3 tilts up, the
  // lower at 1.85 down, and the tongue at 1.6 lies nearly level.
  cone(head, [0, 0.2, 0.46], [0.06, 0.2, 0.06], WAR.gold, [0.3, 0, 0]);
  cone(head, [0, -0.06, 0.26], [0.17, 0.34, 0.09], WAR.gold, [1.85, 0, 0]);
  cone(head, [0, 0, 0.3], [0.07, 0.36, 0.03], WAR.red, [1.6, 0, 0]);
  for (const side of BOTH) {
    sph(head, [0.12 * side, 0.12, 0.12], [0.09, 0.1, 0.1], 0xf6f0e0);
    sph(head, [0.145 * side, 0.125, 0.15], [0.05, 0.06, 0.06], glow(0xd83020, 0.8));
    cone(head, [0.13 * side, 0.02, -0.06], [0.05, 0.34, 0.2], WAR.gold, [-0.9, 0, -0.7 * side]);
  }
  // The crown's flames lean back, the highest in the middle.
  for (const i of range(3)) {
    cone(head, [0, 0.34 - 0.07 * i, 0.04 - 0.11 * i], [0.08, 0.5 - 0.1 * i, 0.16], WAR.gold, [-0.25 - 0.35 * i, 0, 0]);
    for (const side of BOTH)
      cone(
        head,
        [0.08 * side, 0.26 - 0.06 * i, 0.02 - 0.1 * i],
        [0.06, 0.32 - 0.06 * i, 0.12],
        i % 2 ? WAR.gold : WAR.red,
        [-0.3 - 0.35 * i, 0, -0.35 * side],
      );
  }
}
