/** What a step of the server means at walls and gates, laid out over its time. */

import { Vector2, type Vector3 } from 'three';
import type { SquadUpdate, WarEvent, WarOpen, WarShot, WarStep } from '../records.ts';
import { L } from '../screen/words.ts';
import type { BuildingState, SquadState } from '../squad.ts';
import { closeUp } from './closeups.ts';
import { middleOf, showCounters } from './counters.ts';
import { ignite } from './fires.ts';
import { joinForm, setSideForm } from './formations.ts';
import { type GateRig, gateFall } from './gates.ts';
import { climbUp, drawBows, setLadder } from './guards.ts';
import { countLosses } from './losses.ts';
import { breach, scarWalls, stoneOnWall } from './masonry.ts';
import { dust, fewer, type LandState, scatter } from './state.ts';

export interface Siege {
  /** What each ram's engine does in this step. */
  readonly tasks: Map<string, string>;
  /** First times that have had their look. */
  readonly seen: Set<string>;
  /** Squads that run in through a broken gate. */
  pouring: readonly string[];
  pouredAt: number;
  /** What counters what, where the battle has a table of its own. */
  table: WarOpen['counters'];
}

export const createSiege = (): Siege => ({ tasks: new Map(), seen: new Set(), pouring: [], pouredAt: 0, table: null });

export function clearSiege({ siege }: LandState): void {
  siege.tasks.clear();
  siege.seen.clear();
  siege.pouring = [];
  siege.table = null;
}

/** Rams stand this far before the middle of what they knock at, in cells. */
const BEFORE = 0.78;
const NEAR = 1.6;
const RAMMED = ['wall', 'gate', 'palisade', 'arrow_tower'];

/** True the first time. */
function first({ siege }: LandState, key: string): boolean {
  if (siege.seen.has(key)) return false;
  siege.seen.add(key);
  return true;
}

function steerRam(l: LandState, u: SquadState, engine: SquadUpdate['engine'], t: number, d: number): void {
  const { ctx, siege, gates } = l;
  const b = ctx.builds.get(engine?.target ?? u.target ?? '');
  if (engine) siege.tasks.set(u.id, engine.task);
  else siege.tasks.delete(u.id);
  const rams = engine?.task === 'ram';
  const gate = b?.kind === 'gate';
  if (rams && b && first(l, `${u.id}>${b.id}`))
    closeUp(l, gates.rigs.get(b.id)?.front ?? b.pos, 4, { near: gate, aside: gate, t: t + 0.3 * d });
  if (!b || !RAMMED.includes(b.kind) || b.st === 'broken' || (u.state !== 'fight' && !rams)) {
    u.ramming = null;
    return;
  }
  const { x, y } = middleOf(b);
  if (Math.abs(u.to.x - x) > NEAR || Math.abs(u.to.y - y) > NEAR) return;
  u.to.set(x, y + (u.side === 'a' ? -BEFORE : BEFORE));
  u.ramming = b.id;
}

const GOLD = '#ffe08a';

interface Told {
  l: LandState;
  event: WarEvent;
  t: number;
  d: number;
  u: SquadState | undefined;
  b: BuildingState | undefined;
  /** Does something at a share of the step. */
  at(share: number, act: () => void): void;
}

const cellOf = ({ l, event }: Told): Vector2 | null =>
  event.x === undefined ? null : new Vector2(event.x, event.y ?? l.ctx.wallRow());

/** The damage that a building takes, over its middle. */
function harm({ l, event, at }: Told, b: BuildingState | undefined, share: number, colour: string, pop: number): void {
  const dmg = Math.round(event.dmg);
  if (b && dmg) at(share, () => l.ctx.floatText({ cur: middleOf(b) }, `-${dmg}`, colour, true, pop));
}

function smoke({ ctx }: LandState, p: Vector3, count: number, y: number, big: number): void {
  ctx.fx().smoke({ x: p.x, y, z: p.z }, count, ctx.now(), 0x3a3430, big);
}

function burns(told: Told): void {
  const { l, event, t, d, u, b, at } = told;
  if (u) ignite(l, { u, p: l.ctx.unitWorld(u) }, t, 1.3 * d);
  if (!b) return;
  ignite(l, { b }, t, 1.3 * d, 1.8);
  const p = b.pos.clone().setY(1);
  at(0.45, () => {
    const vfx = l.ctx.vfx();
    const flame = {
      col: 0xff8a2a,
      speed: 1.2,
      up: 2.4,
      life: 0.7,
      size: 0.45,
      size1: 0.08,
      grav: -1,
      spread: 1.2,
      stretch: 0,
    };
    vfx.burst(p, fewer(l, 6, 12), flame);
    vfx.flash(p, 2.2, { col: 0xffa040, life: 0.3, alpha: 0.7 });
    smoke(l, p, 5, 1.6, 1.6);
  });
  if (event.kind === 'burn') {
    harm(told, b, 0.5, '#ff8a3a', 1.2);
    return;
  }
  at(0.4, () => l.ctx.floatText({ cur: middleOf(b) }, L('着火了！'), '#ff9a4a', true, 1.6));
  if (first(l, `fire ${b.id}`)) closeUp(l, b.pos, 4, { near: true, t: t + 0.2 * d });
}

