/** The door between the bridge and the ship showcase. */

import type { Also, Unread } from '../../core/outside.ts';
import type { SceneApi, SceneMessage, SceneReports, SceneSettings } from '../../model/scene-api.ts';
import type { ShowcaseRecord } from '../../records.ts';

export interface ShipyardOptions extends SceneReports, SceneSettings {
  onOut?(message: SceneMessage): void;
}

/** Pictures ask for a view of their own. */
export type ShowcaseCommand = ShowcaseRecord & Also<'az' | 'el' | 'dist' | 't' | 'settle'>;

export interface Shipyard extends SceneApi {
  cmd(command: Unread<ShowcaseCommand>): void;
  resetView(): void;
  setPaused(paused: boolean): void;
}
