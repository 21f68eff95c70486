/** What a pet wears, holds and does for each activity of a task. */

import type { HATS } from './hats.ts';
import type { TOOLS } from './tools.ts';
import type { WEAR } from './wear.ts';

/** How it moves. */
export type Action =
  | 'idle'
  | 'walk'
  | 'pick'
  | 'chop'
  | 'hammer'
  | 'hoe'
  | 'fish'
  | 'bend'
  | 'reach'
  | 'saw'
  | 'weave'
  | 'wheel'
  | 'toss'
  | 'carry'
  | 'wave'
  | 'read'
  | 'sleep'
  | 'eat';

export interface Outfit {
  /**
   * Also steers more than the pose: `fish` makes `sew` show the float and hang its pieces.
   */
  action: Action;
  /**
   * Left off in the temple. Any hat but the goggles also hides the crest.
   */
  hat?: keyof typeof HATS;
  /** In the right hand, and in the left. */
  tool?: keyof typeof TOOLS;
  /**
   * Hung on the left arm, at the right hand's position mirrored in x.
   */
  other?: keyof typeof TOOLS;
  /**
   * A `basket` pushes the gear on the back to z -0.28 to make room.
   */
  wear?: keyof typeof WEAR;
}

/**
 * `makeRoom` compares with this very object, so a copy with the same fields would count as work
 * and call `stow(true)`.
 */
export const PLAIN: Outfit = { action: 'idle' };

/**
 * Keys are activity names, and one that isn't listed falls back to `PLAIN`. `stall` holds and
 * wears nothing, yet as an entry of its own it still counts as work.
 */
export const OUTFITS: Record<string, Outfit> = {
  mine: { action: 'pick', hat: 'miner', tool: 'pick', wear: 'belt' },
  log: { action: 'chop', hat: 'bandana', tool: 'axe' },
  gather: { action: 'bend', tool: 'herb', wear: 'basket' },
  harvest_tree: { action: 'reach', hat: 'straw', tool: 'fruit', wear: 'basket' },
  fish: { action: 'fish', hat: 'fisher', tool: 'rod', wear: 'lifeRing' },
  sea_fish: { action: 'fish', hat: 'fisher', tool: 'rod', wear: 'lifeRing' },
  farm: { action: 'hoe', hat: 'straw', tool: 'hoe' },
  smelt: { action: 'hammer', hat: 'goggles', tool: 'hammer', wear: 'apron' },
  carpentry: { action: 'saw', hat: 'bandana', tool: 'saw', wear: 'apron' },
  weave: { action: 'weave', tool: 'shuttle', other: 'cloth' },
  pottery: { action: 'wheel', tool: 'pot', wear: 'apron' },
  cook: { action: 'toss', hat: 'chef', tool: 'spatula', other: 'pan', wear: 'apron' },
  shipbuild: { action: 'hammer', hat: 'builder', tool: 'hammer' },
  craft: { action: 'hammer', tool: 'hammer', wear: 'apron' },
  build: { action: 'carry', hat: 'builder', tool: 'bricks' },
  stall: { action: 'wave' },
  medicine: { action: 'bend', tool: 'herb', wear: 'basket' },
  learn: { action: 'read', hat: 'scholar', tool: 'book' },
  heal: { action: 'sleep', hat: 'nightcap' },
  rest: { action: 'sleep', hat: 'nightcap' },
  eat: { action: 'eat', tool: 'bowl' },
  mail: { action: 'walk', hat: 'postman', tool: 'letter' },
};
