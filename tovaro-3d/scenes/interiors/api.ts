/** The door between the bridge and the interiors. The market street answers to it too. */

import type { Outside } from '../../core/outside.ts';
import type { SceneApi, SceneMessage, SceneReports, SceneSettings } from '../../model/scene-api.ts';
import type { ViewInsets } from '../../model/types.ts';
import type { ViewKeeper } from '../stage/kept-view.ts';

export interface RoomSpec extends Outside {
  kind: string;
  id?: string;
  level?: number;
  functions?: string[];
  furniture?: unknown[];
  room?: Outside;
  yard?: { room: Outside | null; items: unknown[] };
  workshop?: string;
  owner?: unknown;
  shop?: unknown;
  stable?: Outside;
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
  items: Outside[] | null;
}

export interface RoomSceneOptions extends SceneReports, SceneSettings {
  petLook?: Outside;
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
  furnish(command: Outside): void;
  furnished?(): Furnished | null;
  setPerf?(hide: string[]): void;
  setActivity?(activity: string): void;
  petReact?(kind: string, options: { ms?: number }): void;
  petBubble?(text: string, ms?: number): void;
  /** What the pet is working at, for diagnostics. */
  work?(): Outside;
  market?(record: Outside): void;
  triangles(): number;
  resetView(): void;
}
