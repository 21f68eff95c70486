/** The market street stands in the interiors' slot and answers to the same door. */

import type { Outside } from '../../core/outside.ts';
import type { SceneMessage, SceneReports, SceneSettings } from '../../model/scene-api.ts';
import type { RoomScene } from '../interiors/api.ts';

export interface MarketData {
  stalls: Outside[];
  street?: string;
  iconBase?: string;
  focus?: unknown;
}

export interface MarketStreetOptions extends SceneReports, SceneSettings {
  petLook?: Outside;
  petColorName?: string | null;
  /** The player has none, or nothing is known of it yet. */
  noPet?: boolean;
  onMarket?(message: SceneMessage): void;
}

export type MarketStreet = RoomScene & { market(record: Outside): void };
