/** A pet as the city draws it. */

import type { Group, Vector3 } from 'three';
import type { WalkingRide } from '../../../art/pets/rides/rides.ts';
import type { PetParts } from '../../../art/pets/types.ts';
import type { PetRecord } from '../../../model/types.ts';
import type { PetTags } from './tags.ts';

/** What the records say of a pet at this moment. */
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

export interface CityPet {
  key: string;
  mine: boolean;
  /** Stands at the pet's place; actions tilt and scale it. */
  group: Group;
  parts: PetParts;
  tags: PetTags;
  entry: PetEntry;
  /** What it was built from: another look, ride or record needs another model. */
  identity: string;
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
  paddyKey: string;
  paddy: boolean;
  /** Casts shadows now. */
  casting: boolean;
}
