/** Squads walk from cell to cell, turn, spread for a fight, and carry their figures along. */

import { Vector2, Vector3 } from 'three';
import { approach, clamp, damp, shortAngle, smooth01, turnTowards } from '../../../core/motion.ts';
import { chebTo, fwdYaw, RAM_AT, rearward } from '../grid.ts';
import { liftU, onField, posOf, unitWorld } from '../places.ts';
import { abilities } from '../rules.ts';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { GONE } from './commander-acts.ts';
import { drawSquad, hideSquad } from './figures.ts';
import { walks } from './poses.ts';

/** In every frame, before buildings and corpses. */
export function frameUnits(s: BattleState, t: number, dt: number): void {
  for (const u of s.units.values()) {
    if (u.placed && !u.gone) move(s, u, t, dt);
    // Walking off the field may have been its last move.
    if (!u.placed || u.gone) hideSquad(u);
    else drawSquad(s, u, t, dt);
    if (u.kind === 'commander' && u.hurtAt !== null && t >= u.hurtAt + GONE) u.gone = true;
  }
}

const [here, there, way] = [new Vector3(), new Vector3(), new Vector2()];

function move(s: BattleState, u: SquadState, t: number, dt: number): void {
  const share = clamp((t - u.t0) / Math.max(0.05, u.dur), 0, 1);
  if (u.hopFrom) u.cur.lerpVectors(u.hopFrom, u.to, smooth01(share));
  else u.cur.lerpVectors(u.from, u.to, share);
  if (share === 1) u.hopFrom = null;
  walkOff(s, u, share, dt);
  if (!u.shown || u.shown.distanceTo(u.cur) > 3) u.shown = u.cur.clone();
  u.shown.lerp(u.cur, damp(1 / 0.14, dt));
  const turned = turn(s, u, t, dt);

  const spread = u.state === 'fight' && !u.cheer ? 1 : u.state === 'rout' ? 0.55 : u.dead ? 0.6 : 0;
  u.mix += (spread - u.mix) * approach(2.2, dt);
  const fights = !u.cheer && (u.state === 'fight' || u.state === 'shoot');
  u.armed += ((fights ? 1 : 0) - u.armed) * approach(6, dt);
  u.joy += ((u.cheer ? 1 : 0) - u.joy) * approach(5, dt);
  u.hpShow += (u.hp / Math.max(1, u.hpMax) - u.hpShow) * approach(3, dt);
  settle(s, u, t, turned);
}

/** Rows a second of those who were called back, and of those who run. */
const LEAVE = 1.3;
const ROUT = 0.9;

/** They go by themselves, whatever the steps do. */
function walkOff(s: BattleState, u: SquadState, share: number, dt: number): void {
  const runs = u.state === 'rout' && (share === 1 || !s.steps.playing);
  if (u.dead || !(u.leaving || runs)) return;
  u.cur.y += rearward(u.side) * (u.leaving ? LEAVE : ROUT) * dt;
  u.from.copy(u.cur);
  u.to.copy(u.cur);
  if (u.cur.y > -3 && u.cur.y < s.grid.rows + 2) return;
  u.gone = true;
  if (u.leaving) u.dead = true;
}

/** What a gun on its way back keeps its front to: its target, else the enemy next to it. */
function threat(s: BattleState, u: SquadState): Vector3 | null {
  const target = s.units.get(u.target ?? '');
  if (target && onField(target)) return unitWorld(s, target, there);
  let found: SquadState | null = null;
  let least = 2.5;
  for (const foe of s.units.values()) {
    if (foe.side === u.side || !onField(foe)) continue;
    const away = Math.max(Math.abs(foe.cur.x - u.from.x), Math.abs(foe.cur.y - u.from.y));
    if (away >= least) continue;
    least = away;
    found = foe;
  }
  return found && unitWorld(s, found, there);
}

/** Whether a ram knocks from there; one in a breach is nearer. */
const atGate = ({ builds }: BattleState, { x, y }: Vector2) =>
  [...builds.values()].some((b) => Math.abs(chebTo([x, y], b) - RAM_AT) < 0.01);

/** Where it wants to face. */
function heading(s: BattleState, u: SquadState, t: number): number {
  const ahead = fwdYaw(u.side);
  if (u.leaving || u.state === 'rout') return ahead + Math.PI;
  unitWorld(s, u, here);
  const facing = (to: Vector3) => Math.atan2(to.x - here.x, to.z - here.z);
  if (['fight', 'shoot', 'climb'].includes(u.state) && posOf(s, u.target, there)) return facing(there);
  if (!walks(u, t)) return ahead;
  way.subVectors(u.to, u.from);
  if (u.kind === 'ram' && way.length() < 0.9) {
    // To the middle of its gate and back to its cell, a ram moves aside.
    if (u.ramming || atGate(s, u.from)) return ahead;
    // So it does to where the server sees it, and turns only where it is sent farther. A slow one's whole steps are short.
    if (way.length() < 0.9 * abilities(u).speed) {
      if (u.ordered && u.stance === 'attack' && posOf(s, u.target, there)) return facing(there);
      if (!u.ordered || !u.goal) return ahead;
      way.set(...u.goal).sub(u.from);
      if (way.length() < 0.6) return ahead;
    }
  }
  if (u.kind === 'catapult' || u.kind === 'cannon') {
    const foe = threat(s, u);
    if (foe && way.y * (foe.x - here.x) + way.x * (foe.z - here.z) < 0) return facing(foe);
  }
  return Math.atan2(way.y, way.x);
}

/** Turns it, leaning into the turn; gives by how much. */
function turn(s: BattleState, u: SquadState, t: number, dt: number): number {
  const before = u.yaw;
  u.yaw = turnTowards(u.yaw, heading(s, u, t), approach(4, dt));
  const turned = shortAngle(u.yaw - before);
  const lean = clamp((-0.05 * turned) / Math.max(0.001, dt), -0.2, 0.2);
  u.roll += (lean - u.roll) * approach(6, dt);
  return turned;
}

/** Within this way of a close camera everybody is placed anew, so that nobody stands in the lens. */
const CLOSE = 6;

/** Counts the frames in which nothing about a squad moves: its soldiers stay as they are then. */
function settle(s: BattleState, u: SquadState, t: number, turned: number): void {
  const { close } = s.cam;
  const lift = liftU(s, u);
  const still =
    !walks(u, t) &&
    !u.hopFrom &&
    !u.leaving &&
    !u.cheer &&
    !(u.general && u.general.slot >= 0) &&
    u.mix < 0.01 &&
    u.state !== 'fight' &&
    u.state !== 'rout' &&
    Math.abs(turned) < 0.0001 &&
    Math.abs(u.roll) < 0.005 &&
    u.shown!.distanceTo(u.cur) < 0.001 &&
    t - u.knockedAt > 0.4 &&
    t - u.castAt > 1.4 &&
    t - u.chargeAt > 0.8 &&
    // What stands under them breaks, and decks rock.
    lift === u.lift &&
    !s.naval?.shipOf(u.id) &&
    u.soldiers.every(({ downAt }) => downAt === null) &&
    !(close && unitWorld(s, u, here).distanceTo(close) < CLOSE);
  u.lift = lift;
  u.still = still ? u.still + 1 : 0;
}
