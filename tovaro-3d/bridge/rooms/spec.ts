/** What a room is built from, read from the many forms in which the host names one. */

import { type Also, isRecord, list, numeric, parseColor, record, text, type Unread } from '../../core/outside.ts';
import type {
  FloorPlan,
  FreePiece,
  FurnitureRecord,
  HomeBuilding,
  HomeOwner,
  HomePlot,
  HomeRecord,
  LegionRecord,
  MarketRecord,
  RoomRecord,
  SlotPiece,
  StableRecord,
  YardRecord,
} from '../../records.ts';
import type { RoomSpec } from '../../scenes/interiors/api.ts';
import { roomKindOf } from '../../scenes/interiors/rooms.ts';

/** A legion whose colour cannot be read flies this one. */
const LEGION_GREEN = 0x2a8a3a;

/** More pieces than the largest home and its yard have room for. */
const MOST_PIECES = 400;

/** Reads what a `room` command asks for; the functions are the caller's, who knows which are still to come. */
export function readRoomSpec(command: Unread<RoomRecord>, functions: string[] | undefined): RoomSpec {
  const spec = unpacked(command);
  const id = text(spec.id);
  const level = numeric(spec.level);
  const { room, yard, stable, legion } = spec;
  const workshop = text(spec.workshop);
  return {
    kind: roomKindOf(text(spec.kind)),
    ...(id && { id }),
    ...(level && { level }),
    ...(functions && { functions }),
    ...(Array.isArray(spec.furniture) && { furniture: list(spec.furniture, MOST_PIECES).map(readFurniture) }),
    ...(isRecord<FloorPlan>(room) && { room }),
    ...(isRecord<YardRecord>(yard) && {
      yard: { room: isRecord<FloorPlan>(yard.room) ? yard.room : null, items: list(yard.items, MOST_PIECES) },
    }),
    ...(workshop && { workshop }),
    owner: spec.owner ?? null,
    shop: spec.shop ?? null,
    ...(isRecord<StableRecord>(stable) && { stable }),
    ...(isRecord<LegionRecord>(legion) && {
      legion: { color: parseColor(legion.color, LEGION_GREEN), emblem: legion.emblem },
    }),
  };
}

/** The server's answer about a home's furniture holds the layouts of house and yard, too. */
function unpacked(spec: Unread<RoomRecord>): Unread<RoomRecord> {
  const { furniture } = spec;
  if (!isRecord<FurnitureRecord>(furniture)) return spec;
  return {
    ...spec,
    furniture: furniture.items,
    room: spec.room ?? furniture.room,
    yard: spec.yard ?? furniture.yard,
  };
}

/** A piece placed freely, one on a numbered slot, or only the name of a thing. */
function readFurniture(item: unknown): unknown {
  if (!isRecord<FreePiece | SlotPiece>(item)) return text(item);
  const itemId = text(item.itemId);
  const x = numeric(item.x);
  const z = numeric(item.z);
  if (x !== undefined && z !== undefined) {
    const rot = numeric(item.rot) ?? numeric(item.rotation) ?? 0;
    return { ...item, itemId, x, z, rot, roomSlot: item.roomSlot ?? null };
  }
  const roomSlot = numeric(item.roomSlot);
  return roomSlot === undefined ? itemId : { itemId, roomSlot, rotation: numeric(item.rotation) ?? 0 };
}

/** What `room` takes: a room, the market with its stalls, or a home by its plot. */
export type RoomGiven = (RoomRecord | HomeRecord | MarketRecord) & Also<'mine'>;
type OutsidePlot = HomePlot & Also<'shop'>;
type OutsideHome = HomeBuilding & Also<'extras'>;

/** The home on a plot, as a room to open: the player's own house, or a visit to another's. */
export function homeSpec(home: Unread<RoomGiven>, myKey: string): Unread<RoomRecord> {
  const building = record<OutsideHome>(home.building);
  const plot = record<OutsidePlot>(home.plot);
  const { level, room, yard } = building;
  const own = { id: plot.id, level, room, yard, furniture: furnitureOf(building) };
  if (!isVisit(home, plot, myKey)) return { kind: 'house', ...own };
  return {
    kind: 'visit',
    owner: plot.owner ?? home.owner,
    shop: building.shop ?? plot.shop ?? home.shop ?? null,
    ...own,
  };
}

function isVisit(home: Unread<RoomGiven>, plot: Unread<HomePlot>, myKey: string): boolean {
  if (!isRecord(home.plot)) return false;
  const stranger = (owner: unknown) => {
    const key = text(record<HomeOwner>(owner).key);
    return key !== '' && myKey !== '' && key !== myKey;
  };
  return plot.mine === false || stranger(plot.owner) || (home.mine !== true && stranger(home.owner));
}

/** The pieces as the server keeps them, with the floor plans beside them. Old ones go by their `id` alone. */
function furnitureOf({ furniture, extras }: Unread<OutsideHome>): Unread<FurnitureRecord> {
  const lists = [record<FurnitureRecord>(furniture).items, furniture, record<OutsideHome>(extras).furniture, extras];
  // Without a list the home is as it was built; an empty one is of an emptied home.
  const pieces = lists
    .find(Array.isArray)
    ?.map((item) => (isRecord<FreePiece>(item) && !item.itemId ? item.id && { ...item, itemId: item.id } : item));
  return { ...record<FurnitureRecord>(furniture), items: pieces?.filter(Boolean) };
}
