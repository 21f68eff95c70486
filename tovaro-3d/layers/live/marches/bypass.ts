/** The calm line past whatever stands on a way: a little to its side, early, and only where something is in it. */

import type { Standing } from '../../../art/env/gatherings.ts';
import { footingAt, meets, type Streets, standingAt } from '../../../art/env/standing.ts';
import { clamp, type Point, type Polyline, type Pose, type Spot } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { beside, posSmooth, trackOf } from './track.ts';

/** Tiles between the places at which a line may bend, and between the lines beside each other. */
export const STEP = 0.5;
const LANE = 0.125;
/** Nobody goes farther to the side than this. */
const FARTHEST = 5;
/** One begins to make way so many steps before a thing. */
const AHEAD = 20;
/** No way through a town is longer: a host's odd numbers must not hang the page. */
const LONGEST = 4000;
/** What one keeps from a thing beside what one needs oneself. */
const AIR = 0.12;

/** What a step costs: into a thing, off the pavement, back, to the side, and away from the usual line. */
const COST = { thing: 40, closed: 50, soft: 3, paved: 0, back: 5, aside: 24, away: 0.08 };

/** All that one could meet on these places, within reach of their lines. */
function thingsAlong(streets: Streets, poses: readonly Pose[]): Standing[] {
  const every = 16;
  const found = new Set<Standing>();
  for (let i = 0; i < poses.length + every; i += every) {
    const { x, z } = poses[Math.min(i, poses.length - 1)]!;
    for (const one of standingAt(streets, x, z, FARTHEST + every * STEP)) found.add(one);
  }
  return [...found];
}

/** A part of a way with something in it, and with room to make way before and behind that. */
interface Stretch {
  from: number;
  to: number;
  /** The radius of the largest thing there. */
  largest: number;
}

/** `inWay` has the radius of what is in the way at each step, or 0. */
function stretchesOf(inWay: ArrayLike<number>): Stretch[] {
  const out: Stretch[] = [];
  for (let i = 0; i < inWay.length; i++) {
    const r = inWay[i]!;
    if (r === 0) continue;
    const last = out.at(-1);
    const to = Math.min(inWay.length - 1, i + AHEAD);
    if (last && i - AHEAD <= last.to) set(last, { to, largest: Math.max(r, last.largest) });
    else out.push({ from: Math.max(0, i - AHEAD), to, largest: r });
  }
  return out;
}

/** A path of tiles for one who reaches `wide` tiles to each side, past whatever stands on it. */
export function pastThings(points: readonly Point[], wide: number, streets: Streets): readonly Point[] {
  const path = trackOf(points);
  const line = bypass(path, () => 0, wide, streets);
  if (!line) return points;
  const out: Point[] = [];
  let corner = 0;
  for (const [i, left] of line.entries()) {
    const at = Math.min(i * STEP, path.total);
    if (left !== 0) {
      const { x, z } = beside(posSmooth(path, at), 0, left);
      out.push({ x: x - 0.5, y: z - 0.5 });
    }
    for (; corner < points.length && path.lengths[corner]! <= at + STEP / 2; corner++)
      if (left === 0) out.push(points[corner]!);
  }
  return out;
}

/** Whether a path is one that somebody can have walked, not one to the end of the numbers. */
export const isWalked = ({ total }: Polyline) => total > 0 && total < LONGEST;
const stepsOn = ({ total }: Polyline) => Math.ceil(total / STEP) + 1;

/** How far to the left of a path one goes at each step. */
export const leftsOn = (path: Polyline, leftAt: (at: number) => number): Float32Array =>
  Float32Array.from({ length: stepsOn(path) }, (_, i) => leftAt(Math.min(i * STEP, path.total)));

/** Whether somebody who goes so far to the left of a path walks into one of these things. */
export function isBlocked(path: Polyline, lefts: Float32Array, wide: number, things: readonly Standing[]): boolean {
  const [xs, ys] = [path.points.map(({ x }) => x), path.points.map(({ y }) => y)];
  const [x0, x1, y0, y1] = [Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)];
  const far = FARTHEST + wide;
  const near = things.filter(
    ({ x, z, r }) => x > x0 - far - r && x < x1 + 1 + far + r && z > y0 - far - r && z < y1 + 1 + far + r,
  );
  if (near.length === 0 || !isWalked(path)) return false;
  return lefts.some((left, i) => {
    const { x, z } = beside(posSmooth(path, Math.min(i * STEP, path.total)), 0, left);
    return near.some((thing) => meets(thing, x, z, wide));
  });
}

/**
 * How far to the left of a path one goes who reaches `wide` tiles to each side, step by step from its start to its end;
 * null where nothing is in the way. `usual` is how far one would go to the left without any of it.
 */
