/** What a tap means on the street: goods, the way to another lane, a stall, or the ground. */

import { Box3, type Intersection, type Raycaster } from 'three';
import { clamp } from '../../core/motion.ts';
import { aim } from '../../services/input/aim.ts';
import type { MarketContext } from './context.ts';
import { STROLL, setFocus, showGoods } from './focus.ts';
import type { BuiltLane } from './lane.ts';
import type { PlacedStall } from './layout.ts';
import { isVacant, type Lane } from './records.ts';
import { changeLane } from './street.ts';

/** A stall or a way: of those in a row the one that is seen, since between the posts of the first shows the next one. */
function meetStall({ things, ways, stalls }: BuiltLane, ray: Raycaster): Intersection | undefined {
  const hits = ray.intersectObjects([...ways, ...stalls]);
  const seen = hits[1] && ray.intersectObject(things)[0];
  return hits.find(({ object }) => seen && new Box3().setFromObject(object).containsPoint(seen.point)) ?? hits[0];
}

export function tap(ctx: MarketContext, event: PointerEvent): void {
  const { stage, opts, cards, built, layout, focus, target } = ctx;
  if (!built) return;
  const ray = aim(stage.canvas, stage.camera, event);
  // What hangs behind a name is not seen.
  const name = ray.intersectObjects(built.names)[0];
  ray.far = name?.distance ?? Number.POSITIVE_INFINITY;
  const card = cards.hit(ray);
  ray.far = Number.POSITIVE_INFINITY;
  if (card) {
    const { stall, ...goods } = card;
    if (stall.id !== focus) setFocus(ctx, stall.id);
    opts.onMarket?.({ type: 'stallItem', stallId: stall.sent, ...goods });
    return;
  }
  const met = (name ?? meetStall(built, ray))?.object.userData;
  if (met?.lane) {
    stage.whenBuilt(() => stage.build(() => changeLane(ctx, met.lane as Lane)));
    return;
  }
  if (met) {
    const { s } = met.stall as PlacedStall;
    if (s.id !== focus) setFocus(ctx, s.id);
    else if (isVacant(s)) opts.onMarket?.({ type: 'stallRent', stallId: s.sent });
    return;
  }
  const ground = ray.intersectObject(built.ground)[0];
  if (!ground) return;
  target.set(clamp(ground.point.x, -STROLL, STROLL), 0, clamp(ground.point.z, layout.zEnd + 0.3, 2.6));
  if (focus) setFocus(ctx, null);
  else showGoods(ctx);
}
