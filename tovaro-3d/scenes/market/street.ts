/**
 * The lane that the pet is in: built anew when its stalls change, and left for another. Lanes are built in portions; the
 * last one stays until the next one stands.
 */

import { Vector3 } from 'three';
import { disposeTree } from '../../core/dispose.ts';
import { text, type Unread } from '../../core/outside.ts';
import { set } from '../../core/set.ts';
import type { MarketRecord } from '../../records.ts';
import type { MarketData } from './api.ts';
import { type MarketContext, stallOf } from './context.ts';
import { goToFocus, setFocus, showGoods } from './focus.ts';
import { buildLane } from './lane.ts';
import { layLane } from './layout.ts';
import { type Lane, laneOf, listed, mergeStalls, normStall, STREETS } from './records.ts';

const ENTRANCE = new Vector3(0, 0, 1.4);
/** From where one looks into a lane at first. */
const EYE = new Vector3(0, 2.75, 6);

function* rebuild(ctx: MarketContext, lane: Lane): Generator<void> {
  const { stage, cards, signs, stalls } = ctx;
  const layout = layLane(listed(stalls, lane));
  const built = yield* buildLane(lane, layout, signs, stage.low);
  if (ctx.built) disposeTree(ctx.built.group);
  cards.clear();
  stage.scene.add(built.group);
  if (lane !== ctx.lane || !ctx.built) stepIn(ctx);
  set(ctx, { lane, layout, built });
  if (!stallOf(ctx, ctx.focus)) ctx.focus = null;
  goToFocus(ctx);
  showGoods(ctx);
  stage.poke();
}

/** The pet stands at the entrance. */
function stepIn(ctx: MarketContext): void {
  const { position, rotation } = ctx.pet.group;
  ctx.focus = null;
  position.copy(ENTRANCE);
  rotation.y = ctx.heading = Math.PI;
  ctx.target.copy(ENTRANCE);
  ctx.eye.copy(EYE);
}

/** To a lane that the host has not named: it is told. */
export function* changeLane(ctx: MarketContext, lane: Lane): Generator<void> {
  if (lane === ctx.lane) return;
  yield* rebuild(ctx, lane);
  ctx.opts.onMarket?.({ type: 'marketStreet', street: lane });
}

/** Into the first lane. The pet stands at the host's stall from the start, if it names one. */
export function* arrive(ctx: MarketContext, { stalls, iconBase, street, focus }: MarketData): Generator<void> {
  const { pet, target } = ctx;
  mergeStalls(ctx.stalls, stalls);
  ctx.cards.setBase(text(iconBase));
  const busy = STREETS.find(({ lane }) => listed(ctx.stalls, lane).length > 0);
  yield* rebuild(ctx, laneOf(street) ?? busy?.lane ?? ctx.lane);
  const wished = text(focus);
  if (!stallOf(ctx, wished)) return;
  setFocus(ctx, wished);
  pet.group.position.copy(target);
  pet.group.rotation.y = ctx.heading;
}

/** News of the host: stalls, another lane, a stall to go to. */
export function* takeNews(ctx: MarketContext, data: Unread<MarketRecord>): Generator<void> {
  if (typeof data.iconBase === 'string') ctx.cards.setBase(data.iconBase);
  const changed = mergeStalls(ctx.stalls, data.stalls);
  const next = laneOf(data.street);
  if (changed || (next && next !== ctx.lane)) yield* rebuild(ctx, next ?? ctx.lane);
  if (data.focus === undefined) return;
  const id = text(data.focus) || null;
  const other = id ? normStall(ctx.stalls.get(id))?.lane : undefined;
  if (other) yield* changeLane(ctx, other);
  setFocus(ctx, id);
}
