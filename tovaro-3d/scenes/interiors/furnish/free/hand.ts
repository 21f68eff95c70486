/** The piece in the player's hand: it stands nowhere until the host puts it on the list. */

import type { Group, Material, Mesh } from 'three';
import { disposeTree } from '../../../../core/dispose.ts';
import { copyMaterial } from '../../../../core/material.ts';
import type { Spot } from '../../../../core/motion.ts';
import { numeric, record, text } from '../../../../core/outside.ts';
import { set } from '../../../../core/set.ts';
import type { PieceSize } from '../../../../records.ts';
import type { OutsidePiece } from '../context.ts';
import { overlap, snap, snapAngle } from '../fit.ts';
import { itemIdOf, PATIENCE_MS } from '../lists.ts';
import { objectOf, type Shape } from '../models/shapes.ts';
import { type FreeFloor, HELD, judge, pieceOf } from './floor.ts';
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
function freeSpot(grid: number, start: number, fits: (x: number, z: number) => boolean): [number, number] | null {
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
  return null;
}

export function letGo(floor: FreeFloor): void {
  if (floor.held) disposeTree(floor.held.group);
  floor.held = null;
  if (floor.drag?.id === HELD) floor.drag = null;
}

/** Takes what the host names, maybe with its old place `at`; without a name the hand is empty again. */
export function hold(floor: FreeFloor, value: unknown, at: unknown): void {
  const { context, models, layout, grid } = floor;
  const last = pieceOf(floor, HELD);
  const now = performance.now();
  floor.left = floor.left.filter((one) => now - one.at < PATIENCE_MS);
  if (last) floor.left = [...floor.left, { ...last, at: now }];
  letGo(floor);
  const itemId = itemIdOf(value);
  if (!itemId) {
    refresh(floor);
    return;
  }
  const before = record<OutsidePiece>(at);
  const place = record<PieceSize>(record<OutsidePiece>(value).place);
  const shape = models.shapes.of(itemId);
  const held = {
    itemId,
    mount: text(place.mount) || 'floor',
    group: ghostOf(shape),
    w: numeric(place.w) || shape.w,
    d: numeric(place.d) || shape.d,
    rot: snapAngle(numeric(before.rot) ?? 0, layout.rotStep),
  };
  const equal = floor.left.filter((one) => one.itemId === itemId);
  const find = (apart: typeof equal) =>
    freeSpot(layout.grid, context.area ? 0 : 0.3, (x, z) => {
      // Most of the rings lies beyond a small room.
      if (Math.abs(x) > layout.W / 2 || Math.abs(z) > layout.D / 2) return false;
      const piece = { ...held, id: HELD, x, z };
      return judge(floor, piece).ok && !apart.some((one) => overlap(one, piece));
    });
  const [oldX, oldZ] = [numeric(before.x), numeric(before.z)];
  // Where an equal one was left, the list with that one would seem to have this one.
  const [x, z] = oldX === undefined || oldZ === undefined ? (find(equal) ?? find([]) ?? [0, 0]) : [oldX, oldZ];
  held.group.position.set(x, 0, z);
  held.group.rotation.y = (held.rot * Math.PI) / 180;
  grid.group.add(held.group);
  set(floor, { held, selected: null });
  refresh(floor);
  reportPlace(floor, HELD);
}

/** Moves it to where a tap met the floor. */
export function moveHeld(floor: FreeFloor, { x, z }: Spot): void {
  const { held, layout } = floor;
  held?.group.position.set(snap(x, layout.grid), 0, snap(z, layout.grid));
  refresh(floor);
  reportPlace(floor, HELD);
}
