/** The ground behind workshops: nothing else grows or stands there. */

import type { OfficialBuilding, TileRect } from '../../../model/types.ts';

/** How deep the yard behind a workshop may be: the largest that has room is laid out. */
const DEPTHS = [6.2, 5.4, 4.8] as const;

export function backyardOf({ x, y, w, h, facing }: OfficialBuilding, depth: number = DEPTHS[0]): TileRect {
  if (facing === 'north') return { x, y: y + h, w, h: depth };
  if (facing === 'east') return { x: x - depth, y, w: depth, h };
  if (facing === 'west') return { x: x + w, y, w: depth, h };
  return { x, y: y - depth, w, h: depth };
}

const meet = (a: TileRect, b: TileRect) => a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;

/** Workshops that stand back to back share the ground between them. */
export function backyardDepth(
  own: OfficialBuilding,
  officials: readonly OfficialBuilding[],
  free: (depth: number) => boolean,
): number | undefined {
  const others = officials.filter(({ kind, id }) => kind === 'workshop' && id !== own.id);
  return DEPTHS.find(
    (depth) => free(depth) && !others.some((other) => meet(backyardOf(own, depth), backyardOf(other, depth))),
  );
}
