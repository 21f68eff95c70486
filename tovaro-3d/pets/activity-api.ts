/**
 * The layers that make pets live, as scenes drive them. For each pet and frame their order is fixed: the
 * offset of its props, its place, dress, loadout, raid sword, `animate` (which restores the rest pose), props,
 * reaction, field guard, treasure, sea trip. Actions on the pet's outer group come last.
 *
 * The quiet versions show nothing and stand in for a layer that is missing or has been switched off.
 */

import type { Camera, Object3D, Raycaster, Vector3 } from 'three';
import type { Outside } from '../core/outside.ts';
import type { PetTask, Quality } from '../model/types.ts';
import type { PetParts } from './types.ts';

/** World coordinates on the ground. */
export interface Spot {
  x: number;
  z: number;
}

export type BeatKind = 'step' | 'chop' | 'pick' | 'hammer' | 'hoe' | 'cast' | 'reel' | 'saw';

export interface PetKit {
  buildLook(look: unknown, colorName: string | undefined, tier?: Quality): PetParts;
  /** Works on a look's bake for up to `budgetMs` (4) and tells whether it is ready. */
  lookReady(look: unknown, colorName: string | undefined, tier?: Quality, budgetMs?: number): boolean;
  dress(parts: PetParts, activity: string, inTemple?: boolean): void;
  setLoadout(parts: PetParts, loadout: unknown): void;
  animate(parts: PetParts, seconds: number, dt: number, walking: number): void;
  hooks: {
    beat?: (parts: PetParts, kind: BeatKind) => void;
    fx?: (parts: PetParts, kind: BeatKind) => void;
  };
  dispose(): void;
}

/** What gathering pets stand at, and what flies when they strike. */
export interface GatherLayer {
  offsetOf(key: string): Spot | null;
  /**
   * Once per pet and frame, after `animate`. Turns the pet to its work, and hides the rig's own float while one
   * lies in the water.
   */
  pose(key: string, group: Object3D, parts: PetParts, activity: string, near: boolean): void;
  /** The pet stands in a flooded field. */
  wade(key: string, at: Vector3): void;
  beat(parts: PetParts, kind: BeatKind): void;
  setWaterFinder(find: (x: number, z: number) => (Spot & { d: number }) | null): void;
  levelUp(at: Object3D, text: string): void;
  gainItems(at: Object3D, items: unknown): void;
  /** Once per frame, after the pets. Any clock will do that runs in seconds. */
  update(seconds: number): void;
  dispose(): void;
}

/** The own pet's answers to its player: nods, speech, the mark of an idea. */
export interface Reactor {
  react(kind: string, ms?: number): void;
  say(text: string, ms?: number): void;
  follow(parent: Object3D, at: Vector3, headY: number, scale: number): void;
  apply(root: Object3D, parts: PetParts): void;
  hit(ray: Raycaster): boolean;
  ideaOn(): boolean;
  clearIdea(): void;
  dispose(): void;
}

/** Swords over raiding pets, granaries beside open plots and fields. */
export interface RaidLayer {
  /** Over the head of a pet that raids; to be called in every frame. */
  setPet(key: string, head: Object3D, pvp: unknown, mine: boolean): void;
  dropPet(key: string): void;
  setPlot(plot: Outside, pvp: unknown): void;
  setField(field: Outside, pvp: unknown): void;
  dropPlot(id: string): void;
  dropField(id: string): void;
  tick(ms: number, camera: Camera, serverMs: number): void;
  dispose(): void;
}

export interface GuardKit {
  pose(
    parts: PetParts,
    key: string,
    info: unknown,
    seconds: number,
    serverMs: number,
    near: boolean,
    rootYaw: number,
  ): void;
  forget(key: string, parts: PetParts): void;
  dispose(): void;
}

export interface TaskKit {
  pose(
    parts: PetParts,
    key: string,
    task: PetTask | null,
    seconds: number,
    serverMs: number,
    near: boolean,
    options?: Outside,
  ): void;
  forget(key: string, parts: PetParts): void;
  dispose(): void;
}

export interface TreasureKit extends TaskKit {
  celebrate(at: Object3D, action: string): void;
}

export interface SeaKit extends TaskKit {
  /** How far a sea trip has taken a pet from its place. */
  offsetOf(key: string): Spot | null;
}

const nothing = () => {};
const none = () => null;

export const quietGuard = (): GuardKit => ({ pose: nothing, forget: nothing, dispose: nothing });
const quietTask = (): TaskKit => ({ pose: nothing, forget: nothing, dispose: nothing });
export const quietTreasure = (): TreasureKit => ({ ...quietTask(), celebrate: nothing });
export const quietSea = (): SeaKit => ({ ...quietTask(), offsetOf: none });
