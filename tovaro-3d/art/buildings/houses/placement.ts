/** Where a house stands on its plot: everything around it asks here. */

import { clamp } from '../../../core/motion.ts';
import type { Plot } from '../../../model/types.ts';
import { facingYaw } from '../../kit/facing.ts';
import { houseLevel } from './levels.ts';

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

/** Where the house stands on its plot: aside from annexes, behind its front yard. */
export interface Placement {
  x: number;
  z: number;
  yaw: number;
  scale: number;
  /** None for a scaffold. */
  yard: YardLines | null;
  /** How far the plot reaches beside and behind the house's middle, in the house's frame. */
  room: Room;
}

interface Neighbour {
  cx: number;
  cz: number;
  w?: number;
}

export function placeHouse(
  plot: Plot,
  level: number,
  scaffold: boolean,
  annexes: readonly Neighbour[] = [],
): Placement {
  const { x, y, w, h } = plot;
  const [cx, cz] = [x + w / 2, y + h / 2];
  const yaw = facingYaw(plot.facing);
  const crowded = annexes.length > 0;
  // A house is 4 tiles wide: as large as the room that its neighbours leave.
  const free = Math.min(w, h) - Math.max(0, ...annexes.map((annex) => annex.w ?? 0));
  const share = crowded ? clamp(free / 4, 0.5, 0.75) : 1;
  const scale = (Math.min(w, h) / 4) * share;
  const out: Placement = { x: cx, z: cz, yaw, scale, yard: null, room: { side: 2, back: 2 } };
  if (crowded) {
    const aside = (sum: number) => Math.sign(Math.round(10 * sum));
    out.x += (w / 8) * aside(annexes.reduce((sum, annex) => sum + cx - annex.cx, 0));
    out.z += (h / 8) * aside(annexes.reduce((sum, annex) => sum + cz - annex.cz, 0));
  }
  if (scaffold || level <= 0) return out;

  const { estate, door } = houseLevel(level);
  const [across, depth] = Math.abs(Math.cos(yaw)) > 0.5 ? [w, h] : [h, w];
  const roomy = depth >= 4.8;
  const deep = roomy ? 1.8 : 1.45;
  out.scale = (Math.min(across, roomy ? 4 : depth) / 4) * share;
  if (!crowded) {
    const back = estate ? (depth - 4) / 2 : roomy ? deep / 2 : (0.62 * depth) / 4;
    out.x -= Math.sin(yaw) * back;
    out.z -= Math.cos(yaw) * back;
    if (!estate) out.scale *= roomy ? 0.85 : 0.8;
    out.room = { side: across / 2 / out.scale, back: (depth / 2 - back) / out.scale };
  }
  if (crowded) {
    // Along its front as far as the plot reaches.
    const [side, middle] = Math.abs(Math.cos(yaw)) > 0.5 ? (['x', cx] as const) : (['z', cz] as const);
    out[side] = middle + Math.sign(out[side] - middle) * Math.max(across / 8, across / 2 - 2 * out.scale);
  }
  const [dx, dz, sin, cos] = [out.x - cx, out.z - cz, Math.sin(yaw), Math.cos(yaw)];
  const end = [dx * cos - dz * sin + door[0] * out.scale, dx * sin + dz * cos + door[1] * out.scale] as const;
  out.yard = { across, depth, deep, door: end, bare: crowded || estate };
  return out;
}
