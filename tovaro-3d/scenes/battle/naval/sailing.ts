/** How ships reach the places that the server gives them: evenly through a step, each with its own bow ahead. */

import { Vector3 } from 'three';
import { approach, damp, shortAngle } from '../../../core/motion.ts';
import { probe } from '../../../services/probe.ts';
import { CELL } from '../grid.ts';
import { afloat, type ShipState } from './ship.ts';
import type { NavalState } from './state.ts';
import { afloatShips } from './whereabouts.ts';

/** Two ships keep this share of their lengths apart: a bow stays clear of the next one's stern. */
const APART = 0.51;
/** How far a ship is pushed off its course at most, as a share of its length. */
const ASIDE = 1.2;

const away = new Vector3();

function separate(n: NavalState, dt: number): void {
  const fleet = afloatShips(n);
  for (const [i, a] of fleet.entries())
    for (const b of fleet.slice(i + 1)) {
      const least = (a.look.len + b.look.len) * APART;
      away.subVectors(b.pos, a.pos).setY(0);
      if (away.length() >= least) continue;
      if (away.length() < 0.001) away.set(a.d.side === 'b' ? -1 : 1, 0, 0.3);
      away.setLength((least - away.length()) * approach(6, dt) * 0.5);
      for (const own of [b.pos, b.off]) own.add(away);
      for (const own of [a.pos, a.off]) own.sub(away);
    }
  // Slowly back on course, or the server's places would pull them together again.
  for (const { off, look } of fleet) off.multiplyScalar(1 - damp(0.25, dt)).clampLength(0, ASIDE * look.len);
}

const unit = new Vector3();

/** The server's place; a ship without one is where its squads are. */
function course({ ctx }: NavalState, { goal, army, off }: ShipState): Vector3 | null {
  if (goal) return goal.clone().add(off);
  const sum = new Vector3();
  let count = 0;
  for (const id of army)
    if (ctx.unitLocal(id, unit)) {
      sum.add(unit);
      count++;
    }
  return count > 0 ? sum.divideScalar(count).setY(0).add(off) : null;
}

/** Both in cells: a ship farther away jumps, as data has come late; no ship is faster. */
const [JUMP, FASTEST] = [8, 3];

function travel({ ctx }: NavalState, ship: ShipState, target: Vector3, t: number, dt: number): void {
  const { pos, vel, goalAt } = ship;
  const way = target.sub(pos).setY(0);
  const rest = way.length();
  if (rest > JUMP * CELL) {
    pos.add(way);
    vel.set(0, 0, 0);
    return;
  }
  const left = Math.max(0.35, 1.05 * Math.max(0.6, ctx.stepSec()) - (t - goalAt));
  way.setLength(rest > 0.01 ? Math.min(rest / left, FASTEST * CELL) : 0);
  vel.lerp(way, damp(3.2, dt));
  pos.addScaledVector(vel, dt);
}

/** Radians a second. */
const TURNING = 0.9;

/** A ship that sails looks where it goes; at rest it turns as the server says, mostly its broadside to the enemy. */
function steer(ship: ShipState, dt: number): void {
  const { vel, yaw, yawGoal } = ship;
  const speed = vel.length();
  const ahead = Math.atan2(vel.x, vel.z);
  let goal = yawGoal;
  if (goal === null ? speed > 0.15 : speed > 0.4 && Math.abs(shortAngle(ahead - yaw)) < 1.2) goal = ahead;
  if (goal === null) {
    ship.lean *= 1 - damp(3, dt);
    return;
  }
  const most = TURNING * dt;
  const turn = Math.min(most, Math.max(-most, shortAngle(goal - yaw) * approach(1.8, dt)));
  ship.yaw = shortAngle(yaw + turn);
  ship.lean += ((-0.12 * turn) / Math.max(dt, 0.001) - ship.lean) * approach(3, dt);
}

export function sail(n: NavalState, t: number, dt: number): void {
  separate(n, dt);
  for (const ship of n.ships.values()) {
    if (probe.on) probe.track('ship', ship.d.id, ship.pos, true, 1000 * t, n.ctx.camera);
    if (!afloat(ship)) continue;
    const target = course(n, ship);
    if (target) {
      travel(n, ship, target, t, dt);
      steer(ship, dt);
    }
    if (ship.aim !== null && t < ship.aimUntil)
      ship.yaw = shortAngle(ship.yaw + shortAngle(ship.aim - ship.yaw) * approach(1.2, dt));
  }
}
