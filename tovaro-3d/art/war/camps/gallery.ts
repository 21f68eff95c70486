/**
 * Camp buildings on the turntable: `?model=camp&kind=hall&state=damaged&color=2a5a9a&emblem=lotus`, `?model=camps`
 * for all.
 */

import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { parseColor } from '../../../core/outside.ts';
import { exhibit } from '../../kit/exhibit.ts';
import { keepMoving } from '../../kit/moving.ts';
import { createWarKit, type LookState, pour } from '../model-kit.ts';
import { type CampKind, camp } from './camp.ts';

/** A building and where it stands on the sheet. */
type Stand = readonly [kind: CampKind, x: number, z: number];

/**
 * Two rows, with the low and open places in front at z = 6, where they don't hide the taller
 * houses behind.
 */
const ALL: readonly Stand[] = [
  ['training_ground', -6.5, 6],
  ['flagpole', 0, 6],
  ['workshop', 6.5, 6],
  ['barracks', -7, 0],
  ['hall', 0, 0],
  ['warehouse', 6.5, 0],
];

/**
 * Makes each building as a model of its own, so that `state` can act on it, then pours it into a
 * frame at its stand. All share one kit and one look.
 */
function show({ quality, word }: ExhibitParams, stands: readonly Stand[]): Exhibit {
  const kit = createWarKit({ low: quality === 'low' });
  const look = { color: parseColor(word('color', ''), 0x2a8a3a), emblem: word('emblem', 'elephant') };
  return exhibit((site) => {
    for (const [kind, x, z] of stands)
      pour(camp(kit, kind, look, word('state', 'ok') as LookState), site.pieces.frame([x, 0, z]));
    keepMoving(site);
  });
}

/**
 * `camp` sets the one building of `kind` at the origin; `camps` takes the fixed sheet and doesn't
 * read `kind`. Colour, emblem and state hold for both.
 */
export const models: GalleryModels = {
  camp: (params) => show(params, [[params.word('kind', 'hall') as CampKind, 0, 0]]),
  camps: (params) => show(params, ALL),
};