function ladderUp(told: Told): void {
  const { l, u, t, at } = told;
  const { ctx } = l;
  const cell = cellOf(told);
  const text = L('云梯搭上城墙');
  if (cell) {
    at(0.4, () => {
      dust(l, setLadder(l, cell.x, cell.y, u?.side ?? 'a').top, 6, 1);
      ctx.floatText({ cur: cell }, text, GOLD, true, 1.4);
    });
    closeUp(l, ctx.cellPos(cell.x, cell.y), 4, { near: true, aside: true, t });
  } else if (u)
    at(0.5, () => {
      const yaw = ctx.fwdYaw(u.side);
      const p = ctx.unitWorld(u).clone();
      p.set(p.x + Math.sin(yaw), 2.2, p.z + Math.cos(yaw));
      dust(l, p, 8, 1.2);
      ctx.vfx().burst(p, 6, { col: 0xd0a060, speed: 3, up: 1, life: 0.4, size: 0.05, grav: 9 });
      ctx.sfx('war_impact', p, 0.6);
      ctx.floatText(u, text, GOLD, true);
    });
}

function overTheWall(told: Told): void {
  const { l, event, u, t, at } = told;
  const { ctx } = l;
  const wall = event.kind === 'climbWall';
  const text = L(wall ? '登上墙头！' : '登城！');
  const cell = cellOf(told);
  if (cell) {
    at(0.3, () => {
      // A pet needs no ladder.
      if (!(u?.cmd && u.kind === 'commander')) climbUp(l, cell.x, cell.y, u?.side ?? 'a', fewer(l, 2, 4), ctx.now());
      ctx.floatText({ cur: cell }, text, GOLD, false, 1.4, 1.6);
      if (u) ctx.sfx('war_charge', ctx.unitWorld(u), 0.8);
    });
    if (wall) closeUp(l, ctx.cellPos(cell.x, cell.y), 4, { near: true, aside: true, t });
  } else if (u)
    at(0.4, () => {
      ctx.floatText(u, text, GOLD);
      if (!wall) ctx.sfx('war_charge', ctx.unitWorld(u), 0.8);
    });
}

function gateBreaks({ l, event, t, at }: Told): void {
  const rigs = [...l.gates.rigs.values()];
  const rig: GateRig | undefined = event.id ? l.gates.rigs.get(event.id) : (rigs.find(({ fell }) => !fell) ?? rigs[0]);
  if (!rig) return;
  at(0.5, () => gateFall(l, rig, l.ctx.now()));
  closeUp(l, rig.front, 5, { near: true, aside: true, t });
}

const EVENTS: Readonly<Record<string, (told: Told) => void>> = {
  ram(told) {
    const { l, event, t } = told;
    const gate = event.gate ?? '';
    const rig = l.gates.rigs.get(gate);
    if (rig && first(l, `ram ${gate}`)) closeUp(l, rig.front, 4, { near: true, aside: true, t });
    harm(told, l.ctx.builds.get(gate), 0.5, '#ffb070', 1.5);
  },
  ladderSet: ladderUp,
  ignite: burns,
  burn: burns,
  buildingBroken({ l, event, b, t, at }) {
    if (!b || event.by !== 'fire') return;
    at(0.5, () => {
      l.ctx.floatText({ cur: middleOf(b) }, L('烧塌了！'), '#ff7a3a', true, 1.7);
      smoke(l, b.pos, 14, 0.8, 2);
    });
    ignite(l, { b }, t, 9, 1.2);
  },
  climbWall: overTheWall,
  ladderUp: overTheWall,
  bombard(told) {
    const { l, event, t, d } = told;
    const b = l.ctx.builds.get(event.target ?? '');
    if (b && first(l, `stones ${b.id}`)) closeUp(l, b.pos, 4, { t: t + 0.2 * d });
    harm(told, b, 0.75, '#ffb070', 1.5);
  },
  gateBroken: gateBreaks,
  gateBreach: gateBreaks,
  wallBreach({ l, b, at }) {
    if (b) at(0.55, () => breach(l, b));
  },
  wallVolley({ l, event, t, d }) {
    const all = event.units.length === 0;
    drawBows(l, (wall) => (all || event.units.includes(wall) ? t + d * (0.05 + 0.15 * l.ctx.rnd()) : null));
  },
};

/** They bring a look of their own, whatever importance they name. */
const OWN_LOOK = ['skill', 'gateBroken', 'gateBreach'];

function playEvent(l: LandState, event: WarEvent, t: number, d: number): void {
  const { ctx } = l;
  const id = event.unit ?? event.id ?? '';
  const told: Told = { l, event, t, d, u: ctx.units.get(id), b: ctx.builds.get(event.id ?? ''), at: () => {} };
  told.at = (share, act) => ctx.later(t + share * d, act, d);
  if (Object.hasOwn(EVENTS, event.kind)) EVENTS[event.kind]!(told);
  if (!OWN_LOOK.includes(event.kind)) closeUp(l, ctx.posOf(event.id), event.importance, { t });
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
      ...{ dur: 0.75, h: arc, col: 0xff8a2a, size: 0.32, trail: fewer(l, 1, 3), delay: delay + 0.06 * i },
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

/** Dust under those who run in. */
export function framePouring(l: LandState, t: number): void {
  const { siege, ctx } = l;
  const beat = Math.floor(4 * t);
  if (siege.pouring.length === 0 || beat === siege.pouredAt) return;
  siege.pouredAt = beat;
  for (const id of siege.pouring) {
    const u = ctx.units.get(id);
    if (u && !u.dead) dust(l, ctx.unitWorld(u).clone().setY(0.12), 2, 1);
  }
}
