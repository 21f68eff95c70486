/** The door between the bridge and the interiors. The market street answers to it too. */

import type { PetLook } from '../../art/pets/types.ts';
import type { Outside, Unread } from '../../core/outside.ts';
import type { SceneApi, SceneMessage, SceneReports, SceneSettings } from '../../model/scene-api.ts';
import type { ViewInsets } from '../../model/types.ts';
import type { FloorPlan, MarketRecord, SlotPiece, StableRecord } from '../../records.ts';
import type { ViewKeeper } from '../stage/kept-view.ts';
import type { FurnishCommand } from './furnish/context.ts';

export interface RoomSpec {
  kind: string;
  id?: string;
  level?: number;
  functions?: string[];
  furniture?: unknown[];
  room?: Unread<FloorPlan>;
  yard?: { room: Unread<FloorPlan> | null; items: unknown[] };
  workshop?: string;
  owner?: unknown;
  shop?: unknown;
  stable?: Unread<StableRecord>;
  legion?: { color: number; emblem: unknown };
}

export interface RoomTap {
  prop: string;
  functions: string[];
  building: string;
}

/** Another pet in the same building. */
export interface Guest {
  key: string;
  name?: string;
  color?: string;
}

/** What a home has made of the host's commands. */
export interface Furnished {
  /** The player has a piece in hand. */
  holding: boolean;
  /** The pieces of a home with numbered places. */
  items: Unread<SlotPiece>[] | null;
}

export interface RoomSceneOptions extends SceneReports, SceneSettings {
  petLook?: PetLook;
  petColorName?: string | null;
  /** The player has none, or nothing is known of it yet. */
  noPet?: boolean;
  petKey?: string;
  /** The server's clock against the device's, in ms. */
  skew?: number;
  onPetTap?(): void;
  onTap?(tap: RoomTap): void;
  onFurnish?(message: SceneMessage): void;
}

export interface RoomScene extends SceneApi, ViewKeeper {
  /** Does it now, or when the room stands. */
  whenBuilt(act: () => void): void;
  /** Does it now, or with the first picture. */
  whenSeen(act: () => void): void;
  setViewport(insets: ViewInsets): void;
  setPaused(paused: boolean): void;
  setGuests(guests: Guest[]): void;
  setResting(resting: boolean): void;
  /** The furniture of a home that the player visits. */
  refurnish?(furniture: readonly unknown[]): void;
  furnish(command: FurnishCommand): void;
  furnished?(): Furnished | null;
  setPerf?(hide: string[]): void;
  setActivity?(activity: string): void;
  petReact?(kind: string, options: { ms?: number }): void;
  petBubble?(text: string, ms?: number): void;
  /** What the pet is working at, for diagnostics. */
  work?(): Outside;
  market?(record: Unread<MarketRecord>): void;
  triangles(): number;
  resetView(): void;
}
