/** A floor with freely placed pieces: what stands where, what fits, what is in the player's hand, and what is told of it. */

import { type Group, type Material, type Mesh, Plane, type Raycaster, Vector3 } from 'three';
import { disposeTree } from '../../../core/dispose.ts';
import { copyMaterial } from '../../../core/material.ts';
import { isRecord, numeric, record, text } from '../../../core/outside.ts';
import { set } from '../../../core/set.ts';
import type { Footprint, FurnishContext, PlacedItem, RoomLayout } from './context.ts';
import { createEditFloor, type EditFloor } from './edit-floor.ts';
import { check, layoutFor, snap, snapAngle, type Verdict } from './layout.ts';
import { createModels, type Models } from './models.ts';
import { createShapes, objectOf, type Shape } from './shapes.ts';

/** The id of the piece in the player's hand. */
export const GHOST = '__hold';
const RINGS = 40;

interface Held {
  itemId: string;
  mount: string;
  group: Group;
  w: number;
  d: number;
  rot: number;
}

export interface Drag {
  id: string;
  /** From the finger to the middle of the piece. */
  offset: Vector3;
  from: Vector3;
  moved: boolean;
  /** What was selected before. */
  selected: string | null;
}

export interface FreeFloor {
  layout: RoomLayout;
  items: PlacedItem[];
  /** While furnishing. */
  active: boolean;
  selected: string | null;
  held: Held | null;
  drag: Drag | null;
  readonly models: Models;
  readonly grid: EditFloor;
  groupOf(id: string | null | undefined): Group | undefined;
  footprint(id: string): Footprint;
  /** Where a ray meets the floor, in the floor's own frame. */
  pointOn(ray: Raycaster): Vector3 | null;
  /** Shows the footprint under the piece that matters now, and lets it move apart from the others. */
  refresh(): void;
  /** Draws the list anew: whatever was changed since and not confirmed is undone. */
  rebuild(): void;
  hold(value: unknown): void;
  letGo(): void;
  /** Tells the host where a piece has come to stand, and whether it may. */
  report(id: string): void;
  told(id: string | null, mode: 'place' | 'view'): void;
  dispose(): void;
}

/** One sees through what does not stand yet. */
function ghostOf(shape: Shape): Group {
  const group = objectOf(shape);
  for (const mesh of group.children as Mesh[]) {
    mesh.material = copyMaterial(mesh.material as Material);
    set(mesh.material, { transparent: true, opacity: 0.75 });
  }
  return group;
}

/** The first place, in rings around the middle, where a new piece fits. */
function freeSpot(grid: number, start: number, fits: (x: number, z: number) => boolean): [x: number, z: number] {
  const step = Math.max(0.25, grid);
  for (let ring = 0; ring < RINGS; ring++)
    for (let i = -ring; i <= ring; i++)
      for (const [a, b] of [
        [i, -ring],
        [i, ring],
        [-ring, i],
        [ring, i],
      ] as const) {
        const [x, z] = [snap(a * step, grid), snap(start + b * step, grid)];
        if (fits(x, z)) return [x, z];
      }
  return [0, 0];
}

