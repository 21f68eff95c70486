/** Ships: `?model=ship&kind=flagship&state=damaged`, `?model=ships` for all. */

import { Group, Mesh } from 'three';
import type { GalleryModels } from '../../../core/gallery.ts';
import { setClock } from '../../kit/moving.ts';
import { setNightGlow } from '../../kit/night-glow.ts';
import { bakeShip, shipMaterial } from './shapes.ts';
import { skiff } from './skiff.ts';
import { gunboat } from './gunboat.ts';
import { warship } from './warship.ts';
import { flagship } from './flagship.ts';
import { boat, bigShip } from './fishing.ts';
import { galleon } from './galleon.ts';
import { warFast, warMain } from './old-warships.ts';

export const models: GalleryModels = {
  ship: ({ quality, word }) => {
    const ship = { skiff, gunboat, warship, flagship, boat, bigShip, galleon, warFast, warMain }[word('kind', 'skiff')]!(quality === 'low');
    const mesh = new Mesh(bakeShip(ship.model), shipMaterial);
    return {
      object: new Group().add(mesh),
      update(t, night) {
        setNightGlow(night);
        setClock(t);
      },
    };
  },
};
