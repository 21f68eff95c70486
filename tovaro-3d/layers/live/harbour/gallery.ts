/** Ships on the stocks: `?model=half-built&kind=flagship&share=0.4`. */

import { DoubleSide, Group, Mesh } from 'three';
import type { NavyKind } from '../../../art/war/ships/navy.ts';
import { shipMaterial } from '../../../art/war/ships/shapes.ts';
import type { GalleryModels } from '../../../core/gallery.ts';
import { copyMaterial } from '../../../core/material.ts';
import { set } from '../../../core/set.ts';
import { halfBuilt } from './half-built.ts';

export const models: GalleryModels = {
  'half-built': ({ num, word, quality }) => {
    const shape = halfBuilt(word('kind', 'warship') as NavyKind, num('share', 0.4), quality === 'low');
    return new Group().add(new Mesh(shape, set(copyMaterial(shipMaterial), { side: DoubleSide })));
  },
};
