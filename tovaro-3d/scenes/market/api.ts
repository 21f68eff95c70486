/** The market street stands in the interiors' slot and answers to the same door. */

import type { PetLook } from '../../art/pets/types.ts';
import type { Unread } from '../../core/outside.ts';
import type { SceneMessage, SceneReports, SceneSettings } from '../../model/scene-api.ts';
import type { MarketRecord } from '../../records.ts';
import type { RoomScene } from '../interiors/api.ts';
import type { OutsideStall } from './records.ts';

export interface MarketData {
  stalls: OutsideStall[];
  street?: string;
  iconBase?: string;
  focus?: unknown;
}

export interface MarketStreetOptions extends SceneReports, SceneSettings {
  petLook?: PetLook;
  petColorName?: string | null;
  /** The player has none, or nothing is known of it yet. */
  noPet?: boolean;
  onMarket?(message: SceneMessage): void;
}

export type MarketStreet = RoomScene & { market(record: Unread<MarketRecord>): void };
