/** Shows who has the better of whom: a golden word and a stagger where a squad hits those it counters. */

import { Vector2, type Vector3 } from 'three';
import { Tf } from '../../../services/text/text.ts';
import { fewer } from '../context.ts';
import { beats, type CounterTable, TRIUMPHS } from '../counters.ts';
import type { WarStep } from '../records.ts';
import type { FloatAnchor } from '../screen/floats.ts';
import { type BuildingState, redraw, type SquadState } from '../squad.ts';
import type { LandState } from './state.ts';

/** Walls strike no weaker at those who break them. */
const breaksWalls = (kind: string) => beats(kind, 'wall', TRIUMPHS);

/** What a blow of one kind is worth against another. */
export function counterOf(kind: string, target: string, table: CounterTable = TRIUMPHS): number {
  if (beats(kind, target, table)) return 1.5;
  return beats(target, kind, table) && !breaksWalls(target) ? 0.7 : 1;
}

type Fighter = SquadState | BuildingState;
const isSquad = (one: Fighter | undefined): one is SquadState => one !== undefined && 'soldiers' in one;

interface Counter {
  by: Fighter | undefined;
  on: Fighter;
  worth: number;
  hits: number;
  damage: number;
}

/** The server's hits, those that hurt most first. */
function fromHits({ ctx }: LandState, { hits }: WarStep): Counter[] {
  const find = (id: string) => ctx.units.get(id) ?? ctx.builds.get(id);
  const groups = new Map<string, Counter>();
  for (const { from, to, mult, counter, dmg } of hits) {
    const worth = mult ?? (counter ? 1.5 : 1);
    const [by, on] = [find(from), find(to)];
    if (!on || (!counter && worth >= 1) || (worth < 1 && !(by && ctx.isOurs(by)))) continue;
    const shown = counter ? Math.max(worth, 1.01) : worth;
    const key = `${shown > 1} ${to}`;
    const group = groups.get(key) ?? { by, on, worth: shown, hits: 0, damage: 0 };
    groups.set(key, group);
    group.hits++;
    group.damage += dmg;
  }
  return [...groups.values()].sort((a, b) => Number(b.worth > 1) - Number(a.worth > 1) || b.damage - a.damage);
}

function fromFights({ ctx }: LandState, table: CounterTable | undefined): Counter[] {
  return [...ctx.units.values()].flatMap((by) => {
    const on = ctx.units.get(by.target ?? '') ?? ctx.builds.get(by.target ?? '');
    if (by.dead || !on || (by.state !== 'fight' && by.state !== 'shoot')) return [];
    const worth = counterOf(by.kind, on.kind, table);
    return worth > 1 || (worth < 1 && ctx.isOurs(by)) ? { by, on, worth, hits: 1, damage: 0 } : [];
  });
}

/** `table` is the server's own, where the battle has one. */
export function showCounters(l: LandState, step: WarStep, t: number, d: number, table?: CounterTable): void {
  const told = step.hits.length > 0;
  const found = told ? fromHits(l, step) : fromFights(l, table);
  for (const [k, one] of found.slice(0, fewer(l, 2, 3)).entries())
    showCounter(l, one, t, t + d * (told ? 0.3 + 0.18 * k : 0.35 + 0.08 * k));
}

function showCounter(l: LandState, { by, on, worth, hits }: Counter, t: number, at: number): void {
  const { ctx, counters } = l;
  const key = `${by?.id ?? '?'}>${on.id}`;
  if ((counters.get(key) ?? 0) > t) return;
  counters.set(key, t + fewer(l, 7, 5));
  const p = Math.round(100 * Math.abs(worth - 1));
  const x = hits > 1 ? ` ×${hits}` : '';
  ctx.later(at, () => {
    const anchor: FloatAnchor = isSquad(on) ? on : { cur: middleOf(on) };
    if (worth <= 1) {
      ctx.floatText(anchor, Tf('被克制{x} −{p}%', { x, p }), { colour: '#9ec8ff', pop: 1.3, life: 1.5 });
      return;
    }
    ctx.floatText(anchor, Tf('克制{x} +{p}%', { x, p }), { colour: '#ffd23a', pop: 1.5, life: 1.7 });
    const spot = isSquad(on) ? ctx.unitWorld(on).clone().setY(1) : on.pos.clone().setY(1.6);
    strike(l, spot);
    if (isSquad(on)) stagger(l, on);
    if (isSquad(by))
      ctx.vfx().flash(ctx.unitWorld(by).clone().setY(1.4), 1.4, { col: 0xffd23a, life: 0.25, alpha: 0.8 });
    ctx.hitStop(0.045);
  });
}

/** The cell in the middle of a building. */
export const middleOf = ({ record, w }: BuildingState): Vector2 =>
  new Vector2(record.pos[0] + (w - 1) / 2, record.pos[1]);

function strike(l: LandState, at: Vector3): void {
  const vfx = l.ctx.vfx();
  vfx.ring(at.clone().setY(0.1), 2.2, { col: 0xffb020, life: 0.5 });
  vfx.burst(at, fewer(l, 8, 16), { col: 0xffd060, speed: 5, up: 1.6, life: 0.4, size: 0.07, stretch: 0.06, grav: 8 });
  vfx.twinkle({ x: at.x, y: at.y + 0.6, z: at.z }, 1.6, 0xfff0a0, 0.4);
}

/** Knocks a few soldiers down. */
function stagger(l: LandState, u: SquadState): void {
  const { ctx } = l;
  const t = ctx.now();
  ctx.hitUnit(u, t, 1.15);
  const standing = u.soldiers.filter(({ slot, dieAt }) => slot >= 0 && dieAt === null);
  const count = l.ctx.low() ? 2 : 3 + Math.floor(2 * ctx.rnd());
  for (let i = 0; i < count && standing.length > 0; i++) {
    const [soldier] = standing.splice(Math.floor(ctx.rnd() * standing.length), 1);
    soldier!.downAt = t + 0.06 * i;
  }
  redraw(u);
}
