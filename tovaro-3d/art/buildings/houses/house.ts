/** What a house builder works with. */

import type { ModelSite } from '../../kit/site.ts';
import type { HouseExtras } from '../api.ts';

export interface House extends ModelSite {
  extras: HouseExtras;
  /** Somebody is at home: the windows shine at night. */
  lit: boolean;
}

/** Doors and shutters; a plot's own style exchanges this colour, like those of walls and roofs. */
export const DOOR = 0x6a3a22;

/** Some households sleep in the dark: what a house draws from 0 to 1 tells, and the light before its door agrees. */
export const isLit = (seed: number): boolean => seed >= 0.28;
