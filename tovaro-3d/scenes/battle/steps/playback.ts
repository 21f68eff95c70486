/** One step of the server, laid out over its time. */

import { T, Tf } from '../../../services/text/text.ts';
import { out, postUnits } from '../answers.ts';
import { SIDES } from '../door/values.ts';
import { setCapture } from '../field/capture.ts';
import { fire, missileOf } from '../fight/missiles.ts';
import { rageInfo, skillFx } from '../fight/skills.ts';
import type { MoveMark } from '../hands/hands.ts';
import { computeSel } from '../hands/selection.ts';
import type { Forces, WarShot, WarSkillCast, WarStep } from '../records.ts';
import { barRise } from '../screen/banners.ts';
import { floatText } from '../screen/floats.ts';
import type { BattleState } from '../state.ts';
import { damage } from './buildings.ts';
import { playEvents } from './events.ts';
import { crewsOf, playNavy } from './navy.ts';
import { anchor, join, LATE, leave, moveSquads } from './squads.ts';

/** Starts a step at `t`; it plays for `dur` seconds. */
export function applyStep(s: BattleState, step: WarStep, t: number, dur: number): void {
  const { capture } = step;
  if (step.forces) count(s, step.forces);
  if (step.endsAt !== undefined) s.endsAt = step.endsAt;
  anchor(s, t, dur);
  for (const d of step.join) join(s, d, t, dur);
  for (const id of step.leave) leave(s, s.units.get(id), t, dur);
  if (capture) s.clock.later(t + 0.2 * dur, () => setCapture(s, capture));
  // Who is aboard goes by the ships of this step.
  playNavy(s, step, t, dur);
  const crews = crewsOf(s, step);
  moveSquads(s, [...crews, ...step.units], t, dur);
  // Their ship sails, they only stand on it.
  for (const { id } of crews) s.units.get(id)!.from.copy(s.units.get(id)!.to);
  for (const shot of [...step.shots, ...ownShots(s, step)])
    s.clock.later(t + leavesAt(s, shot, step) * dur, () => fire(s, shot), LATE);
  for (const update of step.buildings) s.clock.later(t + 0.55 * dur, () => damage(s, update));
  for (const [i, skill] of step.skills.entries()) cast(s, skill, t + (0.3 + 0.1 * i) * dur);
  playEvents(s, step, t, dur);
  s.land.step(step, t, dur);
  if (s.hands.selected) computeSel(s);
  const { mark } = s.hands;
  if (mark && (mark.chase ? refused(s, mark) : t - mark.t > 1.2 * dur)) s.hands.mark = null;
  postUnits(s);
}

/** Whether a squad that was sent after somebody does something else, now that the server's word counts again. */
function refused({ units }: BattleState, { uid, attack }: MoveMark): boolean {
  const u = units.get(uid);
  return !u || (!u.ordered && u.stance !== 'attack' && u.target !== attack);
}

/** Takes the new numbers, and tells why one has risen. */
function count(s: BattleState, forces: Forces): void {
  const { now } = s.strength;
  s.strength.now = forces;
  for (const side of now ? SIDES : []) {
    const [old, next] = [now![side], forces[side]];
    const more = Math.max(0, next.alive - old.alive);
    const back = Math.min(more, Math.max(0, (old.routed ?? 0) - (next.routed ?? 0)));
    if (back > 0) barRise(s, side, Tf('溃兵归队 +{n}', { n: Math.round(back) }));
    if (more > back) barRise(s, side, Tf('援兵 +{n}', { n: Math.round(more - back) }));
  }
}

/** Squads that shoot although the step tells of no shot. */
function ownShots(s: BattleState, { shots }: WarStep): WarShot[] {
  const told = new Set(shots.map(({ from }) => from));
  return [...s.units.values()]
    .filter((u) => u.state === 'shoot' && u.target && !u.dead && !told.has(u.id))
    .map(({ id, target }) => ({ from: id, to: target!, hit: true, fire: false, fromWall: false }));
}

/** The share of the step after which a shot leaves. The guns of a ship fire one after another, ships in between. */
function leavesAt(s: BattleState, shot: WarShot, { shots }: WarStep): number {
  const { from, at, gun } = shot;
  if (at !== undefined) return at;
  if (gun === undefined || missileOf(s, shot) !== 'cannon' || !s.naval?.shipLocal(from)) return 0.35 * s.rnd();
  const guns = shots.filter((other) => other.from === from && missileOf(s, other) === 'cannon').length;
  return 0.04 + (gun % 14) * Math.min(0.1, 0.8 / guns) + (from.charCodeAt(from.length - 1) % 3) * 0.02;
}

function cast(s: BattleState, skill: WarSkillCast, at: number): void {
  const u = s.units.get(skill.commander);
  if (skill.slot === 2) {
    s.clock.later(at, () => s.land.skill2(skill), LATE);
    return;
  }
  if (u?.led && u.mine) {
    u.rage = 0;
    out(s, { type: 'warSkill', unitId: u.id, ok: true, cast: true, ...rageInfo(s, u, true) });
  }
  if (!skill.commander || !(skill.skill || skill.skillId)) return;
  s.clock.later(at, () => skillFx(s, skill, s.clock.now), LATE);
  const stunned = skill.stunned.flatMap((id) => s.units.get(id) ?? []);
  const stun = () => {
    for (const one of stunned) floatText(s, one, T('眩晕'), { colour: '#ffe08a', small: true });
  };
  if (stunned.length > 0) s.clock.later(at + 0.45, stun, LATE);
}
