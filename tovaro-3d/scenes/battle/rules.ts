/**
 * The tables that tell a player what a squad can do. The server decides every outcome, and may override speed and
 * ranges for each squad.
 */

import type { EngineKind } from '../../art/war/engines/kinds.ts';
import type { SoldierKind } from '../../art/war/troops/kinds.ts';
import { lookup } from '../../core/outside.ts';
import type { Word } from '../../services/text/text.ts';
import type { Side } from './records.ts';

/** Pets may fight alone. */
type SquadKind = SoldierKind | EngineKind | 'commander';

export const DEFENCES = ['arrow_tower', 'battery', 'palisade', 'wall', 'gate'] as const;
export type Defence = (typeof DEFENCES)[number];

interface Rule {
  /** Cells a step. */
  speed: number;
  /** Cells. */
  range: number;
  minRange?: number;
}

export const RULES: Readonly<Record<SquadKind | Defence, Rule>> = {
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

export const ruleOf = (kind: string): Rule => lookup(RULES, kind, RULES.infantry);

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

/** The keys of the kinds' display names. */
export const UNIT_NAMES: Readonly<Record<SquadKind, Word>> = {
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

interface LayoutSpot {
  /** Counted from the front. */
  row: number;
  col: number;
  kind: SoldierKind | EngineKind;
}

/** How attackers line up when nobody tells them. */
export const DEFAULT_LAYOUT: readonly LayoutSpot[] = [
  ...Array.from({ length: GRID.cols }, (_, col): LayoutSpot[] => {
    const wing = col === 0 || col === GRID.cols - 1;
    return [
      { row: 0, col, kind: wing ? 'cavalry_horse' : 'infantry' },
      { row: 1, col, kind: wing ? 'cavalry_elephant' : 'archer' },
    ];
  }).flat(),
  ...(['ladder', 'ram', 'ram', 'ladder'] as const).map((kind, i) => ({ row: 2, col: 2 + i, kind })),
  ...(['tower_cart', 'catapult', 'cannon', 'cannon', 'catapult', 'tower_cart'] as const).map((kind, i) => ({
    row: 3,
    col: 1 + i,
    kind,
  })),
];
