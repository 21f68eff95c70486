/** A siege engine in a frame: it rolls, strikes and shoots, and its crew goes with it. */

import { Matrix4, Quaternion, Vector3 } from 'three';
import { damp, wrap } from '../../../core/motion.ts';
import { killSoldier } from '../fight/losses.ts';
import { unitWorld } from '../places.ts';
import type { SoldierSlot, SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { walks } from './poses.ts';

const { sin, cos, abs, floor, PI } = Math;
const UP = new Vector3(0, 1, 0);

const [here, at, size] = [new Vector3(), new Vector3(), new Vector3()];
const turn = new Quaternion();
const place = new Matrix4();
const parts = { arm: new Matrix4(), ram: new Matrix4(), ladder: new Matrix4(), gun: new Matrix4() };

/** Where a barrel is after its shot: it jumps back, and slowly comes forward again. */
export const recoil = (since: number): number =>
  since < 0 || since > 0.7 ? 0 : -0.25 * (since < 0.08 ? since / 0.08 : 1 - (since - 0.08) / 0.62);

/** A catapult's arm: thrown in a quarter of a second, wound down in the rest of two. */
const thrown = (since: number): number =>
  since < 0 || since > 2 ? 0 : 0.95 * (since < 0.25 ? since / 0.25 : 1 - (since - 0.25) / 1.75);

/** The head of a ram, at its foremost whenever 1.6 · t passes a whole number. */
function knock(t: number): number {
  const share = 1.6 * t - floor(1.6 * t);
  return share < 0.7 ? -0.6 * sin((share / 0.7) * (PI / 2)) : -0.6 + (0.9 * (share - 0.7)) / 0.3;
}

/** Of all wheels. */
const WHEEL = 0.4;
/** The share of a ladder's way in a second. */
const RAISE = 3;

/** For each engine that is drawn. */
export function frameMachine(s: BattleState, u: SquadState, t: number, dt: number): void {
  const engine = u.engine!;
  const moving = walks(u, t);
  const scale = u.kind === 'tower_cart' ? 0.8 : 0.85;
  const since = t - u.fireAt;
  unitWorld(s, u, here);
  roll(u, scale);
  // A ladder that breaks under its climbers stays up until they have fallen.
  const raised = u.state === 'climb' || (u.dead && u.ladderUp > 0.5);
  u.ladderUp += ((raised ? 1 : 0) - u.ladderUp) * damp(RAISE, dt);
  parts.arm.makeRotationX(u.kind === 'catapult' ? thrown(since) : 0);
  parts.gun.makeTranslation(0, 0, recoil(since));
  const hasGate = u.ramming !== null && s.builds.get(u.ramming)?.look !== 'broken';
  const knocks = u.kind === 'ram' && (u.state === 'fight' || hasGate) && !u.dead;
  parts.ram.makeTranslation(0, 0, knocks ? knock(t) : 0);
  parts.ladder.makeRotationX(0.62 * (1 - u.ladderUp));
  turn.setFromAxisAngle(UP, u.yaw);
  at.copy(here).setY(moving ? 0.03 * abs(sin(7 * t)) : 0);
  engine.batch.set(engine.slot, place.compose(at, turn, size.setScalar(scale)), parts);
  engine.batch.setLookGait(engine.slot, u.wheelTurn * WHEEL, moving ? 1 : 0);

  for (const one of u.crew) {
    if (one.slot < 0 || falls(s, u, one, t)) continue;
    if (engine.look === 'broken') one.dieAt ??= t + 0.5 * s.rnd();
    else stand(u, one, one.spot.x, hop(u, one, moving, t), one.spot.z);
  }
  for (const [i, one] of u.extras.entries()) {
    if (u.kind === 'ladder') {
      if (!raised) {
        // Nobody sees them, nor how they fall.
        if (u.dead) one.batch.release(one.slot);
        else one.batch.hide(one.slot);
        continue;
      }
      const up = 3.4 * wrap(0.35 * t + i / u.extras.length, 1);
      one.spot.set(0.05, (0.6 + up * cos(0.62)) * scale, (up * sin(0.62) - 0.5) * scale - 0.15);
      one.scattered.copy(one.spot);
    }
    if (one.slot < 0 || falls(s, u, one, t)) continue;
    stand(u, one, one.spot.x, u.kind === 'ladder' ? one.spot.y : (one.spot.y * scale) / 0.85, one.spot.z);
  }
}

/** Wheels follow the way, backwards too, but not where the engine was put. */
function roll(u: SquadState, scale: number): void {
  u.wheelsAt ??= here.clone();
  const [dx, dz] = [here.x - u.wheelsAt.x, here.z - u.wheelsAt.z];
  u.wheelsAt.copy(here);
  const ahead = dx * sin(u.yaw) + dz * cos(u.yaw);
  const come = Math.hypot(dx, dz) * (ahead < 0 ? -1 : 1);
  if (abs(come) < 2) u.wheelTurn = wrap(u.wheelTurn + come / (WHEEL * scale), 2 * PI);
}

const hop = ({ cheer }: SquadState, { phase }: SoldierSlot, moving: boolean, t: number): number =>
  cheer ? 0.32 * abs(sin(6 * t + phase)) : moving ? 0.08 * abs(sin(10 * t + phase)) : 0;

function falls(s: BattleState, u: SquadState, one: SoldierSlot, t: number): boolean {
  if (one.dieAt === null || t < one.dieAt) return false;
  killSoldier(s, u, one, t);
  return true;
}

/** Places one of the crew in the engine's frame. */
function stand(u: SquadState, one: SoldierSlot, x: number, y: number, z: number): void {
  const [aside, ahead] = [sin(u.yaw), cos(u.yaw)];
  at.set(here.x + x * ahead + z * aside, y, here.z - x * aside + z * ahead);
  one.batch.set(one.slot, place.compose(at, turn, size.setScalar(one.scale)));
}
