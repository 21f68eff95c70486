/** What can be asked about rooms before one is built. Nothing here draws. */

import { isRecord, lookup, text, type Unread } from '../../core/outside.ts';
import type { PetTask } from '../../model/types.ts';
import { isWorkshop } from '../../model/workshops.ts';
import type { FreePiece, RoomFunction } from '../../records.ts';
import { isOver } from '../../services/clock.ts';

/** Every kind of room: `builders.ts` has a row for each. */
export const ROOM_KINDS = [
  'hall',
  'shop',
  'teahouse',
  'house',
  'workshop',
  'school',
  'clinic',
  'post_office',
  'granary',
  'fish_market',
  'stable',
  'dock',
  'lumber_hut',
  'fisher_hut',
  'mine_cave',
  'farm_office',
  'apartment',
  'visit',
  'market',
  'board',
  'market_board',
  'gate',
  'watchtower',
  'pagoda',
  'festival_square',
  'depot',
  'legion_hall',
  'legion_barracks',
  'legion_workshop',
  'legion_warehouse',
  'legion_training',
  'barracks',
  'horse_stable',
  'elephant_shed',
] as const;
export type RoomKind = (typeof ROOM_KINDS)[number];

const MOUNTS = ['mounts', 'mount_feed', 'mount_train', 'mount_breed'] as const;

/** What can be done in each room. A building offers all of it, or those that the server lists. */
export const ROOM_FUNCTIONS = {
  hall: ['claim_plot', 'buy_plot', 'rent_apartment', 'starter', 'land_prices', 'leaderboard', 'teleport'],
  shop: ['shop_buy', 'shop_sell'],
  teahouse: ['chat', 'rest', 'orders'],
  house: ['rest', 'storage', 'craft', 'worship'],
  // The last two in the shipyard.
  workshop: ['craft', 'repair', 'big_ship', 'shipping'],
  school: ['learn'],
  clinic: ['medicine', 'heal'],
  post_office: ['inbox', 'mail', 'locker'],
  granary: ['locker'],
  fish_market: ['fish_trade', 'market', 'shipping'],
  stable: ['stable', 'mount', 'feed'],
  dock: ['shipping'],
  lumber_hut: ['rest', 'repair', 'buy_local'],
  fisher_hut: ['repair', 'bait', 'buy_local', 'rest'],
  mine_cave: ['cave', 'lamp', 'repair', 'buy_local'],
  farm_office: ['farm', 'weather', 'buy_local'],
  apartment: ['rent_apartment', 'rest', 'storage'],
  visit: ['trade', 'visit', 'shop'],
  // Its stalls have answers of their own.
  market: [],
  board: ['board', 'ads'],
  market_board: ['market'],
  gate: ['exit', 'teleport'],
  watchtower: ['overview'],
  pagoda: ['worship'],
  festival_square: ['festival', 'leaderboard'],
  depot: ['depot_take', 'depot_store', 'caravan_send'],
  legion_hall: ['legion_manage', 'legion_members', 'legion_log'],
  legion_barracks: ['legion_troops'],
  legion_workshop: ['legion_siege'],
  legion_warehouse: ['legion_storage'],
  legion_training: ['legion_train', 'legion_camp'],
  barracks: ['troops_hire', 'troops_gear', 'troops_form', 'troops_heal', 'troops_siege', 'troops_upkeep'],
  horse_stable: MOUNTS,
  elephant_shed: MOUNTS,
} as const satisfies Readonly<Record<RoomKind, readonly RoomFunction[]>>;

/** Server kinds that name another kind's room. */
const ROOM_ALIAS: Readonly<Record<string, string>> = {
  parade_ground: 'legion_training',
  legion_parade: 'legion_training',
};

export function roomKindOf(kind: string): string {
  return lookup(ROOM_ALIAS, kind, kind);
}

/** Which workshop a building is. */
export function workshopOf(building: { workshop?: unknown; id?: unknown }): string {
  return text(building.workshop ?? building.id);
}

/** Whether a building has an interior to walk into. Expects a kind that went through `roomKindOf`. */
export function hasRoom(kind: string, workshop: unknown, id: unknown): boolean {
  return ROOM_KINDS.some((room) => room === kind) && (kind !== 'workshop' || isWorkshop(workshopOf({ workshop, id })));
}

/** Whether a pet at this task lies down; `now` is the server's time. */
export function isResting(task: PetTask | null | undefined, now: number): boolean {
  const activity = task?.activity || task?.kind;
  return (activity === 'rest' || activity === 'sleep') && !isOver(task?.endsAt, now);
}

/** Furniture that belongs in the yard, not in the house. */
export function isYardItem(item: unknown): item is Unread<FreePiece> & object {
  if (!isRecord<FreePiece>(item)) return false;
  const id = text(item.itemId);
  return item.area === 'yard' || id.startsWith('furniture_yard_') || id === 'yard_field' || id === 'yard_orchard';
}
