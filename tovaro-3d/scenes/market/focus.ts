/** The stall that the pet looks at, and the goods that are shown around it. */

import { clamp } from '../../core/motion.ts';
import { type MarketContext, stallOf, uprightness } from './context.ts';
import { isVacant } from './records.ts';

/** How far from the middle of the lane pets stroll. */
export const STROLL = 1.35;

/** To the counter of the focused stall, wherever that stands by now, or back into the lane. */
export function goToFocus(ctx: MarketContext): void {
  const { target, focus } = ctx;
  const stall = stallOf(ctx, focus);
  if (!stall) {
    target.x = clamp(target.x, -STROLL, STROLL);
    return;
  }
  // Close before the counter, where it hides no goods: at the stall's end, or nearer in a narrow picture.
  target.set(stall.side * 1.65, 0, stall.z + 1.05 - 0.4 * uprightness(ctx));
  ctx.heading = (stall.side * Math.PI) / 2;
}

export function showGoods(ctx: MarketContext): void {
  const { cards, layout, focus, pet } = ctx;
  ctx.goodsAge = 0;
  cards.refresh(layout.placed, focus, stallOf(ctx, focus)?.z ?? pet.group.position.z);
}

export function setFocus(ctx: MarketContext, id: string | null): void {
  const stall = stallOf(ctx, id)?.s;
  ctx.focus = stall?.id ?? null;
  goToFocus(ctx);
  showGoods(ctx);
  ctx.opts.onMarket?.({
    type: 'stallFocus',
    stallId: stall?.sent ?? null,
    vacant: stall !== undefined && isVacant(stall),
    ...(stall?.npc && { npc: true, rentable: stall.npc.rentable }),
  });
  ctx.stage.poke();
}
