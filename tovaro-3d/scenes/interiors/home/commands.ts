/** Divides what the host says between the editor of the house and that of its yard. */

import { isRecord, list, text } from '../../../core/outside.ts';
import { set } from '../../../core/set.ts';
import type { FurnishCommand, FurnishEditor } from '../furnish/context.ts';
import { itemIdOf } from '../furnish/lists.ts';
import { isYardItem } from '../rooms.ts';

const FIELDS = [
  ...([
    'on',
    'items',
    'rotations',
    'room',
    'hold',
    'area',
    'select',
    'rotate',
    'by',
    'remove',
    'cancel',
    'at',
  ] as const),
] as const;

/** The fields that are known, and nothing else that a host may have sent along. */
function known(command: FurnishCommand): FurnishCommand {
  return Object.fromEntries(FIELDS.filter((name) => command[name] !== undefined).map((name) => [name, command[name]]));
}

interface Shares {
  /** Null when the yard is not concerned. */
  yard: FurnishCommand | null;
  house: FurnishCommand;
}

type Known = Pick<FurnishEditor, 'has' | 'isHolding' | 'refusable'>;

/** Whose piece a command means. Ids may be the same on both floors. */
function isOutdoors(id: unknown, area: unknown, indoors: Known, garden: Known): boolean {
  if (text(area)) return area === 'yard';
  return id === 'hold' ? garden.isHolding() : !indoors.has(id) && garden.has(id);
}

/** A no without a name means the first piece that did not fit, else the first that was moved. */
function isRefusedOutdoors({ cancel, area }: FurnishCommand, indoors: Known, garden: Known): boolean {
  if (cancel !== true) return isOutdoors(cancel, area, indoors, garden);
  const [inside, outside] = [indoors.refusable(), garden.refusable()];
  if (!inside || !outside) return outside !== null;
  return inside.fits === outside.fits ? outside.at < inside.at : inside.fits;
}

export function divide(command: FurnishCommand, indoors: Known, garden: Known): Shares {
  const house = known(command);
  const yard = isRecord<FurnishCommand>(command.yard) ? known(command.yard) : {};

  const outside = list(command.items).filter(isYardItem);
  if (outside.length > 0) {
    yard.items = [...list(yard.items), ...outside];
    house.items = list(command.items).filter((item) => !isYardItem(item));
  }
  if (command.hold !== undefined) {
    const itemId = itemIdOf(command.hold);
    const mine = itemId !== '' && (command.area === 'yard' || isYardItem({ itemId }));
    yard.hold = mine ? command.hold : null;
    yard.at = command.at;
    if (mine) house.hold = null;
  }
  for (const name of ['rotate', 'remove', 'select'] as const) {
    const id = command[name];
    if (id === undefined || !isOutdoors(id, command.area, indoors, garden)) continue;
    yard[name] = id;
    if (name === 'rotate' && command.by !== undefined) yard.by = command.by;
    delete house[name];
  }
  if (command.on !== undefined) yard.on = command.on;
  if (command.cancel !== undefined && isRefusedOutdoors(command, indoors, garden)) {
    set(yard, { cancel: command.cancel, at: command.at });
    delete house.cancel;
  }
  return { yard: Object.keys(yard).length > 0 ? yard : null, house };
}
