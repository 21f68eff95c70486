/** The host's stall records. */

import { type Also, isRecord, list, numeric, record, sameData, sentId, text, type Unread } from '../../core/outside.ts';
import { set } from '../../core/set.ts';
import type { HomeOwner, MarketItemRecord, MarketStallRecord, VendorRecord } from '../../records.ts';
import { localName } from '../../services/text/text.ts';

/** The lanes in their order: previous and next at the end of a lane follow it. */
export const STREETS = [
  { lane: 'material', name: '材料街', colour: 0x8a5a32 },
  { lane: 'food', name: '食物街', colour: 0xc0442a },
  { lane: 'tool', name: '工具街', colour: 0x3a5a7a },
  { lane: 'furniture', name: '家具街', colour: 0x4f6b3a },
  { lane: 'general', name: '杂货街', colour: 0xc9a24a },
] as const;

export type Lane = (typeof STREETS)[number]['lane'];

export const laneOf = (word: unknown): Lane | undefined => STREETS.find(({ lane }) => lane === word)?.lane;

export interface MarketItem {
  itemId: string;
  qty: number;
  listingId: unknown;
  name: string;
  tier: string;
}

export interface MarketStall {
  id: string;
  /** The id as the host sent it. */
  sent: string | number | null;
  lane: Lane;
  ord: number;
  facing?: 'east' | 'west';
  /** The record named its goods, be it none. */
  hasItems: boolean;
  owner: { key: string; petName: string; color: string } | null;
  npc?: { name: string; rentable: boolean; look: string };
  title: string;
  items: MarketItem[];
  label: string;
}

export const isVacant = ({ owner, npc }: MarketStall): boolean => !owner && !npc;

/** Other markets call some things by other names. */
type OutsideItem = MarketItemRecord & Also<'id' | 'item_id' | 'itemName' | 'grade' | 'gear'>;
export type OutsideStall = Unread<MarketStallRecord & Also<'street' | 'listings'>>;

function readItem(entry: unknown): MarketItem[] {
  if (!isRecord<OutsideItem>(entry)) return [];
  const own = text(entry.itemId);
  const itemId = own || text(entry.item_id) || text(entry.id);
  const qty = Number(entry.qty ?? 1);
  if (!itemId || !(qty > 0)) return [];
  const name = localName(entry.itemName) || localName(entry.name);
  const tier = text(entry.tier) || text(entry.grade) || text(record<OutsideItem>(entry.gear).tier);
  return [{ itemId, qty, listingId: entry.listingId ?? (own ? entry.id : undefined) ?? null, name, tier }];
}

export function normStall(raw: OutsideStall | undefined): MarketStall | null {
  if (!raw) return null;
  const id = text(raw.id);
  if (!id) return null;
  const { owner: keeper } = raw;
  const owner = isRecord<HomeOwner & Also<'name'>>(keeper)
    ? { key: text(keeper.key), petName: localName(keeper.petName) || localName(keeper.name), color: text(keeper.color) }
    : null;
  const goods = [raw.items, raw.listings].find(Array.isArray);
  const npc = !owner && isRecord<VendorRecord>(raw.npc) ? raw.npc : null;
  const { facing } = raw;
  return {
    id,
    sent: sentId(raw.id),
    lane: laneOf(raw.lane) ?? laneOf(raw.street) ?? 'general',
    ord: numeric(raw.ord) || 9999,
    ...((facing === 'east' || facing === 'west') && { facing }),
    hasItems: goods !== undefined,
    owner,
    ...(npc && {
      npc: { name: localName(npc.name), rentable: npc.rentable !== false, look: text(npc.look) },
    }),
    title: localName(raw.title),
    items: owner || npc ? list(goods).flatMap(readItem) : [],
    label: localName(raw.label),
  };
}

/** Takes new records in; true when any brings news. One without goods leaves those that its owner's stall had. */
export function mergeStalls(stalls: Map<string, OutsideStall>, records: unknown): boolean {
  let changed = false;
  for (const raw of list(records).filter(isRecord<MarketStallRecord>)) {
    const stall = normStall(raw);
    if (!stall) continue;
    const old = stalls.get(stall.id);
    const was = normStall(old);
    const lane = laneOf(raw.lane) ?? laneOf((raw as OutsideStall).street) ?? (was ?? stall).lane;
    // It stays where it stood, unless it moves to another lane.
    const { ord, facing } = record<MarketStallRecord>(lane === was?.lane ? old : null);
    const next: Partial<Record<keyof OutsideStall, unknown>> = { lane, ord, facing, ...raw };
    if (old && !stall.hasItems) {
      const [before, now] = [record<HomeOwner>(old.owner), record<HomeOwner>(raw.owner)];
      const same = text(now.key) !== '' && text(before.key) === text(now.key);
      if (same) next.owner = { ...now, color: text(now.color) || before.color };
      if (same || (normStall(old)?.npc && stall.npc)) set(next, { items: old.items, listings: old.listings });
    }
    if (sameData(old, next)) continue;
    stalls.set(stall.id, next);
    changed = true;
  }
  return changed;
}

/** The stalls of a lane in their order: as many as it has room for. */
export function listed(stalls: ReadonlyMap<string, OutsideStall>, lane: Lane): MarketStall[] {
  const own = [...stalls.values()].flatMap((raw) => normStall(raw) ?? []).filter((stall) => stall.lane === lane);
  own.sort((a, b) => a.ord - b.ord || (a.id < b.id ? -1 : 1));
  return own.slice(0, 30);
}

/** The street's own hash of a text. */
export function streetHash(word: string): number {
  let h = 0;
  for (let i = 0; i < word.length; i++) h = (Math.imul(h, 31) + word.charCodeAt(i)) | 0;
  return Math.abs(h);
}
