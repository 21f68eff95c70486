/** The player's own home: a house with a yard, which can be furnished. */

import type { Camera } from 'three';
import { C } from '../../../art/kit/place.ts';
import type { SceneMessage } from '../../../model/scene-api.ts';
import type { FurnishCommand, FurnishEditor } from '../furnish/context.ts';
import type { RoomKit, RoomSize } from '../kit/kit.ts';
import type { Stage } from '../stage/stage.ts';

export interface Home extends RoomSize {
  /** The yard in front of the house, in metres. */
  yard: number;
  /** The editor of the room, and that of the yard. */
  room(): FurnishEditor | null;
  yardEditor(): FurnishEditor | null;
  furnish(command: FurnishCommand): void;
  /** Fades the walls between the camera and the room. */
  cutWalls(camera: Camera): void;
  dispose(): void;
}

/** What the home needs of the stage that it stands on. */
export interface HomeOptions extends Pick<Stage, 'scene' | 'insets' | 'poke'> {
  post(message: SceneMessage): void;
  err(code: string): void;
}

export function buildHome(kit: RoomKit, _options: HomeOptions): Home {
  const size = { W: 5.6, D: 4.2, H: 2.9 };
  kit.shell({ ...size, floor: C.bamboo, wall: C.teakLight, wainscot: C.teak, ceiling: C.teakDark, trim: C.teakDark });
  return {
    ...size,
    yard: 0,
    room: () => null,
    yardEditor: () => null,
    furnish() {},
    cutWalls() {},
    dispose() {},
  };
}
