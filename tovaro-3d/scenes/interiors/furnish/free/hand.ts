/** The piece in the player's hand: it stands nowhere until the host puts it on the list. */

import type { Group, Material, Mesh, Raycaster } from 'three';
import { disposeTree } from '../../../../core/dispose.ts';
import { copyMaterial } from '../../../../core/material.ts';
import { numeric, record, text } from '../../../../core/outside.ts';
import { set } from '../../../../core/set.ts';
import { snap } from '../fit.ts';
import { itemIdOf } from '../lists.ts';
import { objectOf, type Shape } from '../models/shapes.ts';
import { type FreeFloor, HELD, judge, pointOn } from './floor.ts';
import { reportPlace } from './reports.ts';
import { refresh } from './showing.ts';

const RINGS = 40;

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

export function letGo(floor: FreeFloor): void {
  if (floor.held) disposeTree(floor.held.group);
  floor.held = null;
  if (floor.drag?.id === HELD) floor.drag = null;
}

/** Takes what the host names; without a name the hand is empty again. */
export function hold(floor: FreeFloor, value: unknown): void {
  const { context, models, layout, grid, left } = floor;
  if (floor.held) {
    const { itemId, group } = floor.held;
    floor.left = [...left, { itemId, x: group.position.x, z: group.position.z }];
  }
  letGo(floor);
  const itemId = itemIdOf(value);
  if (!itemId) {
    refresh(floor);
    return;
  }
  const place = record(record(value).place);
  const shape = models.shapes.of(itemId);
  const held = {
    itemId,
    mount: text(place.mount) || 'floor',
    group: ghostOf(shape),
    w: numeric(place.w) || shape.w,
    d: numeric(place.d) || shape.d,
    rot: 0,
  };
  const fits = (x: number, z: number) => judge(floor, { ...held, id: HELD, x, z }).ok;
  const [x, z] = freeSpot(layout.grid, context.area ? 0 : 0.3, fits);
  held.group.position.set(x, 0, z);
  grid.group.add(held.group);
  set(floor, { held, selected: null });
  refresh(floor);
  reportPlace(floor, HELD);
}

/** Moves it to where a tap met the floor; false when nothing is in the hand. */
export function moveHeld(floor: FreeFloor, ray: Raycaster): boolean {
  const { held, layout } = floor;
  const point = pointOn(floor, ray);
  if (!held || !point) return false;
  held.group.position.set(snap(point.x, layout.grid), 0, snap(point.z, layout.grid));
  refresh(floor);
  reportPlace(floor, HELD);
  return true;
}
