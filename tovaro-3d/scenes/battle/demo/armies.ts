/** Who stands where when a demo battle begins. */

import { cheb } from '../grid.ts';
import type { Cell, Side } from '../records.ts';
import { DEFAULT_LAYOUT, frontRowY } from '../rules.ts';
import type { DemoKind } from './tables.ts';

export type DemoTerrain = 'field' | 'siege' | 'city' | 'pass';

export interface Placed {
  side: Side;
  kind: DemoKind;
  x: number;
  y: number;
  team?: string;
  /** Stays on the wall. */
  hold?: boolean;
  w?: number;
}

export const WALL_ROW = 10;
export const CAPTURE = { at: [3, 16] as Cell, r: 1, need: 6 };
export const isCity = (terrain: DemoTerrain) => terrain === 'city' || terrain === 'pass';
export const rowsOf = (terrain: DemoTerrain) => (isCity(terrain) ? 20 : 14);

/** One for each of the columns. */
const row = (kind: DemoKind, y: number, columns: readonly number[], more: Partial<Placed> = {}): Placed[] =>
  columns.map((x) => ({ side: 'b', kind, x, y, ...more }));

const MIDDLE = [1, 2, 3, 4, 5, 6];
const WINGS = [0, 7];
const OWN = { team: 'L2' };

interface Defence {
  buildings: readonly Placed[];
  squads: readonly Placed[];
}

const CITY: Defence = {
  buildings: [
    ...row('wall', WALL_ROW, [1, 2, 5, 6], OWN),
    ...row('gate', WALL_ROW, [3], { ...OWN, w: 2 }),
    ...row('arrow_tower', WALL_ROW, WINGS, OWN),
    ...row('battery', 12, [1, 6], OWN),
  ],
  squads: [
    ...row('archer', WALL_ROW, [1, 2, 5, 6], { team: 'garrison', hold: true }),
    ...row('infantry', 13, [2, 3, 4, 5], OWN),
    ...row('infantry', 17, [2, 5], OWN),
    ...row('cavalry_elephant', 18, [3], OWN),
    ...row('cavalry_horse', 15, WINGS, { team: 'volunteers' }),
  ],
};

const DEFENCES: Readonly<Record<DemoTerrain, Defence>> = {
  field: {
    buildings: [...row('palisade', 10, [2, 4], { w: 2 }), ...row('arrow_tower', 10, [1, 6])],
    squads: [
      ...row('cavalry_horse', 11, WINGS),
      ...row('infantry', 11, MIDDLE),
      ...row('archer', 12, MIDDLE),
      ...row('cavalry_elephant', 12, WINGS),
      ...row('catapult', 13, [2]),
      ...row('cannon', 13, [3, 4]),
      ...row('catapult', 13, [5]),
    ],
  },
  siege: {
    buildings: [
      ...row('wall', WALL_ROW, [0, 1, 2, 5, 6, 7]),
      ...row('gate', WALL_ROW, [3], { w: 2 }),
      ...row('arrow_tower', 11, WINGS),
      ...row('battery', 12, [4]),
    ],
    squads: [
      ...row('archer', 11, MIDDLE),
      ...row('infantry', 12, [1, 2, 3, 5, 6]),
      ...row('cavalry_horse', 13, WINGS),
      ...row('catapult', 13, [2, 5]),
    ],
  },
  city: CITY,
  pass: CITY,
};

/** On open field nobody rams or climbs. */
const fitting = (kind: DemoKind, terrain: DemoTerrain): DemoKind =>
  terrain === 'field' && (kind === 'ram' || kind === 'ladder') ? 'infantry' : kind;

const MOST = 40;
const ATTACKERS: readonly (readonly DemoKind[])[] = [
  ['cavalry_horse', 'infantry'],
  ['archer', 'infantry'],
  ['infantry', 'ram', 'ladder'],
  ['catapult', 'cannon', 'tower_cart'],
  ['archer', 'recruit', 'cavalry_elephant'],
];
const DEFENDERS: readonly DemoKind[] = [
  ...(['infantry', 'archer', 'cavalry_horse', 'infantry'] as const),
  ...(['archer', 'cavalry_elephant', 'catapult', 'cannon'] as const),
];
const COLUMNS = [0, 1, 2, 3, 4, 5, 6, 7];

/** Fills both sides up, for the stress test. */
function fill(terrain: DemoTerrain, squads: Placed[], buildings: readonly Placed[]): void {
  const city = isCity(terrain);
  const taken = new Set(
    [...squads, ...buildings].flatMap(({ x, y, w = 1 }) => COLUMNS.slice(0, w).map((i) => `${x + i},${y}`)),
  );
  const count = { a: 0, b: 0 };
  for (const { side } of squads) count[side]++;
  let turn = 0;
  const add = (side: Side, x: number, y: number, kinds: readonly DemoKind[], teams: readonly string[]) => {
    if (count[side] >= MOST || taken.has(`${x},${y}`)) return;
    const kind = fitting(kinds[turn % kinds.length]!, terrain);
    squads.push({ side, kind, x, y, ...(city && { team: teams[turn % teams.length]! }) });
    turn++;
    count[side]++;
  };
  for (const [n, kinds] of ATTACKERS.entries())
    for (const x of COLUMNS) add('a', x, frontRowY('a', n), kinds, ['L1', 'L3', 'L4']);
  for (let y = terrain === 'field' ? 10 : 11; y < rowsOf(terrain); y++)
    for (const x of COLUMNS) if (!city || cheb([x, y], CAPTURE.at) > CAPTURE.r) add('b', x, y, DEFENDERS, ['L5', 'L2']);
}

export function armies(
  terrain: DemoTerrain,
  legion: string,
  big: boolean,
): { squads: Placed[]; buildings: readonly Placed[] } {
  const { buildings, squads: defenders } = DEFENCES[terrain];
  const attackers = DEFAULT_LAYOUT.map(
    ({ row: n, col: x, kind }): Placed => ({
      side: 'a',
      kind: fitting(kind, terrain),
      x,
      y: frontRowY('a', n),
      ...(isCity(terrain) && { team: legion }),
    }),
  );
  const squads = [...attackers, ...defenders];
  if (big) fill(terrain, squads, buildings);
  return { squads, buildings };
}

/** The second wave of a city battle. */
export function reserves(legion: string, n: number): (Placed & { at: number })[] {
  const of = (side: Side, team: string, y: number, at: number, spots: readonly (readonly [DemoKind, number])[]) =>
    spots.map(([kind, x]) => ({ side, team, kind, x, y, at }));
  return [
    ...of('a', legion, 0, 0, [
      ...(['cavalry_horse', 'infantry', 'cavalry_elephant', 'infantry'] as const).flatMap((kind, i) =>
        [
          [2, 5],
          [3, 4],
          [1, 6],
          [2, 5],
        ][i]!.map((x) => [kind, x] as const),
      ),
    ]),
    ...of('b', 'L2', 19, n + 3, [['infantry', 2]]),
    ...of('b', 'volunteers', 19, n + 3, [['infantry', 5]]),
    ...of('b', 'garrison', 19, n + 6, [['archer', 3]]),
  ];
}
