/** What a room is built from, read from the many forms in which the host names one. */

import { isRecord, list, numeric, type Outside, parseColor, record, text } from '../../core/outside.ts';
import type { RoomSpec } from '../../scenes/interiors/api.ts';
import { roomKindOf } from '../../scenes/interiors/rooms.ts';

/** A legion whose colour cannot be read flies this one. */
const LEGION_GREEN = 0x2a8a3a;

/** More pieces than the largest home and its yard have room for. */
const MOST_PIECES = 400;

/** Reads what a `room` command asks for; the functions are the caller's, who knows which are still to come. */
export function readRoomSpec(command: Outside, functions: string[] | undefined): RoomSpec {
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
    ...(isRecord(room) && { room }),
    ...(isRecord(yard) && {
      yard: { room: isRecord(yard.room) ? yard.room : null, items: list(yard.items, MOST_PIECES) },
    }),
    ...(workshop && { workshop }),
    owner: spec.owner ?? null,
    shop: spec.shop ?? null,
    ...(isRecord(stable) && { stable }),
    ...(isRecord(legion) && { legion: { color: parseColor(legion.color, LEGION_GREEN), emblem: legion.emblem } }),
  };
}

/** The server's answer about a home's furniture holds the layouts of house and yard, too. */
function unpacked(spec: Outside): Outside {
  const { furniture } = spec;
  if (!isRecord(furniture)) return spec;
  return {
    ...spec,
    furniture: furniture.items,
    room: spec.room ?? furniture.room,
    yard: spec.yard ?? furniture.yard,
  };
}

/** A piece placed freely, one on a numbered slot, or only the name of a thing. */
function readFurniture(item: unknown): unknown {
  if (!isRecord(item)) return text(item);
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

/** The home on a plot, as a room to open: the player's own house, or a visit to another's. */
export function homeSpec(home: Outside, myKey: string): Outside {
  const building = record(home.building);
  const plot = record(home.plot);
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

function isVisit(home: Outside, plot: Outside, myKey: string): boolean {
  if (!isRecord(home.plot)) return false;
  const stranger = (owner: unknown) => {
    const key = text(record(owner).key);
    return key !== '' && myKey !== '' && key !== myKey;
  };
  return plot.mine === false || stranger(plot.owner) || (home.mine !== true && stranger(home.owner));
}

/** The pieces as the server keeps them, with the floor plans beside them. Old ones go by their `id` alone. */
function furnitureOf({ furniture, extras }: Outside): Outside {
  const lists = [record(furniture).items, furniture, record(extras).furniture, extras];
  // Without a list the home is as it was built; an empty one is of an emptied home.
  const pieces = lists
    .find(Array.isArray)
    ?.map((item) => (isRecord(item) && !item.itemId ? item.id && { ...item, itemId: item.id } : item));
  return { ...record(furniture), items: pieces?.filter(Boolean) };
}
