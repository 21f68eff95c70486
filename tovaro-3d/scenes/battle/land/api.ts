/** The door to what a battle on land shows beside its squads: sieges, formations, close-ups, the field's memory. */

import type { Vector3 } from 'three';
import type { Point3 } from '../../../art/war/effects/glow-particles.ts';
import type { Skill } from '../fight/skill-kinds.ts';
import type { Side, WarOpen, WarSkillCast, WarStep } from '../records.ts';
import type { BuildingState, SquadState } from '../squad.ts';

export interface PlayedSkill {
  skill: Skill;
  cast: WarSkillCast;
  targets: readonly Vector3[];
  /** When it begins. */
  t: number;
  /** The player leads who casts it. */
  own: boolean;
}

export interface LandLayer {
  /** For every battle, also at sea, before its shaders are made ready. */
  open(record: WarOpen): void;
  /** After a change of tier: squads have new figures, and the field keeps what the battle has left on it. */
  renew(): void;
  /** At the end of a step's start: when it began, and how many seconds it plays. */
  step(step: WarStep, t: number, duration: number): void;
  /** At the start of each commander's skill but second ones. */
  skill(squad: SquadState, played: PlayedSkill): void;
  skill2(cast: WarSkillCast): void;
  /** In every frame, also before the first battle. */
  frame(t: number, dt: number): void;
  aftermath(winner: Side | null): void;
  smoke(point: Point3, count: number, colour?: number, size?: number): void;
  /** A building has got the look of its new state. */
  damaged(building: BuildingState): void;
  stoneHit(point: Vector3, building: BuildingState | null, hit: boolean): void;
  clear(): void;
  dispose(): void;
}
