/** What the bridge and the scenes expect of each other, whatever the scene shows. */

import type { Outside } from '../core/outside.ts';
import type { Quality } from '../core/quality.ts';
import type { Sound } from './sounds.ts';
import type { ViewInsets } from './types.ts';

/** Every scene: the city names its `resetView` `resetCamera`, and the showcase has no insets. */
export interface SceneApi {
  /** Whether the user has moved the camera away from its default. */
  isCustom(): boolean;
  /** Whether its first picture is still to come. */
  isBuilding?(): boolean;
  /** Draws at once: until this task ends, the canvas can be copied. */
  draw?(): void;
  dispose(): void;
  resetView?(): void;
  setViewport?(insets: ViewInsets): void;
  setPaused?(paused: boolean): void;
}

/** A message for the host that the bridge passes on as it is. */
export type SceneMessage = Outside & { type: string };

/** What every scene reports about itself. */
export interface SceneReports {
  onFps?(value: number): void;
  onError?(code: string, message?: string): void;
  onSound?(name: Sound, volume?: number): void;
}

export interface SceneSettings {
  quality?: Quality;
  reduced?: boolean;
}
