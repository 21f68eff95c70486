/**
 * What the player has done since the host's last list. Answers take their time: a list that comes meanwhile tells of
 * an earlier change, and may undo nothing of what came after it.
 */

import { sameData } from '../../../../core/outside.ts';
import { set } from '../../../../core/set.ts';
import type { PlacedItem } from '../context.ts';
import { PATIENCE_MS } from '../lists.ts';
import type { Stand } from '../models/models.ts';
import type { FreeFloor } from './floor.ts';

/** Where a piece stands, and its heading. */
type Spot = Pick<PlacedItem, 'x' | 'z' | 'rot'>;

/** What the host was told of a piece, and has not answered. */
export interface Wish {
  id: string;
  /** Null for a piece that was taken away. */
  spot: Spot | null;
  /** What does not fit is no wish: the host only has to say no. */
  fits: boolean;
  at: number;
}

/** Servers round places. */
const NEAR = 0.05;
/** A list that says nothing new may be an old one once more: a no only counts when no yes has come by then. */
const DOUBT_MS = 4000;

const isNear = (a: Pick<Spot, 'x' | 'z'>, b: Pick<Spot, 'x' | 'z'>) => Math.hypot(a.x - b.x, a.z - b.z) < NEAR;
const isAt = (item: PlacedItem | undefined, spot: Spot | null) =>
  item && spot ? isNear(item, spot) && Math.abs(item.rot - spot.rot) < 1 : !item && !spot;

export function noteWish(floor: FreeFloor, id: string, spot: Spot | null, fits = true): void {
  floor.wishes = [...floor.wishes, { id, spot, fits, at: performance.now() }];
}

/** Takes the host's new list, and forgets the wishes that it answers. */
export function answer(floor: FreeFloor, items: readonly PlacedItem[]): void {
  const { items: before, wishes } = floor;
  const now = performance.now();
  floor.items = items;
  if (sameData(before, items)) floor.doubted ??= now;
  const open = wishes.filter(({ at }) => now - at < PATIENCE_MS);
  floor.wishes = open.filter(({ id }, i) => {
    const [item, old] = [items, before].map((list) => list.find((one) => one.id === id));
    if (sameData(item, old)) return true;
    // One wish came true, and the next ones may; else the piece stands where the host wants it.
    const met = open.findIndex((wish) => wish.id === id && isAt(item, wish.spot));
    return met >= 0 && i > met;
  });
}

/** Forgets what the host has had time enough to grant; true when something goes back. */
export function giveUp(floor: FreeFloor): boolean {
  const { doubted, wishes } = floor;
  if (doubted === null || performance.now() - doubted < DOUBT_MS) return false;
  set(floor, { doubted: null, wishes: wishes.filter(({ at }) => at > doubted) });
  return floor.wishes.length < wishes.length;
}

/** How the pieces of the host's list stand, with what the player has changed. */
export function standsOf({ items, wishes }: FreeFloor): Stand[] {
  return items.flatMap((item) => {
    const { id, itemId, place } = item;
    const spot = wishes.filter((wish) => wish.id === id && wish.fits).at(-1)?.spot;
    if (spot === null) return [];
    const { x, z, rot } = spot ?? item;
    return [{ id, itemId, x, z, rot, w: place?.w, d: place?.d }];
  });
}

/** What a no means: of one piece or of all, the first that did not fit, else the first wish. */
export function refusable({ wishes }: Pick<FreeFloor, 'wishes'>, id = ''): Wish | undefined {
  const now = performance.now();
  const open = wishes.filter((wish) => now - wish.at < PATIENCE_MS && (id === '' || wish.id === id));
  return open.find(({ fits }) => !fits) ?? open[0];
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
