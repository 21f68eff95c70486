/** Where a commander's pet stands, and what it does there. */

import { Euler, Matrix4, Vector3 } from 'three';
import { isMounted } from '../../../art/war/troops/kinds.ts';
import { clamp, lerp, turnTowards } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { onField, unitWorld } from '../places.ts';
import type { SoldierSlot, SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { type Act, type Actor, type Arm, charge, cheer, march, strike, suffer, withdraw } from './commander-acts.ts';
import { cast } from './commander-casts.ts';

export interface PetPose extends Act {
  /** Both arms as its batch takes them. */
  arms: { armR: Matrix4; armL: Matrix4 };
  /** The way over the field from its squad to where the pet has its place. */
  base: Vector3;
}

const pose: PetPose = {
  x: 0,
  y: 0,
  z: 0,
  yaw: 0,
  pitch: 0,
  roll: 0,
  width: 1,
  height: 1,
  weapon: { x: 0, y: 0, z: 0 },
  shield: { x: 0, y: 0, z: 0 },
  armSwing: false,
  way: null,
  arms: { armL: new Matrix4(), armR: new Matrix4() },
  base: new Vector3(),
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
  set(pose, UPRIGHT);
  set(pose.weapon, REST.weapon);
  set(pose.shield, REST.shield);
  const rides = isMounted(soldier.troop);
  const hurt = u.hurtAt === null ? -1 : t - u.hurtAt;
  if (hurt >= 0) withdraw(pose, u, hurt);
  else {
    march(pose, u, t, soldier.phase);
    strike(pose, u, soldier, t);
    charge(pose, u, t);
    suffer(pose, u, t);
    cast(pose, u, t);
    cheer(pose, u, t, soldier.phase);
  }
  if (rides && hurt < 0) mounted(pose);
  turnArm(pose.arms.armR, pose.weapon, 1);
  turnArm(pose.arms.armL, pose.shield, -1);
  return pose;
}

/** How near the middle of another squad of its side may come to a pet's place before it gives way, and how far it does. */
const ELBOW = 1.7;
const GIVES = 0.6;
/** In a melee a leader falls back into its line and to its right: two that meet do not stand in each other. */
const MELEE = { x: 0.5, z: -0.3 };
/** From afar pets are drawn larger, so that everybody finds their own. */
const FAR = { from: 22, to: 75, size: 1.5 };

const [here, there] = [new Vector3(), new Vector3()];

/** The pet in its squad's frame, as soldiers have it from their own steps. */
export function petPose(s: BattleState, u: SquadState, soldier: SoldierSlot, t: number): PetPose {
  const act = actOf(u, soldier, t);
  const { spot, scattered } = soldier;
  unitWorld(s, u, here);
  const bow = s.naval?.bow(u.id, there, u.led);
  if (bow) act.base.subVectors(bow, here).setY(0);
  else {
    const melee = u.soldiers.length > 0 ? u.mix * spot.z : 0;
    act.x += lerp(spot.x, scattered.x, u.mix) + MELEE.x * melee;
    act.z += lerp(spot.z, scattered.z, u.mix) + MELEE.z * melee;
    giveWay(s, u, spot.z, act.base);
  }
  const size = lerp(1, FAR.size, clamp((s.camera.position.y - FAR.from) / (FAR.to - FAR.from), 0, 1));
  act.width *= size;
  act.height *= size;
  // Winners share their joy with whoever watches.
  const { x, z } = s.root.worldToLocal(there.copy(s.camera.position)).sub(here);
  act.yaw += turnTowards(u.yaw, Math.atan2(x, z), u.joy);
  act.roll += u.roll;
  return act;
}

/** The way out of the squads of its own side, from where it stands ahead of its own. */
function giveWay(s: BattleState, u: SquadState, ahead: number, way: Vector3): void {
  way.set(0, 0, 0);
  // A little further, so that it finds a way out of the very middle as well.
  const x = here.x + (ahead + 0.1) * Math.sin(u.yaw);
  const z = here.z + (ahead + 0.1) * Math.cos(u.yaw);
  for (const mate of s.units.values()) {
    if (mate === u || mate.side !== u.side || !onField(mate)) continue;
    unitWorld(s, mate, there);
    const away = Math.hypot(x - there.x, z - there.z);
    if (away > 0 && away < ELBOW) way.add(there.set(x - there.x, 0, z - there.z).multiplyScalar(ELBOW / away - 1));
  }
  way.clampLength(0, GIVES);
}
