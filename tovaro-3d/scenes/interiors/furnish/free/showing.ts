/** What the floor shows: the host's list, what the player has changed since, and how the chosen piece fits. */

import { setModels } from '../models/models.ts';
import { freeModels } from '../models/moving.ts';
import { standsOf } from './answers.ts';
import { type FreeFloor, HELD, judge, pieceOf } from './floor.ts';
import { markPiece } from './grid.ts';

/** Shows the footprint under the piece that matters now, and lets it move apart from the others. */
export function refresh(floor: FreeFloor): void {
  const { active, drag, held, selected } = floor;
  freeModels(floor.models, active ? [selected, drag?.id] : []);
  const piece = active ? pieceOf(floor, drag?.id ?? (held ? HELD : selected)) : null;
  markPiece(floor.grid, piece, piece !== null && judge(floor, piece).ok);
  floor.context.poke();
}

export function select(floor: FreeFloor, id: string | null): void {
  floor.selected = id;
  refresh(floor);
}

/** Draws the list anew. */
export function restore(floor: FreeFloor): void {
  const { models, drag } = floor;
  const finger = pieceOf(floor, drag?.id)?.group.position.clone();
  setModels(models, standsOf(floor));
  if (floor.selected && !models.all.has(floor.selected)) floor.selected = null;
  // A list may confirm the last change while a finger already moves the next piece.
  const dragged = pieceOf(floor, drag?.id)?.group;
  if (drag && dragged && finger) {
    if (drag.id !== HELD) drag.from.copy(dragged.position);
    dragged.position.copy(finger);
  } else floor.drag = null;
  refresh(floor);
}
