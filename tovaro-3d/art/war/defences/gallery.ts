/** Defences on the turntable: `?model=defence&kind=cannon&level=1,2,3&state=damaged`, `?model=defences` for all. */

import type { GalleryModels } from '../../../core/gallery.ts';
import { createWarKit, type LookState, poured } from '../model-kit.ts';
import { sheet } from '../sheet.ts';
import { type DefenceKind, defense } from './defense.ts';

export const models: GalleryModels = {
  defence: ({ quality, num, word }) => {
    const kit = createWarKit({ low: quality === 'low' });
    const kind = word('kind', 'arrow_tower') as DefenceKind;
    return poured(defense(kit, kind, num('level', 1), word('state', 'ok') as LookState));
  },
  defences: ({ quality, word }) => {
    const kit = createWarKit({ low: quality === 'low' });
    const state = word('state', 'ok') as LookState;
    const kinds = ['palisade', 'battlement', 'cannon', 'arrow_tower'] as const;
    return sheet(kinds.map((kind) => [1, 2, 3].map((level) => poured(defense(kit, kind, level, state)))));
  },
};
