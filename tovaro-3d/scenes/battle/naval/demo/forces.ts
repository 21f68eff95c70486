/** Who sails and who stands ashore when a demo battle at sea begins. */

import type { SimSquad } from '../../demo/sim.ts';
import type { Side } from '../../records.ts';

export type SeaTerrain = 'sea' | 'island';

export interface DemoSquad extends SimSquad {
  /** The ship on which it started. */
  ship: string | null;
}

export interface DemoShip {
  id: string;
  side: Side;
  kind: string;
  hp: number;
  hpMax: number;
  x: number;
  y: number;
  army: string[];
  heading: number;
  burning: boolean;
  /** Steps until its guns are loaded. */
  reload: number;
  rammed: boolean;
  sunk: boolean;
}

export interface SeaSim {
  terrain: SeaTerrain;
  n: number;
  over: boolean;
  readonly winner: Side;
  readonly reason: string;
  squads: DemoSquad[];
  ships: DemoShip[];
}

interface DemoKind {
  name: { zh: string; en: string; th: string };
  guns: number;
  /** In cells. */
  reach: number;
}

export const KINDS: Readonly<Record<string, DemoKind>> = {
  skiff: { name: { zh: '快艇', en: 'Skiff', th: 'เรือเร็ว' }, guns: 1, reach: 4 },
  ballista_ship: { name: { zh: '炮船', en: 'Gunboat', th: 'เรือปืน' }, guns: 5, reach: 7 },
  warship: { name: { zh: '主力战舰', en: 'Warship', th: 'เรือรบหลัก' }, guns: 8, reach: 5 },
  flagship: { name: { zh: '旗舰', en: 'Flagship', th: 'เรือธง' }, guns: 13, reach: 6 },
};

type Start = readonly [side: Side, kind: string, column: number, hp: number, squad: string, men: number];

const OWN_FLEET: readonly Start[] = [
  ['a', 'flagship', 3.5, 2000, 'commander', 0],
  ['a', 'warship', 1.5, 1200, 'infantry', 60],
  ['a', 'ballista_ship', 5.5, 800, 'infantry', 60],
  ['a', 'skiff', 7, 500, 'archer', 60],
];
const PIRATES: readonly Start[] = [
  ['b', 'skiff', 1.5, 500, 'archer', 50],
  ['b', 'warship', 3.5, 1200, 'infantry', 50],
  ['b', 'ballista_ship', 5.5, 800, 'infantry', 50],
];
const ASHORE = [
  ['infantry', 2, 9],
  ['archer', 3, 11],
  ['infantry', 5, 9],
  ['archer', 5, 11],
  ['infantry', 4, 12],
] as const;

const ROW: Readonly<Record<Side, number>> = { a: 1, b: 12 };
/** Where those stand who have come ashore. */
const BEACH = 2;
/** Towards the enemy, in degrees. */
export const AHEAD: Readonly<Record<Side, number>> = { a: 90, b: 270 };

export function muster(terrain: SeaTerrain): SeaSim {
  const sim: SeaSim = { terrain, n: 0, over: false, winner: 'a', reason: 'rout', squads: [], ships: [] };
  const enlist = (side: Side, kind: string, x: number, y: number, men: number, ship: string | null) => {
    const hp = kind === 'commander' ? 1600 : 900;
    const id = `${side}${sim.squads.length + 1}`;
    const state = { state: 'idle', target: null, dead: false, ship };
    sim.squads.push({ id, side, kind, x, y, hp, hpMax: hp, men, menMax: men, ...state });
    return id;
  };
  for (const [side, kind, x, hp, squad, men] of terrain === 'sea' ? [...OWN_FLEET, ...PIRATES] : OWN_FLEET) {
    const id = `s${sim.ships.length + 1}`;
    const army = [enlist(side, squad, x, terrain === 'sea' ? ROW[side] : BEACH, men, id)];
    const state = { burning: false, reload: 0, rammed: false, sunk: false };
    sim.ships.push({ id, side, kind, hp, hpMax: hp, x, y: ROW[side], army, heading: AHEAD[side], ...state });
  }
  if (terrain === 'island') for (const [kind, x, y] of ASHORE) enlist('b', kind, x, y, 50, null);
  return sim;
}
