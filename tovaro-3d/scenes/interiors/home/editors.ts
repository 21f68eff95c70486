/** The placed furniture of a home: one editor for the house and one for its yard. */

import type { Scene } from 'three';
import { drawFurniture } from '../../../art/furniture/placed.ts';
import { drawYardItem } from '../../../art/furniture/yard-items.ts';
import { set } from '../../../core/set.ts';
import type { SceneMessage } from '../../../model/scene-api.ts';
import type { ViewInsets } from '../../../model/types.ts';
import type { StageFrame } from '../../stage/stage.ts';
import type { Furnished, RoomSpec } from '../api.ts';
import { createFurnishView, type FurnishView, type HomeView, liftView } from '../furnish/camera.ts';
import type { Footprint, FurnishCommand, FurnishContext, FurnishEditor, RoomLayout } from '../furnish/context.ts';
import { createFreeEditor } from '../furnish/free/editor.ts';
import { createHands, type Floors, type Hands } from '../furnish/hands.ts';
import { layoutFor } from '../furnish/layout.ts';
import { isFreeData, itemIdOf } from '../furnish/lists.ts';
import type { Thumb } from '../furnish/models/meeting.ts';
import { createModels, disposeModels, type Models, obstaclesOf, setModels } from '../furnish/models/models.ts';
import { updateModels } from '../furnish/models/moving.ts';
import { createSlotEditor } from '../furnish/slots/editor.ts';
import { isYardItem } from '../rooms.ts';
import type { House } from './built-in.ts';
import { divide } from './commands.ts';
import { ownedIds } from './level.ts';
import { oldFurniture } from './old-furniture.ts';
import { altarGround, isAltar } from './owned.ts';

interface EditorsOptions {
  scene: Scene;
  spec: RoomSpec;
  house: House;
  yard: RoomLayout;
  low: boolean;
  insets: ViewInsets;
  post(message: SceneMessage): void;
  err(code: string): void;
  poke(): void;
  thumb: Thumb;
  roofed(): boolean;
  /** A tap on an altar that the player has placed. */
  worship(): void;
  /** Lets the house's own furniture follow what the player owns. */
  showOwned(ids: readonly string[]): void;
  /** Takes the ceiling away while the house is being furnished. */
  openCeiling(on: boolean): void;
}

export interface Editors {
  readonly hands: Hands;
  furnish(command: FurnishCommand): void;
  furnished(): Furnished;
  /** Moves the pieces, and lifts the camera while they are placed. */
  update(frame: StageFrame, view: HomeView): void;
  /** What a walking pet keeps clear of besides the house's own furniture. */
  obstacles(): Footprint[];
  dispose(): void;
}

interface Furnishing extends Floors {
  readonly options: EditorsOptions;
  readonly indoors: FurnishContext;
  /** Furniture stands anywhere in the house, and no longer on numbered slots. */
  free: boolean;
  /** The furniture that has no places. */
  readonly old: Models;
  readonly view: FurnishView;
}

function indoorsOf(options: EditorsOptions): FurnishContext {
  const { scene, house, roofed, post, err, poke, thumb, openCeiling } = options;
  return {
    scene,
    level: house.level,
    draw: (place, itemId) => drawFurniture(place, itemId, house.H),
    roofed,
    use(itemId) {
      if (isAltar(itemId)) options.worship();
      return isAltar(itemId);
    },
    post,
    err,
    poke,
    thumb,
    openCeiling,
  };
}

function createGarden({ house, yard, low }: EditorsOptions, indoors: FurnishContext): FurnishEditor {
  return createFreeEditor({
    ...indoors,
    area: 'yard',
    oz: house.D / 2 + yard.D / 2,
    layout: yard,
    draw: (place, itemId) => void (drawYardItem(place, itemId, low) || indoors.draw(place, itemId)),
    openCeiling() {},
  });
}

const createFreeHouse = (indoors: FurnishContext, room: unknown) =>
  createFreeEditor({ ...indoors, oz: 0, layout: layoutFor(indoors.level, room) });

/** Only who places furniture freely sees the yard, too. */
function framed({ house: { W, D, H }, yard }: EditorsOptions, free: boolean): FurnishView['floor'] {
  return free ? { W, D: D + yard.D, H, cz: yard.D / 2 } : { W, D, H, cz: 0 };
}

function furnish(home: Furnishing, command: FurnishCommand): void {
  const { options, indoors, garden } = home;
  const share = divide(command, home.house, garden);
  if (share.yard) garden.cmd(share.yard);
  if (!home.free && isFreeData(share.house.items, share.house.room)) {
    const on = home.house.isActive();
    home.house.cmd({ on: false });
    home.house.dispose();
    set(home, { free: true, house: createFreeHouse(indoors, share.house.room) });
    home.view.floor = framed(options, true);
    if (on && share.house.on === undefined) home.house.cmd({ on: true });
  }
  home.house.cmd(share.house);
  // On numbered places a token stands for the bed and the altar until furnishing ends.
  const pieces = home.free ? share.house.items : home.house.isActive() ? null : home.house.list();
  if (Array.isArray(pieces)) options.showOwned(ownedIds(pieces, home.free));
  showOld(home);
}

/** While the player places furniture, only what has a place is there. */
function showOld({ options, house, old }: Furnishing): void {
  const placed = house.obstacles();
  if (house.list()?.some((piece) => isAltar(itemIdOf(piece)))) placed.push(altarGround(options.house));
  setModels(old, house.isActive() ? [] : oldFurniture(options.house, house.unplaced(), placed, old.shapes.of));
}

function update({ options, house, garden, old, view }: Furnishing, { t, dt }: StageFrame, picture: HomeView): void {
  if (updateModels(old, t, dt, options.roofed())) options.poke();
  house.update(t, dt);
  garden.update(t, dt);
  liftView(view, house.isActive(), dt, picture, options.insets);
}

export function createEditors(options: EditorsOptions): Editors {
  const { scene, spec } = options;
  const pieces = spec.furniture ?? [];
  const free = isFreeData(spec.furniture, spec.room);
  const indoors = indoorsOf(options);
  const home: Furnishing = {
    options,
    indoors,
    garden: createGarden(options, indoors),
    free,
    old: createModels(indoors.draw),
    house: free ? createFreeHouse(indoors, spec.room) : createSlotEditor(indoors),
    view: createFurnishView(framed(options, free)),
  };
  const { garden, old } = home;
  scene.add(old.group);
  garden.setItems([...(spec.yard?.items ?? []), ...pieces.filter(isYardItem)]);
  if (spec.furniture) home.house.setItems(pieces.filter((piece) => !isYardItem(piece)));
  showOld(home);

  return {
    hands: createHands(home),
    furnish: (command) => furnish(home, command),
    furnished: () => ({ holding: home.house.isHolding() || garden.isHolding(), items: home.house.list() }),
    update: (frame, picture) => update(home, frame, picture),
    obstacles: () => [...obstaclesOf(old), ...home.house.obstacles(), ...garden.obstacles()],
    dispose() {
      home.house.dispose();
      garden.dispose();
      disposeModels(old);
    },
  };
}
