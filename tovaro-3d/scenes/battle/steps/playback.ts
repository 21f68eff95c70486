/** One step of the server, laid out over its time. */

import { out, postUnits } from '../answers.ts';
import { placeBuilding, refreshWallTop, stateOf } from '../field/buildings.ts';
import { setCapture } from '../field/capture.ts';
import { fire } from '../fight/missiles.ts';
import { rageInfo, skillFx } from '../fight/skills.ts';
import { rearward } from '../grid.ts';
import { believes } from '../hands/orders.ts';
import { computeSel, select } from '../hands/selection.ts';
import type { BuildingUpdate, SquadUpdate, WarStep, WarUnit } from '../records.ts';
import type { SquadState } from '../squad.ts';
import { buildUnit, isLost } from '../squads/squads.ts';
import type { BattleState } from '../state.ts';
import { playEvents } from './events.ts';
import { playNavy } from './navy.ts';

/** Starts a step at `t`; it plays for `dur` seconds. */
export function applyStep(s: BattleState, step: WarStep, t: number, dur: number): void {
  const at = (share: number, act: () => void) => s.clock.later(t + share * dur, act);
  if (step.forces) s.strength.now = step.forces;
  if (step.endsAt !== undefined) s.endsAt = step.endsAt;
  for (const u of s.units.values()) {
    for (const end of [u.from, u.to]) end.copy(u.cur);
    Object.assign(u, { t0: t, dur, hopFrom: null });
  }
  for (const d of step.join) join(s, d);
  for (const id of step.leave) leave(s, s.units.get(id));
  for (const update of step.units) move(s, update);
  const { capture } = step;
  if (capture) at(0.2, () => setCapture(s, capture));
  for (const shot of step.shots) at(shot.at ?? 0.35 * s.rnd(), () => fire(s, shot));
  for (const update of step.buildings) at(0.55, () => damage(s, update));
  for (const [i, cast] of step.skills.entries()) {
    const u = s.units.get(cast.commander);
    if (cast.slot === 2) at(0.3 + 0.1 * i, () => s.land.skill2(cast));
    else {
      if (u?.cmd && u.side === s.mySide) {
        u.rage = 0;
        out(s, { type: 'warSkill', unitId: u.id, ok: true, cast: true, ...rageInfo(s, u, true) });
      }
      at(0.3 + 0.1 * i, () => skillFx(s, cast, s.clock.now));
    }
  }
  playEvents(s, step, t, dur);
  playNavy(s, step, t, dur);
  s.land.step(step, t, dur);
  if (s.hands.selected) computeSel(s);
  const { mark } = s.hands;
  if (mark && !mark.chase && t - mark.t > 1.2 * dur) s.hands.mark = null;
  postUnits(s);
}

function join(s: BattleState, d: WarUnit): void {
  if (s.units.has(d.id)) return;
  s.battle!.units.push(d);
  const u = buildUnit(s, d);
  s.units.set(d.id, u);
  s.strength.reserve[d.side] = Math.max(0, s.strength.reserve[d.side] - 1);
  u.from.y += 3 * rearward(d.side);
  u.cur.copy(u.from);
  Object.assign(u, { t0: s.steps.playing!.t0, dur: s.steps.playing!.dur });
}

function leave(s: BattleState, u: SquadState | undefined): void {
  if (!u || u.dead) return;
  Object.assign(u, { leaving: true, gone: true, state: 'move', target: null, manual: false });
  if (u.id === s.hands.selected) select(s, null);
}

/** A squad's own part of the step. */
function move(s: BattleState, update: SquadUpdate): void {
  const u = s.units.get(update.id);
  if (!u) return;
  const { pos, hp, men, rage, state, target, manual, stance, goal } = update;
  if (hp !== undefined) u.hp = hp;
  if (men !== undefined) u.men = men;
  if (u.leaving) return;
  if (rage !== undefined) u.rage = rage;
  if (state !== undefined) u.state = state;
  if (target !== undefined) u.target = target;
  if (manual !== undefined) u.manual = manual;
  if (stance !== undefined) u.stance = stance;
  if (goal !== undefined) u.goal = goal;
  if (pos && believes(s, u, pos)) {
    u.to.set(...pos);
    if (!u.placed) for (const end of [u.from, u.cur]) end.set(...pos);
    Object.assign(u, { placed: true, gone: false, still: 0 });
  }
  if (isLost(u)) Object.assign(u, { state: 'dead', dead: true, men: 0, gone: !u.machine });
}

function damage(s: BattleState, { id, hp, state }: BuildingUpdate): void {
  const b = s.builds.get(id);
  if (!b) return;
  b.hp = hp ?? b.hp;
  const st = state ?? stateOf(b.hp, b.hpMax);
  if (st === b.st) return;
  b.st = st;
  placeBuilding(s, b);
  if (b.kind === 'wall') refreshWallTop(s);
}
