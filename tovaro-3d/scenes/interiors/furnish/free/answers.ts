/**
 * What the player has done since the host's last list. Answers take their time: a list that comes meanwhile tells of
 * an earlier change, and may undo nothing of what came after it.
 */

import { sameData } from '../../../../core/outside.ts';
import type { PlacedItem } from '../context.ts';
import { snapAngle } from '../fit.ts';
import { PATIENCE_MS } from '../lists.ts';
import type { Stand } from '../models/models.ts';
import { type FreeFloor, pieceOf } from './floor.ts';

/** Where a piece stands, and its heading. */
type Spot = Pick<PlacedItem, 'x' | 'z' | 'rot'>;

/** Null for a piece that was taken away. */
export interface Change {
  /** All that the host was told of one piece and has not confirmed, the newest last. */
  spots: (Spot | null)[];
  at: number;
}

/** Servers round places. */
const NEAR = 0.05;

const isNear = (a: Pick<Spot, 'x' | 'z'>, b: Pick<Spot, 'x' | 'z'>) => Math.hypot(a.x - b.x, a.z - b.z) < NEAR;
const isAt = (item: PlacedItem, spot: Spot | null) =>
  spot !== null && isNear(item, spot) && Math.abs(item.rot - spot.rot) < 1;

export function noteChange({ changes }: FreeFloor, id: string, spot: Spot | null): void {
  changes.set(id, { spots: [...(changes.get(id)?.spots ?? []), spot], at: performance.now() });
}

/** Takes the host's new list, and forgets the changes that it answers. */
export function answer(floor: FreeFloor, items: readonly PlacedItem[]): void {
  const { items: before, changes } = floor;
  floor.items = items;
  // The same list once more is the host's no.
  if (sameData(before, items)) changes.clear();
  const now = performance.now();
  for (const [id, { spots, at }] of changes) {
    const item = items.find((one) => one.id === id);
    const old = before.find((one) => one.id === id);
    const earlier = item && (sameData(item, old) || spots.slice(0, -1).some((spot) => isAt(item, spot)));
    if (!earlier || now - at > PATIENCE_MS) changes.delete(id);
  }
}

/** How the pieces of the host's list stand, with what the player has changed. */
export function standsOf({ items, changes }: FreeFloor): Stand[] {
  return items.flatMap((item) => {
    const { id, itemId, place } = item;
    const spot = changes.get(id)?.spots.at(-1);
    if (spot === null) return [];
    const { x, z, rot } = spot ?? item;
    return [{ id, itemId, x, z, rot, w: place?.w, d: place?.d }];
  });
}

/** Whether a piece stands where it did not fit: neither the list nor a change that the host may accept has it there. */
export function hasMisfit(floor: FreeFloor): boolean {
  floor.refused = floor.refused.filter((at) => performance.now() - at < PATIENCE_MS);
  if (floor.refused.length > 0) return true;
  return standsOf(floor).some((stand) => {
    const piece = stand.id === floor.drag?.id ? null : pieceOf(floor, stand.id);
    return piece && !(isNear(piece, stand) && piece.rot === snapAngle(stand.rot, floor.layout.rotStep));
  });
}

/** Forgets pieces that the hand has left, once the list has them. */
export function forgetLeft(floor: FreeFloor): void {
  floor.left = floor.left.filter((one) => !floor.items.some((item) => item.itemId === one.itemId && isNear(item, one)));
}

/** Whether the list has the piece in the player's hand, and not only one like it that was placed before. */
export function isPlaced({ held, left, items }: FreeFloor, before: readonly PlacedItem[]): boolean {
  if (!held) return false;
  const { itemId, group } = held;
  return items.some(
    (item) =>
      item.itemId === itemId &&
      !before.some((one) => one.itemId === itemId && (one.id === item.id || isNear(one, item))) &&
      (isNear(item, group.position) || !left.some((one) => one.itemId === itemId && isNear(one, item))),
  );
}
