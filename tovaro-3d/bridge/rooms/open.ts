/** Opening a room, whether the host asks for it or the own pet walks in. */

import { list, type Outside, text } from '../../core/outside.ts';
import type { RoomSpec } from '../../scenes/interiors/api.ts';
import { switchMode } from '../modes.ts';
import type { BridgeState } from '../state.ts';

export function openRoom(s: BridgeState, spec: RoomSpec): void {
  s.indoors.room = spec;
  s.indoors.waiting = [];
  switchMode(s, 'room', spec.id, true);
}

/**
 * The functions of a building, with those announced for later at the end: props offer them, and a tap tells
 * which are still to come. Undefined when the building names none.
 */
export function withSoon(s: BridgeState, { functions, comingSoon }: Outside): string[] | undefined {
  s.indoors.soon = list(comingSoon).map((name) => text(name));
  if (!Array.isArray(functions) && s.indoors.soon.length === 0) return undefined;
  return [...new Set([...list(functions).map((name) => text(name)), ...s.indoors.soon])];
}
