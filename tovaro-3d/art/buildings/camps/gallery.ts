/**
 * Players' military buildings and legions' campsites: `?model=barracks&level=5`, also with `building=1` and
 * `team=2a5a9a`, and so `horse-stable` and `elephant-shed`.
 */

import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { parseColor } from '../../../core/outside.ts';
import { exhibit } from '../../kit/exhibit.ts';
import { createCampKit } from './kit.ts';

const annex =
  (id: string) =>
  ({ quality, num, word }: ExhibitParams): Exhibit =>
    exhibit((site) => {
      const team = word('team', '') ? parseColor(word('team', ''), 0) : null;
      createCampKit(quality).annex(site, { id, level: num('level', 1), team, building: num('building', 0) > 0 });
    });

export const models: GalleryModels = {
  barracks: annex('barracks'),
  'horse-stable': annex('horse_stable'),
  'elephant-shed': annex('elephant_shed'),
};
