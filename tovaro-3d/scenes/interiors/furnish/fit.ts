/** Whether a piece fits where it stands. This is advice: the server has the last word. */

import { wrap } from '../../../core/motion.ts';
import type { Footprint, RoomLayout } from './context.ts';

type Corner = readonly [x: number, z: number];

function cornersOf({ x, z, w, d, rot }: Footprint): Corner[] {
  const [cos, sin] = [Math.cos((rot * Math.PI) / 180), Math.sin((rot * Math.PI) / 180)];
  const local = [
    [-w / 2, -d / 2],
    [w / 2, -d / 2],
    [w / 2, d / 2],
    [-w / 2, d / 2],
  ] as const;
  return local.map(([u, v]) => [x + u * cos + v * sin, z - u * sin + v * cos]);
}

/** Whether two turned rectangles overlap by more than the tolerance. */
export function overlap(a: Footprint, b: Footprint, tolerance = 0.01): boolean {
  const [first, second] = [cornersOf(a), cornersOf(b)];
  for (const corners of [first, second])
    for (let i = 0; i < 4; i++) {
      const [p, q] = [corners[i]!, corners[(i + 1) % 4]!];
      const [nx, nz] = [p[1] - q[1], q[0] - p[0]];
      const along = (all: Corner[]) => all.map(([x, z]) => x * nx + z * nz);
      const [one, two] = [along(first), along(second)];
      const depth = Math.min(Math.max(...one) - Math.min(...two), Math.max(...two) - Math.min(...one));
      if (depth < tolerance * Math.hypot(nx, nz)) return false;
    }
  return true;
}

export interface Verdict {
  ok: boolean;
  code?: string;
  with?: (string | number)[];
}

/** Tests a place against walls, free ways, the house's own furniture and the other pieces. */
export function check(layout: RoomLayout, piece: Footprint, mount: string, others: readonly Footprint[]): Verdict {
  const { W, D, wallGap, door, doorClear, fixed, keepout } = layout;
  const [x, z] = [W / 2 - wallGap + 1e-6, D / 2 - wallGap + 1e-6];
  if (cornersOf(piece).some(([cx, cz]) => Math.abs(cx) > x || Math.abs(cz) > z))
    return { ok: false, code: 'OUT_OF_ROOM' };
  if (mount !== 'floor') return { ok: true };
  const blocked = keepout.find((zone) => overlap(piece, zone));
  if (blocked) return { ok: false, code: blocked.code ?? 'BLOCKS_DOOR', with: [blocked.id] };
  if (keepout.length === 0 && overlap(piece, doorZone(door, doorClear, D))) return { ok: false, code: 'BLOCKS_DOOR' };
  const met = [...fixed.filter(({ rug }) => !rug), ...others].filter((other) => overlap(piece, other));
  return met.length > 0 ? { ok: false, code: 'OVERLAP', with: met.map(({ id }) => id) } : { ok: true };
}

export function doorZone(door: RoomLayout['door'], clear: number, D: number): Footprint {
  return { id: 'door', x: door.x, z: D / 2 - clear / 2, w: door.width, d: clear, rot: 0 };
}

/** The nearest step, halves upwards. */
export const snap = (value: number, step: number): number => (step > 0 ? Math.floor(value / step + 0.5) * step : value);

export const snapAngle = (degrees: number, step: number): number => wrap(snap(wrap(degrees, 360), step), 360);
