/** Where a commander's pet stands, and what it does there. */

import { Euler, Matrix4, Vector3 } from 'three';
import { clamp, lerp } from '../../../core/motion.ts';
import { onField, unitWorld } from '../places.ts';
import type { SoldierSlot, SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { type Act, type Actor, type Arm, charge, cheer, march, strike, suffer, withdraw } from './commander-acts.ts';
import { cast } from './commander-casts.ts';

export interface PetPose extends Act {
  /** Both arms as its batch takes them. */
  arms: { armR: Matrix4; armL: Matrix4 };
}

const pose: PetPose = {
  ...{ x: 0, y: 0, z: 0, yaw: 0, pitch: 0, roll: 0, width: 1, height: 1 },
  ...{ weapon: { x: 0, y: 0, z: 0 }, shield: { x: 0, y: 0, z: 0 }, armSwing: false, way: null },
  arms: { armL: new Matrix4(), armR: new Matrix4() },
};

const REST = { weapon: { x: -0.45, y: 0, z: 0.15 }, shield: { x: -0.15, y: 0, z: 0.15 } };
const UPRIGHT = { x: 0, y: 0, z: 0, yaw: 0, pitch: 0, roll: 0, width: 1, height: 1, armSwing: false, way: null };

const turned = new Euler();
/** `side` is where the arm hangs: the weapon's on the model's +x. */
const turnArm = (to: Matrix4, { x, y, z }: Arm, side: number) =>
  void to.makeRotationFromEuler(turned.set(x, side * y, side * z));

/** A ride does not lie on its back, spin or shrink. */
function mounted(act: Act): void {
  act.y *= 0.5;
  act.pitch *= 0.35;
  act.roll *= 0.4;
  act.width = lerp(1, act.width, 0.35);
  act.height = lerp(1, act.height, 0.35);
}

/** What the pet does at battle time `t`, on its spot and facing ahead. The record holds until the next call. */
export function actOf(u: Actor, soldier: SoldierSlot, t: number): PetPose {
  Object.assign(pose, UPRIGHT);
  Object.assign(pose.weapon, REST.weapon);
  Object.assign(pose.shield, REST.shield);
  const rides = soldier.tk.startsWith('cavalry');
  const hurt = u.hurtAt === null ? -1 : t - u.hurtAt;
  if (hurt >= 0) withdraw(pose, hurt);
  else if (u.cheer) cheer(pose, t, soldier.ph);
  else {
    march(pose, u, t, soldier.ph);
    strike(pose, u, soldier, t);
    charge(pose, u, t);
    suffer(pose, u, t);
    cast(pose, u, t);
  }
  if (rides && hurt < 0) mounted(pose);
  turnArm(pose.arms.armR, pose.weapon, 1);
  turnArm(pose.arms.armL, pose.shield, -1);
  return pose;
}

/** How near squads of its own side may come to a pet's place, before it gives way. */
const ELBOW = 1.7;
/** From afar pets are drawn larger, so that everybody finds their own. */
const FAR = { from: 22, to: 75, size: 1.5 };

const [here, there] = [new Vector3(), new Vector3()];

/** The pet in its squad's frame, as soldiers have it from their own steps. */
export function petPose(s: BattleState, u: SquadState, soldier: SoldierSlot, t: number): PetPose {
  const act = actOf(u, soldier, t);
  const [sin, cos] = [Math.sin(u.yaw), Math.cos(u.yaw)];
  const { mix } = u;
  unitWorld(s, u, here);
  const bow = s.naval?.bow(u.id, there, u.cmd);
  if (bow) {
    shift(act, bow.x - here.x, bow.z - here.z, sin, cos);
  } else {
    act.x += lerp(soldier.off.x, soldier.sc.x, mix);
    act.z += lerp(soldier.off.z, soldier.sc.z, mix);
    const x = here.x + act.x * cos + act.z * sin;
    const z = here.z + act.z * cos - act.x * sin;
    for (const mate of s.units.values()) {
      if (mate === u || mate.side !== u.side || !onField(mate)) continue;
      unitWorld(s, mate, there);
      // Nobody stands exactly in the middle of another squad: it would not know where to go.
      const [dx, dz] = [x - there.x + 0.1 * sin, z - there.z + 0.1 * cos];
      const away = Math.hypot(dx, dz);
      if (away < ELBOW) shift(act, (dx * (ELBOW - away)) / away, (dz * (ELBOW - away)) / away, sin, cos);
    }
  }
  const size = lerp(1, FAR.size, clamp((s.camera.position.y - FAR.from) / (FAR.to - FAR.from), 0, 1));
  act.width *= size;
  act.height *= size;
  act.yaw += u.yaw;
  act.roll += u.roll;
  return act;
}

/** Moves it by a way of the field. */
function shift(act: Act, dx: number, dz: number, sin: number, cos: number): void {
  act.x += dx * cos - dz * sin;
  act.z += dx * sin + dz * cos;
}
