/**
 * The tables that tell a player what a squad can do. The server decides every outcome, and may override speed and
 * ranges for each squad.
 */

import { lookup } from '../../core/outside.ts';
import type { Side } from './records.ts';

const MACHINES = ['catapult', 'ram', 'ladder', 'tower_cart', 'cannon'] as const;
export type Machine = (typeof MACHINES)[number];

/** Siege engines: they have crews instead of men. */
export const isMachine = (kind: string): kind is Machine => (MACHINES as readonly string[]).includes(kind);

export interface Rule {
  /** Cells a step. */
  speed: number;
  /** Cells. */
  range: number;
  minRange?: number;
}

export const RULES: Readonly<Record<string, Rule>> = {
  recruit: { speed: 1, range: 1 },
  engineer: { speed: 1, range: 1 },
  commander: { speed: 1, range: 1 },
  infantry: { speed: 1, range: 1 },
  cavalry_horse: { speed: 3, range: 1 },
  cavalry_elephant: { speed: 2, range: 1 },
  archer: { speed: 1, range: 5 },
  tower_cart: { speed: 1, range: 6 },
  cannon: { speed: 1, range: 8, minRange: 2 },
  catapult: { speed: 1, range: 10, minRange: 3 },
  ram: { speed: 1, range: 1 },
  ladder: { speed: 1, range: 0 },
  arrow_tower: { speed: 0, range: 6 },
  battery: { speed: 0, range: 8, minRange: 2 },
  palisade: { speed: 0, range: 0 },
  wall: { speed: 0, range: 0 },
  gate: { speed: 0, range: 0 },
};

export const ruleOf = (kind: string): Rule => lookup(RULES, kind, RULES.infantry!);

interface Fighter {
  kind: string;
  record: { speed?: number; range?: number; minRange?: number };
}

/** What a squad can do: its own values where the server gave some, else those of its kind. */
export function abilities({ kind, record }: Fighter): Required<Rule> {
  const rule = ruleOf(kind);
  return {
    speed: record.speed ?? rule.speed,
    range: Math.max(0, record.range ?? rule.range),
    minRange: record.minRange ?? rule.minRange ?? 0,
  };
}

const FOOT = ['recruit', 'engineer', 'infantry', 'archer', 'cavalry_horse', 'cavalry_elephant'];
const DEFENCES = ['arrow_tower', 'battery', 'palisade', 'wall', 'gate'];

export const COUNTERS: Readonly<Record<string, readonly string[]>> = {
  recruit: MACHINES,
  engineer: ['palisade', 'wall', 'gate'],
  infantry: ['cavalry_horse', ...MACHINES],
  cavalry_horse: ['archer', ...MACHINES],
  archer: ['infantry', 'recruit', 'cavalry_elephant'],
  cavalry_elephant: ['infantry', 'recruit', 'cavalry_horse'],
  cannon: [...FOOT, 'catapult', 'ram', 'ladder', 'tower_cart', ...DEFENCES],
  catapult: DEFENCES,
  ram: DEFENCES,
  arrow_tower: ['infantry', 'recruit', ...MACHINES],
  battery: [...FOOT, ...MACHINES],
};

type CounterTable = Readonly<Record<string, readonly string[]>>;

/** Whether one kind has the better of another; both may have it of each other. */
export const counters = (kind: string, other: string, table: CounterTable = COUNTERS): boolean =>
  lookup(table, kind, undefined)?.includes(other) ?? false;

/** The keys of the kinds' display names. */
export const UNIT_NAMES: Readonly<Record<string, string>> = {
  recruit: '新兵',
  engineer: '工兵',
  commander: '主将',
  infantry: '步兵',
  archer: '弓兵',
  cavalry_horse: '骑兵·马',
  cavalry_elephant: '骑兵·象',
  catapult: '投石车',
  ram: '攻城车',
  ladder: '云梯',
  tower_cart: '箭塔车',
  cannon: '火炮',
};

export const GRID = { cols: 8, rows: 14 };
export const DEPLOY_ROWS = 4;

/** The grid's row of a side's n-th deploy row, counted from its front. */
export function frontRowY(side: Side, n: number, rows = GRID.rows, deployRows = DEPLOY_ROWS): number {
  return side === 'a' ? deployRows - 1 - n : rows - deployRows + n;
}

export interface LayoutSpot {
  /** Counted from the front. */
  row: number;
  col: number;
  kind: string;
}

/** How attackers line up when nobody tells them. */
export const DEFAULT_LAYOUT: readonly LayoutSpot[] = [
  ...Array.from({ length: GRID.cols }, (_, col) => {
    const wing = col === 0 || col === GRID.cols - 1;
    return [
      { row: 0, col, kind: wing ? 'cavalry_horse' : 'infantry' },
      { row: 1, col, kind: wing ? 'cavalry_elephant' : 'archer' },
    ];
  }).flat(),
  ...['ladder', 'ram', 'ram', 'ladder'].map((kind, i) => ({ row: 2, col: 2 + i, kind })),
  ...['tower_cart', 'catapult', 'cannon', 'cannon', 'catapult', 'tower_cart'].map((kind, i) => ({
    row: 3,
    col: 1 + i,
    kind,
  })),
];
