/** The numbered places of a home: the editor's shared record, and what stands on them. */

import { numeric } from '../../../../core/outside.ts';
import type { FurnishContext } from '../context.ts';
import { snapAngle } from '../fit.ts';
import { dropModel, type Models, putModel, setModels } from '../models/models.ts';
import { freeModels } from '../models/moving.ts';
import { type Marks, paintMarks } from './marks.ts';
import type { Slot } from './slots.ts';

export interface SlotItem {
  itemId: string;
  roomSlot: number;
  rotation: number;
}

export interface SlotFloor {
  readonly context: FurnishContext;
  readonly slots: readonly Slot[];
  readonly models: Models;
  readonly marks: Marks;
  /** At most one for each slot. */
  items: readonly SlotItem[];
  /** The headings that the host knows. */
  angles: readonly number[];
  /** While furnishing. */
  active: boolean;
  /** The item in the player's hand. */
  held: string | null;
  selected: number | null;
}

const MARK = { free: 0xf6dc8a, welcome: 0x9fe08a, taken: 0x8a7a66, chosen: 0xffffff };

/** What the house itself shows. */
export const isFixed = (itemId: string): boolean => itemId.includes('bed') || itemId.includes('thai_shrine');

/** The id of the model on a slot, and back. */
export const modelId = (slot: number): string => `s${slot}`;
export const slotOf = (id: string): number => Number(id.slice(1));

export function itemAt({ items }: SlotFloor, slot: unknown): SlotItem | undefined {
  return items.find(({ roomSlot }) => roomSlot === slot);
}

export function headingOf({ angles }: SlotFloor, rotation: unknown): number {
  const angle = snapAngle(numeric(rotation) ?? 0, 90);
  return angles.includes(angle) ? angle : (angles[0] ?? 0);
}

export function select(floor: SlotFloor, slot: number | null): void {
  floor.selected = slot;
  const open = floor.held === null ? MARK.free : MARK.welcome;
  paintMarks(floor.marks, (i) => (i === slot ? MARK.chosen : itemAt(floor, i) ? MARK.taken : open));
  freeModels(floor.models, slot === null ? [] : [modelId(slot)]);
  floor.context.poke();
}

export function build({ slots, models, active }: SlotFloor, { itemId, roomSlot, rotation }: SlotItem): void {
  const id = modelId(roomSlot);
  const [x, z] = slots[roomSlot]!;
  dropModel(models, id);
  if (active || !isFixed(itemId)) putModel(models, { id, itemId, x, z, rot: rotation });
}

export function rebuild(floor: SlotFloor): void {
  setModels(floor.models, []);
  for (const item of floor.items) build(floor, item);
  select(floor, floor.selected);
}

/** Here the view itself keeps the list, and tells the host of each change. */
export function reportItems({ context, items }: SlotFloor): void {
  context.post({ type: 'furnishChanged', items: items.map((item) => ({ ...item })) });
}
