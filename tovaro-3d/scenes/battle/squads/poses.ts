/** Where each figure stands in a frame, and how. */

import { Euler, type Matrix4, Quaternion, Vector3 } from 'three';
import { liftU, unitWorld } from '../places.ts';
import type { SoldierSlot, SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';

const [at, size] = [new Vector3(), new Vector3()];
const [turn, angles] = [new Quaternion(), new Euler()];

/** Writes a figure's place for battle time `t`. */
export function solMatrix(
  s: BattleState,
  u: SquadState,
  { off, s: scale }: SoldierSlot,
  _t: number,
  to: Matrix4,
): void {
  const [sin, cos] = [Math.sin(u.yaw), Math.cos(u.yaw)];
  unitWorld(s, u, at);
  at.x += off.x * cos + off.z * sin;
  at.z += off.z * cos - off.x * sin;
  at.y = off.y + liftU(s, u);
  turn.setFromEuler(angles.set(0, u.yaw, 0));
  to.compose(at, turn, size.setScalar(scale));
}
