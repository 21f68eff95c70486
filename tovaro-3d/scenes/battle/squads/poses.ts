/** Where each figure stands in a frame, and how. */

import { Euler, type Matrix4, Quaternion, Vector3 } from 'three';
import { clamp, smooth01 } from '../../../core/motion.ts';
import { atSea } from '../open/intro.ts';
import { liftU, unitWorld } from '../places.ts';
import type { SoldierSlot, SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import type { FigurePose } from './commander-acts.ts';
import { type PetPose, petPose } from './commander-pose.ts';

const { sin, cos, abs, PI } = Math;

const [at, size] = [new Vector3(), new Vector3()];
const [turn, angles] = [new Quaternion(), new Euler()];
const pose: FigurePose = { x: 0, y: 0, z: 0, yaw: 0, pitch: 0, roll: 0, width: 1, height: 1 };

/** Whether a squad is on its way between two cells. */
export const walks = ({ from, to, t0, dur }: SquadState, t: number): boolean =>
  t < t0 + dur && from.distanceToSquared(to) > 0.0004;

const KNOCK = 0.32;
/** Thrown on the back, on the ground until, and up again. */
const FALL = { down: 0.22, lies: 1, up: 1.5 };

function soldierPose(u: SquadState, soldier: SoldierSlot, t: number): FigurePose {
  const { spot, scattered, phase } = soldier;
  const { mix } = u;
  const rout = u.state === 'rout';
  const rides = u.on !== 'foot';
  const moving = walks(u, t);
  pose.x = spot.x + (scattered.x - spot.x) * mix;
  pose.z = spot.z + (scattered.z - spot.z) * mix;
  pose.y = pose.pitch = 0;
  pose.yaw = u.yaw;
  pose.roll = u.roll;
  if (rout) {
    pose.yaw += 0.5 * sin(phase);
    pose.y = 0.1 * abs(sin(11 * t + phase));
  } else {
    if (mix > 0.05) {
      pose.x += 0.05 * mix * sin(0.9 * t + phase);
      pose.z += 0.04 * mix * cos(1.1 * t + 1.7 * phase);
      pose.yaw += 0.12 * mix * sin(1.3 * t + phase);
    }
    // A rank steps together, and the next one after it.
    if (moving) {
      pose.y = 0.09 * abs(sin((rides ? 13 : 10) * t + 2.1 * spot.z + 0.25 * phase));
      pose.pitch = rides ? 0.14 : 0.08;
    }
    const knocked = t - u.knockedAt;
    if (knocked >= 0 && knocked < KNOCK) {
      const blow = u.knockForce * (1 - knocked / KNOCK) ** 2;
      pose.z -= 0.35 * blow * (0.6 + 0.4 * sin(3 * phase));
      pose.pitch -= 0.3 * blow;
    }
  }
  if (soldier.downAt !== null) knockDown(soldier, t);
  if (u.cheer) {
    pose.y += 0.32 * abs(sin(6 * t + 2.3 * phase));
    pose.yaw += 0.25 * sin(3 * t + phase);
  }
  return pose;
}

function knockDown(soldier: SoldierSlot, t: number): void {
  const since = t - soldier.downAt!;
  if (since > FALL.up) soldier.downAt = null;
  if (since < 0 || since > FALL.up) return;
  const thrown = Math.min(1, since / FALL.down);
  pose.z -= 0.5 * thrown;
  pose.y += 0.18 * sin(PI * thrown);
  pose.pitch -= 1.35 * smooth01(Math.min(thrown, 1 - (since - FALL.lies) / (FALL.up - FALL.lies)));
}

/** A wall walk packs the ranks; those on a sinking deck go down with it. */
function climb(own: FigurePose, lift: number, aboard: boolean): void {
  own.y += lift;
  if (lift > 0 && !aboard) own.z = own.z * (1 - 0.65 * clamp(lift / 1.5, 0, 1)) - 0.15;
}

/** Whoever is nearer to the camera would fill the picture. */
const LENS = 1.4;
const ABOARD = { pet: 0.5, soldier: 0.62 };

/** Writes a figure's place for battle time `t`; tells what a commander's pet does there. */
export function soldierMatrix(
  s: BattleState,
  u: SquadState,
  soldier: SoldierSlot,
  t: number,
  to: Matrix4,
): PetPose | null {
  const { naval, cam } = s;
  const pet = u.led && soldier === u.general ? petPose(s, u, soldier, t) : null;
  const own = pet ?? soldierPose(u, soldier, t);
  const [ahead, aside] = [cos(u.yaw), sin(u.yaw)];
  const aboard = Boolean(naval?.shipOf(u.id));
  climb(own, liftU(s, u), aboard);
  unitWorld(s, u, at);
  if (pet) at.add(pet.base);
  at.x += own.x * ahead + own.z * aside;
  at.z += own.z * ahead - own.x * aside;
  if (aboard && !pet) naval!.ontoDeck(u.id, at);
  at.y = own.y + soldier.spot.y;
  let scale = soldier.scale;
  if (aboard) scale *= pet ? ABOARD.pet : ABOARD.soldier;
  if (pet) u.petAt = (u.petAt ?? new Vector3()).copy(at);
  if (cam.close && Math.hypot(at.x - cam.close.x, at.z - cam.close.z) < LENS) scale = 0;
  if (atSea(s, u, t)) scale = 0;
  turn.setFromEuler(angles.set(own.pitch, own.yaw, own.roll, 'YXZ'));
  to.compose(at, turn, size.set(scale * own.width, scale * own.height, scale * own.width));
  return pet;
}
