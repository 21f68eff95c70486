/** The city: its summary, and what stands on the tiles of its chunks. */

import type { Point } from '../core/motion.ts';
import type { Facing, Id, LegionRecord, Name, OwnerRecord, PetColor, PvpRecord, TileBounds, Time } from './basics.ts';
import type { CampRecord, CaravanRecord, JobRecord, RouteRecord } from './country.ts';
import type { RoomFunction, RoomKind, Workshop } from './indoors.ts';
import type { BoatRecord, ShipKind } from './sea.ts';

/** Fields that many hosts send along. The view does not need them. */
type Unused<Names extends string> = { [Name in Names]?: unknown };

/** A city as `init` takes it. What a repeated summary leaves out stays as it was. */
export interface CitySummary {
  serverNow?: Time;
  city: CityRecord;
  officials?: OfficialRecord[];
  districts?: DistrictRecord[];
  regions?: RegionRecord[];
  /** Of the city's wall. */
  gates?: GateRecord[];
  teleports?: TeleportRecord[];
  shipyard?: ShipyardRecord;
  /** Without it the view never asks for the places of a camp. */
  camp?: CampRecord;
  /** These may come along, or with methods of their own. */
  routes?: RouteRecord[];
  caravans?: CaravanRecord[];
  jobs?: JobRecord[];
  boats?: BoatRecord[];
  /** Of a city that does not come in chunks. */
  plots?: PlotRecord[];
  fields?: FieldRecord[];
  stalls?: StallRecord[];
  nodes?: NodeRecord[];
}

export interface CityRecord extends Unused<'name'> {
  /** Its code, as it comes back in messages. */
  iso3: string;
  /** Tiles. */
  width: number;
  height: number;
  /** The side of a chunk, 32 without it. */
  chunkSize?: number;
  /** What your characters mean in the rows of tiles. One that is missing stands for itself. */
  legend?: Record<string, Ground>;
  /** The colours of the city's wall, of plain buildings and of the map; Thai without it. */
  theme?: 'thai' | 'medieval';
  /**
   * The whole map at once, for a small city without chunks: `rows` are written as in a chunk, those of a mere list with
   * one character for each tile.
   */
  tiles?: string[] | { rows: string[]; legend?: Record<string, Ground> };
}

export type Ground =
  | ('road' | 'path' | 'bridge' | 'grass' | 'forest' | 'farm' | 'mine' | 'mountain' | 'rock' | 'mainland')
  | ('plot' | 'official' | 'wall' | 'gate')
  | ('water' | 'sea' | 'deep' | 'shallow' | 'reef' | 'wreck' | 'coast' | 'beach' | 'pier' | 'seapier');

export interface OfficialRecord extends Point {
  id: Id;
  /** Any other word is a plain white block. */
  kind: OfficialKind | (string & {});
  /** Tiles. */
  w: number;
  h: number;
  facing?: Facing;
  /** Stands over it in the view from above. */
  name?: Name;
  /** What can be done inside; without a list, all that its room has. */
  functions?: RoomFunction[];
  /** More of them, which taps call `soon`. Without `functions` there is nothing else to do. */
  comingSoon?: RoomFunction[];
  /** Which one a "workshop" is. The own pet can enter no other. */
  workshop?: Workshop;
  /** The tile before its door: a lamp stands there at night, and mines, farm offices and the like have a yard. */
  door?: Point;
  /** Another room than that of its `kind`. */
  interior?: RoomKind;
  /** Of a "market": what is paved. Without it the whole ground is. */
  layout?: MarketLayout;
  /** False keeps its door shut when the own pet comes near. */
  enterable?: boolean;
  /** As it looks from above. */
  floors?: number;
  /** At which height a hint hangs over it. */
  height?: number;
}

export interface MarketLayout {
  gate?: TileBounds;
  square?: TileBounds;
  streets?: { rect: TileBounds }[];
}

export type OfficialKind =
  | ('hall' | 'temple' | 'pagoda' | 'shop' | 'teahouse' | 'post_office' | 'school' | 'clinic' | 'workshop')
  | ('fish_market' | 'apartment' | 'lighthouse' | 'market' | 'board' | 'market_board' | 'festival_square' | 'granary')
  | ('stable' | 'watchtower' | 'mine_cave' | 'lumber_hut' | 'fisher_hut' | 'farm_office' | 'depot' | 'parade_ground')
  | ('gate' | 'dock' | 'warehouse');

