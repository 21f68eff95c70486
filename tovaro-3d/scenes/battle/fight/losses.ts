/** How soldiers fall: one by one during the step in which their squad lost them. */

import { Matrix4, Vector3 } from 'three';
import { squadSpec } from '../../../art/war/batches/squads.ts';
import { FR } from '../../../art/war/effects/glow-particles.ts';
import { isEngine } from '../../../art/war/engines/kinds.ts';
import { set } from '../../../core/set.ts';
import { unitWorld } from '../places.ts';
import type { Damage } from '../records.ts';
import { type Corpse, redraw, type SoldierSlot, type SquadState } from '../squad.ts';
import { soldierMatrix } from '../squads/poses.ts';
import { batchOf, drawnCount, engineLookOf, enrol, ROOM } from '../squads/squads.ts';
import type { BattleState } from '../state.ts';
import { sfx } from './sound.ts';

const standing = ({ slot, dieAt }: SoldierSlot) => slot >= 0 && dieAt === null;

/** Takes one out at random. */
const draw = <T>(s: BattleState, from: T[]): T | undefined => from.splice(Math.floor(s.rnd() * from.length), 1)[0];

/** Decides who falls during a step, and when. */
export function scheduleLosses(s: BattleState, u: SquadState, t: number, duration: number): void {
  if (u.machine) {
    wreck(s, u, t, duration);
    return;
  }
  const able = u.soldiers.filter(standing);
  const left = u.dead ? 0 : drawnCount(u, squadSpec(u.troop, s.low).n);
  const inFront = u.state === 'fight';
  if (inFront) able.sort((one, other) => other.spot.z - one.spot.z);
  for (let falls = able.length - left; falls > 0; falls--) {
    const soldier = inFront ? able.shift()! : draw(s, able)!;
    soldier.dieAt = t + (0.15 + 0.8 * s.rnd()) * duration;
  }
  // A pet that commands is only wounded.
  if (u.dead && !u.led && u.general) u.general.dieAt ??= t + 0.92 * duration;
}

/** Men have come back: they stand in the gaps of their ranks again. */
export function fillRanks(s: BattleState, u: SquadState): void {
  const missing = u.soldiers.filter((soldier) => !standing(soldier));
  const left = drawnCount(u, squadSpec(u.troop, s.low).n);
  for (const soldier of missing.slice(0, Math.max(0, left - u.soldiers.length + missing.length))) {
    if (soldier.slot < 0) enrol(s, soldier);
    set(soldier, { dieAt: null, downAt: null });
  }
  redraw(u);
}

function wreck(s: BattleState, u: SquadState, t: number, duration: number): void {
  const state = u.dead ? 'broken' : engineLookOf(u.hp, u.hpMax);
  if (u.engine && u.engine.look !== state) s.clock.later(t + 0.5 * duration, () => setEngineLook(s, u, state));
  if (u.dead) for (const one of [...u.crew, ...u.extras]) if (standing(one)) one.dieAt = t + 0.8 * s.rnd() * duration;
}

/** Who falls on a deck topples towards its middle, or he would lie across the rail. */
function fallAboard({ naval }: BattleState, { id }: SquadState, corpse: Corpse): void {
  const ship = naval?.shipOf(id)?.d.id ?? '';
  const at = naval?.deckOf(ship, new Vector3());
  if (!at) return;
  const { pos, yaw } = corpse;
  corpse.deck = { ship, at };
  corpse.side = (at.x - pos.x) * Math.cos(yaw) - (at.z - pos.z) * Math.sin(yaw) > 0 ? -1 : 1;
}

const place = new Matrix4();

/** A soldier falls now, and becomes a corpse; `vel` throws him. */
export function killSoldier(s: BattleState, u: SquadState, soldier: SoldierSlot, t: number, vel?: Vector3): void {
  if (soldier.slot < 0) return;
  soldierMatrix(s, u, soldier, t, place);
  soldier.batch.release(soldier.slot);
  soldier.slot = -1;
  soldier.dieAt = null;
  const { elements: m } = place;
  const size = Math.hypot(m[0], m[1], m[2]);
  // Nobody is seen to fall who was not seen to stand.
  if (size === 0) return;
  const batch = batchOf(s, soldier, true);
  const pos = new Vector3().setFromMatrixPosition(place);
  const corpse: Corpse = {
    batch,
    slot: -1,
    matrix: place.clone(),
    pos,
    yaw: Math.atan2(m[8], m[10]),
    scale: size,
    t0: t,
    side: s.rnd() < 0.5 ? -1 : 1,
    vel: vel ?? null,
    deck: null,
    spin: vel ? 14 * (s.rnd() - 0.5) : 0,
  };
  batch.own(batch.alloc(soldier.gear, soldier.team, soldier.fur, soldier.phase), corpse);
  if (corpse.slot < 0) return;
  if (!vel) fallAboard(s, u, corpse);
  batch.set(corpse.slot, place);
  s.corpses.push(corpse);
  const dust = { speed: 1, up: 0.7, life: 0.55, size: 0.24, size1: 0.4, grav: 0, stretch: 0 };
  s.vfx.burst({ x: pos.x, y: pos.y + 0.4, z: pos.z }, 2, { ...dust, col: 0xfff6e0, frame: FR.soft });
}

/** Throws some of a squad's soldiers through the air. At least half of those who are left always stand. */
export function fling(s: BattleState, u: SquadState, t: number, count: number, towards: Vector3): void {
  if (u.machine) return;
  const able = u.soldiers.filter(standing);
  const least = u.dead ? 0 : Math.ceil(drawnCount(u, squadSpec(u.troop, s.low).n) / 2);
  for (let i = 0; i < count && able.length > least; i++) {
    const soldier = draw(s, able)!;
    const vel = towards
      .clone()
      .setY(0)
      .multiplyScalar(2 + 2 * s.rnd());
    killSoldier(s, u, soldier, t, vel.setY(3.5 + 2.5 * s.rnd()));
  }
}

/** Gives a siege engine the look of its state. */
function setEngineLook(s: BattleState, u: SquadState, state: Damage): void {
  const { engine, kind } = u;
  if (!engine || !isEngine(kind)) return;
  engine.batch.release(engine.slot);
  engine.batch = s.models.engineBatch(kind, state, ROOM.machines, u.lv);
  engine.look = state;
  engine.batch.own(engine.batch.alloc(0, u.teamColor), engine);
  const t = s.clock.now;
  const at = unitWorld(s, u).setY(1.2);
  s.fx.hitFlash(at, 0.7, t);
  s.fx.debris(at, state === 'broken' ? 16 : 8, t, 1, 0x6a4a26);
  if (state !== 'broken') return;
  s.land.smoke(at, 5);
  sfx(s, 'war_collapse', at, 0.7);
}
