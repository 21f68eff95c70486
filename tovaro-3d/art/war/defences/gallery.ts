/** Defences on the turntable: `?model=defence&kind=battery&level=1,2,3&state=damaged`, `?model=defences` for all. */

import type { GalleryModels } from '../../../core/gallery.ts';
import { createWarKit, type LookState, poured } from '../model-kit.ts';
import { sheet } from '../sheet.ts';
import { building } from './building.ts';

export const models: GalleryModels = {
  // The cast checks nothing: a state word other than `ok` or `broken` ends up as damage in
  // `applyState`. Unknown kinds become tents, and levels are clamped further down.
  defence: ({ quality, num, word }) => {
    const kit = createWarKit({ low: quality === 'low' });
    return poured(building(kit, word('kind', 'arrow_tower'), num('level', 1), word('state', 'ok') as LookState));
  },
  defences: ({ quality, word }) => {
    const kit = createWarKit({ low: quality === 'low' });
    const state = word('state', 'ok') as LookState;
    const kinds = ['palisade', 'tent', 'wall', 'battery', 'arrow_tower', 'gate'];
    // One inner list for each kind, with its three levels in order; all of them share one kit.
    return sheet(kinds.map((kind) => [1, 2, 3].map((level) => poured(building(kit, kind, level, state)))));
  },
};
