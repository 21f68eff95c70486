/** Hats, helmets and crowns. */

import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { cone, solid, sphere } from '../../../core/shapes.ts';
import type { Region } from '../atlas-cells.ts';
import { type Builder, PART } from '../builder.ts';
import { GEM, metalOf, RED, type Recipe, stripOf, WHITE } from './recipe.ts';
import { dome, rod, spike } from './shapes.ts';

/** A rattan hat at level 1, above it a crown. */
export function helmet({ b, hi, lv, team }: Recipe, y = 0.6, z = 0, r0 = 0.21): void {
  if (lv === 1) {
    const brim = y + 0.13 * (r0 / 0.21);
    b.add(dome(hi ? 12 : 6, hi ? 4 : 2), 'rattan', WHITE, [0, y, z], [2.1 * r0, 1.24 * r0, 2.1 * r0], undefined, 0, 2);
    b.add(cone(hi ? 12 : 6), 'rattan', WHITE, [0, brim, z], [2.9 * r0, 0.17, 2.9 * r0], undefined, 0, 2);
    b.add(cone(hi ? 12 : 6), 'cape', team, [0, brim + 0.045, z], [1.8 * r0, 0.105, 1.8 * r0]);
    if (hi) b.add(rod(12, 0.5, 0.5, true), 'rope', WHITE, [0, y + 0.02, z], [2.14 * r0, 0.03, 2.14 * r0]);
    return;
  }
  const top = crown(b, { y, z, r0, tiers: hi ? lv + 1 : 1, region: metalOf(lv), near: hi, gems: lv === 3 });
  b.add(rod(hi ? 12 : 6, 0.5, 0.5, true), 'cape', team, [0, y + 0.03, z], [2.16 * r0, 0.08, 2.16 * r0]);
  if (!hi) return;
  if (lv === 2) {
    plume(b, [0, top - 0.03, z - 0.02]);
    return;
  }
  b.add(spike(), 'gold', WHITE, [0, top + 0.05, z], [0.02, 0.12, 0.02]);
  for (const side of BOTH) {
    b.add(spike(), 'gold', WHITE, [0.95 * r0 * side, y + 0.14, z - 0.07], [0.2, 0.36, 0.03], [0, 0, -0.3 * side]);
    b.add(solid(8), 'gem', GEM.green, [1.02 * r0 * side, y + 0.03, z + 0.02], [0.05, 0.05, 0.05]);
  }
}

const JEWELS = [GEM.red, GEM.green, GEM.blue, GEM.red];

interface Crown {
  y: number;
  z?: number;
  /** The radius of its rim. */
  r0: number;
  tiers: number;
  region: Region;
  near: boolean;
  gems: boolean;
}

/** A dome with tiers that grow narrower and a spire; tells how high its top is. */
export function crown(b: Builder, { y, z = 0, r0, tiers, region, near, gems }: Crown): number {
  const strip = (height: number) => stripOf(region === 'gold' ? 3 : 2, height);
  b.add(
    dome(near ? 12 : 6, near ? 4 : 2, strip(0.5)),
    region,
    WHITE,
    [0, y, z],
    [2 * r0, 1.3 * r0, 2 * r0],
    undefined,
    0,
    2,
  );
  let height = y + 0.55 * r0;
  for (let i = 0; i < tiers; i++) {
    const r = r0 * (0.62 - 0.1 * i);
    b.add(rod(near ? 9 : 5, 0.42, 0.5, false, strip(0.14)), region, WHITE, [0, height + 0.04, z], [2 * r, 0.09, 2 * r]);
    if (near && i % 2 === 0) {
      b.add(rod(9, 0.5, 0.5, true), 'gold', WHITE, [0, height + 0.01, z], [2.1 * r, 0.02, 2.1 * r]);
      for (const [j, color] of gems ? JEWELS.entries() : []) {
        const angle = (j * Math.PI) / 2 + 0.4 * i;
        const at = [1.02 * r * Math.sin(angle), height + 0.04, z + 1.02 * r * Math.cos(angle)] as const;
        b.add(solid(8), 'gem', color, at, [0.035, 0.035, 0.035]);
      }
    }
    height += 0.085;
  }
  b.add(spike(near ? 6 : 4), 'gold', WHITE, [0, height + 0.12, z], [0.35 * r0, 0.28, 0.35 * r0]);
  if (near && gems) b.add(solid(8), 'gem', GEM.red, [0, height + 0.26, z], [0.04, 0.05, 0.04]);
  return height + 0.27;
}

/** Three feathers. */
export function plume(b: Builder, [x, y, z]: Vec3): void {
  for (const lean of [-1, 0, 1]) {
    const at = [x + 0.045 * lean, y - 0.01 * lean * lean, z] as const;
    b.add(sphere(5, 4), 'cloth', RED, at, [0.05, 0.24, 0.08], [-0.3, 0, -0.4 * lean], PART.cloth);
  }
}
