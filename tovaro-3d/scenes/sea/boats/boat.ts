/** What is known of every boat on the chart, whoever sails it. */

import type { Vector3 } from 'three';
import type { Point } from '../../../core/motion.ts';
import type { SeaShip } from '../kinds.ts';
import type { SentId } from '../summary.ts';

/** Whose boat it is; a tap on it is reported by this word. */
export type BoatOwner = 'me' | 'pet' | 'docked_boat' | 'npc_boat' | 'cargo_ship' | 'pirate' | 'navy';

/** A boat for one frame. Whoever wants it drawn says so in every frame. */
export interface BoatWish {
  owner: BoatOwner;
  /** The pet's key, the ship's or the fleet's id, as the host named it; empty for the own pet and fleet. */
  id: SentId;
  /** Which ship of a fleet. */
  index?: number;
  ship: SeaShip;
  /** Of the figure on board. */
  color: number;
  name: string;
  /** What follows the name and is never cut short. */
  tail?: string;
  mine: boolean;
  /** In the world: the middle of tile (3, 4) is (3.5, 4.5). */
  x: number;
  z: number;
  /** How much of that is a step aside, for others who lie there. */
  aside?: Point;
  /** Where the bow points. */
  yaw: number;
  moving: boolean;
  /** Whose looks the figure has; a plain little pet without. */
  look?: { look: unknown; color: unknown };
  /** A pet on deck, none, or one ashore at a place in the world. */
  pet: boolean | Point;
  /** Share of a cast of the net, 0 to 1. */
  net?: number;
  /** False under the fog. */
  shown: boolean;
}

/** A boat as it is drawn now, for the camera, the gulls and taps. */
export interface Boat {
  owner: BoatOwner;
  id: SentId;
  ship: SeaShip;
  mine: boolean;
  /** Its middle on the water, at height 0. */
  at: Vector3;
  yaw: number;
  shown: boolean;
  /** The feet of its pet, where one shows. */
  pet: Vector3 | null;
}

/** The place in the world of a boat that lies still, or soon will, beside others. */
export interface Mooring extends Point {
  ship: SeaShip;
  /** Where it was sent. */
  stop: Point;
  /** The way its keel lies; at a landing with the landward end last. */
  line: number;
  /** The chart's version by which it was found: tiles that come later may be land. */
  tiles: number;
}

/** Each owner's boats have keys of their own, whatever the host calls them. */
export const boatKey = (owner: BoatOwner, id: SentId = '', index = 0): string => `${owner} ${index} ${id}`;

export const OWN_BOAT = boatKey('me');
export const OWN_FLAGSHIP = boatKey('navy');
