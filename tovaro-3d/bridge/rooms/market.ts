/** The market street's stalls, kept from one visit to the next. */

import { isRecord, type Outside, text } from '../../core/outside.ts';
import type { BridgeState } from '../state.ts';

export function mergeMarket(s: BridgeState, market: Outside): void {
  const held = s.indoors.market;
  const { stalls, street, iconBase } = market;
  const byId = new Map(held.stalls.map((stall) => [text(stall.id), stall]));
  if (Array.isArray(stalls))
    for (const stall of stalls.filter(isRecord)) if (text(stall.id)) byId.set(text(stall.id), stall);
  s.indoors.market = {
    ...held,
    stalls: [...byId.values()],
    ...(typeof street === 'string' && { street }),
    ...(typeof iconBase === 'string' && { iconBase }),
    ...('focus' in market && { focus: market.focus }),
  };
  if (s.indoors.room?.kind === 'market') s.live.room?.market?.(market);
}
