/** Carts on the turntable: `?model=cart&kind=ox`, and two of a train: `?model=caravan&kind=elephant`. */

import { Matrix4 } from 'three';
import { finish } from '../../../core/frame.ts';
import type { Exhibit, GalleryModels } from '../../../core/gallery.ts';
import { lookGaitT } from '../../pets/templates.ts';
import { Batch } from '../batches/batch.ts';
import { CARTS, type CartKind, cart, draught, loadedCart, rolled } from './carts.ts';

/**
 * Given to each slot as its instance colour, which tints the load of a cart.
 */
const LOAD = 0xe8d8a0;

/** Things that stand at these distances, and walk on the spot. */
function walk(batch: Batch, places: readonly number[], wayAt: (t: number) => number): Exhibit {
  // Slots are taken once and keep their place; later updates change only their gait.
  const slots = places.map((z) => {
    const slot = batch.alloc(0, LOAD);
    batch.set(slot, new Matrix4().makeTranslation(0, 0, z));
    return slot;
  });
  return {
    object: batch.group,
    // The clock `lookGaitT` is shared by all gait materials, while the way is set for each slot.
    // The commit comes last, after all slots have their values.
    update(t) {
      lookGaitT.value = t;
      for (const slot of slots) batch.setLookGait(slot, wayAt(t), 1);
      batch.commit();
    },
  };
}

export const models: GalleryModels = {
  cart: ({ quality, word }) =>
    walk(new Batch(finish(cart(word('kind', 'horse') as CartKind, quality)), 1), [0], (t) => t),
  // Animals and carts are two batches, as in a train, where one kind of mesh is drawn for all. The
  // second pair stands `gap` behind the first: for the ox, animals at 1 and -2.5, carts at -0.55
  // and -4.05.
  caravan: ({ quality, word }) => {
    const kind = word('kind', 'ox') as CartKind;
    const { animalZ, cartZ, gap } = CARTS[kind];
    const animals = walk(new Batch(finish(draught(kind, quality)), 2), [animalZ, animalZ - gap], (t) => t);
    // The material turns all wheels as if they had one radius, so the way is converted first: an
    // ox cart's wheel of 0.5 gets 0.94 t.
    const carts = walk(new Batch(finish(loadedCart(kind, quality)), 2), [cartZ, cartZ - gap], (t) => rolled(kind, t));
    animals.object.add(carts.object);
    return {
      object: animals.object,
      update(t, night) {
        animals.update!(t, night);
        carts.update!(t, night);
      },
    };
  },
};
