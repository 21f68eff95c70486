/** What records of every kind are made of. */

import type { Point } from '../core/motion.ts';

export type Lang = 'zh' | 'en' | 'th' | 'my';

/** Ids come back as they were sent. */
export type Id = string | number;

/** A text, or one for each language. */
export type Name = string | { [L in Lang]?: string };

/** ISO 8601 in server time, or milliseconds since 1970. */
export type Time = string | number;

export type Path = (Point | [x: number, y: number])[];

/** Inclusive corner tiles. */
export interface TileBounds {
  x0: number;
  y0: number;
  x1: number;
  y1: number;
}

/** Where the front looks. */
export type Facing = 'north' | 'east' | 'south' | 'west';

/** "gold", "mint" … */
export type PetColor =
  | ('pink' | 'mint' | 'sky' | 'lemon' | 'grape' | 'coral' | 'gold')
  /** "#e07040". */
  | (string & {});

/** What flies on a legion's flags; any other word is a dragon. */
export type Emblem = 'elephant' | 'lotus' | 'sun' | 'sword' | 'star' | 'dragon' | (string & {});

export interface LegionRecord {
  id?: Id;
  name?: Name;
  /** "#2a8a3a". */
  color?: string;
  emblem?: Emblem;
}

/** The pet that something belongs to. */
export interface OwnerRecord {
  key?: string;
  petName?: Name;
}

/** The state of raids: a pet in raid mode has a sword over it, and its granaries stand open. */
export interface PvpRecord {
  on: boolean;
  /** Until then the own pet cannot leave raid mode: the time left shows over it. */
  lockedUntil?: Time;
}

export type Rarity = 'common' | 'fine' | 'rare' | 'epic' | 'legend' | 'myth';
