/** Rooms, the market street and the temple. */

import type { Facing, Id, LegionRecord, Name, OwnerRecord, PetColor } from './basics.ts';
import type { FloorPlan, FreePiece, Pieces } from './furniture.ts';
import type { Lane, ShopRecord } from './town.ts';

export type Workshop = 'smelter' | 'carpentry' | 'weaving' | 'kiln' | 'kitchen' | 'shipyard';

export type RoomKind =
  | ('hall' | 'shop' | 'teahouse' | 'house' | 'visit' | 'apartment' | 'workshop' | 'school' | 'clinic' | 'post_office')
  | ('granary' | 'fish_market' | 'stable' | 'dock' | 'lumber_hut' | 'fisher_hut' | 'mine_cave' | 'farm_office')
  | ('market' | 'board' | 'market_board' | 'gate' | 'watchtower' | 'pagoda' | 'festival_square' | 'depot')
  | ('legion_hall' | 'legion_barracks' | 'legion_workshop' | 'legion_warehouse' | 'legion_training')
  | ('barracks' | 'horse_stable' | 'elephant_shed');

/** What can be done in rooms: the `functions` of buildings, and what a tap in there answers. */
export type RoomFunction =
  | ('claim_plot' | 'buy_plot' | 'land_prices' | 'starter' | 'leaderboard' | 'teleport' | 'exit' | 'overview')
  | ('rent_apartment' | 'rest' | 'storage' | 'worship' | 'visit' | 'trade' | 'shop' | 'shop_buy' | 'shop_sell')
  | ('chat' | 'orders' | 'learn' | 'medicine' | 'heal' | 'inbox' | 'mail' | 'locker' | 'board' | 'ads' | 'festival')
  | ('craft' | 'repair' | 'big_ship' | 'shipping' | 'buy_local' | 'fish_trade' | 'market' | 'bait' | 'cave' | 'lamp')
  | ('farm' | 'weather' | 'stable' | 'mount' | 'feed' | 'mounts' | 'mount_feed' | 'mount_train' | 'mount_breed')
  | ('depot_take' | 'depot_store' | 'caravan_send')
  | ('troops_hire' | 'troops_gear' | 'troops_form' | 'troops_heal' | 'troops_siege' | 'troops_upkeep')
  | ('legion_manage' | 'legion_members' | 'legion_log' | 'legion_troops' | 'legion_siege' | 'legion_storage')
  | ('legion_train' | 'legion_camp');

/** A room to open. */
export interface RoomRecord {
  /** Any other word opens as a home. */
  kind: RoomKind | (string & {});
  /** Of the building: taps name it, and pets that are `inside` it sit in the teahouse. */
  id?: Id;
  /** Of homes 1 to 4, of barracks, horse stables and elephant sheds 1 to 3. */
  level?: number;
  /** Without a list, all that the room has. */
  functions?: RoomFunction[];
  /** More of them, which taps call `soon`. Without `functions` there is nothing else to do. */
  comingSoon?: RoomFunction[];
  /** Which one a "workshop" is; a kitchen without it. */
  workshop?: Workshop;
  /** What flies in the rooms of a legion and in barracks. */
  legion?: LegionRecord | null;
  stable?: StableRecord;
  furniture?: Furniture;
  room?: FloorPlan;
  yard?: YardRecord;
  /** Whose home is visited. */
  owner?: HomeOwner | null;
  /** A visited home with one has a shelf to buy from. */
  shop?: ShopRecord | null;
}

/** How many animals stand in a stable. */
export interface StableRecord {
  adults?: number;
  foals?: number;
}

/** A home to open, by its plot: the player's own, or that of a friend whom he visits. */
export interface HomeRecord {
  plot: HomePlot;
  building: HomeBuilding;
}

export interface HomePlot {
  id: Id;
  owner?: HomeOwner | null;
  /** Without it `myKey` tells whose it is. */
  mine?: boolean;
}

export interface HomeBuilding {
  /** 1 to 4. */
  level: number;
  furniture?: Furniture;
  room?: FloorPlan;
  yard?: YardRecord;
  /** A friend's home with one has a shelf to buy from. */
  shop?: ShopRecord | null;
}

export interface HomeOwner extends OwnerRecord {
  color?: PetColor;
}

/** The pieces, or the server's whole answer about them. */
export type Furniture = Pieces | FurnitureRecord;

export interface FurnitureRecord {
  items?: Pieces;
  room?: FloorPlan;
  yard?: YardRecord;
}

export interface YardRecord {
  items?: FreePiece[];
  room?: FloorPlan;
}

export interface MarketRecord {
  /** The lane that shows. */
  street?: Lane;
  stalls?: MarketStallRecord[];
  /** The id of a stall that the pet is led to; it waits at the entrance without one. */
  focus?: Id | null;
  /** Where the pictures of goods lie: this, the `itemId` and ".webp" make their address. */
  iconBase?: string;
}

/** Without `owner` and `npc` it is to let. */
export interface MarketStallRecord {
  id: Id;
  lane?: Lane;
  owner?: HomeOwner | null;
  /** One of the market's own vendors. */
  npc?: VendorRecord | null;
  /** Its place in the lane; without it stalls stand in the order of their ids. */
  ord?: number;
  /** The side of the lane. */
  facing?: Extract<Facing, 'east' | 'west'>;
  /** On its sign, in place of the owner's name. */
  title?: Name;
  /** A second line on the sign of a free stall, such as its rent. */
  label?: Name;
  items?: MarketItemRecord[];
}

export interface VendorRecord {
  name?: Name;
  /** What it looks like: "npc_food_3". */
  look?: string;
  /** Whether its stall can be rented all the same, as it can without this. */
  rentable?: boolean;
}

export interface MarketItemRecord {
  itemId: string;
  qty?: number;
  /** Until its picture has come, its first letters stand there, in a frame of its `tier`. */
  name?: Name;
  tier?: 'common' | 'good' | 'rare' | 'epic';
  /** Comes back with `stallItem`. */
  listingId?: Id;
}

/** The day's offerings: as counts, or as the actions that the server has counted. */
export interface TempleRecord {
  state?: TempleOfferings;
  actions?: OfferingCount[];
}

export interface OfferingCount {
  id: 'incense' | 'candle' | 'flower' | 'gold_leaf' | (string & {});
  usedToday: number;
}

export interface TempleOfferings {
  incense?: number;
  candles?: number;
  flowers?: number;
  goldLeaf?: number;
}
