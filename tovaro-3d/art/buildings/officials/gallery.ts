/**
 * Official buildings on the turntable: `?model=official-hall`, `?model=official-kiln`; `w` and `h` change the
 * footprint.
 */

import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import type { OfficialBuilding } from '../../../model/types.ts';
import { exhibit } from '../../kit/exhibit.ts';
import { SAMPLES, sampleOfficial } from './footprints.ts';
import { createOfficialKit } from './kit.ts';

/** A cave that is called after its crystals shows them, and a workshop of no known trade looks like any. */
const OTHERS: Readonly<Record<string, Partial<OfficialBuilding>>> = {
  crystal_cave: { kind: 'mine_cave' },
  plain: { kind: 'workshop', workshop: 'plain' },
};

function official(name: string, { quality, num }: ExhibitParams): Exhibit {
  const record = sampleOfficial(name, OTHERS[name]);
  const size = { w: num('w', record.w), h: num('h', record.h) };
  return exhibit((site) => createOfficialKit(quality).build(site, { ...record, ...size }));
}

export const models: GalleryModels = Object.fromEntries(
  [...SAMPLES, 'plain']
    .filter((name) => name !== 'pagoda')
    .map((name) => [`official-${name}`, (params: ExhibitParams) => official(name, params)]),
);
