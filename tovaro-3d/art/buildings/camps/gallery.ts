/**
 * Players' military buildings and legions' campsites: `?model=barracks&level=5`, also with `building=1` and
 * `team=2a5a9a`, and so `horse-stable` and `elephant-shed`; `?model=campsite&size=20&emblem=lotus`, `?model=camp-slot`.
 */

import { finish } from '../../../core/frame.ts';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { parseColor } from '../../../core/outside.ts';
import { exhibit } from '../../kit/exhibit.ts';
import { createCampKit, GREEN } from './kit.ts';

const annex =
  (id: string) =>
  ({ quality, num, word }: ExhibitParams): Exhibit =>
    exhibit((site) => {
      const team = word('team', '') ? parseColor(word('team', ''), 0) : null;
      createCampKit(quality).annex(site, { id, level: num('level', 1), team, building: num('building', 0) > 0 });
    });

const slot = ({ quality, num, word }: ExhibitParams, free: boolean): Exhibit =>
  exhibit((site) => {
    const legion = { color: parseColor(word('team', ''), GREEN), emblem: word('emblem', 'elephant') };
    finish(createCampKit(quality).slot(site, { size: num('size', 12), legion: free ? null : legion }));
  });

export const models: GalleryModels = {
  barracks: annex('barracks'),
  'horse-stable': annex('horse_stable'),
  'elephant-shed': annex('elephant_shed'),
  campsite: (params) => slot(params, false),
  'camp-slot': (params) => slot(params, true),
};
