/**
 * Places furniture anywhere on a floor. What it finds out about a place is advice: the server decides, and its next
 * list is the truth that is drawn.
 */

import { type Group, type Material, type Mesh, Plane, type Raycaster, Vector3 } from 'three';
import { disposeTree } from '../../../core/dispose.ts';
import { copyMaterial } from '../../../core/material.ts';
import { clamp } from '../../../core/motion.ts';
import { isRecord, numeric, record, text } from '../../../core/outside.ts';
import { createFurnishView } from './camera.ts';
import type { Footprint, FurnishCommand, FurnishContext, FurnishEditor, PlacedItem } from './context.ts';
import { createEditFloor } from './edit-floor.ts';
import { check, layoutFor, normItems, snap, snapAngle, yardLayoutFor } from './layout.ts';
import { createModels } from './models.ts';
import { createShapes, objectOf } from './shapes.ts';

const GHOST = '__hold';
const RINGS = 40;

interface Held {
  itemId: string;
  mount: string;
  group: Group;
  w: number;
  d: number;
  rot: number;
}

interface Drag {
  id: string;
  /** From the finger to the middle of the piece. */
  offset: Vector3;
  from: Vector3;
  moved: boolean;
}

export function createFreeFurnish(context: FurnishContext): FurnishEditor {
  const { scene, level, oz, area, post, poke } = context;
  const tagged = (message: { type: string; [name: string]: unknown }) => {
    const { type, ...rest } = message;
    return { type, ...(area && { area }), ...rest };
  };
  let layout = context.layout ?? layoutFor(level, context.room);
  let items: PlacedItem[] = [];
  let active = false;
  let selected: string | null = null;
  let held: Held | null = null;
  let drag: Drag | null = null;
  let last = 0;

  const shapes = createShapes(context.draw);
  const models = createModels(shapes);
  const floor = createEditFloor();
  models.group.position.z = floor.group.position.z = oz;
  floor.lay(layout);
  scene.add(models.group, floor.group);
  const view = createFurnishView(context);
  const ground = new Plane(new Vector3(0, 1, 0), 0);

  const itemOf = (id: string) => items.find((item) => item.id === id);
  const groupOf = (id: string) => (id === GHOST ? held?.group : models.all.get(id)?.group);
  const headingOf = (id: string) => {
    if (id === GHOST) return held?.rot ?? 0;
    return snapAngle(((models.all.get(id)?.heading ?? 0) * 180) / Math.PI, layout.rotStep);
  };

  function footprint(id: string): Footprint {
    const size = id === GHOST ? held! : models.all.get(id)!;
    const { x, z } = groupOf(id)!.position;
    return { id, x, z, w: size.w, d: size.d, rot: headingOf(id) };
  }

  const mountOf = (id: string) => (id === GHOST ? held?.mount : itemOf(id)?.mount) ?? 'floor';

  function judge(piece: Footprint) {
    const others = [...models.all.keys()].filter((id) => id !== piece.id && mountOf(id) === 'floor');
    return check(layout, piece, mountOf(piece.id), others.map(footprint));
  }

  /** Shows the footprint under the piece that matters now, and lets it move apart from the others. */
  function refresh(): void {
    const id = drag?.id ?? (held ? GHOST : selected);
    models.free(active ? [selected, drag?.id] : []);
    const piece = active && id && groupOf(id) ? footprint(id) : null;
    floor.mark(piece, piece ? judge(piece).ok : false);
    poke();
  }

  function report(id: string): void {
    const piece = footprint(id);
    const [x, z] = [piece.x, piece.z].map((value) => Math.round(value * 1000) / 1000 + 0) as [number, number];
    const rot = piece.rot;
    const verdict = judge({ ...piece, x, z });
    const where = { x, z, rot, ...verdict };
    if (id === GHOST) post(tagged({ type: 'furnishPlace', itemId: held!.itemId, ...where }));
    else post(tagged({ type: 'furnishMove', id, itemId: models.all.get(id)!.itemId, ...where }));
  }

  function told(id: string, mode: 'place' | 'view'): void {
    const item = itemOf(id);
    if (!item) return;
    const { itemId, roomSlot, x, z, rot, special } = item;
    post(tagged({ type: 'furnishTap', ...(special === true && { special }), id, itemId, roomSlot, mode, x, z, rot }));
  }

  function rebuild(): void {
    models.set(items.map(({ id, itemId, x, z, rot, place }) => ({ id, itemId, x, z, rot, w: place?.w, d: place?.d })));
    if (selected && !models.all.has(selected)) selected = null;
    if (drag && drag.id !== GHOST) drag = null;
    refresh();
  }

  function letGo(): void {
    if (held) disposeTree(held.group);
    held = null;
    if (drag?.id === GHOST) drag = null;
  }

  /** The first place, in rings around the middle, where the new piece fits. */
  function freeSpot(): { x: number; z: number } {
    const step = Math.max(0.25, layout.grid);
    const start = area ? 0 : 0.3;
    for (let ring = 0; ring < RINGS; ring++)
      for (let i = -ring; i <= ring; i++)
        for (const [a, b] of [
          [i, -ring],
          [i, ring],
          [-ring, i],
          [ring, i],
        ] as const) {
          const [x, z] = [snap(a * step, layout.grid), snap(start + b * step, layout.grid)];
          if (judge({ ...footprint(GHOST), x, z }).ok) return { x, z };
        }
    return { x: 0, z: 0 };
  }

  function hold(value: unknown): void {
    letGo();
    const itemId = text(isRecord(value) ? value.itemId : value);
    if (!itemId) return;
    const given = record(record(value).place);
    const shape = shapes.of(itemId);
    const group = objectOf(shape);
    group.traverse((object) => {
      const mesh = object as Mesh;
      if (!mesh.isMesh) return;
      const material = copyMaterial(mesh.material as Material);
      Object.assign(material, { transparent: true, opacity: 0.75 });
      mesh.material = material;
    });
    const [w, d] = [numeric(given.w) || shape.w, numeric(given.d) || shape.d];
    held = { itemId, mount: text(given.mount) || 'floor', group, w, d, rot: 0 };
    const { x, z } = freeSpot();
    group.position.set(x, 0, z);
    floor.group.add(group);
    selected = null;
    refresh();
    report(GHOST);
  }

  function setActive(on: boolean): void {
    active = on;
    floor.group.visible = on;
    context.clear(on);
    if (on) {
      refresh();
      return;
    }
    drag = null;
    selected = null;
    letGo();
    // What was moved, turned or taken away since the last list was never confirmed.
    rebuild();
  }

  function rotate(value: unknown, by: unknown): void {
    const id = value === 'hold' ? GHOST : value === true ? selected : text(value);
    const group = id ? groupOf(id) : undefined;
    if (!id || !group) return;
    const next = snapAngle(headingOf(id) + (numeric(by) || 45), layout.rotStep);
    if (id === GHOST) {
      held!.rot = next;
      group.rotation.y = (next * Math.PI) / 180;
    } else models.turn(id, next);
    refresh();
    report(id);
  }

  function pointOn(ray: Raycaster): Vector3 | null {
    const point = ray.ray.intersectPlane(ground, new Vector3());
    if (point) point.z -= oz;
    return point;
  }

  return {
    get active() {
      return active;
    },
    get holding() {
      return held !== null;
    },
    has: (id) => models.all.has(id),
    setItems(list) {
      items = normItems(list, level, area ? 'y_' : 'f_');
      rebuild();
    },
    cmd(command: FurnishCommand) {
      if (isRecord(command.room)) {
        layout = area ? yardLayoutFor(layout.W, layout.D, command.room) : layoutFor(level, command.room);
        floor.lay(layout);
      }
      if (Array.isArray(command.items)) {
        if (command.hold === undefined) letGo();
        this.setItems(command.items);
      }
      if (typeof command.on === 'boolean' && command.on !== active) setActive(command.on);
      if (command.hold !== undefined) {
        hold(command.hold);
        refresh();
      }
      if (command.select !== undefined) {
        const id = text(command.select);
        selected = models.all.has(id) ? id : null;
        refresh();
      }
      if (command.rotate !== undefined) rotate(command.rotate, command.by);
      if (command.remove !== undefined) {
        const id = text(command.remove);
        if (drag?.id === id) drag = null;
        models.drop(id);
        if (selected === id) selected = null;
        refresh();
      }
      if (command.cancel === true) {
        drag = null;
        rebuild();
      }
      poke();
    },
    down(ray) {
      if (!active) return false;
      const id = this.meets(ray)?.id;
      const point = pointOn(ray);
      const group = id ? groupOf(id) : undefined;
      if (!id || !point || !group) return false;
      drag = { id, offset: group.position.clone().sub(point).setY(0), from: group.position.clone(), moved: false };
      if (id !== GHOST) selected = id;
      refresh();
      return true;
    },
    move(ray) {
      const group = drag ? groupOf(drag.id) : undefined;
      const point = pointOn(ray);
      if (!drag || !group || !point) return;
      point.add(drag.offset);
      const x = clamp(snap(point.x, layout.grid), -layout.W / 2, layout.W / 2);
      const z = clamp(snap(point.z, layout.grid), -layout.D / 2, layout.D / 2);
      if (x === group.position.x && z === group.position.z) return;
      group.position.set(x, group.position.y, z);
      drag.moved ||= Math.hypot(x - drag.from.x, z - drag.from.z) > 0.001;
      refresh();
    },
    up() {
      if (!drag) return;
      const { id, moved } = drag;
      drag = null;
      refresh();
      if (moved) report(id);
      else if (id !== GHOST) {
        models.bounce(id);
        told(id, 'place');
      }
    },
    meets(ray) {
      const met = models.at(ray);
      const hand = held && ray.intersectObject(held.group, true)[0];
      if (!hand || (met && !met.missed && met.distance < hand.distance)) return met;
      return { id: GHOST, distance: hand.distance, missed: false };
    },
    covers(ray) {
      const point = pointOn(ray);
      return point !== null && Math.abs(point.x) <= layout.W / 2 && Math.abs(point.z) <= layout.D / 2;
    },
    tap(ray) {
      if (!active) return;
      const point = pointOn(ray);
      const id = models.at(ray)?.id;
      if (id) {
        selected = id;
        refresh();
        told(id, 'place');
      } else if (held && point) {
        held.group.position.set(snap(point.x, layout.grid), 0, snap(point.z, layout.grid));
        refresh();
        report(GHOST);
      } else {
        selected = null;
        refresh();
        post(tagged({ type: 'furnishTap', id: null, itemId: null, mode: 'place' }));
      }
    },
    pick(ray, most = Number.POSITIVE_INFINITY) {
      const met = active ? null : models.at(ray);
      if (!met || (met.missed ? most < Number.POSITIVE_INFINITY : met.distance > most)) return false;
      models.bounce(met.id);
      told(met.id, 'view');
      return true;
    },
    update(t) {
      const dt = last > 0 ? clamp(t - last, 0, 0.05) : 0;
      last = t;
      const moved = models.update(t, dt);
      if (!active) {
        if (moved) poke();
        return;
      }
      const height = 0.06 + 0.03 * Math.sin(4 * t);
      for (const id of [selected, drag?.id, held && GHOST]) {
        const group = id ? groupOf(id) : undefined;
        if (group) group.position.y = height;
      }
      floor.pulse(t);
      poke();
    },
    view: (camera, dt, insets, width, height, orbit) => view(camera, dt, active, insets, width, height, orbit),
    obstacles: () =>
      [...models.all.keys()]
        .filter((id) => mountOf(id) === 'floor')
        .map((id) => {
          const piece = footprint(id);
          return { ...piece, z: piece.z + oz };
        }),
    dispose() {
      letGo();
      models.dispose();
      shapes.dispose();
      floor.dispose();
    },
  };
}