export function bypass(
  path: Polyline,
  usual: (at: number) => number,
  wide: number,
  streets: Streets,
): Float32Array | null {
  if (!isWalked(path)) return null;
  const poses = Array.from({ length: stepsOn(path) }, (_, i) => posSmooth(path, Math.min(i * STEP, path.total)));
  const things = thingsAlong(streets, poses);
  if (things.length === 0) return null;
  const lefts = Float32Array.from(poses, (_, i) => usual(Math.min(i * STEP, path.total)));
  const hit = (i: number, left: number) => {
    const { x, z } = beside(poses[i]!, 0, left);
    return things.find((thing) => meets(thing, x, z, wide))?.r ?? 0;
  };
  const inWay = Float32Array.from(poses, (_, i) => hit(i, lefts[i]!));
  const stretches = stretchesOf(inWay);
  if (stretches.length === 0) return null;
  const line = lefts.slice();
  for (const stretch of stretches) {
    const { from, to } = stretch;
    const lanes = search(stretch);
    for (let i = from; i <= to; i++) {
      const lane = (k: number) => lanes[clamp(i + k, from, to) - from]!;
      const soft = (lane(-2) + lane(2) + 4 * (lane(-1) + lane(1)) + 6 * lane(0)) / 16;
      const cutsIn = hit(i, lefts[i]! + soft * LANE) > 0;
      line[i] = lefts[i]! + LANE * (cutsIn ? lane(0) : soft);
    }
  }
  return line;

  /** The cheapest lanes from the usual line back to it; where the path ends on a thing, to a place beside it. */
  function search({ from, to, largest }: Stretch): number[] {
    // One can pass the largest thing on either side.
    const side = Math.ceil(Math.min(FARTHEST, 2 * (largest + wide) + 1) / LANE);
    const across = 2 * side + 1;
    const shoulder = Math.round((0.7 * wide) / LANE);
    const grounds = new Map<number, number>();
    const came = new Int8Array((to - from + 1) * across);

    function groundAt({ x, z }: Spot): number {
      const [tx, ty] = [Math.floor(x), Math.floor(z)];
      const key = ty * 100_000 + tx;
      let price = grounds.get(key);
      if (price === undefined) {
        price = COST[footingAt(streets, tx, ty)] / 2;
        grounds.set(key, price);
      }
      return price;
    }

    /** The places beside each other at a step, and what each costs. */
    function row(i: number) {
      const pose = poses[i]!;
      const places = Array.from({ length: across }, (_, k) => beside(pose, 0, lefts[i]! + (k - side) * LANE));
      const near = things.filter((thing) =>
        meets(thing, pose.x, pose.z, side * LANE + Math.abs(lefts[i]!) + wide + AIR),
      );
      const ground = places.map(groundAt);
      const prices = places.map(({ x, z }, k) => {
        const left = (k - side) * LANE;
        // Of two equal ways past a thing, the one nearer to the road's middle.
        let price = COST.away * (Math.abs(left) + 0.3 * Math.abs(lefts[i]! + left));
        for (const thing of near)
          if (meets(thing, x, z, wide + AIR))
            price += COST.thing * (1 + thing.r + wide - Math.hypot(thing.x - x, thing.z - z));
        // Whatever the path itself leads over may be walked on.
        if (k === side) return price;
        return price + (ground[k - shoulder] ?? ground[0]!) + (ground[k + shoulder] ?? ground.at(-1)!);
      });
      return { places, prices };
    }

    let { places: before, prices } = row(from);
    let sums = prices.map((price, k) =>
      k === side ? 0 : from === 0 && inWay[0]! > 0 ? price : Number.POSITIVE_INFINITY,
    );
    for (let i = from + 1; i <= to; i++) {
      const { yaw } = poses[i]!;
      const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
      const { places, prices } = row(i);
      sums = places.map((place, k) => {
        let best = Number.POSITIVE_INFINITY;
        for (let step = -3; step <= 3; step++) {
          const last = before[k - step];
          if (!last || sums[k - step] === Number.POSITIVE_INFINITY) continue;
          const ahead = (place.x - last.x) * sin + (place.z - last.z) * cos;
          const sum = sums[k - step]! + COST.aside * (step * LANE) ** 2 + (ahead < 0.1 ? COST.back : 0);
          if (sum >= best) continue;
          best = sum;
          came[(i - from) * across + k] = step;
        }
        return best + prices[k]!;
      });
      before = places;
    }
    const free = to === inWay.length - 1 && inWay[to]! > 0;
    let k = free ? sums.indexOf(Math.min(...sums)) : side;
    const lanes: number[] = [];
    for (let i = to - from; i >= 0; i--) {
      lanes[i] = k - side;
      k -= came[i * across + k]!;
    }
    return lanes;
  }
}
