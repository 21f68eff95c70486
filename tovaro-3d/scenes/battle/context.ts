/** What land and ships get of the battle, and nothing else of it. */

import type { Group, PerspectiveCamera, Vector3 } from 'three';
import type { BattleFx } from '../../art/war/effects/battle-fx.ts';
import type { BattleVfx, Point3 } from '../../art/war/effects/glow-particles.ts';
import type { Quality } from '../../core/quality.ts';
import type { Sound } from '../../model/sounds.ts';
import type { ShotOptions } from './camera/camera.ts';
import type { Side, Words } from './records.ts';
import type { FloatAnchor, FloatLook } from './screen/floats.ts';
import type { BuildingState, SquadState } from './squad.ts';

/**
 * All points are the field's own, times those of the battle's clock. `units` and `builds` are lent: land and ships add
 * and remove nobody. What they keep of a squad stands in maps of their own; the land changes only `ramming`, `to`,
 * `still`, `state`, `target` and `cheer` there, the offsets and falls of soldiers, and a building's `shake`.
 */
export interface BattleContext {
  readonly root: Group;
  readonly camera: PerspectiveCamera;
  /** The page layer over the picture that the result banner dims. */
  readonly overlay: HTMLElement;
  readonly units: ReadonlyMap<string, SquadState>;
  readonly builds: ReadonlyMap<string, BuildingState>;

  tier(): Quality;
  low(): boolean;
  /** Asked anew at each use: a change of tier exchanges them. */
  fx(): BattleFx;
  vfx(): BattleVfx;
  now(): number;
  /** Seconds of a step. */
  stepSec(): number;
  rnd(): number;
  /** The only way to do something later: it ends with the battle. */
  later(at: number, act: () => void, patience?: number): void;

  /** The middle of a cell on the ground. */
  cellPos(x: number, y: number, out?: Vector3): Vector3;
  unitWorld(squad: SquadState, out?: Vector3): Vector3;
  /** Where a squad's cell is; null while it is not on the field. */
  unitLocal(id: string, out: Vector3): Vector3 | null;
  /** Of a squad, building or ship. */
  posOf(id: string | null | undefined, out?: Vector3): Vector3 | null;
  /** −99 without a wall. */
  wallRow(): number;
  /** Whether there is nothing but water, on which no weapon lies. */
  openSea(): boolean;
  /** How far ships lie out at sea from their cells, along x. */
  seaShift(): number;

  isOurs(one: { side: Side }): boolean;
  mySide(): Side;
  spectator(): boolean;
  sideName(side: Side): string;
  /** A name from the server, in the player's language. */
  nameOf(name: Words): string;

  /** The picture's height in pixels, and how much of its top is covered. */
  viewHeight(): number;
  covered(): number;
  floatText(at: FloatAnchor, text: string, look: FloatLook): void;
  shake(amount: number, force?: boolean): void;
  /** Nearly stops the battle's clock for some real seconds. */
  hitStop(seconds: number): void;
  camTo(point: Vector3, shot: ShotOptions): void;
  /** Whether the camera may move by itself. */
  camFree(): boolean;
  /** Back to the default view, and then after this squad. */
  camHero(id?: string): void;
  hudOff(): void;
  sfx(name: Sound, at?: Vector3 | null, volume?: number): void;
  /** Soft smoke that rises for a while, `big` times a man's height. */
  smoke(at: Point3, count: number, colour?: number, big?: number): void;
  hitUnit(squad: SquadState, t: number, amount?: number): void;
}

/** A number that shrinks on the low tier. */
export const fewer = ({ ctx }: { ctx: Pick<BattleContext, 'low'> }, low: number, other: number): number =>
  ctx.low() ? low : other;
