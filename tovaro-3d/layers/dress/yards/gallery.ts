/** Every yard with its building: `?model=yard-smelter`, `?model=yard-temple`; `w` and `h` change the footprint. */

import { createOfficialKit } from '../../../art/buildings/officials/kit.ts';
import type { ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { Pieces } from '../../../core/pieces.ts';
import type { OfficialBuilding } from '../../../model/types.ts';
import { showPart } from '../exhibit.ts';
import { createYards } from './yards.ts';

/** Footprints as towns have them. */
const SIZES: Readonly<Record<string, readonly [number, number]>> = {
  stable: [10, 8],
  granary: [8, 7],
  fish_market: [9, 6],
  teahouse: [7, 7],
  post_office: [7, 7],
  clinic: [7, 7],
  hall: [12, 10],
  school: [10, 8],
  temple: [12, 10],
  pagoda: [8, 8],
  festival_square: [12, 12],
  depot: [12, 14],
  shop: [7, 7],
  smelter: [7, 7],
  carpentry: [7, 7],
  kitchen: [7, 7],
  weaving: [7, 7],
  kiln: [7, 7],
  shipyard: [11, 6],
};
const WORKSHOPS = new Set(['smelter', 'carpentry', 'kitchen', 'weaving', 'kiln', 'shipyard']);
const MIDDLE = 16;

function yard(name: string, params: ExhibitParams) {
  const [w, h] = [params.num('w', SIZES[name]![0]), params.num('h', SIZES[name]![1])];
  const trade = WORKSHOPS.has(name) ? { kind: 'workshop', workshop: name } : { kind: name };
  // Workshops turn their backs to the camera: that is where they work.
  const behind = 'workshop' in trade && name !== 'shipyard';
  const place = { id: name, ...trade, x: MIDDLE - w / 2, y: MIDDLE - h / 2, w, h, facing: behind ? 'north' : 'south' };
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
  createOfficialKit(params.quality).build(site, place as OfficialBuilding);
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
  ...Object.fromEntries(
    Object.keys(SIZES).map((name) => [`yard-${name}`, (params: ExhibitParams) => yard(name, params)]),
  ),
  'yard-march': march,
};
