/** Squads in a step: they come and go, move, meet, and lose men. */

import { Vector3 } from 'three';
import { set } from '../../../core/set.ts';
import { T } from '../../../services/text/text.ts';
import { hitUnit } from '../fight/hits.ts';
import { fillRanks, fling, scheduleLosses } from '../fight/losses.ts';
import { sfx } from '../fight/sound.ts';
import { inField, rearward } from '../grid.ts';
import { believes } from '../hands/orders.ts';
import { isOurs, liftU, onField, unitWorld, withdraws } from '../places.ts';
import type { SquadUpdate, WarUnit } from '../records.ts';
import { floatText } from '../screen/floats.ts';
import { hear, redraw, type SquadState } from '../squad.ts';
import { cmdDown } from '../squads/commander.ts';
import { isMine } from '../squads/new-squad.ts';
import { buildUnit, freeUnit, isLost, reshuffle } from '../squads/squads.ts';
import type { BattleState } from '../state.ts';

/** Light and sound that come so much too late are left out. */
export const LATE = 0.5;

/** Lets everybody do what the server has told last, until this step tells of them. */
export function anchor(s: BattleState, t: number, dur: number): void {
  for (const u of s.units.values()) {
    // Frames may have been missing: the picture is no measure of how far they came.
    if (t >= u.t0 + u.dur) u.cur.copy(u.to);
    u.from.copy(u.cur);
    set(u, { t0: t, dur, hopFrom: null });
    if (u.dead || u.leaving) continue;
    if (u.ordered && t >= u.ordered.until) u.ordered = null;
    const { pos, ...doing } = u.told;
    if (!u.ordered) set(u, doing);
    // Who walks by order waits for the server's word, and those who run find their way themselves.
    if (u.ordered || u.state === 'rout') u.to.copy(u.cur);
    else if (pos) u.to.set(...pos);
  }
}

/** Rows that a new squad walks in this step. */
const WAY_IN = 3;

/** Adds a squad, or brings back one that waited for its place, has left the field or fell. */
export function join(s: BattleState, d: WarUnit, t: number, dur: number): void {
  const known = s.units.get(d.id);
  if (known && onField(known) && !withdraws(known)) return;
  if (known) freeUnit(known);
  s.battle!.units = [...s.battle!.units.filter(({ id }) => id !== d.id), d];
  const u = buildUnit(s, d);
  s.units.set(d.id, u);
  if (d.mine) for (const one of s.units.values()) one.mine = isMine(s, one.record);
  s.strength.reserve[d.side] = Math.max(0, s.strength.reserve[d.side] - 1);
  if (!u.placed || u.dead) return;
  const back = rearward(d.side);
  // Nobody arrives on top of the wall.
  if (Math.round(u.to.y) === s.grid.wallRow) u.to.y += back;
  u.from.copy(u.to).y += WAY_IN * back;
  u.cur.copy(u.from);
  set(u, { t0: t, dur, state: d.state ?? 'move' });
}

/** Squads walk off the field, and their pets with them; one that fights alone withdraws. */
export function leave(s: BattleState, u: SquadState | undefined, t: number, dur: number): void {
  if (!u || u.dead) return;
  if (u.kind === 'commander') cmdDown(s, u, t + 0.3 * dur);
  else redraw(u, { leaving: true, state: 'move', target: null, manual: false });
}

/** What a squad has lost in a step: men, and the share of its hit points. */
interface Loss {
  u: SquadState;
  men: number;
  share: number;
}

export function moveSquads(s: BattleState, updates: readonly SquadUpdate[], t: number, dur: number): void {
  const losses: Loss[] = [];
  for (const update of updates) {
    const u = s.units.get(update.id);
    if (!u || u.dead) continue;
    const { hp, men, state } = u;
    take(s, u, update, t, dur);
    if (u.leaving) continue;
    if (u.state !== state) turned(s, u, state, t, dur);
    if (u.machine && u.hp > hp) u.repairUntil = t + dur;
    if (isLost(u)) redraw(u, { state: 'dead', dead: true, men: 0 });
    if (hp - u.hp > 0.5 || u.men < men)
      losses.push({ u, men: Math.max(0, men - u.men), share: Math.max(0, hp - u.hp) / Math.max(1, u.hpMax) });
    if (u.men > men && !u.dead) fillRanks(s, u);
    scheduleLosses(s, u, t, dur);
    // A pet that leads its last men away withdraws with them.
    if (u.dead || u.hp <= 0) cmdDown(s, u, t + 0.5 * dur);
  }
  losses.sort((one, other) => other.men - one.men || other.share - one.share);
  s.clock.later(t + 0.4 * dur, () => show(s, losses), LATE);
}

