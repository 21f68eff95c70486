/** A squad's figures in a frame: their places, their steps, their blows, and who falls. */

import { Matrix4, Vector3 } from 'three';
import type { Mount } from '../../../art/war/troops/kinds.ts';
import { approach, clamp } from '../../../core/motion.ts';
import { probe } from '../../../services/probe.ts';
import { killSoldier } from '../fight/losses.ts';
import { unitWorld } from '../places.ts';
import type { SoldierSlot, SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { drawPet } from './commander.ts';
import { frameMachine } from './engines.ts';
import { soldierMatrix, walks } from './poses.ts';

const place = new Matrix4();
const here = new Vector3();

/** `still` of squads that are hidden already. */
const HIDDEN = -1;

export function hideSquad(u: SquadState): void {
  if (u.still === HIDDEN) return;
  u.still = HIDDEN;
  for (const figure of [...u.soldiers, ...u.crew, ...u.extras, u.general, u.engine]) figure?.batch.hide(figure.slot);
}

export function drawSquad(s: BattleState, u: SquadState, t: number, dt: number): void {
  flash(u, t);
  step(s, u, t, dt);
  const lazy = u.still > 3 || (s.low && u.lod === 2 && (s.frameNo + Math.floor(u.scatterSeed)) % 2 === 1);
  const strength = strike(u, t);
  for (const soldier of u.soldiers) {
    if (soldier.slot < 0) continue;
    if (soldier.dieAt !== null && t >= soldier.dieAt) {
      killSoldier(s, u, soldier, t);
      continue;
    }
    // Who has just changed batches is hidden until it is placed.
    const fresh = soldier.atk < 0;
    swing(soldier, strength);
    tread(u, soldier);
    if (lazy && !fresh) continue;
    soldierMatrix(s, u, soldier, t, place);
    soldier.batch.set(soldier.slot, place);
  }
  if (u.general && u.general.slot >= 0) {
    swing(u.general, strength);
    drawPet(s, u, u.general, t);
  }
  if (u.engine && u.engine.slot >= 0) {
    for (const one of u.crew) tread(u, one);
    frameMachine(s, u, t, dt);
  }
}

const FLASH = 0.35;

/** Whoever is struck turns white, then red. */
function flash(u: SquadState, t: number): void {
  const v = clamp(1 - (t - u.hitAt) / FLASH, 0, 1);
  if (v === 0 && u.hitForce === 0) return;
  u.hitForce = v;
  for (const { batch, slot } of u.soldiers) batch.setHit(slot, v);
  u.general?.batch.setHit(u.general.slot, v);
}

/** How hard its weapons strike; horses lower their lances on the way. */
function strike(u: SquadState, t: number): number {
  if (u.cheer) return 0;
  if (u.state === 'fight') return clamp(0.35 + 1.4 * u.mix, 0, 1);
  if (u.state === 'shoot') return 1;
  return u.on === 'horse' && u.target && walks(u, t) ? 0.8 : 0;
}

function swing(soldier: SoldierSlot, strength: number): void {
  if (soldier.atk === strength) return;
  soldier.atk = strength;
  soldier.batch.setAtk(soldier.slot, strength);
}

/** The way of a cycle of legs whose model does not tell it. */
const STRIDES: Readonly<Record<Mount, number>> = { foot: 0.8, horse: 2, elephant: 2.75 };
/** Whoever comes so much further in a frame was put there. */
const PUT = 1.5;

/** Feet follow the way the squad has come, never the time. */
function step(s: BattleState, u: SquadState, t: number, dt: number): void {
  unitWorld(s, u, here);
  u.feetAt ??= here.clone();
  const come = Math.hypot(here.x - u.feetAt.x, here.z - u.feetAt.z);
  if (come < PUT) u.walked += come;
  u.feetAt.copy(here);
  // Those who run wait for their turn, too.
  const walking = walks(u, t) || (come > 0.001 && (u.state === 'rout' || u.leaving));
  u.walking += ((walking ? 1 : 0) - u.walking) * approach(walking ? 10 : 6, dt);
  if (!walking && u.walking < 0.04) u.walking = 0;
  if (!probe.on || u.dead) return;
  s.root.localToWorld(here);
  const kind = u.machine ? 'siegeUnit' : u.on === 'foot' ? 'battleUnit' : 'cavalry';
  probe.track(kind, u.id, here, !walking || u.walking > 0 || u.machine, 1000 * t, s.camera);
}

function tread(u: SquadState, { batch, slot, scale, phase }: SoldierSlot): void {
  const stride = batch.stride > 0 ? batch.stride * Math.max(0.05, scale) : STRIDES[u.on];
  batch.setGait(slot, (2 * Math.PI * u.walked) / stride + 1.7 * phase, u.walking);
}
