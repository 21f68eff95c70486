/** A way of planks from the doors of those who live from fish down to the water. */

import type { Point } from '../../../core/motion.ts';
import { finite, record } from '../../../core/outside.ts';
import type { Pieces } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { rawTile } from '../../../model/tiles.ts';
import type { CityModel, OfficialBuilding } from '../../../model/types.ts';
import { box, cyl } from '../../kit/prims.ts';
import { DARK } from './tools.ts';

const FAR = 7;
/** Nobody lays planks over a street. */
const GROUND = 'gcFfsw';

/** The middles of the door's tile and of the water's. */
interface Jetty {
  x: number;
  z: number;
  dx: number;
  dz: number;
}

/** Null where the nearest water is too far, or a street or a house lies before it. */
export function jettyOf(city: CityModel, { kind, door }: OfficialBuilding): Jetty | null {
  if (kind !== 'fisher_hut' && kind !== 'fish_market') return null;
  const at = record<Point>(door);
  const [x, y] = [finite(at.x), finite(at.y)];
  if (x === undefined || y === undefined) return null;
  let best: Jetty | null = null;
  for (let dz = -FAR; dz <= FAR; dz++)
    for (let dx = -FAR; dx <= FAR; dx++)
      if ('ws'.includes(rawTile(city, x + dx, y + dz)) && (!best || Math.hypot(dx, dz) < Math.hypot(best.dx, best.dz)))
        best = { x: x + 0.5, z: y + 0.5, dx, dz };
  if (!best) return null;
  const steps = Math.max(Math.abs(best.dx), Math.abs(best.dz));
  for (let k = 1; k <= steps; k++) {
    const at = (d: number) => Math.round((d * k) / steps);
    if (!GROUND.includes(rawTile(city, x + at(best.dx), y + at(best.dz)))) return null;
  }
  return best;
}

export function buildJetty(pieces: Pieces, { x, z, dx, dz }: Jetty): void {
  const p = pieces.frame([x, 0, z], Math.atan2(dx, dz));
  const length = Math.hypot(dx, dz) + 1.5;
  for (let at = 0.8; at < length; at += 0.32) box(p, [0, 0.12, at], [0.9, 0.05, 0.28], 0x9a7a52);
  for (let at = 1.2; at < length; at += 1.2)
    for (const side of BOTH) cyl(p, [0.42 * side, -0.1, at], [0.08, 0.6, 0.08], DARK);
}
