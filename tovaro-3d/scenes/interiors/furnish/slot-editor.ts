/** Places furniture on the numbered slots of a home, for hosts and homes that know no others. */

import { Color, InstancedMesh, Matrix4, MeshBasicMaterial, type Raycaster } from 'three';
import type { Place } from '../../../art/kit/place.ts';
import { disposeTree } from '../../../core/dispose.ts';
import { clamp } from '../../../core/motion.ts';
import { isRecord, list, numeric, text } from '../../../core/outside.ts';
import { plane } from '../../../core/shapes.ts';
import { createFurnishView } from './camera.ts';
import type { FurnishCommand, FurnishContext, FurnishEditor } from './context.ts';
import { snapAngle } from './layout.ts';
import { createModels } from './models.ts';
import { createShapes } from './shapes.ts';
import { houseLevel, slotsFor } from './slots.ts';

/**
 * `roomSlot` is an index into the slots of the level, and at most one item stands on each.
 * `rotation` is in degrees.
 */
interface SlotItem {
  itemId: string;
  roomSlot: number;
  rotation: number;
}

const MARK = { free: 0xf6dc8a, welcome: 0x9fe08a, taken: 0x8a7a66, chosen: 0xffffff };

/** The house itself shows these: they only get a token, so that they can be moved. */
const isFixed = (itemId: string) => itemId.includes('bed') || itemId.includes('thai_shrine');

function token(place: Place): void {
  place.box([0, 0.15, 0], [0.42, 0.3, 0.42], 0x7a4e2c);
  place.box([0, 0.32, 0], [0.46, 0.05, 0.46], 0xd4a640);
}

/**
 * `items` is the truth here; the models and the marks are derived from it. Whoever changes it has
 * to build or drop the model and then repaint through `select` or `paint`.
 */
