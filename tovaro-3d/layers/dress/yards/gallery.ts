/** Every yard with its building: `?model=yard-smelter`, `?model=yard-temple`; `w` and `h` change the footprint. */

import { SAMPLES, sampleOfficial } from '../../../art/buildings/officials/footprints.ts';
import { createOfficialKit } from '../../../art/buildings/officials/kit.ts';
import type { ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { Pieces } from '../../../core/pieces.ts';
import { showPart } from '../exhibit.ts';
import { createYards, layoutOf } from './yards.ts';

const YARDS = SAMPLES.filter((name) => layoutOf(sampleOfficial(name).kind));
const MIDDLE = 16;

function yard(name: string, params: ExhibitParams) {
  const building = sampleOfficial(name);
  const [w, h] = [params.num('w', building.w), params.num('h', building.h)];
  // Workshops turn their backs to the camera: that is where they work.
  const behind = building.kind === 'workshop' && name !== 'shipyard';
  const place = { ...building, x: MIDDLE - w / 2, y: MIDDLE - h / 2, w, h, facing: behind ? 'north' : 'south' };
  const z = MIDDLE + (behind ? h / 2 + 2 : 2);
  const shown = showPart(params, createYards, {
    far: 16,
    ground: 'g',
    x: MIDDLE,
    z,
    city: { officials: [place], stalls: [], grid: [] },
  });
  const pieces = new Pieces();
  const site = { pieces: pieces.frame([MIDDLE, 0, MIDDLE], behind ? Math.PI : 0), anim: [] };
  createOfficialKit(params.quality).build(site, place);
  shown.object.add(pieces.build());
  return shown;
}

/** The avenue between two gates of a legion's camp. */
const march = (params: ExhibitParams) => {
  const gates = [4, 28].map((y) => ({ id: `legion-gate-${y}`, kind: 'gate', x: MIDDLE - 1, y, w: 3, h: 1 }));
  const city = { officials: gates, stalls: [], grid: [] };
  return showPart(params, createYards, { far: 20, ground: 'R', x: MIDDLE, z: MIDDLE - 4, city });
};

export const models: GalleryModels = {
  ...Object.fromEntries(YARDS.map((name) => [`yard-${name}`, (params: ExhibitParams) => yard(name, params)])),
  'yard-march': march,
};
