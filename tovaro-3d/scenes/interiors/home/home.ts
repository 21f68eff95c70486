/** The player's own home: a house with a yard, which can be furnished. */

import type { PerspectiveCamera } from 'three';
import { drawFurniture } from '../../../art/furniture/placed.ts';
import { yard as buildYard, YARD_SIZE } from '../../../art/furniture/yard.ts';
import { drawYardItem } from '../../../art/furniture/yard-items.ts';
import { Place } from '../../../art/kit/place.ts';
import { clamp } from '../../../core/motion.ts';
import { isRecord, numeric, record } from '../../../core/outside.ts';
import type { SceneMessage } from '../../../model/scene-api.ts';
import type { OrbitState } from '../../../services/input/orbit.ts';
import type { Footprint, FurnishCommand, FurnishContext } from '../furnish/context.ts';
import { createFreeFurnish } from '../furnish/free.ts';
import { createHands, type Hands } from '../furnish/hands.ts';
import { isFreeData, yardLayoutFor } from '../furnish/layout.ts';
import { createFurnish } from '../furnish/slot-editor.ts';
import type { RoomKit, RoomSize } from '../kit/kit.ts';
import { isYardItem } from '../rooms.ts';
import type { Stage, StageFrame } from '../stage/stage.ts';
import { furnishHouse, type House } from './built-in.ts';
import { divide } from './commands.ts';
import { itemIds, levelOf, shellOf } from './level.ts';
import { oldFurniture } from './old-furniture.ts';
import { skyColour, surroundings } from './surroundings.ts';
import { dressWalls, POSTS } from './wall-dress.ts';
import { buildWalls } from './walls.ts';

export interface Home extends RoomSize {
  /** The yard in front of the house, in metres. */
  yard: number;
  readonly hands: Hands;
  furnish(command: FurnishCommand): void;
  /** Moves the pieces, lifts the camera while they are placed, and fades the walls between it and the room. */
  update(frame: StageFrame, view: HomeView): void;
  /** What a walking pet keeps clear of besides the house's own furniture. */
  obstacles(): Footprint[];
  dispose(): void;
}

export interface HomeView {
  camera: PerspectiveCamera;
  width: number;
  height: number;
  orbit?: Readonly<OrbitState>;
}

/** What the home needs of the stage that it stands on. */
export interface HomeOptions extends Pick<Stage, 'scene' | 'insets' | 'poke'> {
  post(message: SceneMessage): void;
  err(code: string): void;
  /** How dark it is outside, 0 to 1. */
  night: number;
}

/** No yard is larger, whatever a server says. */
const MOST_METRES = 30;

export function buildHome(kit: RoomKit, { scene, insets, night, post, err, poke }: HomeOptions): Home {
  const { spec, low } = kit;
  const level = levelOf(spec, err);
  const shell = shellOf(level);
  const { W, D, H } = shell;
  kit.dusk(night);
  scene.background = skyColour(night);
  const walls = buildWalls(scene, kit.room, shell, POSTS[level - 1]!);

  const given = record(spec.yard?.room);
  const [yardW, yardD] = (['W', 'D'] as const).map((side, i) =>
    clamp(numeric(given[side]) || YARD_SIZE[level - 1]![i]!, 1.5, MOST_METRES),
  ) as [number, number];
  const yardZ = D / 2 + yardD / 2;
  buildYard(kit.room.at([0, 0, yardZ]), level - 1, yardW, yardD, low);

  surroundings(kit.room, walls.sides, { W, D, yard: yardD, low, night });

  const ids = itemIds(spec);
  const house: House = { W, D, H, level, ceiling: walls.sides.top, has: (word) => ids.some((id) => id.includes(word)) };
  furnishHouse(kit, house);
  dressWalls(walls.sides, house, night);
  walls.finish();

  const pieces = (spec.furniture ?? []).filter(isRecord);
  const inside = pieces.filter((piece) => !isYardItem(piece));
  const free = isFreeData(spec.furniture, spec.room);
  // With a list of placed pieces, the names alone say nothing.
  const old = new Place();
  if (inside.length === 0 && !free) oldFurniture(old, house);
  const unplaced = old.pieces.build();
  scene.add(unplaced);

  const common = { scene, level, low, post, err, poke };
  const garden = createFreeFurnish({
    ...common,
    area: 'yard',
    oz: yardZ,
    layout: yardLayoutFor(yardW, yardD, spec.yard?.room),
    view: { W, D, H, cz: 0 },
    draw: (place, itemId) => void (drawYardItem(place, itemId, low) || drawFurniture(place, itemId, H)),
    clear() {},
  });
  garden.setItems([...(spec.yard?.items ?? []), ...pieces.filter(isYardItem)]);

  const indoors: Omit<FurnishContext, 'view'> = {
    ...common,
    oz: 0,
    draw: (place, itemId) => drawFurniture(place, itemId, H),
    clear(on) {
      walls.open(on);
      unplaced.visible = !on && !isFree;
      poke();
    },
  };
  let isFree = free;
  const freeEditor = (room: unknown) => {
    isFree = true;
    unplaced.visible = false;
    return createFreeFurnish({ ...indoors, room, view: { W, D: D + yardD, H, cz: yardD / 2 } });
  };
  let editor = free ? freeEditor(spec.room) : createFurnish({ ...indoors, view: { W, D, H, cz: 0 } });
  editor.setItems(inside);

  return {
    W,
    D,
    H,
    yard: yardD,
    hands: createHands(() => editor, garden),
    furnish(command) {
      const share = divide(command, garden);
      if (share.yard) garden.cmd(share.yard);
      if (!isFree && isFreeData(share.house.items, share.house.room)) {
        const on = editor.active;
        editor.cmd({ on: false });
        editor.dispose();
        editor = freeEditor(share.house.room);
        if (on && share.house.on === undefined) editor.cmd({ on: true });
      }
      editor.cmd(share.house);
    },
    update({ t, dt }, { camera, width, height, orbit }) {
      editor.update(t);
      garden.update(t);
      editor.view(camera, dt, insets, width, height, orbit);
      if (walls.update(camera.position, dt)) poke();
    },
    obstacles: () => [...editor.obstacles(), ...garden.obstacles()],
    dispose() {
      editor.dispose();
      garden.dispose();
    },
  };
}
