/** Places furniture on the numbered slots of a home, for hosts and homes that know no others. */

import type { Place } from '../../../../art/kit/place.ts';
import { disposeTree } from '../../../../core/dispose.ts';
import { numeric } from '../../../../core/outside.ts';
import type { FurnishContext, FurnishEditor } from '../context.ts';
import { meetModel } from '../models/meeting.ts';
import { createModels, disposeModels, obstaclesOf } from '../models/models.ts';
import { updateModels } from '../models/moving.ts';
import { carryOut, takeItems } from './commands.ts';
import { isFixed, listOf, modelId, type SlotFloor } from './floor.ts';
import { createMarks } from './marks.ts';
import { slotsFor } from './slots.ts';
import { pick, tap } from './taps.ts';

/** Stands for what the house itself shows, so that it can be moved. */
function token(place: Place): void {
  place.box([0, 0.15, 0], [0.42, 0.3, 0.42], 0x7a4e2c);
  place.box([0, 0.32, 0], [0.46, 0.05, 0.46], 0xd4a640);
}

function createFloor(context: FurnishContext): SlotFloor {
  const { scene, level, draw } = context;
  const slots = slotsFor(level);
  const models = createModels((place, itemId) => (isFixed(itemId) ? token(place) : draw(place, itemId)));
  const marks = createMarks(slots, level);
  scene.add(models.group, marks);
  const angles = [0, 90, 180, 270];
  const list = { items: [], others: null, told: [] };
  return { context, slots, models, marks, ...list, angles, active: false, held: null, selected: null };
}

function update({ context, models, marks, active, held, selected }: SlotFloor, t: number, dt: number): void {
  const moved = updateModels(models, t, dt, active || context.roofed());
  if (active) {
    const chosen = selected === null ? undefined : models.all.get(modelId(selected));
    if (chosen) chosen.group.position.y = 0.06 + 0.04 * Math.sin(4 * t);
    marks.material.opacity = held === null ? 0.6 : 0.55 + 0.25 * Math.sin(5 * t);
  }
  if (moved || active) context.poke();
}

export function createSlotEditor(context: FurnishContext): FurnishEditor {
  const floor = createFloor(context);
  return {
    isActive: () => floor.active,
    isHolding: () => floor.held !== null,
    refusable: () => null,
    has: (slot) => typeof slot === 'number' && floor.slots[slot] !== undefined,
    list: () => listOf(floor),
    unplaced() {
      const named = floor.others?.filter(({ roomSlot }) => numeric(roomSlot) === undefined);
      return named?.map(({ itemId }) => itemId) ?? null;
    },
    setItems: (items) => takeItems(floor, items),
    cmd: (command) => carryOut(floor, command),
    meets: (ray) => meetModel(floor.models, ray),
    covers: () => true,
    tap: (ray) => tap(floor, ray),
    pick: (ray, most) => pick(floor, ray, most),
    update: (t, dt) => update(floor, t, dt),
    obstacles: () => obstaclesOf(floor.models),
    dispose() {
      disposeModels(floor.models);
      disposeTree(floor.marks);
    },
  };
}
