/** The door between the bridge and the temple hall. */

import type { PetLook } from '../../art/pets/types.ts';
import type { SceneApi, SceneReports, SceneSettings } from '../../model/scene-api.ts';
import type { ViewInsets } from '../../model/types.ts';
import type { ViewKeeper } from '../stage/kept-view.ts';

/** The day's offerings. */
export interface TempleState {
  incense: number;
  candles: number;
  flowers: number;
  goldLeaf: number;
}

export interface TempleSceneOptions extends SceneReports, SceneSettings {
  state?: TempleState;
  petLook?: PetLook;
  petColorName?: string | null;
  /** The player has none, or nothing is known of it yet. */
  noPet?: boolean;
  onAnimDone?(target: string, action: string, id?: unknown): void;
}

export interface TempleScene extends SceneApi, ViewKeeper {
  setViewport(insets: ViewInsets): void;
  setPaused(paused: boolean): void;
  setState(state: TempleState): void;
  play(action: string, id?: unknown, report?: string): void;
  resetView(): void;
}
