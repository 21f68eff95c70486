/**
 * What the player has done since the host's last list. Answers take their time: a list that comes meanwhile tells of
 * an earlier change, and may undo nothing of what came after it.
 */

import { isRecord, numeric, sameData } from '../../../../core/outside.ts';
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
  /** When a list came that had nothing new: it may be a no. */
  doubted?: number;
}

/** Servers round places. */
const NEAR = 0.05;
/** A list that says nothing new may be an old one once more: a no only counts when no yes has come by then. */
const DOUBT_MS = 4000;

const isNear = (a: Pick<Spot, 'x' | 'z'>, b: Pick<Spot, 'x' | 'z'>) => Math.hypot(a.x - b.x, a.z - b.z) < NEAR;
const isAt = (item: Spot | undefined, spot: Spot | null) =>
  item && spot ? isNear(item, spot) && Math.abs(item.rot - spot.rot) < 1 : !item && !spot;

export function noteWish(floor: FreeFloor, id: string, spot: Spot | null, fits = true): void {
  floor.wishes = [...floor.wishes, { id, spot, fits, at: performance.now() }];
}

/** Takes the host's new list, and forgets the wishes that it answers. */
export function answer(floor: FreeFloor, items: readonly PlacedItem[]): void {
  const { items: before, wishes } = floor;
  const now = performance.now();
  floor.items = items;
  const open = wishes.filter(({ at }) => now - at < PATIENCE_MS);
  if (sameData(before, items)) for (const wish of open) wish.doubted ??= now;
  floor.wishes = open.filter(({ id }, i) => {
    const [item, old] = [items, before].map((list) => list.find((one) => one.id === id));
    const met = open.findIndex((wish) => wish.id === id && isAt(item, wish.spot));
    // Also one that brings a piece back to where it has been: a no that follows means the next wish.
    if (sameData(item, old)) return i !== met || open.some((wish, k) => k < i && wish.id === id);
    // One wish came true, and the next ones may; else the piece stands where the host wants it.
    return met >= 0 && i > met;
  });
}

/** Forgets what the host has had time enough to grant; true when something goes back. */
export function giveUp(floor: FreeFloor): boolean {
  const latest = performance.now() - DOUBT_MS;
  const isRefused = ({ doubted }: Wish) => doubted !== undefined && doubted < latest;
  if (!floor.wishes.some(isRefused)) return false;
  floor.wishes = floor.wishes.filter((wish) => !isRefused(wish));
  return true;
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

/**
 * What a no means: of one piece or of all, the first that did not fit, else the first wish. Those that wait for too long
 * only count when there are no others: the phone may have slept. A no that tells the place means nothing else.
 */
export function refusable({ wishes }: Pick<FreeFloor, 'wishes'>, id = '', place?: unknown): Wish | undefined {
  const all = wishes.filter((wish) => id === '' || wish.id === id);
  if (isRecord<PlacedItem>(place)) {
    const [x, z, rot] = [numeric(place.x), numeric(place.z), numeric(place.rot) ?? 0];
    return x === undefined || z === undefined ? undefined : all.find(({ spot }) => isAt({ x, z, rot }, spot));
  }
  const now = performance.now();
  const open = all.filter(({ at }) => now - at < PATIENCE_MS);
  return open.find(({ fits }) => !fits) ?? open[0] ?? all[0];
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
