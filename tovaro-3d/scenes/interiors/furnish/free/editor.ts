/**
 * Places furniture anywhere on a floor. What it finds out about a place is advice: the server decides, and its next
 * list is the truth that is drawn.
 */

import type { Raycaster } from 'three';
import { disposeTree } from '../../../../core/dispose.ts';
import { text } from '../../../../core/outside.ts';
import type { FurnishEditor } from '../context.ts';
import { meetAtRest } from '../models/meeting.ts';
import { createModels, disposeModels, obstaclesOf } from '../models/models.ts';
import { bounceModel, updateModels } from '../models/moving.ts';
import { giveUp, refusable } from './answers.ts';
import { carryOut, takeItems } from './commands.ts';
import { endDrag, meetPiece, moveDrag, startDrag, undoDrag } from './drag.ts';
import { type FreeContext, type FreeFloor, HELD, pieceOf, pointOn } from './floor.ts';
import { createGrid, pulse } from './grid.ts';
import { letGo, moveHeld } from './hand.ts';
import { reportTap } from './reports.ts';
import { restore, select } from './showing.ts';

function createFloor(context: FreeContext): FreeFloor {
  const { scene, layout, oz, draw } = context;
  const models = createModels(draw);
  const grid = createGrid(layout);
  models.group.position.z = grid.group.position.z = oz;
  scene.add(models.group, grid.group);
  const list = { items: [], wishes: [], left: [] };
  return { context, models, grid, layout, ...list, active: false, selected: null, held: null, drag: null };
}

function tap(floor: FreeFloor, ray: Raycaster): void {
  if (!floor.active) return;
  const id = meetPiece(floor, ray)?.id ?? null;
  const point = floor.held && (id === null || id === HELD) && pointOn(floor, ray);
  if (point) {
    moveHeld(floor, point);
    return;
  }
  select(floor, id);
  reportTap(floor, id, 'place');
}

function pick(floor: FreeFloor, ray: Raycaster, most?: number): boolean {
  const { active, models, context } = floor;
  const met = active ? null : meetAtRest(models, ray, most);
  if (!met) return false;
  bounceModel(models, met.id);
  if (!context.use(models.all.get(met.id)!.itemId)) reportTap(floor, met.id, 'view');
  return true;
}

function update(floor: FreeFloor, t: number, dt: number): void {
  const { active, context, selected, drag } = floor;
  if (giveUp(floor)) restore(floor);
  const moved = updateModels(floor.models, t, dt, active || context.roofed());
  if (active) {
    // What one has in hand floats a little.
    for (const id of [selected, drag?.id, HELD]) {
      const piece = pieceOf(floor, id);
      if (piece) piece.group.position.y = 0.06 + 0.03 * Math.sin(4 * t);
    }
    pulse(floor.grid, t);
  }
  if (moved || active) context.poke();
}

export function createFreeEditor(context: FreeContext): FurnishEditor {
  const floor = createFloor(context);
  return {
    isActive: () => floor.active,
    isHolding: () => floor.held !== null,
    refusable: () => refusable(floor) ?? null,
    has: (id) => floor.items.some((item) => item.id === text(id)),
    list: () => null,
    unplaced: () => [],
    setItems: (items) => takeItems(floor, items),
    cmd: (command) => carryOut(floor, command),
    meets: (ray) => meetPiece(floor, ray),
    covers(ray) {
      const point = pointOn(floor, ray);
      const { W, D } = floor.layout;
      return point !== null && Math.abs(point.x) <= W / 2 && Math.abs(point.z) <= D / 2;
    },
    tap: (ray) => tap(floor, ray),
    pick: (ray, most) => pick(floor, ray, most),
    down: (ray) => startDrag(floor, ray),
    move: (ray) => moveDrag(floor, ray),
    up: () => endDrag(floor),
    putBack: () => undoDrag(floor),
    update: (t, dt) => update(floor, t, dt),
    obstacles: () => obstaclesOf(floor.models),
    dispose() {
      letGo(floor);
      disposeModels(floor.models);
      disposeTree(floor.grid.group);
    },
  };
}
