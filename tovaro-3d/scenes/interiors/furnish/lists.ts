/** Lists of pieces, as hosts send them. */

import { isRecord, list, numeric, record, sentId, text } from '../../../core/outside.ts';
import type { PieceSize } from '../../../records.ts';
import type { OutsidePiece, PlacedItem } from './context.ts';
import { slotsFor } from './slots/slots.ts';

/** Whoever has not answered a change by then will not. */
export const PATIENCE_MS = 15_000;

/** The placed pieces of a list, in free form or on numbered slots; what cannot stand on a floor is left out. */
export function normItems(items: readonly unknown[], level: unknown, prefix = 'f_'): PlacedItem[] {
  const out: PlacedItem[] = [];
  const slots = slotsFor(level);
  for (const item of items) {
    if (!isRecord<OutsidePiece>(item) || typeof item.itemId !== 'string') continue;
    const place = isRecord<PieceSize>(item.place) ? item.place : null;
    const mount = text(item.mount) || text(place?.mount) || 'floor';
    if (mount === 'wall') continue;
    const [x, z, slot] = [numeric(item.x), numeric(item.z), numeric(item.roomSlot)];
    const sent = sentId(item.id);
    const named = (own: string) => ({ id: text(sent, own), sent: sent ?? own });
    const common = {
      itemId: item.itemId,
      mount,
      place: place && { mount, w: numeric(place.w) ?? 0, d: numeric(place.d) ?? 0 },
      ...(item.special === true && { special: true }),
    };
    if (x !== undefined && z !== undefined) {
      const rot = numeric(item.rot ?? item.rotation) ?? 0;
      out.push({ ...common, ...named(`${prefix}${out.length}`), x, z, rot, roomSlot: slot ?? null });
      continue;
    }
    const spot = slot !== undefined && item.roomSlot !== null ? slots[slot] : undefined;
    if (!spot) continue;
    const rot = numeric(item.rotation ?? item.rot) ?? spot[2] ?? 0;
    out.push({ ...common, ...named(`${prefix}s${slot}`), x: spot[0], z: spot[1], rot, roomSlot: slot! });
  }
  return out;
}

/** Whether a home's furniture stands freely, and not on numbered slots. */
export function isFreeData(items: unknown, room: unknown): boolean {
  if (room) return true;
  return list(items).some((item) => {
    const { x, z } = record<OutsidePiece>(item);
    return numeric(x) !== undefined && numeric(z) !== undefined;
  });
}

/** The item of a piece, or of a name that stands for one. */
export const itemIdOf = (piece: unknown): string => text(isRecord<OutsidePiece>(piece) ? piece.itemId : piece);
