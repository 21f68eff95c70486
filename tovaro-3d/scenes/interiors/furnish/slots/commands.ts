/** What the host says of numbered places, in the order in which one command's fields are carried out. */

import { list, numeric, record } from '../../../../core/outside.ts';
import { set } from '../../../../core/set.ts';
import type { FurnishCommand, OutsidePiece } from '../context.ts';
import { itemIdOf } from '../lists.ts';
import { dropModel, turnModel } from '../models/models.ts';
import {
  headingOf,
  isLate,
  itemAt,
  modelId,
  type OtherPiece,
  rebuild,
  reportItems,
  type SlotFloor,
  type SlotItem,
  select,
} from './floor.ts';

export function takeItems(floor: SlotFloor, given: readonly unknown[]): void {
  const next = new Map<number, SlotItem>();
  const others: OtherPiece[] = [];
  let beyond = false;
  for (const item of given) {
    const itemId = itemIdOf(item);
    const piece = record<OutsidePiece>(item);
    const slot = numeric(piece.roomSlot);
    const whole = slot !== undefined && Number.isInteger(slot);
    if (whole && !floor.slots[slot]) beyond = true;
    if (!itemId) continue;
    if (!whole || !floor.slots[slot]) others.push({ ...piece, itemId });
    else {
      const before = next.get(slot);
      if (before) others.push({ ...before });
      next.set(slot, { itemId, roomSlot: slot, rotation: headingOf(floor, piece.rotation) });
    }
  }
  if (beyond) floor.context.err('FURNISH_SLOT_RANGE');
  const list = { items: [...next.values()], others };
  if (isLate(floor, list)) return;
  set(floor, { ...list, selected: null });
  rebuild(floor);
}

function setActive(floor: SlotFloor, on: boolean): void {
  floor.active = floor.marks.visible = on;
  floor.context.openCeiling(on);
  if (!on) set(floor, { held: null, selected: null });
  rebuild(floor);
}

function turn(floor: SlotFloor, item: SlotItem): void {
  const { angles, models } = floor;
  item.rotation = angles[(angles.indexOf(item.rotation) + 1) % angles.length]!;
  turnModel(models, modelId(item.roomSlot), item.rotation);
  select(floor, item.roomSlot);
  reportItems(floor);
}

function remove(floor: SlotFloor, item: SlotItem): void {
  const { items, models, selected } = floor;
  floor.items = items.filter((one) => one !== item);
  dropModel(models, modelId(item.roomSlot));
  select(floor, selected === item.roomSlot ? null : selected);
  reportItems(floor);
}

export function carryOut(floor: SlotFloor, command: FurnishCommand): void {
  const { rotations, items, on, hold } = command;
  const angles = list(rotations)
    .map(numeric)
    .filter((angle) => angle !== undefined);
  if (angles.length > 0) floor.angles = angles;
  if (Array.isArray(items)) takeItems(floor, items);
  if (typeof on === 'boolean' && on !== floor.active) setActive(floor, on);
  if (hold !== undefined) {
    floor.held = itemIdOf(hold) || null;
    select(floor, floor.held ? null : floor.selected);
  }
  const turned = itemAt(floor, command.rotate);
  if (turned) turn(floor, turned);
  const removed = itemAt(floor, command.remove);
  if (removed) remove(floor, removed);
  floor.context.poke();
}
