/**
 * The layers that make pets live, as scenes drive them. For each pet and frame their order is fixed: the
 * offset of its props, its place, dress, loadout, raid sword, `animate` (which restores the rest pose), props,
 * reaction, field guard, treasure, sea trip. Actions on the pet's outer group come last.
 */

import type { Camera, Object3D, Raycaster, Vector3 } from 'three';
import type { BeatKind, PetParts } from '../../art/pets/types.ts';
import type { Rect } from '../../core/label.ts';
import type { Spot } from '../../core/motion.ts';
import type { Unread } from '../../core/outside.ts';
import type { PetTask } from '../../model/types.ts';
import type { FieldRecord, PlotRecord } from '../../records.ts';

/** The nearest water in reach: a place in it, the height of its surface, and how far away it is. */
export type WaterFinder = (x: number, z: number) => (Spot & { y: number; d: number }) | null;

/** What gathering pets stand at, and what flies when they strike. */
export interface GatherLayer {
  offsetOf(key: string): Spot | null;
  /**
   * Once per pet and frame, after `animate`. Turns the pet to its work, and hides the rig's own float while one
   * lies in the water. Nothing new is placed for a pet that does not stand yet.
   */
  pose(key: string, group: Object3D, parts: PetParts, activity: string, near: boolean, stands?: boolean): void;
  /** The pet stands in a flooded field. */
  wade(key: string, at: Vector3): void;
  beat(parts: PetParts, kind: BeatKind): void;
  /** Tells where fields are flooded. */
  setFloodFinder(find: (x: number, z: number) => boolean): void;
  setWaterFinder(find: WaterFinder): void;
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
  /** Without a pet only what floats over it moves. */
  apply(root?: Object3D, parts?: PetParts): void;
  /** After `apply`, where the camera may come close: mark and bubble stay in this part of the picture. */
  keepInside(camera: Camera, free?: Rect): void;
  hit(ray: Raycaster): boolean;
  ideaOn(): boolean;
  clearIdea(): void;
  dispose(): void;
}

/** Swords over raiding pets, granaries beside open plots and fields. */
export interface RaidLayer {
  /** Over the head of a pet that raids, and over its tags, which reach up to a height in the world. In every frame. */
  setPet(key: string, head: Object3D, pvp: unknown, mine: boolean, tags?: number): void;
  dropPet(key: string): void;
  setPlot(plot: Unread<PlotRecord>, pvp: unknown): void;
  setField(field: Unread<FieldRecord>, pvp: unknown): void;
  dropPlot(id: string): void;
  dropField(id: string): void;
  /** `height` is that of the picture in pixels of the page. */
  tick(ms: number, camera: Camera, serverMs: number, height?: number): void;
  dispose(): void;
}

/** What a pet's record says of fields and raids. */
export interface GuardInfo {
  guarding: unknown;
  /** Guards the field of a friend. */
  helping: unknown;
  /** The last raid on it. */
  raid: unknown;
  /** The direction of the raider; null when it is not drawn. */
  toward: number | null;
}

/** When a pet is posed, and whether small motions show from the camera. */
export interface Moment {
  /** Of the clock that its motions follow. */
  seconds: number;
  serverMs: number;
  near: boolean;
}

/** Layers for pets that stand. Whoever walks, rides or is in a temple is to be forgotten in each frame. */
interface Overlay {
  /** Takes off all that the layer hung on the pet; also to be called before the pet is freed. */
  forget(key: string, parts: PetParts): void;
  dispose(): void;
}

export interface GuardKit extends Overlay {
  pose(parts: PetParts, key: string, info: GuardInfo, moment: Moment, rootYaw: number): void;
}

export interface TreasureKit extends Overlay {
  /** `hint`: the own pet stands near a treasure. */
  pose(parts: PetParts, key: string, task: PetTask | null, moment: Moment, hint: boolean): void;
  /** Opens a chest: "wreck_chest", "lift_chest" or "open_chest". `seconds` is the clock of `pose`. */
  celebrate(key: string, action: string, seconds: number): void;
}

/** Where a fishing pet stands, and what it sails with. */
export interface Shore extends Spot {
  /** Of the ground there. */
  height: number;
  yaw: number;
  boat: unknown;
  tileAt(x: number, y: number): string;
}

export interface SeaKit extends Overlay {
  pose(parts: PetParts, key: string, task: PetTask | null, moment: Moment, shore: Shore): void;
  /** How far its boat has carried a pet from its place, up onto the deck included; null ashore. */
  offsetOf(key: string): Readonly<Vector3> | null;
}
