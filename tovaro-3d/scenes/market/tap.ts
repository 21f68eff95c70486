/** What a tap means on the street: goods, the way to another lane, a stall, or the ground. */

import { clamp } from '../../core/motion.ts';
import { aim } from '../../services/input/aim.ts';
import type { MarketContext } from './context.ts';
import { STROLL, setFocus, showGoods } from './focus.ts';
import type { PlacedStall } from './layout.ts';
import { isVacant, type Lane } from './records.ts';
import { changeLane } from './street.ts';

export function tap(ctx: MarketContext, event: PointerEvent): void {
  const { stage, opts, cards, built, layout, focus, target } = ctx;
  if (!built) return;
  const ray = aim(stage.canvas, stage.camera, event);
  ray.far = ray.intersectObjects(built.signs)[0]?.distance ?? Number.POSITIVE_INFINITY;
  const card = cards.hit(ray);
  ray.far = Number.POSITIVE_INFINITY;
  if (card) {
    if (card.stallId !== focus) setFocus(ctx, card.stallId);
    opts.onMarket?.({ type: 'stallItem', ...card });
    return;
  }
  const way = ray.intersectObjects(built.ways)[0];
  if (way) {
    stage.whenBuilt(() => stage.build(() => changeLane(ctx, way.object.userData.lane as Lane)));
    return;
  }
  const met = ray.intersectObjects(built.stalls)[0]?.object.userData.stall as PlacedStall | undefined;
  if (met) {
    if (met.s.id !== focus) setFocus(ctx, met.s.id);
    else if (isVacant(met.s)) opts.onMarket?.({ type: 'stallRent', stallId: met.s.id });
    return;
  }
  const ground = ray.intersectObject(built.ground)[0];
  if (!ground) return;
  target.set(clamp(ground.point.x, -STROLL, STROLL), 0, clamp(ground.point.z, layout.zEnd + 0.3, 2.6));
  if (focus) setFocus(ctx, null);
  else showGoods(ctx);
}
