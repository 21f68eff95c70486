/** The camp district as the host tells it, read once. */

import { facingYaw } from '../../../art/kit/facing.ts';
import { clamp, type Point } from '../../../core/motion.ts';
import { finite, isRecord, list, parseColor, record, sentId, text, type Unread } from '../../../core/outside.ts';
import type { TileBounds } from '../../../model/types.ts';
import type {
  CampRecord,
  CampSlotRecord,
  CampSlotsRecord,
  LegionRecord,
  OfficeRecord,
  OwnerRecord,
} from '../../../records.ts';
import { localName, T } from '../../../services/text/text.ts';

/** A place of the district: an empty one, barracks, or the office. */
export interface Hut {
  /** What a tap on it means. */
  target: { kind: 'camp_slot' | 'official'; id: string | number };
  /** Its middle. */
  x: number;
  z: number;
  yaw: number;
  /** How large a model for 4 × 4 tiles is drawn. */
  scale: number;
  /** 1 to 5, 0 while nobody lives there. */
  level: number;
  building: boolean;
  flag: number;
  mine: boolean;
  label: string;
}

const EAST = Math.PI / 2;
const GREY = 0x9a9a9a;
/** More than any city has room for. */
const MOST = 2000;

const size = (value: unknown) => clamp(finite(value, 4), 1, 20);

function readSlot(slot: Unread<CampSlotRecord>): Hut[] {
  const { x, y } = slot;
  if (!Number.isFinite(x) || !Number.isFinite(y)) return [];
  const [w, h] = [size(slot.w), size(slot.h)];
  const legion = record<LegionRecord>(slot.legion);
  const name = localName(legion.name);
  const owner = localName(record<OwnerRecord>(slot.owner).petName);
  const mine = slot.mine === true;
  return [
    {
      target: { kind: 'camp_slot', id: sentId(slot.id) ?? '' },
      x: Number(x) + w / 2,
      z: Number(y) + h / 2,
      yaw: facingYaw(slot.facing, EAST),
      scale: (Math.min(w, h) / 4) * 0.92,
      level: Math.round(clamp(finite(slot.level, 0), 0, 5)),
      building: Boolean(slot.building),
      flag: parseColor(legion.color, GREY),
      mine,
      // A place that nobody has taken yet is no one's, whichever legion it belongs to.
      label: owner || mine ? [owner, name].filter(Boolean).join(' · ') : '',
    },
  ];
}

/** The slots of an answer, which may be a bare list. */
export const readSlots = (data: unknown): Hut[] =>
  (Array.isArray(data) ? data : list(record<CampSlotsRecord>(data).slots))
    .slice(0, MOST)
    .filter(isRecord<CampSlotRecord>)
    .flatMap(readSlot);

export interface Section {
  bounds: TileBounds;
  office: Hut | null;
}

/** The office looks at its door. */
function readOffice(office: Unread<OfficeRecord>): Hut | null {
  if (!Number.isFinite(office.x) || !Number.isFinite(office.y)) return null;
  const [w, h] = [size(office.w), size(office.h)];
  const [x, z] = [Number(office.x) + w / 2, Number(office.y) + h / 2];
  const door = record<Point>(office.door);
  const [dx, dz] = [finite(door.x, x + 1) - x, finite(door.y, z) - z];
  return {
    target: { kind: 'official', id: text(office.id) },
    x,
    z,
    yaw: Math.abs(dx) > Math.abs(dz) ? Math.sign(dx) * EAST : dz > 0 ? 0 : Math.PI,
    scale: Math.min(w, h) / 4,
    level: 5,
    building: false,
    flag: 0xc8402e,
    mine: false,
    label: T('兵营管理处'),
  };
}

/** Null for a city without a camp. */
export function readSection(data: unknown): Section | null {
  const { bounds, office } = record<CampRecord>(data);
  const { x0, y0, x1, y1 } = record<TileBounds>(bounds);
  const corners = [x0, y0, x1, y1].map((value) => finite(value, Number.NaN));
  if (corners.some(Number.isNaN)) return null;
  const [left, top, right, bottom] = corners as [number, number, number, number];
  return {
    bounds: { x0: left, y0: top, x1: right, y1: bottom },
    office: isRecord<OfficeRecord>(office) ? readOffice(office) : null,
  };
}
