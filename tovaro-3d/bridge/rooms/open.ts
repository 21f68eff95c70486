/** Opening a room, whether the host asks for it or the own pet walks in. */

import { list, record, sameData, text, type Unread } from '../../core/outside.ts';
import { petColor } from '../../model/pets.ts';
import type { HomeOwner, RoomRecord, ShopRecord } from '../../records.ts';
import type { RoomSpec } from '../../scenes/interiors/api.ts';
import { switchMode } from '../modes.ts';
import type { BridgeState } from '../state.ts';

export function openRoom(s: BridgeState, spec: RoomSpec): void {
  s.indoors.room = spec;
  s.indoors.waiting = [];
  switchMode(s, 'room', spec.id, true);
}

/** What a guest sees besides the furniture. Much else in the records changes while one is there, such as a shop's goods. */
function seenOf({ kind, id, level, functions, owner, shop }: RoomSpec): unknown[] {
  return [
    kind,
    id,
    level,
    functions,
    record<HomeOwner>(owner).petName,
    petColor(owner, null),
    shop && (record<ShopRecord>(shop).name ?? ''),
  ];
}

/** Whether this is the home that the player visits: its owner may have moved something, which only changes the furniture. */
export function refurnishVisit(s: BridgeState, spec: RoomSpec): boolean {
  const open = s.mode === 'room' && (s.live.room || s.switching.buildWaits) ? s.indoors.room : null;
  if (open?.kind !== 'visit' || !sameData(seenOf(open), seenOf(spec))) return false;
  s.indoors.room = spec;
  s.live.room?.refurnish?.(spec.furniture ?? []);
  return true;
}

/**
 * The functions of a building, with those announced for later at the end: props offer them, and a tap tells
 * which are still to come. Undefined when the building names none.
 */
export function withSoon(s: BridgeState, { functions, comingSoon }: Unread<RoomRecord>): string[] | undefined {
  s.indoors.soon = list(comingSoon).map((name) => text(name));
  if (!Array.isArray(functions) && s.indoors.soon.length === 0) return undefined;
  return [...new Set([...list(functions).map((name) => text(name)), ...s.indoors.soon])];
}
