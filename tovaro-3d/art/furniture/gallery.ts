/**
 * Furniture by item id: `?model=furniture&id=glass_lamp,wood_chair`; what belongs to houses by its name:
 * `?model=fitment&id=bed`; and the yard: `?model=yard&level=3`, `?model=yardItem&id=sala`.
 */

import type { GalleryModels } from '../../core/gallery.ts';
import { setNightGlow } from '../kit/night-glow.ts';
import { Place } from '../kit/place.ts';
import { softShade } from '../kit/soft-shade.ts';
import { bed, strawMat } from './beds.ts';
import { chest } from './chests.ts';
import { fireplace, kitchen, roundStove } from './hearths.ts';
import { chandelier } from './lamps.ts';
import { bookcase, carpet, curtain, teaTable } from './parlour.ts';
import { drawFurniture } from './placed.ts';
import { settee } from './seats.ts';
import { shrine } from './shrine.ts';
import { stairDrawers, stairs } from './stairs.ts';
import { YARD_SIZE, yard } from './yard.ts';
import { drawYardItem } from './yard-items.ts';

/**
 * The keys are the values that `id` may take in the address. Builders that need more than a place
 * are wrapped with sample sizes and colours, while those that fit are named directly.
 */
const FITMENTS: Readonly<Record<string, (place: Place) => void>> = {
  mat: strawMat,
  bed: (place) => bed(place, 0x6b3a1e),
  canopy: (place) => bed(place, 0x4a2614, { canopy: true }),
  chest: (place) => chest(place, 0x6b3a1e),
  redChest: (place) => chest(place, 0x7a1e14, true),
  // The hearths return the point of their fire; `void` drops it, since the gallery puts no flame
  // there.
  stove: (place) => void roundStove(place, 0x9a6a4a, 0x7a4e34),
  kitchen: (place) => void kitchen(place),
  fireplace: (place) => void fireplace(place),
  shrine,
  sofa: (place) => settee(place, 2.6, 3),
  armchair: (place) => settee(place, 0.9, 1),
  tea: teaTable,
  bookcase,
  carpet: (place) => carpet(place, 4.2, 2.8),
  curtain: (place) => curtain(place.at([0, 2, 0]), 0.5, 2),
  chandelier: (place) => chandelier(place.at([0, 1.6, 0]), 1.2, 10),
  stairs(place) {
    stairs(place);
    stairDrawers(place);
  },
};

/**
 * A fresh `Place` for each call keeps one model's pieces out of the next. The pieces must be built
 * into an object before it can be shaded, so `build` has to run first.
 */
function shown(build: (place: Place) => void) {
  const place = new Place();
  build(place);
  const object = place.pieces.build();
  softShade(object);
  setNightGlow(0.55);
  return object;
}

export const models: GalleryModels = {
  furniture: ({ word }) => shown((place) => drawFurniture(place, word('id', 'wood_table'), 2.9)),
  yard({ num, quality }) {
    // Levels count from 1 in the address but from 0 in the table: `level=3` reads `YARD_SIZE[2]`.
    // The level must have an entry there, as the `!` is a promise to the type checker and tests
    // nothing at run time.
    const level = num('level', 1) - 1;
    return shown((place) => yard(place, level, ...YARD_SIZE[level]!, quality === 'low'));
  },
  yardItem: ({ word, quality }) => shown((place) => void drawYardItem(place, word('id', 'sala'), quality === 'low')),
  // The `id` must be a key of `FITMENTS`; `bed` is used when the address names none.
  fitment: ({ word }) => shown((place) => FITMENTS[word('id', 'bed')]!(place)),
};
