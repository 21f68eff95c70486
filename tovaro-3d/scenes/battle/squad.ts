/** What a battle keeps of everybody and everything on the field. */

import type { Matrix4, Vector2, Vector3 } from 'three';
import type { PetLook } from '../../art/pets/types.ts';
import type { Batch, SlotOwner } from '../../art/war/batches/batch.ts';
import type { Mount, SoldierKind } from '../../art/war/troops/kinds.ts';
import { set } from '../../core/set.ts';
import type { Skill } from './fight/skill-kinds.ts';
import type { Cell, Damage, Side, Told, WarBuilding, WarUnit } from './records.ts';

/** Long before any battle: the time of what has not happened yet. */
export const NEVER = -99;

/** One drawn soldier, crew member or general. Its batch changes its `slot`; −1 is not drawn. */
export interface SoldierSlot extends SlotOwner {
  batch: Batch;
  /** Its equipment as `packQual` writes it. */
  gear: number;
  /** Its place in the squad's frame: x across, z ahead. */
  spot: Vector3;
  /** Its place while the squad fights. */
  scattered: Vector3;
  /** Its phase, so that no two move alike. */
  phase: number;
  scale: number;
  /** The kind of its model. */
  troop: SoldierKind;
  lv: number;
  /** 0 near, 1 simpler, 2 a picture. */
  lod: number;
  isGeneral: boolean;
  team: number;
  /** Of generals. */
  fur: number | undefined;
  look: PetLook | undefined;
  lookColor: string | undefined;
  far: boolean;
  /** When it falls, and when it was knocked down. */
  dieAt: number | null;
  downAt: number | null;
  /** How hard it strikes, as last told to its batch. */
  atk: number;
}

/** A drawn siege engine. */
interface EngineSlot extends SlotOwner {
  batch: Batch;
  look: Damage;
}

/** What a commander's pet fights with. */
export type PetWeapon = 'bow' | 'sword' | 'wand' | 'ball' | 'none';

export interface SquadMove {
  /** The move of this step in cells, its start and length in seconds, and where the squad is now. */
  from: Vector2;
  to: Vector2;
  cur: Vector2;
  t0: number;
  dur: number;
  /** Where a short hop of the deployment began. */
  hopFrom: Vector2 | null;
  /** `cur` as it is drawn, a little later and softer. */
  shown: Vector2 | null;
  yaw: number;
  roll: number;
  /** How high it stood in the last frame. */
  lift: number;
}

export interface Health {
  hp: number;
  readonly hpMax: number;
  /** The share that its bar shows. */
  hpShow: number;
  men: number;
  readonly menMax: number;
}

/** What it does, and what the player wants it to do; `told` is the server's last word on that. */
export interface Orders {
  told: Told;
  state: string;
  target: string | null;
  manual: boolean;
  stance: string | null;
  goal: Cell | null;
  /** A manual order plays at once, until the server's word counts again: then its older places are refused. */
  ordered: { until: number; kind: string } | null;
}

/** What is drawn of it. */
export interface Figures {
  soldiers: SoldierSlot[];
  general: SoldierSlot | null;
  engine: EngineSlot | null;
  crew: SoldierSlot[];
  extras: SoldierSlot[];
  lod: number;
  /** From the formation (0) to the scattered stance of a fight (1). */
  mix: number;
  scatterSeed: number;
  /** Frames since anything about it moved. One that stands still stays as it was drawn: see `redraw`. */
  still: number;
}

/** Has a squad drawn anew, with fields that have changed: call it for whatever shows and does not move by itself. */
export function redraw(u: SquadState, changed: Partial<SquadState> = {}): void {
  set(u, changed);
  u.still = 0;
}

/** The server has said what it does, or where it stands: fields that are absent keep its last word. */
export function hear(u: SquadState, told: Partial<Told>): void {
  const { pos, ...doing } = told;
  set(u.told, told);
  set(u, doing);
}

export interface Leadership {
  /** A pet leads it; those of kind "commander" are the pet alone. */
  led: boolean;
  petShoots: boolean;
  weapon: PetWeapon;
  /** How much its pet uses it now: 0 to 1. */
  armed: number;
  rage: number | undefined;
  rageMax: number;
  crown: string | undefined;
  /** Where the pet is drawn. */
  petAt: Vector3 | null;
  swingNo: number | null;
  castAt: number;
  castSkill: Skill;
  /** When the pet withdraws wounded. */
  hurtAt: number | null;
  hurtFx: boolean;
}

/** Battle times of what happened to it last: poses follow from the time since then. */
export interface Blows {
  fireAt: number;
  hitAt: number;
  hitForce: number;
  knockedAt: number;
  knockForce: number;
  blockAt: number;
  chargeAt: number;
  jumpAt: number;
  repairUntil: number;
  /** It stands on the winners' side; how much it shows that: 0 to 1. */
  cheer: boolean;
  joy: number;
}

export interface Gait {
  /** The way behind its feet: last place, length, and how much it walks. */
  feetAt: Vector3 | null;
  walked: number;
  walking: number;
  /** Where its wheels were and how far they have turned, and how far a ladder is raised. */
  wheelsAt: Vector3 | null;
  wheelTurn: number;
  ladderUp: number;
  /** The building a ram knocks at. */
  ramming: string | null;
}

export interface SquadState extends SquadMove, Health, Orders, Figures, Leadership, Blows, Gait {
  readonly record: WarUnit;
  readonly id: string;
  readonly kind: string;
  readonly troop: SoldierKind;
  /** What carries its soldiers. */
  readonly on: Mount;
  readonly side: Side;
  /** The viewer leads it: the camera, taps and orders go by this. Spectators lead nobody. */
  mine: boolean;
  readonly machine: boolean;
  readonly lv: number;
  readonly teamColor: number;

  /** Whether it has a cell; `gone` squads are not drawn, `leaving` ones walk off the field. */
  placed: boolean;
  gone: boolean;
  dead: boolean;
  leaving: boolean;
}

export interface BuildingSegment extends SlotOwner {
  batch: Batch;
  matrix: Matrix4;
}

export interface BuildingState {
  readonly record: WarBuilding;
  readonly id: string;
  readonly kind: string;
  readonly side: Side;
  readonly lv: number;
  readonly w: number;
  readonly hpMax: number;
  /** The middle of its cells, on the ground. */
  readonly pos: Vector3;
  segments: BuildingSegment[];
  look: Damage;
  hp: number;
  hpShow: number;
  fireAt: number;
  /** Seconds for which it still shakes. */
  shake: number;
}

/** A soldier who has fallen. */
export interface Corpse extends SlotOwner {
  batch: Batch;
  matrix: Matrix4;
  pos: Vector3;
  yaw: number;
  scale: number;
  t0: number;
  /** The side it topples to: 1 or −1. */
  side: number;
  /** Of those who were thrown. */
  vel: Vector3 | null;
  /** On whose deck it lies, and where that was in the last frame. */
  deck: { ship: string; at: Vector3 } | null;
  spin: number;
}
