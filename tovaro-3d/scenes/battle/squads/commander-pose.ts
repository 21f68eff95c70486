/** How a commander's pet stands, strikes, casts, suffers and cheers. */

import { Matrix4 } from 'three';
import type { SoldierSlot, SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';

/** In place of a soldier's own steps: where the pet stands in its squad, how it is turned and sized, and its arms. */
export interface PetPose {
  x: number;
  y: number;
  z: number;
  yaw: number;
  pitch: number;
  roll: number;
  width: number;
  height: number;
  arms: { armL: Matrix4; armR: Matrix4 };
  /** The arm moves fast enough to leave a trail. */
  armSwing: boolean;
}

const pose: PetPose = {
  ...{ x: 0, y: 0, z: 0, yaw: 0, pitch: 0, roll: 0, width: 1, height: 1 },
  arms: { armL: new Matrix4(), armR: new Matrix4() },
  armSwing: false,
};

/** The pose at battle time `t`; it holds until the next call. */
export function petPose(_s: BattleState, u: SquadState, { off }: SoldierSlot, _t: number): PetPose {
  return Object.assign(pose, { x: off.x, y: off.y, z: off.z, yaw: u.yaw });
}
