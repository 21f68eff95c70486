/** A commander's pet in a frame: its place and arms, the trail of its blade, and how it withdraws when it is wounded. */

import { Matrix4, Vector3 } from 'three';
import { FR } from '../../../art/war/effects/glow-particles.ts';
import { T } from '../../../services/text/text.ts';
import { stunStars } from '../fight/hits.ts';
import { killSoldier } from '../fight/losses.ts';
import { floatText } from '../screen/floats.ts';
import type { SoldierSlot, SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { GONE } from './commander-acts.ts';
import type { PetPose } from './commander-pose.ts';
import { cmdTick, petStyle } from './commander-strikes.ts';
import { soldierMatrix } from './poses.ts';

const place = new Matrix4();

/** Draws a squad's pet; those that do not command fight like soldiers. */
export function drawPet(s: BattleState, u: SquadState, pet: SoldierSlot, t: number): void {
  if (u.led) {
    cmdTick(s, u, t);
    if (u.hurtAt !== null && t >= u.hurtAt && !suffers(s, u, pet, t)) return;
  }
  if (pet.dieAt !== null && t >= pet.dieAt) {
    killSoldier(s, u, pet, t);
    return;
  }
  const act = soldierMatrix(s, u, pet, t, place);
  pet.batch.set(pet.slot, place, act?.arms);
  const way = act?.way ?? null;
  pet.batch.setLookGait(
    pet.slot,
    (u.walked + (way ?? 0)) / Math.max(0.05, pet.scale),
    way === null ? u.walking : 1,
    pet.phase,
  );
  if (act?.armSwing) bladeTrail(s, u, place, act);
}

/** The wound shows once; false when the pet has left the field. */
function suffers(s: BattleState, u: SquadState, pet: SoldierSlot, t: number): boolean {
  if (!u.hurtFx && u.petAt) {
    u.hurtFx = true;
    const body = u.petAt.clone().setY(u.petAt.y + 0.9);
    s.vfx.flash(body, 2.6, { col: 0xffffff, life: 0.2 });
    s.vfx.burst(body, 18, { col: 0xff8a6a, speed: 4.5, up: 2, size: 0.1, life: 0.6 });
    s.vfx.ring(u.petAt, 2.2, { col: 0xff8a6a, life: 0.5 });
    s.clock.later(t + 0.5, () => u.petAt && stunStars(s, u.petAt.clone().setY(u.petAt.y + 0.9)), 1);
  }
  if (t < u.hurtAt! + GONE) return true;
  pet.batch.release(pet.slot);
  return false;
}

const [tip, way] = [new Vector3(), new Vector3()];
const [arm, hinge] = [new Matrix4(), new Matrix4()];

/** Light behind the tip of a blade that moves fast. */
function bladeTrail(s: BattleState, u: SquadState, at: Matrix4, { arms }: PetPose): void {
  const { tipR, pivR } = u.general!.batch.meta;
  if ((u.weapon !== 'sword' && u.weapon !== 'wand') || !tipR || !pivR) return;
  arm
    .copy(at)
    .multiply(hinge.makeTranslation(...pivR))
    .multiply(arms.armR);
  tip.set(...tipR).applyMatrix4(arm);
  const last = s.blades.get(u.id);
  if (!last) {
    s.blades.set(u.id, tip.clone());
    return;
  }
  way.subVectors(tip, last);
  const length = way.length();
  if (length >= 0.05 && length <= 3) {
    const { c1, c2 } = petStyle(u);
    const lights = Math.min(4, Math.ceil(length / 0.12));
    for (let i = 1; i <= lights; i++) {
      const light = last.clone().addScaledVector(way, i / lights);
      const slot = s.vfx.spawn(light, { life: 0.2, size: 0.16, frame: FR.streak, col: i === lights ? c2 : c1 });
      s.vfx.dirOf(slot, way, Math.max(0.25, 1.4 * length));
    }
  }
  last.copy(tip);
}

/** A pet is never killed: from `at` on it withdraws wounded. */
export function cmdDown(s: BattleState, u: SquadState, at: number): void {
  if (!u.led || u.hurtAt !== null) return;
  u.hurtAt = at;
  s.clock.later(at, () => floatText(s, u, T('负伤撤回'), { colour: u.side === s.mySide ? '#ff9a8a' : '#ffe08a' }));
}
