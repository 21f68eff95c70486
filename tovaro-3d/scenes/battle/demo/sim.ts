/** What the demo's battle knows, and how its squads see and cross the field. */

import { isEngine } from '../../../art/war/engines/kinds.ts';
import type { Outside } from '../../../core/outside.ts';
import type { MinStd } from '../../../core/random.ts';
import { cheb } from '../grid.ts';
import type { Cell, Side } from '../records.ts';
import { ruleOf } from '../rules.ts';
import type { DemoTerrain, Placed } from './armies.ts';
import { type DemoKind, FIGHTERS } from './tables.ts';

/** A squad of any demo battle, on land or aboard. */
export interface SimSquad {
  id: string;
  side: Side;
  kind: string;
  x: number;
  y: number;
  hp: number;
  hpMax: number;
  men: number;
  menMax: number;
  state: string;
  target: string | null;
  dead: boolean;
}

export interface SimUnit extends SimSquad {
  kind: DemoKind;
  /** Steps until it can shoot again. */
  cool: number;
  /** The wall that a ladder leans on. */
  climb: SimBuilding | null;
  team: string | undefined;
  /** Stays on the wall. */
  hold: boolean;
  /** The step in which it came, 0 for those of the beginning. */
  joinAt: number;
  /** It ran off the field. */
  left: boolean;
}

export interface SimBuilding {
  id: string;
  side: Side;
  kind: DemoKind;
  x: number;
  y: number;
  w: number;
  hp: number;
  hpMax: number;
  cool: number;
  team: string | undefined;
}

export type Target = SimUnit | SimBuilding;

export interface Sim {
  readonly terrain: DemoTerrain;
  readonly city: boolean;
  readonly rows: number;
  readonly legion: string;
  readonly dice: MinStd;
  readonly units: SimUnit[];
  readonly builds: SimBuilding[];
  readonly cap: { holder: string | null; by: string | null; progress: number };
  /** Health of all troops that ever came. */
  readonly total: Record<Side, number>;
  /** The last step. */
  n: number;
  waiting: (Placed & { at: number })[];
  wave: number;
  gateFell: number | null;
  routed: { side: Side; at: number } | null;
  over: boolean;
  winner: Side | null;
  reason: string;
}

/** What one step tells beside its squads. */
export interface Notes {
  shots: Outside[];
  events: Outside[];
  join: Outside[];
  leave: string[];
  hit: Set<SimBuilding>;
}

export const isBuilding = (one: Target): one is SimBuilding => 'w' in one;
export const troops = (u: SimUnit): boolean => !isEngine(u.kind);
export const living = (u: SimUnit): boolean => !u.dead;
export const byId = (one: { id: string }, other: { id: string }): number =>
  one.id < other.id ? -1 : one.id > other.id ? 1 : 0;

export const COLUMNS = 8;

export function enlist(sim: Sim, { side, kind, x, y, team, hold = false }: Placed, joinAt = 0): SimUnit {
  const { hp, men } = FIGHTERS[kind];
  const unit: SimUnit = {
    id: `${side}${sim.units.length + 1}`,
    side,
    kind,
    x,
    y,
    hp,
    hpMax: hp,
    men,
    menMax: men,
    state: 'idle',
    target: null,
    cool: 0,
    dead: false,
    climb: null,
    team,
    hold,
    joinAt,
    left: false,
  };
  sim.units.push(unit);
  if (troops(unit) && (joinAt === 0 || side === 'a')) sim.total[side] += hp;
  return unit;
}

export const covers = ({ x, y, w }: SimBuilding, cx: number, cy: number): boolean => cy === y && cx >= x && cx < x + w;
export const blocked = ({ builds }: Sim, x: number, y: number): boolean =>
  builds.some((b) => b.hp > 0 && covers(b, x, y));
export const held = ({ units }: Sim, x: number, y: number): boolean =>
  units.some((u) => living(u) && u.x === x && u.y === y);
export const free = (sim: Sim, x: number, y: number): boolean =>
  x >= 0 && x < COLUMNS && y >= 0 && y < sim.rows && !blocked(sim, x, y) && !held(sim, x, y);

/** The cell of a target that is nearest to a column. */
export const cellOf = (target: Target, x: number): Cell =>
  isBuilding(target) ? [Math.min(target.x + target.w - 1, Math.max(target.x, x)), target.y] : [target.x, target.y];
export const away = (from: { x: number; y: number }, target: Target): number =>
  cheb([from.x, from.y], cellOf(target, from.x));

/** Ladders reach the wall before them. */
export const rangeOf = ({ kind }: { kind: string }): number => (kind === 'ladder' ? 1 : ruleOf(kind).range);
export function inReach(u: SimUnit, target: Target): boolean {
  const d = away(u, target);
  return d <= rangeOf(u) && d >= (ruleOf(u.kind).minRange ?? 0);
}

type Step = readonly [x: number, y: number];

/**
 * Up to its speed in single moves, each to a free neighbour that lowers `score`: the best of them, or with `first` the
 * first.
 */
export function walk(
  sim: Sim,
  u: SimUnit,
  steps: readonly Step[],
  score: (x: number, y: number) => number,
  first = false,
): boolean {
  let moved = false;
  for (let left = ruleOf(u.kind).speed; left > 0; left--) {
    let best: Step | undefined;
    let least = score(u.x, u.y) - 0.001;
    for (const step of steps) {
      const [x, y] = [u.x + step[0], u.y + step[1]];
      if (!free(sim, x, y)) continue;
      const worth = score(x, y) + (first ? 0 : 0.01 * Math.abs(step[0]));
      if (worth >= least) continue;
      best = step;
      least = worth;
      if (first) break;
    }
    if (!best) break;
    u.x += best[0];
    u.y += best[1];
    moved = true;
  }
  return moved;
}
