/** The door between the bridge and a battle: one channel of commands, one of answers. */

import type { Also, Unread } from '../../core/outside.ts';
import type { Quality } from '../../core/quality.ts';
import type { SceneApi, SceneMessage, SceneReports, SceneSettings } from '../../model/scene-api.ts';
import type { ViewInsets } from '../../model/types.ts';
import type { BattleEndRecord, BattleRecord, StepRecord, WarCommand } from '../../records.ts';

export interface WarSceneOptions extends SceneReports, SceneSettings {
  /** Server time minus the device's in ms, as all records of the host have shown it. */
  skew?(): number;
  onOut?(message: SceneMessage): void;
  /** The battle's music; null when it ends. */
  onZone?(zone: string | null): void;
}

/** All that a battle can be told. Pictures and demos ask for a little more than hosts do. */
export type WarGiven = (BattleRecord | WarCommand | StepRecord | BattleEndRecord) &
  Also<'serverNow' | 'kind' | 'steps' | 'zoom' | 'pitch' | 'az' | 'legion' | 'fast' | 'big' | 'auto'>;

export interface WarScene extends SceneApi {
  /** A record or its JSON text. */
  cmd(command: Unread<WarGiven> | string): void;
  setViewport(insets: ViewInsets): void;
  setPaused(paused: boolean): void;
  setQuality(quality: Quality): void;
  resetView(): void;
  /** For measurements: so many frames of a sixtieth of a second, drawn at once; gives the milliseconds each took. */
  bench(frames?: number): number[];
}
