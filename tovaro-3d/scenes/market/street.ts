/** The lane that the pet is in: built anew when its stalls change, and left for another. */

import { Vector3 } from 'three';
import { disposeTree } from '../../core/dispose.ts';
import { isRecord, type Outside, text } from '../../core/outside.ts';
import type { MarketData } from './api.ts';
import { type MarketContext, stallOf } from './context.ts';
import { goToFocus, setFocus, showGoods } from './focus.ts';
import { buildLane } from './lane.ts';
import { layLane } from './layout.ts';
import { type Lane, laneOf, listed, mergeStalls, normStall, STREETS } from './records.ts';

const ENTRANCE = new Vector3(0, 0, 1.4);
/** From where one looks into a lane at first. */
const EYE = new Vector3(0, 2.75, 6);

function rebuild(ctx: MarketContext): void {
  const { stage, cards, signs, stalls, lane } = ctx;
  if (ctx.built) disposeTree(ctx.built.group);
  cards.clear();
  ctx.layout = layLane(listed(stalls, lane));
  ctx.built = buildLane(lane, ctx.layout, signs, stage.low);
  stage.scene.add(ctx.built.group);
  if (!stallOf(ctx, ctx.focus)) ctx.focus = null;
  goToFocus(ctx);
  showGoods(ctx);
  stage.poke();
}

function enterLane(ctx: MarketContext, lane: Lane): void {
  const { position, rotation } = ctx.pet.group;
  ctx.lane = lane;
  ctx.focus = null;
  position.copy(ENTRANCE);
  rotation.y = ctx.heading = Math.PI;
  ctx.target.copy(ENTRANCE);
  rebuild(ctx);
  ctx.eye.copy(EYE);
}

/** To a lane that the host has not named: it is told. */
export function changeLane(ctx: MarketContext, lane: Lane): void {
  enterLane(ctx, lane);
  ctx.opts.onMarket?.({ type: 'marketStreet', street: lane });
}

/** Into the first lane. The pet stands at the host's stall from the start, if it names one. */
export function arrive(ctx: MarketContext, { stalls, iconBase, street, focus }: MarketData): void {
  const { pet, target } = ctx;
  mergeStalls(ctx.stalls, stalls);
  ctx.cards.setBase(text(iconBase));
  const busy = STREETS.find(({ lane }) => listed(ctx.stalls, lane).length > 0);
  enterLane(ctx, laneOf(street) ?? busy?.lane ?? ctx.lane);
  const wished = text(focus);
  if (!stallOf(ctx, wished)) return;
  setFocus(ctx, wished);
  pet.group.position.copy(target);
  pet.group.rotation.y = ctx.heading;
}

/** News of the host: stalls, another lane, a stall to go to. */
export function takeNews(ctx: MarketContext, data: Outside): void {
  if (!isRecord(data)) return;
  if (typeof data.iconBase === 'string') ctx.cards.setBase(data.iconBase);
  const changed = mergeStalls(ctx.stalls, data.stalls);
  const next = laneOf(data.street);
  if (next && next !== ctx.lane) enterLane(ctx, next);
  else if (changed) rebuild(ctx);
  if (data.focus === undefined) return;
  const id = text(data.focus) || null;
  const other = id ? normStall(ctx.stalls.get(id))?.lane : undefined;
  if (other && other !== ctx.lane) changeLane(ctx, other);
  setFocus(ctx, id);
}
