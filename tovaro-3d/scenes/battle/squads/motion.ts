/** Squads walk from cell to cell, turn, spread for a fight, and carry their figures along. */

import { Matrix4, Quaternion, Vector3 } from 'three';
import { approach, clamp, damp, turnTowards } from '../../../core/motion.ts';
import { fwdYaw } from '../grid.ts';
import { posOf, unitWorld } from '../places.ts';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { solMatrix } from './poses.ts';

const place = new Matrix4();
const [here, there, size] = [new Vector3(), new Vector3(), new Vector3()];
const turn = new Quaternion();
const UP = new Vector3(0, 1, 0);

/** In every frame, before buildings and corpses. */
export function frameUnits(s: BattleState, t: number, dt: number): void {
  for (const u of s.units.values()) {
    if (!u.placed || u.gone) hide(u);
    else walk(s, u, t, dt);
  }
}

function hide(u: SquadState): void {
  for (const figure of [...u.sols, ...u.crew, ...u.extras, u.gen, u.mach]) figure?.b.hide(figure.slot);
}

function walk(s: BattleState, u: SquadState, t: number, dt: number): void {
  const share = clamp((t - u.t0) / Math.max(0.05, u.dur), 0, 1);
  u.cur.lerpVectors(u.from, u.to, share);
  if (!u.vis || u.vis.distanceTo(u.cur) > 3) u.vis = u.cur.clone();
  u.vis.lerp(u.cur, damp(1 / 0.14, dt));
  u.hpShow += (u.hp / Math.max(1, u.hpMax) - u.hpShow) * approach(3, dt);
  unitWorld(s, u, here);
  const target = ['fight', 'shoot', 'climb'].includes(u.state) ? posOf(s, u.target, there) : null;
  const goal = target ? Math.atan2(target.x - here.x, target.z - here.z) : fwdYaw(u.side);
  u.yaw = turnTowards(u.yaw, goal, approach(4, dt));
  for (const soldier of [...u.sols, ...u.crew, ...(u.kind === 'ladder' ? [] : u.extras), u.gen]) {
    if (!soldier) continue;
    solMatrix(s, u, soldier, t, place);
    soldier.b.set(soldier.slot, place);
  }
  const { mach } = u;
  mach?.b.set(mach.slot, place.compose(here, turn.setFromAxisAngle(UP, u.yaw), size.setScalar(0.85)));
}
