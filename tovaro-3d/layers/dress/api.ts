/** What the town's own folk and their things get to know of a frame, and the shape of each part that shows them. */

import type { Camera, Object3D } from 'three';
import type { HeavySlot } from '../../core/frame.ts';
import type { InstancePool } from '../../core/instances.ts';
import type { Spot } from '../../core/motion.ts';
import type { CityModel, PetTask, TileBounds } from '../../model/types.ts';
import type { Clearing, LiveKit } from '../live/api.ts';
import type { Crowd } from './figures/crowd.ts';
import type { Scenery } from './scenery.ts';

/** A pet with something to do. */
export interface BusyPet extends Spot {
  /** "__me" for the own pet. */
  key: string;
  /** Where it looks for room first; 0 is towards +z. */
  yaw: number;
  /** It has arrived where it works. */
  still: boolean;
  /** Nothing of it is in the picture. */
  away?: boolean;
  /** How far its mount reaches before it. */
  mount: number;
  task: PetTask;
  /** Lets it look elsewhere, for as long as it stays. */
  turn(yaw: number): void;
}

export interface DressFrame {
  /** The frame's seconds, for steps; and those since the dressing was made, for all else: hidden time does not count. */
  dt: number;
  t: number;
  /** Server time in ms. */
  now: number;
  city: CityModel;
  /** The legion camp's tiles, once they are known. */
  camp: TileBounds | null;
  /** The tile's character, with the ground of laid-out markets resolved; a blank where nothing has arrived. */
  tileAt(x: number, y: number): string;
  /** The point on the ground that the camera looks at. */
  at: Spot;
  camera: Camera;
  me: Spot | null;
  /** Where the visible pets stand: one makes way for them. */
  pets: readonly Spot[];
  /** Where pets stand that go nowhere, busy ones too. */
  standing(): readonly Spot[];
  busy: readonly BusyPet[];
  /** Whether no house or wall hides a place from the camera. */
  sees(x: number, y: number, z: number): boolean;
  /** What needs room besides buildings, such as wild points. */
  clearings(): readonly Clearing[];
  /** Whether the player looks at the town already. */
  seen: boolean;
  /** Darkness, 0 to 1. */
  night: number;
  heavy: HeavySlot;
  /** Everybody who is shown in this frame. */
  crowd: Crowd;
  /** Round things that throw shadows, for animals and what else moves. */
  shade: InstancePool;
}

/** What the parts of the dressing have in common. */
export interface DressKit extends LiveKit {
  /** For meshes of a part's own. Think twice: each costs every picture a call. */
  group: Object3D;
  scenery: Scenery;
}

/** A part of the dressing. It is called in every frame in which the dressing is shown. */
export interface DressPart<Stats extends object = object> {
  update(frame: DressFrame): void;
  /** For `__quilDress`. */
  stats(): Stats;
  dispose(): void;
}
