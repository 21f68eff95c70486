/** The four homes: a wooden hut, a stone house, one with two storeys, and a manor. */

import { HALL } from '../../../art/kit/place.ts';
import { isRecord, numeric } from '../../../core/outside.ts';
import type { SlotPiece } from '../../../records.ts';
import type { RoomSpec } from '../api.ts';
import { ROOM_DEF } from '../furnish/layout.ts';
import { itemIdOf } from '../furnish/lists.ts';
import { houseLevel, slotsFor } from '../furnish/slots/slots.ts';
import type { ShellSpec } from '../kit/kit.ts';
import { isYardItem } from '../rooms.ts';

const FINISH: readonly Omit<ShellSpec, 'W' | 'D' | 'H'>[] = [
  {
    floor: HALL.bamboo,
    wall: HALL.teakLight,
    wainscot: HALL.teak,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
    col: HALL.red,
  },
  {
    floor: HALL.stone,
    wall: HALL.stoneDark,
    wainscot: 0x6a655c,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
    col: HALL.red,
  },
  {
    floor: HALL.teak,
    wall: HALL.white,
    wainscot: HALL.teak,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
    col: HALL.red,
  },
  { floor: 0x8a5a36, wall: 0xefe6d2, wainscot: 0x6a4428, ceiling: 0xf4efe4, trim: HALL.gold, col: 0xf2ece0 },
];

export function shellOf(level: number): ShellSpec {
  const [W, D, H] = ROOM_DEF[level - 1]!;
  return { W, D, H, ...FINISH[level - 1]! };
}

/** The house's level. Where the host names none it follows from the slots in use, and the host is told. */
export function levelOf({ level, furniture = [] }: RoomSpec, err: (code: string) => void): number {
  if (level !== undefined) return houseLevel(level);
  const slots = furniture
    .filter(isRecord<SlotPiece>)
    .map(({ roomSlot }) => (roomSlot === null ? 0 : numeric(roomSlot)))
    .filter((slot): slot is number => slot !== undefined);
  const last = Math.max(-1, ...slots);
  if (last >= 0) err('FURNISH_NO_LEVEL');
  return [1, 2, 3].find((one) => slotsFor(one).length > last) ?? 4;
}

/** The ids that the house's own furniture follows: where pieces stand `free`, those that are only named. */
export const ownedIds = (furniture: readonly unknown[], free: boolean): string[] =>
  furniture.filter((piece) => !(free && isRecord(piece)) && !isYardItem(piece)).map(itemIdOf);
