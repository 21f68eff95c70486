/** Wild points as the host lists them. */

import type { PointKind } from '../../../art/env/points/yard.ts';
import { clamp } from '../../../core/motion.ts';
import {
  type Also,
  isRecord,
  list,
  lookup,
  numeric,
  type Outside,
  parseColor,
  parsePoint,
  parseTime,
  record,
  text,
  type Unread,
} from '../../../core/outside.ts';
import type { MineOwnerRecord, MineRecord, MinesRecord } from '../../../records.ts';
import { localName } from '../../../services/text/text.ts';
import { type Holder, readHolder } from '../marks/holder.ts';
import { itemIcon } from '../marks/yields.ts';

export interface WildPoint {
  id: string;
  x: number;
  y: number;
  kind: PointKind;
  /** As the plate tells it. */
  level: number;
  /** From 1 to 4, and the levels within each from 0 to 4. */
  band: number;
  step: number;
  name: string;
  holder: Holder | null;
  guards: 'rebel' | 'garrison' | 'militia' | null;
  /** What the guards wear. */
  team: number;
  battle: boolean;
  /** Rebels gather to take it back, and come at this time; NaN when the host tells none. */
  rallying: boolean;
  comeAt: number;
  full: boolean;
  mine: boolean;
  /** Tells one harvest from the next, and what the last one brought. */
  stamp: string;
  harvest: string;
}

export const REBEL = 0x8a2a1a;

const KINDS: Readonly<Record<string, PointKind>> = {
  mine: 'mine',
  cave: 'cave',
  crystal: 'crystal',
  lumber: 'lumber',
  farm: 'farm',
  orchard: 'orchard',
  fishing: 'fishing',
};
const GUARDS = { rebel: 'rebel', garrison: 'garrison', militia: 'militia' } as const;

type MineOwner = MineOwnerRecord & Also<'legionColor'>;
type Garrison = NonNullable<MineRecord['garrison']>;

function teamOf(owner: Unread<MineOwner>, guards: unknown): number {
  if (guards === 'rebel' || owner.kind === 'rebel') return REBEL;
  const color = owner.kind === 'legion' ? owner.color : (owner.legionColor ?? owner.color);
  return parseColor(color, 0x2a6a9a);
}

function harvestOf(items: Outside): string {
  return Object.entries(items)
    .filter(([, count]) => (numeric(count) ?? 0) > 0)
    .slice(0, 3)
    .map(([item, count]) => `+${itemIcon(item)}${numeric(count)}`)
    .join(' ');
}

function readPoint(raw: unknown): WildPoint[] {
  if (!isRecord<MineRecord>(raw)) return [];
  const [id, at] = [text(raw.id), parsePoint(raw)];
  if (id === '' || !at) return [];
  const level = Math.max(1, Math.round(numeric(raw.level) ?? 1));
  const rank = Math.min(20, level) - 1;
  const band = Math.round(numeric(raw.band) ?? 0);
  const guards = record<Garrison>(raw.garrison).kind;
  const owner = record<MineOwner>(raw.owner);
  return [
    {
      ...at,
      id,
      level,
      kind: lookup(KINDS, raw.kind, 'mine'),
      band: band === clamp(band, 1, 4) ? band : Math.floor(rank / 5) + 1,
      step: rank % 5,
      name: localName(raw.name),
      holder: readHolder(raw.owner),
      guards: lookup(GUARDS, guards, null),
      team: teamOf(owner, guards),
      battle: raw.state === 'battle',
      rallying: raw.state === 'counter',
      comeAt: parseTime(raw.counterAt),
      full: raw.stashFull === true,
      mine: raw.mine === true,
      stamp: text(raw.lastHarvestAt),
      harvest: harvestOf(record<Outside>(raw.lastHarvest)),
    },
  ];
}

type Covers = (at: { x: number; y: number }) => boolean;

/** What the reply lists, and whether it speaks for a place: those it leaves out there are gone. */
export function readReply(reply: unknown): { points: WildPoint[]; covers: Covers } {
  const { mines, box } = record<MinesRecord>(reply);
  const points = list(Array.isArray(reply) ? reply : mines).flatMap(readPoint);
  const edges = (typeof box === 'string' ? box.split(',') : list(box)).map(numeric);
  if (edges.length < 4) return { points, covers: () => true };
  // An edge that could not be read covers nothing.
  const [x0, y0, x1, y1] = edges.map((edge) => edge ?? Number.NaN) as [number, number, number, number];
  return { points, covers: ({ x, y }) => x >= x0 && x <= x1 && y >= y0 && y <= y1 };
}
