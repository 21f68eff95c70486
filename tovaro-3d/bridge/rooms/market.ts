/** The market street's stalls, kept from one visit to the next, and where in it the player is. */

import { text, type Unread } from '../../core/outside.ts';
import { set } from '../../core/set.ts';
import type { SceneMessage } from '../../model/scene-api.ts';
import type { MarketRecord } from '../../records.ts';
import { laneOf, mergeStalls } from '../../scenes/market/records.ts';
import type { BridgeState } from '../state.ts';

export function mergeMarket(s: BridgeState, market: Unread<MarketRecord>): void {
  const held = s.indoors.market;
  const { stalls, street, iconBase } = market;
  const byId = new Map(held.stalls.map((stall) => [text(stall.id), stall]));
  mergeStalls(byId, stalls);
  const moves = laneOf(street) !== undefined && street !== held.street;
  s.indoors.market = {
    stalls: [...byId.values()],
    street: moves ? text(street) : held.street,
    iconBase: typeof iconBase === 'string' ? iconBase : held.iconBase,
    focus: 'focus' in market ? market.focus : moves ? null : held.focus,
  };
  // Who asks for a stall is answered, even if it is the same one.
  if ('focus' in market) s.indoors.toldStall = null;
  if (s.indoors.room?.kind === 'market') s.live.room?.market?.(market);
}

/** Notes where the player has gone, so that a street built anew for another tier or language opens there. */
export function noteMarket(s: BridgeState, { type, street, stallId }: SceneMessage): void {
  if (type === 'marketStreet') set(s.indoors.market, { street: text(street), focus: null });
  if (type === 'stallFocus') s.indoors.market.focus = s.indoors.toldStall = stallId;
}

/** Whether a street that is just being built anew only finds its way back to a stall. */
export function isOldNews(s: BridgeState, { stallId }: SceneMessage): boolean {
  const { room } = s.live;
  return (!room || room.isBuilding?.() === true) && stallId !== null && stallId === s.indoors.toldStall;
}
