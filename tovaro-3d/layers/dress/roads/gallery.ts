/** The scenes on wide pavements: `?model=road-tree`, `road-sala`, `road-well`, `road-shrine`, `road-cart`, `road-statue`. */

import { SCENE_NAMES, sceneAt } from '../../../art/env/gatherings.ts';
import type { GalleryModels } from '../../../core/gallery.ts';
import { showPart } from '../exhibit.ts';
import { createRoadScenes } from './road-scenes.ts';

/** A place where a scene stands by itself. */
function placeOf(name: string): readonly [x: number, z: number] {
  for (let x = 10; ; x += 10) for (let z = 10; z < 100; z += 10) if (sceneAt(x, z) === name) return [x, z];
}

export const models: GalleryModels = Object.fromEntries(
  SCENE_NAMES.map((name) => [
    `road-${name}`,
    (params) => {
      const [x, z] = placeOf(name);
      const tileAt = (tx: number, ty: number) => (Math.max(Math.abs(tx - x), Math.abs(ty - z)) < 5 ? 'R' : 'g');
      const city = { width: 400, height: 400 };
      return showPart(params, createRoadScenes, { far: 11, x: x + 0.5, z: z + 0.5, city, frame: { tileAt } });
    },
  ]),
);
