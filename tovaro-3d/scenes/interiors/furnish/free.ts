/**
 * Places furniture anywhere on a floor. What it finds out about a place is advice: the server decides, and its next
 * list is the truth that is drawn.
 */

import type { Raycaster } from 'three';
import { clamp } from '../../../core/motion.ts';
import { isRecord, numeric, text } from '../../../core/outside.ts';
import { createFurnishView } from './camera.ts';
import type { FurnishCommand, FurnishContext, FurnishEditor } from './context.ts';
import { createFreeFloor, GHOST } from './free-floor.ts';
import { layoutFor, normItems, snap, snapAngle, yardLayoutFor } from './layout.ts';

export function createFreeFurnish(context: FurnishContext): FurnishEditor {
  const { level, area, poke } = context;
  const floor = createFreeFloor(context);
  const { models, grid } = floor;
  const view = createFurnishView(context);
  let last = 0;

  function setActive(on: boolean): void {
    floor.active = grid.group.visible = on;
    context.clear(on);
    if (on) {
      floor.refresh();
      return;
    }
    floor.drag = null;
    floor.selected = null;
    floor.letGo();
    floor.rebuild();
  }

  function select(id: string | null): void {
    floor.selected = id;
    floor.refresh();
  }

  function rotate(value: unknown, by: unknown): void {
    const id = value === 'hold' ? GHOST : value === true ? floor.selected : text(value);
    const group = floor.groupOf(id);
    if (!id || !group) return;
    const next = snapAngle(floor.footprint(id).rot + (numeric(by) || 45), floor.layout.rotStep);
    if (id === GHOST) {
      floor.held!.rot = next;
      group.rotation.y = (next * Math.PI) / 180;
    } else models.turn(id, next);
    floor.refresh();
    floor.report(id);
  }

  function remove(id: string): void {
    if (floor.drag?.id === id) floor.drag = null;
    models.drop(id);
    select(floor.selected === id ? null : floor.selected);
  }

  function setItems(list: readonly unknown[]): void {
    floor.items = normItems(list, level, area ? 'y_' : 'f_');
    floor.rebuild();
  }

  function meets(ray: Raycaster) {
    const met = models.at(ray);
    const hand = floor.held && ray.intersectObject(floor.held.group, true)[0];
    if (!hand || (met && !met.missed && met.distance < hand.distance)) return met;
    return { id: GHOST, distance: hand.distance, missed: false };
  }

  return {
    get active() {
      return floor.active;
    },
    get holding() {
      return floor.held !== null;
    },
    has: (id) => models.all.has(id),
    setItems,
    cmd(command: FurnishCommand) {
      const { room, items, on, hold } = command;
      if (isRecord(room)) {
        const { W, D } = floor.layout;
        floor.layout = area ? yardLayoutFor(W, D, room) : layoutFor(level, room);
        grid.lay(floor.layout);
      }
      if (Array.isArray(items)) {
        if (hold === undefined) floor.letGo();
        setItems(items);
      }
      if (typeof on === 'boolean' && on !== floor.active) setActive(on);
      if (hold !== undefined) floor.hold(hold);
      if (command.select !== undefined) {
        const id = text(command.select);
        select(models.all.has(id) ? id : null);
      }
      if (command.rotate !== undefined) rotate(command.rotate, command.by);
      if (command.remove !== undefined) remove(text(command.remove));
      if (command.cancel === true) {
        floor.drag = null;
        floor.rebuild();
      }
      poke();
    },
    down(ray) {
      const id = floor.active ? meets(ray)?.id : undefined;
      const point = floor.pointOn(ray);
      const at = floor.groupOf(id)?.position;
      if (!id || !point || !at) return false;
      floor.drag = {
        id,
        offset: at.clone().sub(point).setY(0),
        from: at.clone(),
        moved: false,
        selected: floor.selected,
      };
      select(id === GHOST ? floor.selected : id);
      return true;
    },
    move(ray) {
      const { drag, layout } = floor;
      const at = floor.groupOf(drag?.id)?.position;
      const point = floor.pointOn(ray);
      if (!drag || !at || !point) return;
      point.add(drag.offset);
      const x = clamp(snap(point.x, layout.grid), -layout.W / 2, layout.W / 2);
      const z = clamp(snap(point.z, layout.grid), -layout.D / 2, layout.D / 2);
      if (x === at.x && z === at.z) return;
      at.set(x, at.y, z);
      drag.moved ||= Math.hypot(x - drag.from.x, z - drag.from.z) > 0.001;
      floor.refresh();
    },
    up() {
      if (!floor.drag) return;
      const { id, moved } = floor.drag;
      floor.drag = null;
      floor.refresh();
      if (moved) floor.report(id);
      else if (id !== GHOST) {
        models.bounce(id);
        floor.told(id, 'place');
      }
    },
    putBack() {
      const { drag } = floor;
      if (!drag) return;
      floor.groupOf(drag.id)?.position.copy(drag.from);
      floor.drag = null;
      select(drag.selected);
    },
    meets,
    covers(ray) {
      const point = floor.pointOn(ray);
      const { W, D } = floor.layout;
      return point !== null && Math.abs(point.x) <= W / 2 && Math.abs(point.z) <= D / 2;
    },
    tap(ray) {
      if (!floor.active) return;
      const id = models.at(ray)?.id ?? null;
      const point = floor.pointOn(ray);
      if (!id && floor.held && point) {
        const { grid: step } = floor.layout;
        floor.held.group.position.set(snap(point.x, step), 0, snap(point.z, step));
        floor.refresh();
        floor.report(GHOST);
        return;
      }
      select(id);
      floor.told(id, 'place');
    },
    pick(ray, most = Number.POSITIVE_INFINITY) {
      const met = floor.active ? null : models.at(ray);
      if (!met || (met.missed ? most < Number.POSITIVE_INFINITY : met.distance > most)) return false;
      models.bounce(met.id);
      if (!context.use(models.all.get(met.id)!.itemId)) floor.told(met.id, 'view');
      return true;
    },
    update(t) {
      const dt = last > 0 ? clamp(t - last, 0, 0.05) : 0;
      last = t;
      models.roof(floor.active || context.roofed());
      const moved = models.update(t, dt);
      if (floor.active) {
        // What one has in hand floats a little.
        for (const id of [floor.selected, floor.drag?.id, GHOST]) {
          const group = floor.groupOf(id);
          if (group) group.position.y = 0.06 + 0.03 * Math.sin(4 * t);
        }
        grid.pulse(t);
      }
      if (moved || floor.active) poke();
    },
    view: (camera, dt, insets, width, height, orbit) => view(camera, dt, floor.active, insets, width, height, orbit),
    obstacles: models.obstacles,
    dispose: floor.dispose,
  };
}
