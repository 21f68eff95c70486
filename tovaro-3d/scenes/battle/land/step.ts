/** What a step of the server means at walls and gates, laid out over its time. */

import type { Vector3 } from 'three';
import { fewer } from '../context.ts';
import { RAM_AT } from '../grid.ts';
import type { SquadUpdate, WarShot, WarStep } from '../records.ts';
import type { SquadState } from '../squad.ts';
import { closeUp } from './closeups.ts';
import { middleOf, showCounters } from './counters.ts';
import { playEvent } from './events.ts';
import { ignite } from './fires.ts';
import { joinForm, setSideForm } from './formations.ts';
import { drawBows } from './guards.ts';
import { countLosses } from './losses.ts';
import { scarWalls, stoneOnWall } from './masonry.ts';
import { first } from './siege.ts';
import { type LandState, scatter } from './state.ts';

const NEAR = 1.6;
const RAMMED = ['wall', 'gate', 'palisade', 'arrow_tower'];

function steerRam(l: LandState, u: SquadState, engine: SquadUpdate['engine'], t: number, d: number): void {
  const { ctx, siege, gates } = l;
  const b = ctx.builds.get(engine?.target ?? u.target ?? '');
  if (engine) siege.tasks.set(u.id, engine.task);
  else siege.tasks.delete(u.id);
  const rams = engine?.task === 'ram';
  const gate = b?.kind === 'gate';
  if (rams && b && first(l, `${u.id}>${b.id}`))
    closeUp(l, gates.rigs.get(b.id)?.front ?? b.pos, 4, { near: gate, b, t: t + 0.3 * d });
  const knocks = b && RAMMED.includes(b.kind) && b.look !== 'broken' && (u.state === 'fight' || rams);
  // Pushed back a little it goes on, but not on its way to another one.
  if (!knocks || u.ramming !== b.id) u.ramming = null;
  if (!knocks) return;
  const { x, y } = middleOf(b);
  if (Math.abs(u.to.x - x) > NEAR || Math.abs(u.to.y - y) > NEAR) return;
  u.to.set(x, y + (u.side === 'a' ? -RAM_AT : RAM_AT));
  u.ramming = b.id;
}

const WALL_PARTS = ['wall', 'gate', 'arrow_tower'];
/** How high stones strike. */
const STRUCK: Readonly<Record<string, number>> = { arrow_tower: 2.4, gate: 1.95, wall: 1.05 };

function fireArrows(l: LandState, { to, hit }: WarShot, from: Vector3, end: Vector3, delay: number): void {
  const { ctx } = l;
  const [u, b] = typeof to === 'string' ? [ctx.units.get(to), ctx.builds.get(to)] : [];
  const arc = Math.max(1.5, 0.18 * from.distanceTo(end));
  for (let i = 0; i < fewer(l, 2, 4); i++) {
    const at = end.clone().setY(b ? 1.6 : 0.5);
    at.set(at.x + scatter(l, 1.2), at.y, at.z + scatter(l, 1.2));
    const onHit = () => {
      ctx.vfx().flash(at, 1.3, { col: 0xffa040, life: 0.2 });
      ctx.vfx().burst(at, 8, { col: 0xffb040, speed: 2.5, up: 1.2, life: 0.4, size: 0.06, grav: 6 });
      ignite(l, { u, b, p: at }, ctx.now(), b ? 9 : 5, b ? 1.2 : 0.9);
    };
    ctx.vfx().comet(from.clone().setY(from.y + 1.2), at, {
      dur: 0.75,
      h: arc,
      col: 0xff8a2a,
      size: 0.32,
      trail: fewer(l, 1, 3),
      delay: delay + 0.06 * i,
      ...(i === 0 && hit && { onHit }),
    });
  }
}

function playShot(l: LandState, shot: WarShot, t: number, d: number): void {
  const { ctx } = l;
  const delay = (shot.at ?? 0) * d;
  const shooter = ctx.builds.get(shot.from);
  if (shooter && (shot.fromWall || shooter.kind === 'wall' || shooter.kind === 'gate'))
    drawBows(l, (wall) => (wall === shooter.id ? t + delay : null));
  const from = ctx.posOf(shot.from)?.clone();
  const end = typeof shot.to === 'string' ? ctx.posOf(shot.to)?.clone() : ctx.cellPos(...shot.to).clone();
  if (!from || !end) return;
  if (shot.fire || shot.kind === 'fire' || shot.kind === 'fire_arrow') fireArrows(l, shot, from, end, delay);
  const wall = typeof shot.to === 'string' ? ctx.builds.get(shot.to) : undefined;
  if (shot.kind !== 'stone' || !wall || !WALL_PARTS.includes(wall.kind)) return;
  const away = from.setY(2.8).distanceTo(end.setY(STRUCK[wall.kind]!));
  const flight = Math.min(2, 0.9 + 0.04 * away);
  ctx.later(t + delay + 0.22 + flight, () => stoneOnWall(l, wall, shot.hit), 1);
}

export function playStep(l: LandState, step: WarStep, t: number, d: number): void {
  const { ctx, siege } = l;
  for (const { id } of step.join) joinForm(l, ctx.units.get(id), t);
  for (const side of ['a', 'b'] as const) setSideForm(l, side, step.formation[side], t + 0.1 * d, false);
  showCounters(l, step, t, d, l.siege.table ?? undefined);
  for (const u of ctx.units.values())
    if (u.kind === 'ram' && !u.dead) steerRam(l, u, step.units.find(({ id }) => id === u.id)?.engine, t, d);
  for (const event of step.events) playEvent(l, event, t, d);
  const { focus } = step;
  if (focus && !step.events.some(({ kind }) => kind === 'skill'))
    closeUp(l, ctx.cellPos(focus.x, focus.y), focus.importance, { near: focus.closeUp, t });
  for (const shot of step.shots) playShot(l, shot, t, d);
  ctx.later(t + 0.6 * d, () => scarWalls(l));
  for (const { id, burning } of step.units) {
    const u = burning ? ctx.units.get(id) : undefined;
    if (u) ignite(l, { u, p: ctx.unitWorld(u) }, t, 1.2 * d);
  }
  for (const { id, burning } of step.buildings) {
    const b = burning ? ctx.builds.get(id) : undefined;
    if (b) ignite(l, { b }, t, 1.2 * d, 1.2);
  }
  siege.pouring = step.pouring;
  countLosses(l);
}
