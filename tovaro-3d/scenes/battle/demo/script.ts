/** Plays a whole battle through the battle's own commands, as a host would. */

import type { Outside } from '../../../core/outside.ts';
import type { Side } from '../records.ts';
import { CAPTURE, type DemoTerrain, WALL_ROW } from './armies.ts';
import { type DemoBattle, makeBattle, type SimUnit } from './simulator.ts';
import { DEMO_TEAMS, MORE_TEAMS } from './tables.ts';

const inMs = (ms: number) => new Date(Date.now() + ms).toISOString();

export interface DemoOptions {
  terrain?: DemoTerrain;
  side?: Side;
  legion?: string;
  /** Shorter steps, and half the time to deploy. */
  fast?: boolean;
  stepMs?: number;
  /** False leaves the selection to the player. */
  auto?: boolean;
  /** Forty squads a side. */
  big?: boolean;
}

const BATTLE_MS = 180_000;
/** The columns of squads that are left to be placed, by their rows. */
const TO_PLACE: Readonly<Record<Side, Readonly<Record<number, readonly number[]>>>> = {
  a: { 1: [2, 5], 0: [3, 4, 6], 3: [4] },
  b: { 10: [2, 5], 13: [3] },
};

type Scene = Required<Pick<DemoOptions, 'terrain' | 'side' | 'legion' | 'big' | 'stepMs'>> & { deployMs: number };

/** The record that opens a demo battle as it stands; squads that are `left` wait for their places. */
export function openRecord(
  battle: DemoBattle,
  { terrain, side, legion, big, stepMs, deployMs }: Scene,
  left: readonly SimUnit[] = [],
): Outside {
  const teams = DEMO_TEAMS.filter((team) => team.side === 'b' || team.id === legion || (big && team.id === 'L3'));
  return {
    op: 'open',
    id: `demo_${terrain}`,
    mySide: side,
    stepMs,
    serverNow: inMs(0),
    hud: true,
    field: {
      cols: 8,
      rows: battle.sim.rows,
      deployRows: 4,
      terrain,
      ...(battle.sim.city && { wallRow: WALL_ROW, capture: { pos: CAPTURE.at, r: CAPTURE.r } }),
    },
    ...(battle.sim.city && {
      teams: big ? [...teams, ...MORE_TEAMS] : teams,
      capture: { ...battle.sim.cap, need: CAPTURE.need },
    }),
    deploy: { endsAt: inMs(deployMs), editable: true },
    battle: { endsAt: inMs(deployMs + BATTLE_MS) },
    units: battle.sim.units.filter((u) => !u.left).map((u) => battle.toUnit(u, !left.includes(u))),
    buildings: battle.sim.builds.map(battle.toB),
  };
}

/** Starts at once; gives the function that stops it. */
export function runDemo(cmd: (command: Outside) => void, options: DemoOptions = {}): () => void {
  const { terrain = 'field', fast = false, auto = true, big = false } = options;
  const side = options.side === 'b' && terrain !== 'field' ? 'b' : 'a';
  const legion = options.legion === 'L3' ? 'L3' : 'L1';
  const stepMs = options.stepMs ?? (fast ? 1200 : 2000);
  const deployMs = fast ? 4500 : 9000;
  const battle = makeBattle(terrain, 7, side, legion, big);
  const timers = new Set<number>();
  const after = (ms: number, act: () => void) => {
    const timer = window.setTimeout(() => {
      timers.delete(timer);
      act();
    }, ms);
    timers.add(timer);
  };

  const left = battle.sim.units.filter((u) => u.side === side && TO_PLACE[side][u.y]?.includes(u.x));
  cmd({ ...openRecord(battle, { terrain, side, legion, big, stepMs, deployMs }, left), phase: 'deploy' });

  for (const [i, u] of left.entries())
    after(600 + (i * (deployMs - 1500)) / left.length, () => place(u, i % 2 === 0 ? -1 : 1));

  /** A finger that wavers before it lets go. */
  function place({ id, x, y }: SimUnit, aside: number): void {
    const drag = (phase: string, cell: readonly number[]) => cmd({ op: 'dragCell', unitId: id, phase, cell });
    const beside = Math.max(0, Math.min(7, x + aside));
    drag('move', [beside, side === 'b' && y === WALL_ROW ? y + 2 : y]);
    after(450, () => drag('move', [x, y]));
    after(900, () => {
      drag('cancel', [x, y]);
      cmd({ op: 'deploy', units: [{ id, pos: [x, y] }] });
    });
  }

  after(deployMs, () => {
    cmd({ op: 'start', endsAt: inMs(BATTLE_MS) });
    next();
  });

  function next(): void {
    const step = battle.step();
    cmd(step);
    if (step.n === 5 && auto) selectOne();
    after(
      stepMs,
      battle.sim.over ? () => cmd({ op: 'end', winner: battle.sim.winner, reason: battle.sim.reason }) : next,
    );
  }

  function selectOne(): void {
    const own = battle.sim.units.filter((u) => u.side === side && u.kind === 'infantry' && !u.dead);
    const one = own.find(({ x }) => x === 2) ?? own[0];
    if (!one) return;
    after(300, () => cmd({ op: 'select', unitId: one.id }));
    after(3 * stepMs, () => cmd({ op: 'select', unitId: null }));
  }

  return () => {
    for (const timer of timers) clearTimeout(timer);
    timers.clear();
  };
}