export interface DistrictRecord {
  /** The legions camp in the one that is called "legion". */
  id: Id;
  /** Comes back with the message `district`. */
  name?: Name;
  /** How it is paved, and what one hears. Squares, temples and markets have flags, flower beds and snack carts. */
  kind?: DistrictKind;
  bounds: TileBounds[];
  /** Where legions camp. */
  slots?: LegionSlotRecord[];
}

export type DistrictKind =
  | ('square' | 'temple' | 'crafts' | 'market' | 'depot' | 'residential' | 'manor' | 'farm')
  /** These are only heard. */
  | ('docks' | 'coast' | 'legion' | 'parade' | 'forest' | 'mine');

export interface LegionSlotRecord extends Point {
  /** "L01": the base with `slot: 1` stands there. */
  id: string;
  /** Tiles, 20 without them. */
  w?: number;
  h?: number;
  /** How large its camp is, from 12 tiles on. */
  size?: number;
  /** Who camps there, where no base is told. */
  legion?: LegionRecord;
}

/** A part of the country, in which fields, quarries or piers stand. */
export interface RegionRecord extends TileBounds {
  /** Crystals grow in a mine called "crystal_valley". */
  id: Id;
  /** A "forest" is only heard. */
  kind: 'farm' | 'mine' | 'coast' | 'forest';
}

export interface GateRecord extends Point {
  id: Id;
  w: number;
  h: number;
  /** The side of the city that it opens to. Without it the street behind runs as `w` and `h` tell. */
  side?: Facing;
}

export interface TeleportRecord extends Point {
  id: Id;
  /** The main one is golden, the others are blue. */
  kind: 'main' | 'minor';
}

export interface ShipyardRecord {
  id?: Id;
  slipways?: SlipwayRecord[];
  /** Where the ships of `navy` lie. */
  berths?: BerthRecord[];
}

export interface BerthRecord extends Point {
  id: Id;
  /** Degrees: a bow that looks east has 0, one that looks south 90. Without it a slipway leads to the nearest water. */
  heading?: number;
}

export interface SlipwayRecord extends BerthRecord {
  /** What is being built there. */
  ship?: {
    kind: ShipKind;
    state?: 'building' | 'done' | (string & {});
    /** How much of it stands, from 0 to 1. */
    progress?: number;
  } | null;
}

/** The answer to `needChunks`. */
export interface ChunksRecord {
  serverNow?: Time;
  /** The city that they belong to. */
  iso3?: string;
  /** The sea chart that they belong to: "THA~sea". */
  scene?: string;
  chunks: ChunkRecord[];
  /** Jobs on any tiles. */
  jobs?: JobRecord[];
}

export interface ChunkRecord {
  /** Its column and row among the chunks. */
  cx: number;
  cy: number;
  /** Its first tile. */
  x0?: number;
  y0?: number;
  w?: number;
  h?: number;
  /** Another text means other tiles. */
  tilesHash?: string;
  /** One text for each row, with a number before a character that repeats: "12R20g". Without them the ground stays. */
  rows?: string[];
  plots?: PlotRecord[];
  fields?: FieldRecord[];
  stalls?: StallRecord[];
  nodes?: NodeRecord[];
  /** The jobs on its tiles: they replace those that show there. */
  jobs?: JobRecord[];
}

export interface PlotRecord extends Point {
  id: Id;
  w: number;
  h: number;
  facing?: Facing;
  /** Whether it is the player's own. */
  mine?: boolean;
  owner?: PlotOwner | null;
  /** An own "commercial" plot without a house is edged as a shop. */
  zone?: 'commercial' | (string & {});
  /** Counts until the owner's pet tells of its own. */
  pvp?: PvpRecord;
  /** The tile before its door, as seen from above. */
  door?: Point;
  /** Without a level there is a fence around an empty plot. */
  building?: BuildingRecord | null;
}

export interface PlotOwner extends OwnerRecord {
  /** Flies over the barracks on the plot. */
  legion?: LegionRecord | null;
}

