/** Armies on the road: the server's march records as columns that move by its time alone. */

import type { EngineKind } from '../../../art/war/engines/kinds.ts';
import { type SoldierKind, soldierKind } from '../../../art/war/troops/kinds.ts';
import { clamp, type Polyline, type Pose, smooth01 } from '../../../core/motion.ts';
import {
  type Also,
  isRecord,
  list,
  lookup,
  numeric,
  parseColor,
  parseTime,
  record,
  text,
  type Unread,
} from '../../../core/outside.ts';
import { textHash } from '../../../core/random.ts';
import { set } from '../../../core/set.ts';
import type { FieldArmyRecord, GeneralRecord, LegionRecord, MarchRecord, OwnerRecord } from '../../../records.ts';
import { localName } from '../../../services/text/text.ts';
import { beside, posSmooth, readPath, trackOf } from './track.ts';
import { asideOn, lay, type Routes, type Way } from './way.ts';

/** What shows of an army, on the road or in the field. */
export interface ArmyLook {
  id: string;
  /** The host's word: a kind of soldiers, an engine, or something new. */
  kind: string;
  /** What its soldiers are. */
  troop: SoldierKind;
  /** 1 to 3. */
  level: number;
  ownerName: string;
  armyName: string;
  team: number;
  emblem: unknown;
  mine: boolean;
  men: number;
  menMax: number;
  quality: unknown;
  weaponQuality: unknown;
  /** Whose army it is. */
  leader: string;
  /** The pet itself walks at its head; else a soldier carries the flag, and the pet stays in town. */
  led: boolean;
  general: Unread<GeneralRecord> | null;
  owner: Unread<ArmyOwner>;
}

/** Whose pet it is, if the record of its general does not say what that looks like. */
type ArmyOwner = OwnerRecord & Also<'legion' | 'look'>;
type OutsideArmy = (MarchRecord | FieldArmyRecord) & Also<'tag' | 'look'>;
type LeaderPath = NonNullable<MarchRecord['leaderPath']>;

export interface March extends ArmyLook, Way {
  home: boolean;
  result: string;
  wounded: number;
  loot: boolean;
  battleId: string;
  dep: number;
  arr: number;
  /** The pet's own way to the head of its column. */
  lead: { path: Polyline; dep: number; arr: number } | null;
}

export interface Column extends March {
  /** All that set out together on its route, itself included, and its place among them. */
  together: Column[];
  lane: number;
  /** In tiles, from its head to its last cart. */
  length: number;
  /** How far those who walk abreast reach to each side. */
  wide: number;
  /** Its armies in their order; a single one is the column itself. */
  parts: readonly March[];
  /** Whether the models of all who walk in it have come, and whether they were asked for lately. */
  warmed: boolean;
  asked: boolean;
  /** Its pet was in town when the host first told of it, and stays there until it can be seen. */
  awaited: boolean;
}

const OWN_TEAM = 0x2a8a3a;
const OTHER_TEAM = 0x3a6ad8;

/** A value from 0 to 1 that belongs to an army; `k` tells the draws apart. */
export const armyHash = (id: string, k: number): number => (textHash(id, k) % 1000) / 1000;

export function readArmy(raw: Unread<OutsideArmy>): ArmyLook {
  const owner = record<ArmyOwner>(raw.owner);
  const legion = record<LegionRecord>(owner.legion);
  const tag = record<LegionRecord>(raw.tag);
  const look = record<OutsideArmy>(raw.look);
  const mine = raw.mine === true;
  const colour = raw.teamColor ?? tag.color ?? legion.color;
  const men = Math.max(0, numeric(raw.men) ?? 0);
  const kind = text(raw.kind) || 'infantry';
  return {
    id: text(raw.id) || text(raw.armyId),
    kind,
    troop: soldierKind(kind),
    level: clamp(Math.round(numeric(raw.level) ?? 1), 1, 3),
    ownerName:
      localName(raw.ownerName) ||
      text(raw.owner) ||
      localName(owner.petName) ||
      localName(legion.name) ||
      localName(raw.armyName),
    armyName: localName(raw.armyName),
    team: parseColor(colour, mine ? OWN_TEAM : OTHER_TEAM),
    emblem: raw.emblem ?? tag.emblem ?? legion.emblem,
    mine,
    men,
    menMax: Math.max(1, numeric(raw.menMax) || men),
    quality: raw.quality ?? look.quality,
    weaponQuality: raw.weaponQuality ?? look.weaponQuality,
    leader: text(raw.leaderKey) || text(owner.key),
    led: isRecord(raw.general) || isRecord(raw.leaderPath),
    general: isRecord<GeneralRecord>(raw.general) ? raw.general : null,
    owner,
  };
}

