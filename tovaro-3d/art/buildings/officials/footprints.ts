/** Official buildings for models and tests, which have no town to take them from. */

import type { OfficialBuilding } from '../../../model/types.ts';
import { isWorkshop } from '../../../model/workshops.ts';

/** As towns have them, width by depth. */
export const FOOTPRINTS: Readonly<Record<string, readonly [w: number, h: number]>> = {
  hall: [12, 10],
  temple: [12, 10],
  pagoda: [8, 8],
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
  smelter: [7, 7],
  carpentry: [7, 7],
  kitchen: [7, 7],
  weaving: [7, 7],
  kiln: [7, 7],
  shipyard: [11, 6],
};

/** The building of a kind or trade, with these fields of its own. */
export function sampleOfficial(name: string, own: Partial<OfficialBuilding> = {}): OfficialBuilding {
  const [w, h] = FOOTPRINTS[name] ?? [7, 7];
  if (isWorkshop(name)) return { id: name, kind: 'workshop', workshop: name, x: 0, y: 0, w, h, ...own };
  return { id: name, kind: name, x: 0, y: 0, w, h, ...own };
}
