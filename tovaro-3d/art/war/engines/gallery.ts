/**
 * Siege engines on the turntable: `?model=engine&kind=ram&level=3&state=damaged&lod=1&team=2a5a9a`, `?model=engines`
 * for all; the same without the troops' picture as `plain-engine` and `plain-engines`.
 */

import type { ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { parseColor } from '../../../core/outside.ts';
import { createWarKit, type LookState, poured } from '../model-kit.ts';
import { sheet } from '../sheet.ts';
import { engineModel } from './engine.ts';
import type { EngineKind } from './kinds.ts';
import { siege } from './plain.ts';

const STATES = ['broken', 'damaged', 'ok'] as const;
const ALL = ['cannon', 'catapult', 'ram', 'ladder', 'tower_cart'] as const;

/**
 * Both textured exhibits go through here. Only lod 0 counts as near detail, so high quality starts
 * there and the others at 1, unless the address names a lod. Any `wheels` above 0 splits the
 * wheels off as parts.
 */
const engine = ({ quality, num, word }: ExhibitParams, kind: EngineKind, level: number, state: LookState) =>
  engineModel(kind, level, state, {
    low: quality === 'low',
    lod: num('lod', quality === 'high' ? 0 : 1),
    team: parseColor(word('team', ''), 0x2a8a3a),
    wheelParts: num('wheels', 0) > 0,
  });

export const models: GalleryModels = {
  engine: (params) => {
    const { num, word } = params;
    return engine(params, word('kind', 'catapult') as EngineKind, num('level', 1), word('state', 'ok') as LookState);
  },
  engines: (params) => {
    const state = params.word('state', 'ok') as LookState;
    // One inner list per level, with the kinds in the order of ALL: three by five, so fifteen
    // engines, all in the same state.
    return sheet([1, 2, 3].map((level) => ALL.map((kind) => engine(params, kind, level, state))));
  },
  'plain-engine': ({ quality, word }) => {
    const kit = createWarKit({ low: quality === 'low' });
    return poured(siege(kit, word('kind', 'catapult') as EngineKind, word('state', 'ok') as LookState));
  },
  'plain-engines': ({ quality }) => {
    // A single kit serves all fifteen engines of this sheet.
    const kit = createWarKit({ low: quality === 'low' });
    // Plain engines have no levels, so the lists run over the states instead, from broken to ok.
    return sheet(STATES.map((state) => ALL.map((kind) => poured(siege(kit, kind, state)))));
  },
};
