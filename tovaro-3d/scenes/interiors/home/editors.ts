/** The placed furniture of a home: one editor for the house and one for its yard. */

import type { PerspectiveCamera, Scene } from 'three';
import { drawFurniture } from '../../../art/furniture/placed.ts';
import { drawYardItem } from '../../../art/furniture/yard-items.ts';
import { isRecord } from '../../../core/outside.ts';
import type { SceneMessage } from '../../../model/scene-api.ts';
import type { ViewInsets } from '../../../model/types.ts';
import type { OrbitState } from '../../../services/input/orbit.ts';
import type { StageFrame } from '../../stage/stage.ts';
import type { RoomSpec } from '../api.ts';
import type { Footprint, FurnishCommand, FurnishContext, RoomLayout } from '../furnish/context.ts';
import { createFreeFurnish } from '../furnish/free.ts';
import { createHands, type Hands } from '../furnish/hands.ts';
import { isFreeData } from '../furnish/layout.ts';
import { createModels } from '../furnish/models.ts';
import { createShapes } from '../furnish/shapes.ts';
import { createFurnish } from '../furnish/slot-editor.ts';
import { isYardItem } from '../rooms.ts';
import { ALTAR, type House } from './built-in.ts';
import { divide } from './commands.ts';
import { oldFurniture } from './old-furniture.ts';

export interface HomeView {
  camera: PerspectiveCamera;
  width: number;
  height: number;
  orbit?: Readonly<OrbitState>;
}

export interface EditorsOptions {
  scene: Scene;
  spec: RoomSpec;
  house: House;
  yard: RoomLayout;
  low: boolean;
  insets: ViewInsets;
  post(message: SceneMessage): void;
  err(code: string): void;
  poke(): void;
  roofed(): boolean;
  /** A tap on an altar that the player has placed. */
  worship(): void;
  /** Takes the ceiling away while the house is being furnished. */
  openCeiling(on: boolean): void;
}

export interface Editors {
  readonly hands: Hands;
  furnish(command: FurnishCommand): void;
  /** Moves the pieces, and lifts the camera while they are placed. */
  update(frame: StageFrame, view: HomeView): void;
  /** What a walking pet keeps clear of besides the house's own furniture. */
  obstacles(): Footprint[];
  dispose(): void;
}

export function createEditors(options: EditorsOptions): Editors {
  const { scene, spec, house, yard, low, insets, post, err, poke, roofed } = options;
  const { W, D, H, level } = house;
  const pieces = (spec.furniture ?? []).filter(isRecord);
  const inside = pieces.filter((piece) => !isYardItem(piece));
  const drawInside: FurnishContext['draw'] = (place, itemId) => drawFurniture(place, itemId, H);
  const use = (itemId: string) => {
    const altar = itemId.includes(ALTAR);
    if (altar) options.worship();
    return altar;
  };
  const common = { scene, level, lift: { now: 0 }, post, err, poke, roofed, use };

  const garden = createFreeFurnish({
    ...common,
    area: 'yard',
    oz: D / 2 + yard.D / 2,
    layout: yard,
    view: { W, D, H, cz: 0 },
    draw: (place, itemId) => void (drawYardItem(place, itemId, low) || drawInside(place, itemId)),
    clear() {},
  });
  garden.setItems([...(spec.yard?.items ?? []), ...pieces.filter(isYardItem)]);

  let free = isFreeData(spec.furniture, spec.room);
  const shapes = createShapes(drawInside);
  const old = createModels(shapes);
  if (inside.length === 0 && !free) old.set(oldFurniture(house));
  scene.add(old.group);

  const indoors: Omit<FurnishContext, 'view'> = {
    ...common,
    oz: 0,
    draw: drawInside,
    clear: options.openCeiling,
  };
  /** Whoever has placed something lives with that from then on. */
  const showOld = () => {
    old.group.visible = !editor.active && editor.obstacles().length === 0;
  };
  function createFree(room: unknown) {
    free = true;
    old.set([]);
    return createFreeFurnish({ ...indoors, room, view: { W, D: D + yard.D, H, cz: yard.D / 2 } });
  }
  let editor = free ? createFree(spec.room) : createFurnish({ ...indoors, view: { W, D, H, cz: 0 } });
  editor.setItems(inside);

  return {
    hands: createHands(() => editor, garden),
    furnish(command) {
      const share = divide(command, garden);
      if (share.yard) garden.cmd(share.yard);
      if (!free && isFreeData(share.house.items, share.house.room)) {
        const on = editor.active;
        editor.cmd({ on: false });
        editor.dispose();
        editor = createFree(share.house.room);
        if (on && share.house.on === undefined) editor.cmd({ on: true });
      }
      editor.cmd(share.house);
      showOld();
    },
    update({ t, dt }, { camera, width, height, orbit }) {
      old.roof(roofed());
      if (old.update(t, dt)) poke();
      editor.update(t);
      garden.update(t);
      editor.view(camera, dt, insets, width, height, orbit);
    },
    obstacles: () => [...(old.group.visible ? [old] : []), editor, garden].flatMap((one) => one.obstacles()),
    dispose() {
      for (const one of [editor, garden, old, shapes]) one.dispose();
    },
  };
}
