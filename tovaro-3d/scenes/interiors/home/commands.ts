/** Divides what the host says between the editor of the house and that of its yard. */

import { isRecord, list, type Outside } from '../../../core/outside.ts';
import type { FurnishCommand, FurnishEditor } from '../furnish/context.ts';
import { itemIdOf } from '../furnish/lists.ts';
import { isYardItem } from '../rooms.ts';

const FIELDS = [
  ...(['on', 'items', 'rotations', 'room', 'hold', 'area', 'select', 'rotate', 'by', 'remove', 'cancel'] as const),
] as const;

/** The fields that are known, and nothing else that a host may have sent along. */
function known(command: Outside): FurnishCommand {
  return Object.fromEntries(FIELDS.filter((name) => command[name] !== undefined).map((name) => [name, command[name]]));
}

interface Shares {
  /** Null when the yard is not concerned. */
  yard: FurnishCommand | null;
  house: FurnishCommand;
}

export function divide(command: FurnishCommand, garden: Pick<FurnishEditor, 'has' | 'isHolding'>): Shares {
  const house = known(command);
  const yard = isRecord(command.yard) ? known(command.yard) : {};

  const outside = list(command.items).filter(isYardItem);
  if (outside.length > 0) {
    yard.items = [...list(yard.items), ...outside];
    house.items = list(command.items).filter((item) => !isYardItem(item));
  }
  if (command.hold !== undefined) {
    const itemId = itemIdOf(command.hold);
    const mine = itemId !== '' && (command.area === 'yard' || isYardItem({ itemId }));
    yard.hold = mine ? command.hold : null;
    if (mine) house.hold = null;
  }
  for (const name of ['rotate', 'remove', 'select'] as const) {
    const id = command[name];
    if (typeof id !== 'string' || !(garden.has(id) || (id === 'hold' && garden.isHolding()))) continue;
    yard[name] = id;
    if (name === 'rotate' && command.by !== undefined) yard.by = command.by;
    delete house[name];
  }
  for (const name of ['on', 'cancel'] as const) if (command[name] !== undefined) yard[name] = command[name];
  return { yard: Object.keys(yard).length > 0 ? yard : null, house };
}
