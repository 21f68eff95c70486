/** Where ships lie while their pets are on an island: in the water before the landing, however long they are. */

import { clamp, type Point } from '../../../core/motion.ts';
import { isWater } from '../chart/grid.ts';
import { islandAt, type SeaContext } from '../context.ts';
import type { SeaShip } from '../kinds.ts';
import { halfOf } from '../ships/shapes.ts';

/** How far a hull stays off the tile where boats stop: the jetty ends there. */
const OFF = 0.35;
/** Ships that pass this far beside a landing keep their course. */
const BESIDE = 4;

/** The place of a boat whose record names a tile, and which way it lies at a landing: along this line, bow or stern first. */
export function offShore(ctx: SeaContext, ship: SeaShip, boat: Point): Point & { line?: number } {
  const { grid, summary, low } = ctx;
  // Whoever is ashore without a word about the boat has left it where one lands.
  const ashore = isWater(grid.at(Math.floor(boat.x), Math.floor(boat.y)))
    ? null
    : islandAt(ctx, boat.x, boat.y)?.landing;
  const { x, y } = ashore ? { x: ashore.boatX, y: ashore.boatY } : boat;
  const reach = OFF + halfOf(ship, low);
  for (const { landing } of summary.islands) {
    if (!landing) continue;
    const [dx, dy] = [landing.boatX - landing.x, landing.boatY - landing.y];
    const far = Math.hypot(dx, dy);
    if (far === 0) continue;
    const [u, v] = [dx / far, dy / far];
    const [ax, ay] = [x - landing.boatX, y - landing.boatY];
    const [out, aside] = [ax * u + ay * v, Math.abs(ax * v - ay * u)];
    // Comes in more and more slowly.
    const more = (reach - out / 2) * clamp((2 * BESIDE - aside) / BESIDE, 0, 1);
    if (out < -1 || more <= 0) continue;
    return { x: x + more * u, y: y + more * v, line: Math.atan2(u, v) };
  }
  return { x, y };
}
