/** Where ships lie: in the water before an island's landing, however long they are, and never in each other. */

import { clamp, type Point } from '../../../core/motion.ts';
import { isWater } from '../chart/grid.ts';
import { islandAt, type SeaContext } from '../context.ts';
import { type SeaShip, SHIPS } from '../kinds.ts';
import { halfOf } from '../ships/shapes.ts';

/** How far a hull stays off the tile where boats stop: the jetty ends there. */
const OFF = 0.35;
/** Ships that pass this far beside a landing keep their course. */
const BESIDE = 4;
/** Between two hulls, and how far aside the next place is looked for. */
const GAP = 0.4;
const STEP = 0.5;
const MOST_STEPS = 40;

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

export interface Lying extends Point {
  ship: SeaShip;
}

/** The nearest place in the water beside those that lie there already; `line` is the way its keel lies, landward end last. */
export function besideOthers(ctx: SeaContext, boat: Lying, line: number, lying: readonly Lying[]): Point {
  const { grid, low } = ctx;
  const [u, v] = [Math.sin(line), Math.cos(line)];
  const half = halfOf(boat.ship, low);
  for (let i = 0; i < MOST_STEPS; i++) {
    const aside = (i % 2 ? 1 : -1) * Math.ceil(i / 2) * STEP;
    const [x, y] = [boat.x + aside * v, boat.y - aside * u];
    const taken = lying.some((other) => {
      const [dx, dy] = [other.x - x, other.y - y];
      const room = SHIPS[boat.ship].beam + SHIPS[other.ship].beam + GAP;
      return Math.abs(dx * v - dy * u) < room && Math.abs(dx * u + dy * v) < half + halfOf(other.ship, low);
    });
    if (!taken && isWater(grid.at(Math.round(x - half * u), Math.round(y - half * v)))) return { x, y };
  }
  return boat;
}
