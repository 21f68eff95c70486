/** What a builder of official buildings works with, and the colours they share. */

import type { OfficialBuilding } from '../../../model/types.ts';
import type { ModelSite } from '../../kit/site.ts';
import type { DoorRecord } from '../api.ts';

export interface Official extends ModelSite {
  record: OfficialBuilding;
  /** The footprint in tiles: along the front, and from the front to the back. */
  w: number;
  d: number;
  /** The low tier stands still and does without the smallest things. */
  low: boolean;
}

/** Gives the building's door, when it has one. */
export type Builder = (official: Official) => DoorRecord | null;

export const GOLD = 0xd4a640;
export const WHITE = 0xf2ece0;
export const CREAM = 0xe6dcc4;
export const STONE = 0xd8cdb2;
export const TEAK = 0x7a4e2c;
/** Also the door leaves that the city hangs into the doorways. */
export const RED = 0xa83a26;
export const GREEN = 0x3f6a4a;
export const BRICK = 0xa8503a;