function readLead(value: unknown, nudge: Routes['nudge']): March['lead'] {
  const { path, departAt, arriveAt } = record<LeaderPath>(value);
  const points = readPath(path);
  const [dep, arr] = [parseTime(departAt), parseTime(arriveAt)];
  return points.length > 1 && arr > dep ? { path: trackOf(points.map(nudge)), dep, arr } : null;
}

function readMarch(raw: unknown, routes: Routes): March[] {
  if (!isRecord<MarchRecord>(raw)) return [];
  const points = readPath(raw.path);
  const [dep, arr] = [parseTime(raw.departAt), parseTime(raw.arriveAt)];
  if (points.length < 2 || !(arr > dep)) return [];
  return [
    {
      ...readArmy(raw),
      ...lay(points, routes),
      home: raw.dir !== 'out',
      result: text(raw.result),
      wounded: Math.max(0, numeric(raw.wounded) ?? 0),
      loot: Boolean(raw.loot),
      battleId: text(raw.battleId),
      dep,
      arr,
      lead: readLead(raw.leaderPath, routes.nudge),
    },
  ];
}

/** Who walks before whom. */
const RANKS: Readonly<Record<SoldierKind | EngineKind, number>> = {
  cavalry_horse: 0,
  cavalry_elephant: 1,
  infantry: 2,
  recruit: 3,
  archer: 4,
  engineer: 5,
  ladder: 5,
  ram: 6,
  tower_cart: 7,
  catapult: 8,
  cannon: 9,
};
const rank = ({ kind }: March) => lookup(RANKS, kind, 5);

/** The length of a column that has not been lined up, and what one keeps from the next. */
const USUAL_TILES = 6;
const BETWEEN = 1.5;
/** Two foot soldiers abreast. */
const USUAL_WIDE = 0.85;

/** Those who leave so soon after another one left with it. */
const TOGETHER_MS = 2000;
const last = ({ path }: March) => path.points.at(-1)!;

/** Those with one name who left together, in the order in which they left. */
function companies<T extends March>(some: readonly T[], nameOf: (one: T) => string): T[][] {
  const out: T[][] = [];
  const open = new Map<string, T[]>();
  for (const one of [...some].sort((a, b) => a.dep - b.dep)) {
    const name = nameOf(one);
    const company = open.get(name);
    if (company && one.dep - company.at(-1)!.dep <= TOGETHER_MS) company.push(one);
    else {
      const first = [one];
      open.set(name, first);
      out.push(first);
    }
  }
  return out;
}

function columnOf(parts: readonly March[]): Column {
  return {
    ...parts[0]!,
    parts,
    dep: Math.min(...parts.map(({ dep }) => dep)),
    arr: Math.max(...parts.map(({ arr }) => arr)),
    lead: parts.find(({ lead }) => lead)?.lead ?? null,
    together: [],
    lane: 0,
    length: USUAL_TILES,
    wide: USUAL_WIDE,
    warmed: false,
    asked: false,
    awaited: false,
  };
}

/** The armies that one pet leads the same way form one column; those that follow later walk by themselves. */
export function readColumns(records: unknown, routes: Routes): Column[] {
  const marches = list(records).flatMap((raw) => readMarch(raw, routes));
  const goal = (march: March) => [last(march).x, last(march).y].join();
  const led = marches.filter(({ leader, general }) => leader && general);
  const columns = [
    ...marches.filter((march) => !led.includes(march)).map((march) => columnOf([march])),
    ...companies(led, (march) => [march.leader, march.battleId, march.home, goal(march)].join()).map((army) =>
      columnOf(army.sort((a, b) => rank(a) - rank(b))),
    ),
  ];
  // Those that set out together on one route walk behind each other.
  const startOf = ({ path }: March) => [path.points[0]!.x, path.points[0]!.y].join();
  for (const together of companies(columns, (column) => `${startOf(column)} ${goal(column)}`))
    for (const [lane, column] of together.entries()) set(column, { together, lane });
  return columns;
}

