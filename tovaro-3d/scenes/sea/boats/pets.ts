/** The own pet and others at sea: on their way, at their nets, or ashore on an island. */

import { numeric } from '../../../core/outside.ts';
import type { SeaContext } from '../context.ts';
import type { BoatWish } from './boat.ts';

/** Their boats for this frame. Sets `ctx.me`. */
export function petBoats(ctx: SeaContext): BoatWish[] {
  const pos = ctx.data.me?.pet?.pos;
  const [x, y] = [numeric(pos?.x), numeric(pos?.y)];
  ctx.me = null;
  if (!pos?.scene?.endsWith('~sea') || x === undefined || y === undefined) return [];
  ctx.me = { x: x + 0.5, y: y + 0.5, ashore: false };
  const own = { owner: 'me', id: '', ship: 'boat', color: 0xf2a3b8, name: '', mine: true } as const;
  return [{ ...own, x: x + 0.5, z: y + 0.5, moving: false, pet: true, shown: true }];
}
