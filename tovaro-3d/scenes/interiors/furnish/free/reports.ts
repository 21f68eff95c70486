/** What the host hears of the pieces on a floor. */

import { noteWish } from './answers.ts';
import { type FreeFloor, HELD, judge, pieceOf } from './floor.ts';

function post({ context }: FreeFloor, type: string, message: Record<string, unknown>): void {
  context.post({ type, ...(context.area && { area: context.area }), ...message });
}

const sentOf = ({ items }: FreeFloor, id: string) => items.find((item) => item.id === id)?.sent ?? id;

/** Tells where a piece has come to stand, and whether it may. */
export function reportPlace(floor: FreeFloor, id: string): void {
  const piece = pieceOf(floor, id)!;
  const { itemId, rot } = piece;
  // Adding 0 makes a plain zero of a negative one.
  const [x, z] = [piece.x, piece.z].map((value) => Math.round(value * 1000) / 1000 + 0) as [number, number];
  const verdict = judge(floor, { ...piece, x, z });
  if (verdict.with) verdict.with = verdict.with.map((other) => sentOf(floor, String(other)));
  const where = { x, z, rot, ...verdict };
  if (id === HELD) post(floor, 'furnishPlace', { itemId, ...where });
  else {
    noteWish(floor, id, { x, z, rot }, where.ok);
    post(floor, 'furnishMove', { id: sentOf(floor, id), itemId, ...where });
  }
}

export function reportTap(floor: FreeFloor, id: string | null, mode: 'place' | 'view'): void {
  const item = floor.items.find((one) => one.id === id);
  if (!item) {
    post(floor, 'furnishTap', { id: null, itemId: null, mode });
    return;
  }
  const { sent, itemId, roomSlot, x, z, rot, special } = item;
  post(floor, 'furnishTap', { ...(special === true && { special }), id: sent, itemId, roomSlot, mode, x, z, rot });
}
