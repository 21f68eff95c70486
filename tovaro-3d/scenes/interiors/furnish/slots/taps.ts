/** Taps on numbered places, and on what stands there. */

import type { Raycaster } from 'three';
import { meetAtRest, meetModel } from '../models/meeting.ts';
import { bounceModel } from '../models/moving.ts';
import { build, headingOf, itemAt, reportItems, type SlotFloor, select, slotOf } from './floor.ts';

/** The slot under a ray: by its furniture, else by its mark. */
function slotAt({ models, marks }: SlotFloor, ray: Raycaster): number | null {
  const met = meetModel(models, ray);
  if (met && !met.missed) return slotOf(met.id);
  return ray.intersectObject(marks)[0]?.instanceId ?? null;
}

/** Puts what is in the player's hand on a slot; what stood there gives way. */
function put(floor: SlotFloor, slot: number, itemId: string): void {
  const { items, slots, context } = floor;
  const before = itemAt(floor, slot);
  const item = { itemId, roomSlot: slot, rotation: before?.rotation ?? headingOf(floor, slots[slot]![2]) };
  if (before) floor.items = items.map((one) => (one === before ? item : one));
  else floor.items = [...items, item].sort((a, b) => a.roomSlot - b.roomSlot);
  floor.held = null;
  build(floor, item);
  select(floor, slot);
  context.post({
    type: 'furnishTap',
    roomSlot: slot,
    itemId,
    ...(before && { replaced: before.itemId, mode: 'place' }),
  });
  reportItems(floor);
}

/** While furnishing. */
export function tap(floor: SlotFloor, ray: Raycaster): void {
  const { active, held, context } = floor;
  if (!active) return;
  const slot = slotAt(floor, ray);
  if (slot === null) {
    select(floor, null);
    return;
  }
  const item = itemAt(floor, slot);
  if (held !== null && held !== item?.itemId) put(floor, slot, held);
  else if (item) {
    select(floor, slot);
    context.post({ type: 'furnishTap', roomSlot: slot, itemId: item.itemId, mode: 'place' });
  } else {
    select(floor, null);
    context.post({ type: 'furnishTap', roomSlot: slot, itemId: null });
  }
}

/** At other times. */
export function pick(floor: SlotFloor, ray: Raycaster, most?: number): boolean {
  const { active, models, context } = floor;
  const met = active ? null : meetAtRest(models, ray, most);
  if (!met) return false;
  bounceModel(models, met.id);
  const { roomSlot, itemId } = itemAt(floor, slotOf(met.id))!;
  context.post({ type: 'furnishTap', roomSlot, itemId, mode: 'view' });
  return true;
}
