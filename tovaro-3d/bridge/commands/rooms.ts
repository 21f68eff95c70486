/** Interiors, the market street, and the temple's offerings. */

import { isRecord, record, sameData, text, type Unread } from '../../core/outside.ts';
import type { FurnishCommand } from '../../messages.ts';
import type { HomePlot, MarketRecord, TempleRecord } from '../../records.ts';
import { isPetAfloat, switchMode } from '../modes.ts';
import { err, need } from '../report.ts';
import { furnishHome } from '../rooms/furnishing.ts';
import { mergeMarket } from '../rooms/market.ts';
import { readTempleState, templeCounts } from '../rooms/offerings.ts';
import { openRoom, refurnishVisit, withSoon } from '../rooms/open.ts';
import type { RoomGiven } from '../rooms/spec.ts';
import { homeSpec, readRoomSpec } from '../rooms/spec.ts';
import type { BridgeState } from '../state.ts';

/** Hosts need not name it at the start. Then the pet's tells whose a plot is that does not say so itself. */
const ownKey = ({ settings, pets }: BridgeState, { plot, mine }: Unread<RoomGiven>): string =>
  settings.myKey || (mine === true || record<HomePlot>(plot).mine === true ? '' : text(pets.me?.pet?.key));

export const roomCommands = {
  /** Opens a room, or the home on a plot; nothing leads back out, to where the own pet is. */
  room(s: BridgeState, data: unknown): void {
    const given = record<RoomGiven>(data);
    // An answer that names neither room nor plot is none.
    need(data === null || data === undefined || 'kind' in given || 'plot' in given || 'building' in given, 'room.kind');
    const command: Unread<RoomGiven> = given.building || given.plot ? homeSpec(given, ownKey(s, given)) : given;
    if (!text(command.kind)) {
      if (s.mode !== 'room' && s.mode !== 'temple') return;
      s.indoors.room = null;
      // Who was with his pet before joins it again with its next record, as after a battle.
      s.indoors.enteredWithPet = s.indoors.openedFrom;
      s.indoors.openedFrom = null;
      switchMode(s, isPetAfloat(s) ? 'sea' : 'world', undefined, true);
      return;
    }
    if (command.kind === 'market') mergeMarket(s, command);
    const spec = readRoomSpec(command, withSoon(s, command));
    const isIndoors = s.mode === 'room' || s.mode === 'temple';
    const from = s.indoors.enteredWithPet ?? (isIndoors ? s.indoors.openedFrom : null);
    s.indoors.openedFrom = from === spec.id ? null : from;
    s.indoors.enteredWithPet = null;
    // Hosts send a room twice within moments: it stays open, or goes on being built, furnishing and all.
    const same = s.mode === 'room' && sameData(spec, s.indoors.room);
    if (!same) refurnishVisit(s, spec) || openRoom(s, spec);
    else if (!s.live.room && !s.switching.buildWaits && s.indoors.room) openRoom(s, s.indoors.room);
  },

  market(s: BridgeState, data: unknown): void {
    need(
      isRecord<MarketRecord>(data) && ['stalls', 'street', 'iconBase', 'focus'].some((field) => field in data),
      'market',
    );
    mergeMarket(s, data);
  },

  furnish(s: BridgeState, command: unknown): void {
    const { mode } = s;
    const { room } = s.indoors;
    if (!isRecord<FurnishCommand>(command)) err(s, 'BAD_MESSAGE', 'furnish');
    else if (mode === 'room' && room?.kind === 'house') furnishHome(s, room, command);
    else {
      const where = `mode=${mode}, room=${room?.kind ?? 'none'}`;
      err(s, 'FURNISH_NO_HOUSE', `现在不在自家房子里（${where}）：请先 Quil.room(自家地块) 再 Quil.furnish`);
    }
  },

  /** The day's offerings, as counts or as the server's record of the temple. */
  temple(s: BridgeState, data: unknown): void {
    const { state, actions } = record<TempleRecord>(data);
    need(state || Array.isArray(actions), 'temple');
    s.indoors.offerings = state ? readTempleState(state) : templeCounts(data);
    s.live.temple?.setState(s.indoors.offerings);
  },
};
