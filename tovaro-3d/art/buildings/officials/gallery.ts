/**
 * Official buildings on the turntable: `?model=official-hall`, `?model=official-kiln`; `w` and `h` change the
 * footprint.
 */

import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { exhibit } from '../../kit/exhibit.ts';
import { createOfficialKit } from './kit.ts';

/** Footprints as towns have them, width by depth. */
const KINDS: Readonly<Record<string, readonly [number, number]>> = {
  hall: [12, 10],
  temple: [12, 10],
  shop: [7, 7],
  teahouse: [7, 7],
  post_office: [7, 7],
  school: [10, 8],
  clinic: [7, 7],
  fish_market: [9, 6],
  apartment: [10, 8],
  lighthouse: [3, 3],
  market: [20, 8],
  board: [3, 1],
  festival_square: [12, 12],
  granary: [8, 7],
  stable: [10, 8],
  watchtower: [3, 3],
  mine_cave: [4, 3],
  crystal_cave: [4, 3],
  lumber_hut: [4, 4],
  fisher_hut: [4, 4],
  farm_office: [5, 5],
  depot: [12, 14],
  parade_ground: [24, 24],
};
const TRADES = ['smelter', 'carpentry', 'kitchen', 'weaving', 'kiln', 'shipyard', 'plain'];

function official(name: string, [w, h]: readonly [number, number], { quality, num }: ExhibitParams): Exhibit {
  const trade = TRADES.includes(name);
  const kind = trade ? 'workshop' : name === 'crystal_cave' ? 'mine_cave' : name;
  const record = { id: name, kind, x: 0, y: 0, w: num('w', w), h: num('h', h), ...(trade && { workshop: name }) };
  return exhibit((site) => createOfficialKit(quality).build(site, record));
}

const all = [...Object.entries(KINDS), ...TRADES.map((trade) => [trade, [7, 7]] as const)];

export const models: GalleryModels = Object.fromEntries(
  all.map(([name, size]) => [`official-${name}`, (params: ExhibitParams) => official(name, size, params)]),
);
