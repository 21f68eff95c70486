/** Where a house stands on its plot: everything around it asks here. */

import { set } from '../../../core/set.ts';
import type { Plot, TileBounds } from '../../../model/types.ts';
import { facingYaw } from '../../kit/facing.ts';
import type { PlotAnnex } from '../camps/annexes.ts';
import { type Ground, houseLevel } from './levels.ts';

/** How a plot lies behind its street, in tiles. */
export interface YardLines {
  /** Its extent along the street and away from it, and the front yard's share of that. */
  across: number;
  depth: number;
  deep: number;
  /** Where the path to the house ends, seen from the plot's middle: to the right, and towards the street. */
  door: readonly [x: number, z: number];
  /** Only lawn, path and fence, without plants. */
  bare: boolean;
}

export interface Room {
  side: number;
  back: number;
}

/** Where the house stands on its plot: beside annexes, behind its front yard. */
export interface Placement {
  x: number;
  z: number;
  yaw: number;
  scale: number;
  /** None for a scaffold, nor where an annex stands by the street. */
  yard: YardLines | null;
  /** How far the plot reaches beside and behind the house's middle, in the house's frame. */
  room: Room;
}

export function placeHouse(
  plot: Plot,
  level: number,
  scaffold: boolean,
  annexes: readonly PlotAnnex[] = [],
): Placement {
  const { x, y, w, h } = plot;
  const [cx, cz] = [x + w / 2, y + h / 2];
  const yaw = facingYaw(plot.facing);
  const out: Placement = { x: cx, z: cz, yaw, scale: Math.min(w, h) / 4, yard: null, room: { side: 2, back: 2 } };
  const { estate, door, ground } = houseLevel(level);
  // A scaffold stands where its house will.
  if (annexes.length > 0) set(out, besideAnnexes(plot, yaw, ground, annexes));
  if (scaffold || level <= 0) return out;

  const [across, depth] = Math.abs(Math.cos(yaw)) > 0.5 ? [w, h] : [h, w];
  const roomy = depth >= 4.8;
  const deep = roomy ? 1.8 : 1.45;
  const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
  if (annexes.length === 0) {
    const back = estate ? (depth - 4) / 2 : roomy ? deep / 2 : (0.62 * depth) / 4;
    out.x -= sin * back;
    out.z -= cos * back;
    out.scale = (Math.min(across, roomy ? 4 : depth) / 4) * (estate ? 1 : roomy ? 0.85 : 0.8);
    out.room = { side: across / 2 / out.scale, back: (depth / 2 - back) / out.scale };
  }
  // How far from the street somebody's front is, seen from the plot's middle.
  const isInYard = ({ cx: ax, cz: az, ground }: PlotAnnex) =>
    (ax - cx) * sin + (az - cz) * cos + ground.front > depth / 2 - deep;
  if (annexes.some(isInYard)) return out;
  const [dx, dz] = [out.x - cx, out.z - cz];
  const end = [dx * cos - dz * sin + door[0] * out.scale, dx * sin + dz * cos + door[1] * out.scale] as const;
  out.yard = { across, depth, deep, door: end, bare: annexes.length > 0 || estate };
  return out;
}

/** What a building covers that stands there, with so much free ground before its door. */
function coverOf({ x, z }: { x: number; z: number }, yaw: number, { side, back, front }: Ground, free = 0): TileBounds {
  const [sin, cos] = [Math.round(Math.sin(yaw)), Math.round(Math.cos(yaw))];
  const far = front + free;
  return {
    x0: x - Math.max(back * sin, -far * sin, side * Math.abs(cos)),
    x1: x + Math.max(far * sin, -back * sin, side * Math.abs(cos)),
    y0: z - Math.max(back * cos, -far * cos, side * Math.abs(sin)),
    y1: z + Math.max(far * cos, -back * cos, side * Math.abs(sin)),
  };
}

const meet = (a: TileBounds, b: TileBounds) =>
  a.x0 < b.x1 - 0.01 && b.x0 < a.x1 - 0.01 && a.y0 < b.y1 - 0.01 && b.y0 < a.y1 - 0.01;

const scaled = ({ side, back, front }: Ground, by: number): Ground => ({
  side: side * by,
  back: back * by,
  front: front * by,
});

/** Tiles before a door in which a pet can turn. */
const STEPS = 0.6;
/** Eaves may reach so far over the edge of the plot. */
const EAVES = 0.1;
/** Beside an annex no house is larger than this, and none smaller, compared with one that has its plot for itself. */
const [LARGEST, SMALLEST] = [0.75, 0.3];

/**
 * The largest house that leaves the annexes and all doors free, beside them rather than before or behind. Where there is
 * no room for that, doors give way first.
 */
function besideAnnexes(
  { x, y, w, h }: Plot,
  yaw: number,
  ground: Ground,
  annexes: readonly PlotAnnex[],
): Pick<Placement, 'x' | 'z' | 'scale'> {
  const [sin, cos] = [Math.round(Math.sin(yaw)), Math.round(Math.cos(yaw))];
  const whole = Math.min(w, h, 4) / 4;
  for (const free of [STEPS, 0]) {
    const others = annexes.map(({ cx, cz, yaw, ground }) => coverOf({ x: cx, z: cz }, yaw, ground, free));
    for (let share = LARGEST; share >= SMALLEST; share -= 0.025) {
      const scale = share * whole;
      const own = scaled(ground, scale);
      const walls = coverOf({ x: 0, z: 0 }, yaw, own);
      const all = coverOf({ x: 0, z: 0 }, yaw, own, free);
      // Against an edge of the plot, against an annex, or in the middle between.
      const lines = (
        low: number,
        high: number,
        spans: readonly (readonly [number, number])[],
        from: number,
        to: number,
      ) => {
        const ends = [low - EAVES - from, high + EAVES - to, ...spans.flatMap(([a, b]) => [a - to, b - from])];
        const inside = ends.filter((at) => at + from >= low - EAVES - 0.01 && at + to <= high + EAVES + 0.01);
        return [...inside, ...inside.flatMap((a, i) => inside.slice(i + 1).map((b) => (a + b) / 2))];
      };
      let best: { x: number; z: number; price: number } | null = null;
      const xs = lines(
        x,
        x + w,
        others.map(({ x0, x1 }) => [x0, x1]),
        walls.x0,
        walls.x1,
      );
      const zs = lines(
        y,
        y + h,
        others.map(({ y0, y1 }) => [y0, y1]),
        walls.y0,
        walls.y1,
      );
      for (const px of xs)
        for (const pz of zs) {
          const place = { x0: px + all.x0, x1: px + all.x1, y0: pz + all.y0, y1: pz + all.y1 };
          if (others.some((other) => meet(other, place))) continue;
          let price = 0;
          for (const { cx, cz } of annexes)
            price += Math.abs((px - cx) * sin + (pz - cz) * cos) - 0.1 * Math.abs((px - cx) * cos - (pz - cz) * sin);
          if (!best || price < best.price - 0.01) best = { x: px, z: pz, price };
        }
      if (best) return { x: best.x, z: best.z, scale };
    }
  }
  return { x: x + w / 2, z: y + h / 2, scale: SMALLEST * whole };
}
