/** The numbered places of a home: the editor's shared record, and what stands on them. */

import { numeric, type Unread } from '../../../../core/outside.ts';
import type { FurnishContext, OutsidePiece } from '../context.ts';
import { snapAngle } from '../fit.ts';
import { PATIENCE_MS } from '../lists.ts';
import { dropModel, type Models, putModel, setModels } from '../models/models.ts';
import { freeModels } from '../models/moving.ts';
import { type Marks, paintMarks } from './marks.ts';
import type { Slot } from './slots.ts';

export interface SlotItem {
  itemId: string;
  roomSlot: number;
  rotation: number;
}

/** Only named, or on a place that this home does not have, or where another piece stands. */
export interface OtherPiece extends Unread<OutsidePiece> {
  itemId: string;
}

export interface SlotFloor {
  readonly context: FurnishContext;
  readonly slots: readonly Slot[];
  readonly models: Models;
  readonly marks: Marks;
  /** At most one for each slot. */
  items: readonly SlotItem[];
  /** The rest of the host's list, which has no place here; null until there is a list. */
  others: readonly OtherPiece[] | null;
  /** The lists that the host was told and has not sent back yet, the newest last. */
  told: readonly { key: string; at: number }[];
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

/** The whole list; null until there is one. Of two pieces on one place the last one is shown, also the next time. */
export const listOf = ({ items, others }: Pick<SlotFloor, 'items' | 'others'>): Unread<OutsidePiece>[] | null =>
  others && [...others, ...items].map((item) => ({ ...item }));

/** One text for all lists with the same pieces, however they are written. */
const keyOf = (list: Pick<SlotFloor, 'items' | 'others'>): string =>
  JSON.stringify(
    listOf(list)!
      .map(({ itemId, roomSlot, rotation }) => [itemId, numeric(roomSlot), rotation ?? 0])
      .sort(),
  );

/** Whether a list only answers an earlier change: it would take back what the player has done since. */
export function isLate(floor: SlotFloor, list: Pick<SlotFloor, 'items' | 'others'>): boolean {
  const now = performance.now();
  const told = floor.told.filter(({ at }) => now - at < PATIENCE_MS);
  const key = keyOf(list);
  const answered = told.findIndex((one) => one.key === key);
  const late = answered >= 0 && answered < told.length - 1;
  floor.told = late ? told.slice(answered + 1) : [];
  return late;
}

/** Here the view itself keeps the list, and tells the host of each change. */
export function reportItems(floor: SlotFloor): void {
  floor.others ??= [];
  floor.told = [...floor.told, { key: keyOf(floor), at: performance.now() }];
  floor.context.post({ type: 'furnishChanged', items: listOf(floor) });
}
