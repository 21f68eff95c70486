/** The door to what a battle on land shows beside its squads: sieges, formations, close-ups, the field's memory. */

import type { Group, Vector3 } from 'three';
import type { BattleVfx } from '../../../art/war/effects/glow-particles.ts';
import type { Quality } from '../../../core/quality.ts';
import type { ShotOptions } from '../camera/camera.ts';
import type { SkillStyle } from '../fight/skill-styles.ts';
import type { Side, WarOpen, WarSkillCast, WarStep, Words } from '../records.ts';
import type { FloatAnchor } from '../screen/floats.ts';
import type { BuildingState, SquadState } from '../squad.ts';

/**
 * What the layer gets of the battle. All points are the field's own; `units` and `builds` are lent: it adds and removes
 * nobody. What it keeps of a squad stands in maps of its own; it changes only `ramming`, `to`, `still`, `state`,
 * `target` and `cheer` there, the offsets and falls of soldiers, and a building's `shake`.
 */
export interface LandContext {
  readonly root: Group;
  /** The page layer over the picture that the result banner dims. */
  readonly overlay: HTMLElement;
  readonly units: ReadonlyMap<string, SquadState>;
  readonly builds: ReadonlyMap<string, BuildingState>;
  tier(): Quality;
  /** Asked anew at each use: a change of tier exchanges it. */
  vfx(): BattleVfx;
  now(): number;
  rnd(): number;
  unitWorld(squad: SquadState, out?: Vector3): Vector3;
  /** Of a squad, building or ship. */
  posOf(id: string | null | undefined, out?: Vector3): Vector3 | null;
  cellPos(x: number, y: number): Vector3;
  isMine(one: { side: Side }): boolean;
  mySide(): Side;
  /** −99 without a wall. */
  wallRow(): number;
  /** Whether there is nothing but water, on which no weapon lies. */
  openSea?(): boolean;
  fwdYaw(side: Side): number;
  floatText(at: FloatAnchor, text: string, colour: string, small?: boolean, pop?: number, life?: number): void;
  shake(amount: number, force?: boolean): void;
  /** Nearly stops the battle's clock for some real seconds. */
  hitStop(seconds: number): void;
  camTo(point: Vector3, shot: ShotOptions): void;
  /** Whether the camera may move by itself. */
  camFree(): boolean;
  /** Back to the default view, and then after this squad. */
  camHero(id?: string): void;
  hudOff(): void;
  spectator(): boolean;
  sideName(side: Side): string;
  /** A name from the server, in the player’s language. */
  nameOf(name: Words): string;
  sfx(name: string, at?: Vector3 | null, volume?: number): void;
  /** The only way to do something later: it ends with the battle. */
  later(at: number, act: () => void, patience?: number): void;
  hitUnit(squad: SquadState, t: number, amount?: number): void;
}

export interface LandLayer {
  /** For every battle, also at sea, before its shaders are made ready. */
  open(record: WarOpen): void;
  /** After a change of tier: squads have new figures, and the field keeps what the battle has left on it. */
  renew(): void;
  /** At the end of a step's start: when it began, and how many seconds it plays. */
  step(step: WarStep, t: number, duration: number): void;
  /** At the start of each commander's skill but second ones; `own` for the player's side. */
  skill(
    squad: SquadState,
    skill: string,
    style: SkillStyle,
    targets: readonly Vector3[],
    t: number,
    classSkill: boolean,
    own: boolean,
    cast: WarSkillCast | null,
  ): void;
  skill2(cast: WarSkillCast): void;
  /** In every frame, also before the first battle. */
  frame(t: number, dt: number): void;
  aftermath(winner: Side | null): void;
  smoke(point: Vector3, count: number, colour?: number, size?: number): void;
  /** A building has got the look of its new state. */
  damaged(building: BuildingState): void;
  stoneHit(point: Vector3, building: BuildingState | null, hit: boolean): void;
  clear(): void;
  dispose(): void;
}
