/** What a house builder works with, and the places that extras take in the yard. */

import type { ModelSite } from '../../kit/site.ts';
import type { HouseExtras } from '../api.ts';

export interface House extends ModelSite {
  extras: HouseExtras;
  /** Somebody is at home: the windows shine at night. */
  lit: boolean;
}

/** Doors and shutters; a plot's own style exchanges this colour, like those of walls and roofs. */
export const DOOR = 0x6a3a22;

/** Where the vegetable bed and the private teleport stand, as x and z in the house's frame. */
export function yardPlace(level: number): readonly [number, number] {
  return level >= 4 ? [-1.2, 1.2] : [-1.4, 1.35];
}
export function teleportPlace(level: number): readonly [number, number] {
  return level >= 4 ? [1.2, 1.2] : [1.45, 1.4];
}