const AFTER_MS = 4000;

export const endOf = ({ arr, lead }: Column): number => Math.max(arr, lead?.arr ?? 0);

/** Whether a column shows at a time, from `early` milliseconds before it leaves. */
export const isOut = (column: Column, now: number, early = 0): boolean =>
  now >= column.dep - early && now <= endOf(column) + AFTER_MS;

/** What the first of those who left together take up, each with the space behind it. */
function roomOf(together: readonly Column[], count: number): number {
  let room = 0;
  for (let i = 0; i < count; i++) room += together[i]!.length + BETWEEN;
  return room;
}

/** How far its head has come: when the last of those who left together arrives, its end does. */
export function headAt({ dep, arr, path, lane, together }: Column, now: number): number {
  const share = clamp((now - dep) / (arr - dep), 0, 1);
  return share * (path.total + roomOf(together, together.length) - BETWEEN) - roomOf(together, lane);
}

/** Where a column is at a distance along its path. */
export function placeOn(column: Column, distance: number): Pose {
  const { path, wide } = column;
  const at = clamp(distance, 0, path.total);
  return beside(posSmooth(path, at), 0, asideOn(column, at, wide));
}

export const headPose = (column: Column, now: number): Pose => placeOn(column, headAt(column, now));

interface Chase extends Pose {
  /** How much the pet has already joined its column, 0 to 1. */
  joined: number;
  walked: number;
}

/** The pet on its own way to the head of its column; null once it is there. */
export function chaseAt({ lead }: Column, now: number): Chase | null {
  if (!lead || now >= lead.arr || now < lead.dep - 1000) return null;
  const share = clamp((now - lead.dep) / (lead.arr - lead.dep), 0, 1);
  const walked = share * lead.path.total;
  return { ...posSmooth(lead.path, walked), walked, joined: smooth01((share - 0.8) / 0.2) };
}

/** Where the head of a column is seen: its pet, while it still follows. */
export function seenHead(column: Column, now: number): Pose {
  const head = headPose(column, now);
  const chase = chaseAt(column, now);
  if (!chase) return head;
  const mix = (a: number, b: number) => a + (b - a) * chase.joined;
  return { x: mix(chase.x, head.x), z: mix(chase.z, head.z), yaw: chase.joined > 0.5 ? head.yaw : chase.yaw };
}

/** The column that a march, a pet, a battle or "mine" names at a time. */
export function namedColumn(columns: readonly Column[], key: string, now: number): Column | undefined {
  const named = columns.filter(
    (column) =>
      isOut(column, now, 1000) &&
      (key === 'mine'
        ? column.mine
        : key !== '' &&
          (column.leader === key || column.battleId === key || column.parts.some(({ id }) => id === key))),
  );
  const latest = (some: readonly Column[]) => [...some].sort((a, b) => b.dep - a.dep)[0];
  return named.find((column) => chaseAt(column, now)) ?? latest(named.filter(({ arr }) => now <= arr)) ?? latest(named);
}

/** From when to when its pet is away with a leader's columns, the time between its way out and its way home included. */
export interface Absence {
  from: number;
  to: number;
  columns: Column[];
}

/** The absences of all who lead a column, by the name that `nameOf` gives them; those without one are left out. */
export function absencesOf(columns: readonly Column[], nameOf: (column: Column) => string): Map<string, Absence> {
  const out = new Map<string, Absence>();
  for (const column of columns) {
    const name = nameOf(column);
    if (!column.led || name === '') continue;
    const known = out.get(name) ?? { from: Number.POSITIVE_INFINITY, to: 0, columns: [] };
    known.columns.push(column);
    set(known, { from: Math.min(known.from, column.dep), to: Math.max(known.to, endOf(column) + AFTER_MS) });
    out.set(name, known);
  }
  return out;
}
