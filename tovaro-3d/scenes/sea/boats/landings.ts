/** Where ships lie: in the water before an island's landing, however long they are, and never in each other. */

import { clamp, lerp, type Point } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { isWater } from '../chart/grid.ts';
import { islandAt, type SeaContext } from '../context.ts';
import { type SeaShip, SHIPS } from '../kinds.ts';
import { halfOf } from '../ships/shapes.ts';
import type { Mooring } from './boat.ts';

/** How far a hull stays off the tile where boats stop: the jetty ends there. */
const OFF = 0.35;
/** Ships that pass this far beside a landing keep their course. */
const BESIDE = 4;
/** Between two hulls, and how far aside the next place is looked for, before another row begins behind the first. */
const GAP = 0.4;
const STEP = 0.5;
const MOST_STEPS = 40;
const ROWS = 4;

/** The place of a boat whose record names a tile, and which way it lies at a landing: along this line, bow or stern first. */
export function offShore(ctx: SeaContext, ship: SeaShip, boat: Point, moving = false): Point & { line?: number } {
  const { grid, summary, low } = ctx;
  // Whoever is ashore without a word about the boat has left it where one lands. A course may touch a beach.
  const ashore =
    moving || isWater(grid.at(Math.floor(boat.x), Math.floor(boat.y))) ? null : islandAt(ctx, boat.x, boat.y)?.landing;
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
    // Comes in more and more slowly. Behind the landing, on its way round the island, it is back on its course.
    const here = clamp((2 * BESIDE - aside) / BESIDE, 0, 1) * clamp((out + 1 + BESIDE) / BESIDE, 0, 1);
    const more = (reach - out / 2) * here;
    if (more <= 0) continue;
    return { x: x + more * u, y: y + more * v, line: Math.atan2(u, v) };
  }
  return { x, y };
}

/** So many tiles before its place a boat steers clear of others, and so many tiles on its way from there. */
const COMING = 12;
const LEAVING = 5;

const between = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y);

/** Whether a hull lies in the water at these places of its keel, counted from its middle. */
export function isAfloat({ grid }: SeaContext, { x, y }: Point, line: number, keel: readonly number[]): boolean {
  return keel.every((k) => isWater(grid.at(Math.floor(x + k * Math.sin(line)), Math.floor(y + k * Math.cos(line)))));
}

/** The nearest place in the water that no other has. */
function moor(ctx: SeaContext, key: string, ship: SeaShip, from: Point, goal: Point & { yaw: number }): Mooring {
  const { grid, low, moorings } = ctx;
  const { x, y, line: ashore } = offShore(ctx, ship, goal);
  const stop = { x: x + 0.5, y: y + 0.5 };
  const half = halfOf(ship, low);
  // Where it was sent it may touch the shore.
  const isWet = (place: Point, line: number, sent: Point) =>
    isAfloat(ctx, place, line, between(place, sent) === 0 ? [-half] : [-half, 0, half]);
  const before = moorings.get(key);
  // Who lies there stays, whoever else comes and goes.
  if (before?.ship === ship && between(before.stop, stop) < 1) {
    if (before.tiles === grid.version) return before;
    if (isWet(before, before.line, before.stop)) return set(before, { tiles: grid.version });
  }
  moorings.delete(key);
  const others = [...moorings.values()].map((other) => ({ ...other, reach: half + halfOf(other.ship, low) }));
  // It lies along those whom it could touch: across them it would lie in them.
  const line = ashore ?? others.find((other) => between(other, stop) < other.reach)?.line ?? goal.yaw;
  const [u, v] = [Math.sin(line), Math.cos(line)];
  // Those that lie across its own keel take more room beside it.
  const hulls = others.map((other) => {
    const beam = lerp(SHIPS[other.ship].beam, other.reach - half, Math.abs(Math.sin(other.line - line)));
    return { ...other, room: SHIPS[ship].beam + beam + GAP };
  });
  const isTaken = (place: Point) =>
    hulls.some(({ x, y, reach, room }) => {
      const [dx, dy] = [x - place.x, y - place.y];
      return Math.abs(dx * v - dy * u) < room && Math.abs(dx * u + dy * v) < reach;
    });
  // The shortest way round: to a place behind others it would sail through them.
  const way = (place: Point) => between(from, place) + 1.5 * between(place, stop);
  const places = Array.from({ length: ROWS }, (_, row) =>
    Array.from({ length: MOST_STEPS }, (_, i) => {
      const [aside, out] = [STEP * (i - MOST_STEPS / 2), (2 * half + GAP) * row];
      return { x: stop.x + aside * v + out * u, y: stop.y - aside * u + out * v };
    }).sort((a, b) => way(a) - way(b)),
  ).flat();
  const free = places.find((place) => isWet(place, line, stop) && !isTaken(place));
  const found = { ship, stop, line, tiles: grid.version, ...(free ?? stop) };
  moorings.set(key, found);
  return found;
}

/** How far aside a boat keeps for others, where it lies and on its way there and off, and how its keel lies there. */
export function asideOf(
  ctx: SeaContext,
  key: string,
  ship: SeaShip,
  boat: Point,
  goal: Point & { yaw: number },
): Point & { line?: number } {
  let mooring = ctx.moorings.get(key);
  const ahead = between(boat, goal);
  const behind = mooring ? between(boat, mooring.stop) : COMING;
  // On a short way it first gets clear of those beside which it lay.
  if (ahead < COMING && (behind > LEAVING || behind >= ahead)) {
    mooring = moor(ctx, key, ship, boat, goal);
  } else if (!mooring || behind > LEAVING) {
    ctx.moorings.delete(key);
    return { x: 0, y: 0 };
  }
  const { x, y, stop, line } = mooring;
  return { x: x - stop.x, y: y - stop.y, line };
}
