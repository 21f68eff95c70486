/** What the host says of a floor, in the order in which one command's fields are carried out. */

import { isRecord, numeric, text } from '../../../../core/outside.ts';
import { set } from '../../../../core/set.ts';
import type { FurnishCommand } from '../context.ts';
import { snapAngle } from '../fit.ts';
import { layoutFor, yardLayoutFor } from '../layout.ts';
import { normItems } from '../lists.ts';
import { dropModel, turnModel } from '../models/models.ts';
import { answer, forgetLeft, isPlaced, noteWish, refusable } from './answers.ts';
import { type FreeFloor, HELD, pieceOf } from './floor.ts';
import { layGrid } from './grid.ts';
import { hold, letGo } from './hand.ts';
import { reportPlace } from './reports.ts';
import { refresh, restore, select } from './showing.ts';

export function takeItems(floor: FreeFloor, items: readonly unknown[]): void {
  const { context, items: before } = floor;
  answer(floor, normItems(items, context.level, context.area ? 'y_' : 'f_'));
  if (isPlaced(floor, before)) letGo(floor);
  forgetLeft(floor);
  restore(floor);
}

/** What the host has refused goes back: the piece that it names, or the one that it can mean. */
function undo(floor: FreeFloor, { cancel, at }: FurnishCommand): void {
  const refused = refusable(floor, text(cancel), at);
  floor.wishes = floor.wishes.filter((wish) => wish !== refused);
  restore(floor);
}

function setActive(floor: FreeFloor, on: boolean): void {
  floor.active = floor.grid.group.visible = on;
  floor.context.openCeiling(on);
  if (on) {
    refresh(floor);
    return;
  }
  letGo(floor);
  // What was moved stays: the host has been told, and its next list has it.
  set(floor, { selected: null, left: [], drag: null });
  restore(floor);
}

function rotate(floor: FreeFloor, what: unknown, by: unknown): void {
  const piece = pieceOf(floor, what === 'hold' ? HELD : what === true ? floor.selected : text(what));
  if (!piece) return;
  const { id, group } = piece;
  const rot = snapAngle(piece.rot + (numeric(by) || 45), floor.layout.rotStep);
  if (id === HELD) {
    floor.held!.rot = rot;
    group.rotation.y = (rot * Math.PI) / 180;
  } else turnModel(floor.models, id, rot);
  refresh(floor);
  reportPlace(floor, id);
}

function remove(floor: FreeFloor, id: string): void {
  if (!floor.models.all.has(id)) return;
  if (floor.drag?.id === id) floor.drag = null;
  dropModel(floor.models, id);
  noteWish(floor, id, null);
  select(floor, floor.selected === id ? null : floor.selected);
}

export function carryOut(floor: FreeFloor, command: FurnishCommand): void {
  const { context, models } = floor;
  const { room, items, on } = command;
  if (isRecord(room)) {
    const { W, D } = floor.layout;
    floor.layout = context.area ? yardLayoutFor(W, D, room) : layoutFor(context.level, room);
    layGrid(floor.grid, floor.layout);
  }
  if (Array.isArray(items)) takeItems(floor, items);
  if (typeof on === 'boolean' && on !== floor.active) setActive(floor, on);
  if (command.hold !== undefined) hold(floor, command.hold, command.at);
  if (command.select !== undefined) {
    const id = text(command.select);
    select(floor, models.all.has(id) ? id : null);
  }
  if (command.rotate !== undefined) rotate(floor, command.rotate, command.by);
  if (command.remove !== undefined) remove(floor, text(command.remove));
  if (command.cancel === true || text(command.cancel)) undo(floor, command);
  context.poke();
}
