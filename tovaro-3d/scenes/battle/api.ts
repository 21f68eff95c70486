/** The door between the bridge and a battle: one channel of commands, one of answers. */

import type { Outside } from '../../core/outside.ts';
import type { Quality } from '../../core/quality.ts';
import type { SceneApi, SceneMessage, SceneReports, SceneSettings } from '../../model/scene-api.ts';
import type { ViewInsets } from '../../model/types.ts';

export interface WarSceneOptions extends SceneReports, SceneSettings {
  onOut?(message: SceneMessage): void;
  onZone?(zone: string): void;
}

export interface WarScene extends SceneApi {
  cmd(command: Outside): void;
  setViewport(insets: ViewInsets): void;
  setPaused(paused: boolean): void;
  setQuality(quality: Quality): void;
  resetView(): void;
}
