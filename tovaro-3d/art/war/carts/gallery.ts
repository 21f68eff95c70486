/** Carts on the turntable: `?model=cart&kind=ox`. */

import { Matrix4 } from 'three';
import type { GalleryModels } from '../../../core/gallery.ts';
import { lookGaitT } from '../../pets/templates.ts';
import { Batch } from '../batches/batch.ts';
import { type CartKind, cart } from './carts.ts';

export const models: GalleryModels = {
  cart: ({ quality, word }) => {
    const batch = new Batch(cart(word('kind', 'horse') as CartKind, quality), 1);
    const slot = batch.alloc(0, 0xe8b830);
    batch.set(slot, new Matrix4());
    return {
      object: batch.group,
      update(t) {
        lookGaitT.value = t;
        batch.setLookGait(slot, t, 1);
        batch.commit();
      },
    };
  },
};
