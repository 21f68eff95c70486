/**
 * What the home's editors have been told. A home is rebuilt while it is being furnished (another language,
 * another tier, a new look of the pet), and must stand there as before: same furniture, still being furnished.
 */

import { isRecord, record } from '../../core/outside.ts';
import { set } from '../../core/set.ts';
import type { SceneMessage } from '../../model/scene-api.ts';
import type { YardRecord } from '../../records.ts';
import type { RoomScene, RoomSpec } from '../../scenes/interiors/api.ts';
import type { FurnishCommand } from '../../scenes/interiors/furnish/context.ts';
import { isYardItem } from '../../scenes/interiors/rooms.ts';
import type { BridgeState } from '../state.ts';
import { orderOf } from '../time.ts';

export interface Furnishing {
  /** The home it belongs to, by its very record. */
  spec: RoomSpec;
  /** Everything that lasts, as one command. */
  state: FurnishCommand;
  /** Commands that the home has not got yet: it is still being built. */
  waiting: FurnishCommand[];
}

/** What tells of the piece in the player's hand: its item, its floor, and where it was dragged and turned. */
const HAND = ['hold', 'area', 'at'] as const;

/** Leaves out a list that was overtaken by a newer one; what else the command says still counts. */
function withoutOldLists(s: BridgeState, { id }: RoomSpec, command: FurnishCommand): FurnishCommand {
  const news = { ...command };
  // A home is kept by one server: of two lists within moments the newer one is known.
  const isNews = orderOf(s, command.serverNow, 0);
  for (const floor of ['items', 'yard'] as const)
    if (command[floor] && !isNews(`furnish ${id} ${floor}`)) delete news[floor];
  return news;
}

/** Gives a command to the home, or keeps it until the home stands. */
export function furnishHome(s: BridgeState, spec: RoomSpec, command: FurnishCommand): void {
  if (s.indoors.furnishing?.spec !== spec) s.indoors.furnishing = { spec, state: {}, waiting: [] };
  const { furnishing } = s.indoors;
  furnishing.waiting.push(withoutOldLists(s, spec, command));
  const { room } = s.live;
  room?.whenBuilt(() => tell(furnishing, room));
}

function tell(furnishing: Furnishing, room: RoomScene): void {
  for (const command of furnishing.waiting.splice(0)) {
    furnishing.state = withCommand(furnishing.state, command);
    room.furnish(command);
    // Only the home knows what a new list answers, and whether it has the piece that was in the player's hand.
    const found = room.furnished?.();
    if (found?.holding === false) furnishing.state = without(furnishing.state, ...HAND);
    if (found?.items && command.items) furnishing.state = { ...furnishing.state, items: found.items };
  }
}

/** Brings a newly built home to where the last one was. */
export function replayFurnishing(s: BridgeState, room: RoomScene): void {
  const { furnishing } = s.indoors;
  if (!furnishing || furnishing.spec !== s.indoors.room) {
    s.indoors.furnishing = null;
    return;
  }
  if (Object.keys(furnishing.state).length > 0) room.furnish(furnishing.state);
  room.whenBuilt(() => tell(furnishing, room));
}

/** The player placed, turned or removed something in the home itself. */
export function noteFurnished(s: BridgeState, message: SceneMessage): void {
  const { furnishing } = s.indoors;
  if (!furnishing) return;
  const { type, items, itemId, mode, replaced, x, z, rot } = message;
  if (type === 'furnishChanged' && Array.isArray(items)) furnishing.state = { ...furnishing.state, items };
  const placed = type === 'furnishTap' && itemId && (mode === undefined || replaced !== undefined);
  if (placed) furnishing.state = without(furnishing.state, ...HAND);
  if (type === 'furnishPlace') furnishing.state = { ...furnishing.state, at: { x, z, rot } };
}

/** Folds a command into the state. Turning, removing and selecting come back as a list of furniture. */
function withCommand(state: FurnishCommand, command: FurnishCommand): FurnishCommand {
  let next = { ...state };
  for (const field of ['rotations', 'room'] as const) if (command[field]) next[field] = command[field];
  if (isRecord(command.yard)) next.yard = { ...record(next.yard), ...command.yard };
  if (Array.isArray(command.items)) {
    const yardItems = command.items.filter(isYardItem);
    next.items = command.items.filter((item) => !isYardItem(item));
    if (yardItems.length > 0) {
      // A list without yard pieces leaves the yard alone, so the two are kept apart.
      const own = record<YardRecord>(command.yard).items;
      next.yard = { ...record(next.yard), items: [...(Array.isArray(own) ? own : []), ...yardItems] };
    }
  }
  if (command.hold !== undefined) {
    next = without(next, ...HAND);
    if (command.hold) set(next, { hold: command.hold, area: command.area });
  }
  if (command.on === true) next.on = true;
  if (command.on === false) next = without(next, 'on', ...HAND);
  return next;
}

function without(state: FurnishCommand, ...fields: readonly (keyof FurnishCommand)[]): FurnishCommand {
  const next = { ...state };
  for (const field of fields) delete next[field];
  return next;
}
