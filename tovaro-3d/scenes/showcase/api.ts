/** The door between the bridge and the ship showcase. */

import type { Outside } from '../../core/outside.ts';
import type { SceneApi, SceneMessage, SceneReports, SceneSettings } from '../../model/scene-api.ts';

export interface ShipyardOptions extends SceneReports, SceneSettings {
  onOut?(message: SceneMessage): void;
}

export interface Shipyard extends SceneApi {
  cmd(command: Outside): void;
  resetView(): void;
  setPaused(paused: boolean): void;
}
