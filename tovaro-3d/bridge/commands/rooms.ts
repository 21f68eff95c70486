/** Interiors, the market street, and the temple's offerings. */

import { isRecord, record, text } from '../../core/outside.ts';
import { switchMode } from '../modes.ts';
import { err } from '../report.ts';
import { furnishHome } from '../rooms/furnishing.ts';
import { mergeMarket } from '../rooms/market.ts';
import { readTempleState, templeCounts } from '../rooms/offerings.ts';
import { openRoom, withSoon } from '../rooms/open.ts';
import { readRoomSpec } from '../rooms/spec.ts';
import type { BridgeState } from '../state.ts';
import type { BridgeMessage } from '../wire.ts';

export const roomCommands = {
  room(s: BridgeState, message: BridgeMessage): void {
    const command = record(message.spec);
    if (!text(command.kind)) {
      if (s.mode !== 'room') return;
      s.roomSpec = null;
      s.autoInside = null;
      switchMode(s, 'world', undefined, true);
      return;
    }
    if (command.kind === 'market') mergeMarket(s, command);
    const spec = readRoomSpec(command, withSoon(s, command));
    s.autoInside = null;
    // Hosts send a room twice within moments: it stays open, or goes on being built, furnishing and all.
    const same = s.mode === 'room' && JSON.stringify(spec) === JSON.stringify(s.roomSpec);
    if (!same) openRoom(s, spec);
    else if (!s.live.room && !s.buildWaits && s.roomSpec) openRoom(s, s.roomSpec);
  },

  market(s: BridgeState, { value }: BridgeMessage): void {
    if (isRecord(value)) mergeMarket(s, value);
    else err(s, 'BAD_MESSAGE', 'market');
  },

  furnish(s: BridgeState, { value }: BridgeMessage): void {
    const { mode, roomSpec } = s;
    if (!isRecord(value)) err(s, 'BAD_MESSAGE', 'furnish');
    else if (mode === 'room' && roomSpec?.kind === 'house') furnishHome(s, roomSpec, value);
    else {
      const where = `mode=${mode}, room=${roomSpec?.kind ?? 'none'}`;
      err(s, 'FURNISH_NO_HOUSE', `现在不在自家房子里（${where}）：请先 Quil.room(自家地块) 再 Quil.furnish`);
    }
  },

  temple(s: BridgeState, { state, data }: BridgeMessage): void {
    s.pendingTemple = state ? readTempleState(state) : templeCounts(data);
    s.live.temple?.setState(s.pendingTemple);
  },
};
