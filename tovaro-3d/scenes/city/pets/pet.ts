/** A pet as the city draws it. */

import type { Group, Mesh, Vector3 } from 'three';
import type { WalkingRide } from '../../../art/pets/rides/rides.ts';
import type { PetParts } from '../../../art/pets/types.ts';
import type { Quality } from '../../../core/quality.ts';
import type { PetRecord } from '../../../model/types.ts';
import type { PetTags } from './tags.ts';

/**
 * What the records say of a pet at this moment. It is the same object from frame to frame, and changes under whoever
 * holds it: copy what is meant to stay.
 */
export interface PetEntry {
  /** "__me" for the own pet. */
  key: string;
  /** The key in its record. */
  petKey: string;
  mine: boolean;
  name: string;
  color: string | undefined;
  /** Tile coordinates: on tile (i, j) it stands at i, j. */
  x: number;
  y: number;
  moving: boolean;
  activity: string;
  ride: string;
  inTemple: boolean;
  record: PetRecord;
}

/** Whoever is beside the picture is looked after once in so many frames. */
const ASLEEP = 8;

export const sleeps = ({ away, turn }: CityPet, frame: number): boolean => away && (frame + turn) % ASLEEP > 0;

export interface CityPet {
  key: string;
  mine: boolean;
  /** Stands at the pet's place; actions tilt and scale it. */
  group: Group;
  /** Lies around the own pet's feet, however an action tilts the pet. */
  ring: Mesh | null;
  parts: PetParts;
  tags: PetTags;
  entry: PetEntry;
  /** What it was built from: another look, ride or record needs another model. */
  identity: string;
  tier: Quality;
  /** How far its boat had carried it in the last frame. */
  carried: Vector3;
  /** Another pet is built in one frame and first drawn in the next. */
  fresh: boolean;
  ride: {
    seatY: number;
    /** How far it reaches before the pet. */
    ahead: number;
    distance: number;
    moving: number;
    setGait: WalkingRide['setGait'];
  } | null;
  placed: boolean;
  /** Where its record had it when it was looked after last. */
  x: number;
  y: number;
  /** Belongs to the town that one would see by looking around: not too far away, nor right before the camera. */
  shown: boolean;
  /** Nothing of it is in the picture: it is neither posed nor drawn. */
  away: boolean;
  /** Lets pets take turns with what they need not do in every frame. */
  turn: number;
  /** Seconds since it was looked after, and since it was posed. */
  unseen: number;
  unposed: number;
  /** The height of what it stands on, eased while it steps up or down. */
  ground: number;
  yaw: number;
  /** Eased ground speed in tiles per second. */
  speed: number;
  /** Seconds that run faster while it hurries. */
  clock: number;
  /** How much its legs walk, 0 or 1. */
  walking: number;
  /** Tile and number of fields of the last look for a paddy, and what it found. */
  paddyKey: number;
  paddy: boolean;
  /** The last pass over the records that had it. */
  pass: number;
  /** Casts shadows now. */
  casting: boolean;
}