export interface BuildingRecord {
  /** 1 to 4. */
  level: number;
  /** "building" shows the scaffold, with the time left. */
  state?: 'ready' | 'building';
  toLevel?: number;
  startedAt?: Time;
  endsAt?: Time;
  /** Comes back with `houseDone`, in place of the owner's. */
  name?: Name;
  /** Its colours. Without one each plot has its own. */
  style?: 'red' | 'green' | 'thatch' | 'orange' | 'blue' | 'wood' | 'teal' | 'brown' | (string & {});
  /** A sign that tells from the street that there is a shop. */
  shop?: ShopRecord | null;
  /** A teleport ring in the yard. */
  portal?: number | boolean;
  /** Whether there is a vegetable bed: how many they name does not matter. */
  yardFields?: unknown[];
  yardOrchards?: unknown[];
  /** Barracks, stables and sheds on the plot, each with a place of its own. */
  annexes?: AnnexRecord[];
}

export interface ShopRecord {
  name?: Name;
  /** True puts up a sign without a name, too. With a name it changes nothing: closed shops keep theirs. */
  open?: boolean;
}

export interface AnnexRecord extends Point {
  id: 'barracks' | 'horse_stable' | 'elephant_shed';
  w: number;
  h: number;
  level: number;
  facing?: Facing;
  /** A scaffold stands there. */
  building?: boolean;
  toLevel?: number;
}

export interface FieldRecord extends Point {
  id: Id;
  w: number;
  h: number;
  /** Any other is a dry field. */
  ground?: 'paddy' | 'orchard' | 'garden' | 'flowerbed' | 'pond' | (string & {});
  /** Without one the soil is overgrown. */
  lease?: LeaseRecord | null;
  /** Of a field behind a house, whose `id` is "y-", that of the plot, "-" and more: fruit trees grow there, in a row. */
  yardKind?: 'orchard' | (string & {});
  yardSlot?: number;
}

export interface LeaseRecord extends Unused<'until'> {
  /** `mine` puts up the scarecrow with a red flag. */
  owner: OwnerRecord & { mine?: boolean };
  /** What grows there: "rice_seed", "mango_seed". Without it the soil is bare. */
  seedId?: string | null;
  /** Without it `growth` decides. "fruiting" is a ripe tree. */
  stage?: 'sprout' | 'growing' | 'ripe' | 'fruiting';
  /** From 0 to 1, or the minutes that it has grown, where `growMinutes` tells the whole. */
  growth?: number;
  growMinutes?: number;
  /** Then it ripens by itself, before the player's eyes. */
  ripeAt?: Time;
  thirsty?: boolean;
  /** Counts until the owner's pet tells of its own. */
  pvp?: PvpRecord;
}

export interface StallRecord extends Point {
  id: Id;
  facing?: Facing;
  owner?: OwnerRecord | null;
  /** One of the town's own vendors keeps it. Without this and an `owner` it is to let. */
  npc?: boolean;
  /** What lies on the counter. */
  lane?: Lane;
  /** Without it `owner` and `npc` decide. */
  status?: 'free' | 'rented' | 'npc';
}

export type Lane = 'material' | 'food' | 'tool' | 'furniture' | 'general';

/** What can be gathered. Its `kind` contains "tree", "bush", "vein", "quarry", "ranch" … */
export interface NodeRecord extends Point {
  id: Id;
  kind: string;
  /** How large a ranch is, 1 to 3. */
  tier?: number;
  /** Who holds it: a flag and a name. */
  owner?: HolderRecord | null;
  /** Its flag, in place of the owner's own colour. */
  legion?: LegionRecord | null;
  /** A crate says that nothing more fits into the store. */
  stashFull?: boolean;
}

export interface WeatherRecord {
  kind: 'clear' | 'cloudy' | 'rain' | 'storm';
}

export interface TreasureRecord {
  /** The own pet is near one. */
  near: boolean;
}

export interface HolderRecord extends OwnerRecord {
  color?: PetColor;
}

/** A sign over a building. */
export interface HintRecord {
  id: Id;
  /** "!" is golden, "..." a thinking bubble; or any sign or emoji. */
  icon?: string;
}
