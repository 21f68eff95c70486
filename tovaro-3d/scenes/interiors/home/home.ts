/** The player's own home: a house with a yard, which can be furnished. */

import { yard as buildYard, YARD_SIZE } from '../../../art/furniture/yard.ts';
import type { SceneMessage } from '../../../model/scene-api.ts';
import type { Stage } from '../../stage/stage.ts';
import { yardLayoutFor } from '../furnish/layout.ts';
import { isFreeData } from '../furnish/lists.ts';
import type { Thumb } from '../furnish/models/meeting.ts';
import type { RoomKit, RoomSize } from '../kit/kit.ts';
import { skyColour } from '../kit/sky.ts';
import { furnishHouse, type House } from './built-in.ts';
import { createEditors, type Editors } from './editors.ts';
import { levelOf, ownedIds, shellOf } from './level.ts';
import { ownFurniture } from './owned.ts';
import { surroundings } from './surroundings.ts';
import { dressWalls, POSTS } from './wall-dress.ts';
import { buildWalls } from './walls.ts';

export interface Home extends RoomSize, Editors {
  level: number;
  /** The yard in front of the house, in metres. */
  yard: number;
}

/** What the home needs of the stage that it stands on. */
interface HomeOptions extends Pick<Stage, 'scene' | 'insets' | 'poke'> {
  post(message: SceneMessage): void;
  err(code: string): void;
  worship(): void;
  thumb: Thumb;
  /** How dark it is outside, 0 to 1. */
  night: number;
}

/** In portions. */
export function* buildHome(
  kit: RoomKit,
  { scene, insets, night, post, err, poke, worship, thumb }: HomeOptions,
): Generator<void, Home> {
  const { spec, low } = kit;
  const level = levelOf(spec, err);
  const shell = shellOf(level);
  const { W, D, H } = shell;
  kit.dusk(night);
  scene.background = skyColour(night);
  const walls = buildWalls(scene, kit.room, shell, POSTS[level - 1]!);
  yield;

  const yard = yardLayoutFor(...YARD_SIZE[level - 1]!, spec.yard?.room);
  buildYard(kit.room.at([0, 0, D / 2 + yard.D / 2]), level - 1, yard.W, yard.D, low);
  yield;
  surroundings(kit.room, walls.sides, { W, D, yard: yard.D, low, night });
  yield;

  const free = isFreeData(spec.furniture, spec.room);
  const ids = ownedIds(spec.furniture ?? [], free);
  const house: House = {
    W,
    D,
    H,
    level,
    ceiling: walls.sides.top,
    has: (word) => ids.some((id) => id.includes(word)),
  };
  const showOwned = ownFurniture(kit, house, free);
  showOwned(ids);
  furnishHouse(kit, house);
  yield;
  dressWalls(walls.sides, house, night);
  walls.finish();
  yield;

  const editors = createEditors({
    scene,
    spec,
    house,
    yard,
    low,
    insets,
    post,
    err,
    poke,
    thumb,
    roofed: () => walls.roofed,
    worship,
    showOwned,
    openCeiling: walls.open,
  });
  return {
    W,
    D,
    H,
    level,
    yard: yard.D,
    ...editors,
    update(frame, view) {
      editors.update(frame, view);
      if (walls.update(view.camera.position, frame.dt, view.pet)) poke();
    },
  };
}