/** Absent fields keep their value. */
function take(s: BattleState, u: SquadState, { told, hp, men, rage }: SquadUpdate, t: number, dur: number): void {
  if (hp !== undefined) u.hp = hp;
  if (men !== undefined) u.men = men;
  if (u.leaving) return;
  if (rage !== undefined) u.rage = rage;
  const { pos } = told;
  const ran = u.state === 'rout';
  if (pos && !u.placed) {
    for (const end of [u.from, u.to, u.cur]) end.set(...pos);
    redraw(u, { placed: true, gone: false, shown: null });
  } else if (pos && believes(s, u, pos)) {
    u.to.set(...pos);
    redraw(u);
  }
  hear(u, told);
  if (u.state === 'left') {
    hear(u, { state: 'idle' });
    leave(s, u, t, dur);
  }
  // Those who ran may be called together again, also from outside the field.
  const { pos: post } = u.told;
  if (!(ran || u.gone) || u.state === 'rout' || withdraws(u) || !post || !inField(s.grid, post)) return;
  u.gone = false;
  u.to.set(...post);
}

/** A squad begins to do something else. */
function turned(s: BattleState, u: SquadState, before: string, t: number, dur: number): void {
  if (u.state === 'fight') engage(s, u, before, t, dur);
  if (u.state === 'stunned')
    s.clock.later(t + 0.35 * dur, () => floatText(s, u, T('眩晕'), { colour: '#ffe08a', small: true }), LATE);
}

const [here, there] = [new Vector3(), new Vector3()];

/** Where a squad meets its target, this share of the way and this high over the ground they stand on. */
function meeting(s: BattleState, u: SquadState, foe: SquadState, share: number, high: number): Vector3 {
  unitWorld(s, u, here).setY(liftU(s, u));
  unitWorld(s, foe, there).setY(liftU(s, foe));
  const at = new Vector3().lerpVectors(here, there, share);
  return at.setY(at.y + high);
}

/** It charges, and its ranks loosen. */
function engage(s: BattleState, u: SquadState, before: string, t: number, dur: number): void {
  u.scatterSeed = 1000 * s.rnd();
  reshuffle(u);
  u.chargeAt = t;
  if (u.machine) return;
  const at = unitWorld(s, u).clone();
  if (before !== 'rout') sfx(s, 'war_charge', at, 0.8);
  if (u.on === 'elephant') sfx(s, 'war_elephant', at);
  const foe = s.units.get(u.target ?? '');
  if (!foe) return;
  s.clock.later(t + 0.3, () => contact(s, u, foe), LATE);
  if (u.on === 'horse') s.clock.later(t + 0.25 * dur, () => trample(s, u, foe), LATE);
}

function contact(s: BattleState, u: SquadState, foe: SquadState): void {
  const at = meeting(s, u, foe, 0.5, 0.6);
  s.vfx.ring({ x: at.x, y: at.y - 0.5, z: at.z }, 1.8, { col: 0xfff0d0, life: 0.4, alpha: 0.45 });
  s.vfx.burst(at, 8, { col: 0xffe0a0, speed: 4, size: 0.06, life: 0.3 });
  s.fx.dust(at, 4, s.clock.now);
}

/** Horses ride into their target. */
function trample(s: BattleState, u: SquadState, foe: SquadState): void {
  const t = s.clock.now;
  const at = meeting(s, u, foe, 0.6, 0.9);
  s.fx.hitFlash(at, 0.45, t);
  s.fx.sparks(at, 10, t, 0xfff0c0);
  s.fx.debris({ x: at.x, y: at.y - 0.7, z: at.z }, 8, t, 1, 0x8a7050);
  fling(s, foe, t, s.fx.lv > 0 ? 2 : 1, there.sub(here).setY(0).normalize());
  sfx(s, 'war_impact', at);
}

const COLOURS = { own: '#ff8a7a', foe: '#ffd27a' };

/** All that were hit flash; the worst losses are told in numbers. */
function show(s: BattleState, losses: readonly Loss[]): void {
  const t = s.clock.now;
  for (const { u } of losses) hitUnit(s, u, t, u.machine ? 0 : 0.5);
  for (const { u, men, share } of losses.slice(0, s.low ? 3 : 6)) {
    if (u.dead || (men === 0 && !u.machine)) continue;
    const lost = men > 0 ? `${Math.round(men)}` : `${Math.max(1, Math.round(100 * share))}%`;
    floatText(s, u, `-${lost}`, { colour: isOurs(s, u) ? COLOURS.own : COLOURS.foe, small: true });
  }
}
