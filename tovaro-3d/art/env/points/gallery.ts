/** Places in the wild: `?model=point&kind=cave&band=3&step=4`; `?model=points&band=4` shows one of each. */

import { Group } from 'three';
import { finish } from '../../../core/frame.ts';
import type { GalleryModels } from '../../../core/gallery.ts';
import { setClock } from '../../kit/moving.ts';
import { setNightGlow } from '../../kit/night-glow.ts';
import { pointModel } from './point.ts';
import { type PointKind, radiusOf } from './yard.ts';

const KINDS: readonly PointKind[] = ['mine', 'cave', 'crystal', 'lumber', 'farm', 'orchard', 'fishing'];

function move(t: number, night: number): void {
  setClock(t);
  setNightGlow(night);
}

export const models: GalleryModels = {
  point({ quality, num, word }) {
    const { group } = finish(pointModel(word('kind', 'mine') as PointKind, num('band', 2), num('step', 2), quality));
    return { object: group, update: move };
  },
  points({ quality, num }) {
    const all = new Group();
    const [band, step] = [num('band', 2), num('step', 4)];
    const far = 2.5 * radiusOf(band, step);
    for (const [i, kind] of KINDS.entries()) {
      const { group } = finish(pointModel(kind, band, step, quality));
      group.position.set(far * (i % 4) + (i > 3 ? far / 2 : 0), 0, far * Math.floor(i / 4));
      all.add(group);
    }
    return { object: all, update: move };
  },
};