export function createFurnish(context: FurnishContext): FurnishEditor {
  const { scene, level, post, poke } = context;
  const slots = slotsFor(level);
  let items: SlotItem[] = [];
  let angles: number[] = [0, 90, 180, 270];
  let active = false;
  let held: string | null = null;
  let selected: number | null = null;
  let last = 0;

  const shapes = createShapes((place, itemId) => (isFixed(itemId) ? token(place) : context.draw(place, itemId)));
  const models = createModels(shapes);
  // The marks are 0.731 wide in a house of level 4 and 0.774 in others.
  const tile = 0.86 * (houseLevel(level) === 4 ? 0.85 : 0.9);
  const marks = new InstancedMesh(
    plane(true),
    new MeshBasicMaterial({ transparent: true, opacity: 0.6, depthWrite: false, toneMapped: false }),
    slots.length,
  );
  slots.forEach(([x, z], i) => {
    // The number of an instance is the number of its slot, which `slotAt` relies on. `setPosition`
    // replaces just the shift, so the scale does not affect it. The height is a little above that
    // of the soft shade under pieces, 0.03.
    marks.setMatrixAt(i, new Matrix4().makeScale(tile, 1, tile).setPosition(x, 0.035, z));
  });
  marks.frustumCulled = false;
  marks.renderOrder = 2;
  marks.visible = false;
  scene.add(models.group, marks);
  const view = createFurnishView(context);

  const itemAt = (slot: number | null) => items.find(({ roomSlot }) => roomSlot === slot);
  // Slot 3 has the model id `s3`; `slotAt` and `pick` cut off the first letter to get the number
  // back.
  const idOf = (slot: number | null) => (slot === null ? null : `s${slot}`);

  // An angle the host does not allow becomes its first one: with 0 and 180 allowed, 90 turns into
  // 0.
  function snapped(rotation: unknown): number {
    const angle = snapAngle(numeric(rotation) ?? 0, 90);
    return angles.includes(angle) ? angle : (angles[0] ?? 0);
  }

  const colour = new Color();
  function paint(): void {
    slots.forEach((_, i) => {
      // The order decides: a chosen slot shows as chosen even when it is taken, and a taken one
      // stays marked as taken while a piece is held.
      const hex = selected === i ? MARK.chosen : itemAt(i) ? MARK.taken : held === null ? MARK.free : MARK.welcome;
      marks.setColorAt(i, colour.setHex(hex));
    });
    marks.instanceColor!.needsUpdate = true;
    models.free([idOf(selected)]);
    poke();
  }

  function build(item: SlotItem): void {
    const [x, z] = slots[item.roomSlot]!;
    // Dropped before anything else, so that a token goes when editing ends, and a replaced or
    // rebuilt piece stands at its angle at once instead of turning there.
    models.drop(idOf(item.roomSlot)!);
    if (isFixed(item.itemId) && !active) return;
    models.put({ id: idOf(item.roomSlot)!, itemId: item.itemId, x, z, rot: item.rotation });
  }

  function rebuild(): void {
    models.set([]);
    for (const item of items) build(item);
    paint();
  }

  function select(slot: number | null): void {
    selected = slot;
    paint();
  }

  // The host gets copies, because the items here are changed in place later on.
  const changed = () => post({ type: 'furnishChanged', items: items.map((item) => ({ ...item })) });

  function setItems(given: readonly unknown[]): void {
    // Keyed by slot, so of two items on the same slot the later one stays. Entries without a whole
    // slot number or an item id are passed over.
    const next = new Map<number, SlotItem>();
    let beyond = false;
    for (const item of given) {
      if (!isRecord(item)) continue;
      const slot = numeric(item.roomSlot);
      if (slot === undefined || !Number.isInteger(slot)) continue;
      if (!slots[slot]) beyond = true;
      else if (typeof item.itemId === 'string')
        next.set(slot, { itemId: item.itemId, roomSlot: slot, rotation: snapped(item.rotation) });
    }
    // Reported once, however many items lie beyond the slots; the others are still placed.
    if (beyond) context.err('FURNISH_SLOT_RANGE');
    items = [...next.values()];
    selected = null;
    rebuild();
  }

  function setActive(on: boolean): void {
    active = on;
    marks.visible = on;
    context.clear(on);
    if (!on) {
      held = null;
      selected = null;
    }
    // Needed in both directions: the tokens of fixed pieces are there while editing and gone
    // otherwise.
    rebuild();
  }

  /** The slot under a ray: by its furniture, else by its mark. */
  function slotAt(ray: Raycaster): number | null {
    const met = models.at(ray);
    // A near miss does not count here, so that a tap on a free mark beside a piece means the mark.
    if (met && !met.missed) return Number(met.id.slice(1));
    return ray.intersectObject(marks)[0]?.instanceId ?? null;
  }

  // Expects a piece in hand and a valid slot. The hand is emptied before `select` repaints, so the
  // marks are no longer shown as welcoming.
  function put(slot: number): void {
    const before = itemAt(slot);
    const itemId = held!;
    held = null;
    if (before) {
      const replaced = before.itemId;
      // The item is changed in place and keeps its slot and rotation; its old id is saved first
      // for the message.
      before.itemId = itemId;
      build(before);
      select(slot);
      post({ type: 'furnishTap', roomSlot: slot, itemId, replaced, mode: 'place' });
    } else {
      const item = { itemId, roomSlot: slot, rotation: snapped(slots[slot]![2]) };
      // Kept in the order of the slots: a piece for slot 2 goes between those on 1 and 4.
      items = [...items, item].sort((a, b) => a.roomSlot - b.roomSlot);
      build(item);
      select(slot);
      post({ type: 'furnishTap', roomSlot: slot, itemId });
    }
    changed();
  }

  return {
    get active() {
      return active;
    },
    get holding() {
      return held !== null;
    },
    has: () => false,
    setItems,
    // One command may carry several wishes, which are met in this order. The angles come first
    // because `setItems` snaps to them.
    cmd(command: FurnishCommand) {
      const given = list(command.rotations)
        .map((angle) => numeric(angle))
        .filter((angle): angle is number => angle !== undefined);
      if (given.length > 0) angles = given;
      if (Array.isArray(command.items)) setItems(command.items);
      if (typeof command.on === 'boolean' && command.on !== active) setActive(command.on);
      if (command.hold !== undefined) {
        // An empty name lets go of the held piece, while a command without `hold` leaves the hand
        // as it is.
        held = text(isRecord(command.hold) ? command.hold.itemId : command.hold) || null;
        select(held ? null : selected);
      }
      const turned = typeof command.rotate === 'number' ? itemAt(command.rotate) : undefined;
      if (turned) {
        // Goes round the allowed angles: after 270 at index 3 comes index 4 % 4, which is 0. An
        // angle that is no longer allowed has index -1 and so goes to the first.
        turned.rotation = angles[(angles.indexOf(turned.rotation) + 1) % angles.length]!;
        models.turn(idOf(turned.roomSlot)!, turned.rotation);
        select(turned.roomSlot);
        changed();
      }
      const removed = typeof command.remove === 'number' ? itemAt(command.remove) : undefined;
      if (removed) {
        items = items.filter((item) => item !== removed);
        models.drop(idOf(removed.roomSlot)!);
        select(selected === removed.roomSlot ? null : selected);
        changed();
      }
      poke();
    },
    meets: models.at,
    covers: () => true,
    tap(ray) {
      if (!active) return;
      const slot = slotAt(ray);
      if (slot === null) {
        select(null);
        return;
      }
      const item = itemAt(slot);
      // Holding the same item that already stands there does not replace it; the tap then selects
      // it and the hand stays full.
      if (held !== null && held !== item?.itemId) put(slot);
      else if (item) {
        select(slot);
        post({ type: 'furnishTap', roomSlot: slot, itemId: item.itemId, mode: 'place' });
      } else {
        select(null);
        post({ type: 'furnishTap', roomSlot: slot, itemId: null });
      }
    },
    pick(ray, most = Number.POSITIVE_INFINITY) {
      const met = active ? null : models.at(ray);
      // With a finite `most`, something may stand in front at that distance: a near miss is then
      // refused, and so is a hit further away. With `most` at 5, a hit at 4 counts and one at 6
      // does not.
      if (!met || (met.missed ? most < Number.POSITIVE_INFINITY : met.distance > most)) return false;
      const item = itemAt(Number(met.id.slice(1)));
      if (!item) return false;
      models.bounce(met.id);
      post({ type: 'furnishTap', roomSlot: item.roomSlot, itemId: item.itemId, mode: 'view' });
      return true;
    },
    update(t) {
      // The first frame has no step, and a long pause counts as 0.05 seconds, so turns go on
      // smoothly afterwards.
      const dt = last > 0 ? clamp(t - last, 0, 0.05) : 0;
      last = t;
      // While editing, hanging pieces are shown even without the ceiling, so that they can be
      // reached.
      models.roof(active || context.roofed());
      if (models.update(t, dt)) poke();
      if (!active) return;
      const chosen = models.all.get(idOf(selected) ?? '');
      // The chosen piece floats between 0.02 and 0.1. It can, because `paint` has set it free from
      // the common meshes; `free` puts it down again when the choice changes.
      if (chosen) chosen.group.position.y = 0.06 + 0.04 * Math.sin(4 * t);
      (marks.material as MeshBasicMaterial).opacity = held === null ? 0.6 : 0.55 + 0.25 * Math.sin(5 * t);
      poke();
    },
    view: (camera, dt, insets, width, height, orbit) => view(camera, dt, active, insets, width, height, orbit),
    obstacles: models.obstacles,
    // The models do not dispose of the shapes they were given, so that is done here, where they
    // were made.
    dispose() {
      models.dispose();
      shapes.dispose();
      disposeTree(marks);
    },
  };
}