export function createFreeFloor(context: FurnishContext): FreeFloor {
  const { scene, level, oz, area, poke } = context;
  const shapes = createShapes(context.draw);
  const models = createModels(shapes);
  const grid = createEditFloor();
  models.group.position.z = grid.group.position.z = oz;
  scene.add(models.group, grid.group);
  const ground = new Plane(new Vector3(0, 1, 0), 0);

  const post = (type: string, message: Record<string, unknown>) =>
    context.post({ type, ...(area && { area }), ...message });
  const itemOf = (id: string | null) => floor.items.find((item) => item.id === id);
  const mountOf = (id: string) => (id === GHOST ? floor.held?.mount : itemOf(id)?.mount) ?? 'floor';
  const standing = () => [...models.all.keys()].filter((id) => mountOf(id) === 'floor');

  function headingOf(id: string): number {
    if (id === GHOST) return floor.held?.rot ?? 0;
    return snapAngle(((models.all.get(id)?.heading ?? 0) * 180) / Math.PI, floor.layout.rotStep);
  }

  function judge(piece: Footprint): Verdict {
    const others = standing().filter((id) => id !== piece.id);
    return check(floor.layout, piece, mountOf(piece.id), others.map(floor.footprint));
  }

  const floor: FreeFloor = {
    layout: context.layout ?? layoutFor(level, context.room),
    items: [],
    active: false,
    selected: null,
    held: null,
    drag: null,
    models,
    grid,
    groupOf: (id) => (id === GHOST ? floor.held?.group : models.all.get(id ?? '')?.group),
    footprint(id) {
      const { w, d } = id === GHOST ? floor.held! : models.all.get(id)!;
      const { x, z } = floor.groupOf(id)!.position;
      return { id, x, z, w, d, rot: headingOf(id) };
    },
    pointOn(ray) {
      const point = ray.ray.intersectPlane(ground, new Vector3());
      if (point) point.z -= oz;
      return point;
    },
    refresh() {
      const { active, drag, held, selected } = floor;
      const id = drag?.id ?? (held ? GHOST : selected);
      models.free(active ? [selected, drag?.id] : []);
      const piece = active && id && floor.groupOf(id) ? floor.footprint(id) : null;
      grid.mark(piece, piece !== null && judge(piece).ok);
      poke();
    },
    rebuild() {
      const { drag } = floor;
      const finger = floor.groupOf(drag?.id)?.position.clone();
      models.set(
        floor.items.map(({ id, itemId, x, z, rot, place }) => ({ id, itemId, x, z, rot, w: place?.w, d: place?.d })),
      );
      if (floor.selected && !models.all.has(floor.selected)) floor.selected = null;
      // A list may confirm the last change while a finger already moves the next piece.
      const dragged = floor.groupOf(drag?.id);
      if (drag && dragged && finger) {
        if (drag.id !== GHOST) drag.from.copy(dragged.position);
        dragged.position.copy(finger);
      } else floor.drag = null;
      floor.refresh();
    },
    hold(value) {
      floor.letGo();
      const itemId = text(isRecord(value) ? value.itemId : value);
      if (!itemId) {
        floor.refresh();
        return;
      }
      const place = record(record(value).place);
      const shape = shapes.of(itemId);
      const [w, d] = [numeric(place.w) || shape.w, numeric(place.d) || shape.d];
      const group = ghostOf(shape);
      floor.held = { itemId, mount: text(place.mount) || 'floor', group, w, d, rot: 0 };
      floor.selected = null;
      const [x, z] = freeSpot(floor.layout.grid, area ? 0 : 0.3, (x, z) => judge({ id: GHOST, x, z, w, d, rot: 0 }).ok);
      group.position.set(x, 0, z);
      grid.group.add(group);
      floor.refresh();
      floor.report(GHOST);
    },
    letGo() {
      if (floor.held) disposeTree(floor.held.group);
      floor.held = null;
      if (floor.drag?.id === GHOST) floor.drag = null;
    },
    report(id) {
      const piece = floor.footprint(id);
      // Adding 0 makes a plain zero of a negative one.
      const [x, z] = [piece.x, piece.z].map((value) => Math.round(value * 1000) / 1000 + 0) as [number, number];
      const where = { x, z, rot: piece.rot, ...judge({ ...piece, x, z }) };
      if (id === GHOST) post('furnishPlace', { itemId: floor.held!.itemId, ...where });
      else post('furnishMove', { id, itemId: models.all.get(id)!.itemId, ...where });
    },
    told(id, mode) {
      const item = itemOf(id);
      if (!item) {
        post('furnishTap', { id: null, itemId: null, mode });
        return;
      }
      const { itemId, roomSlot, x, z, rot, special } = item;
      post('furnishTap', { ...(special === true && { special }), id, itemId, roomSlot, mode, x, z, rot });
    },
    dispose() {
      floor.letGo();
      models.dispose();
      shapes.dispose();
      grid.dispose();
    },
  };
  grid.lay(floor.layout);
  return floor;
}
