/** Builds a sample town, one part after the other; later parts take the room that earlier ones left. */

import { layBarracks, layLegions } from './barracks.ts';
import { layFarms, layMines, layWildPoints, layWoods } from './country.ts';
import { Dice } from './dice.ts';
import { layHarbour } from './harbour.ts';
import { layHomes } from './homes.ts';
import { makePlan } from './plan.ts';
import { layQuarters } from './quarters.ts';
import type { Town } from './records.ts';
import { laySea, type Sea } from './sea.ts';
import { layStreetsAndWall } from './streets.ts';
import { layTerrain } from './terrain.ts';
import { TileMap } from './tiles.ts';

export const SIZES = { small: [192, 192], large: [608, 728] } as const;
export type TownSize = keyof typeof SIZES;

export function buildTown(size: TownSize = 'small', seed = 7, born = Date.now()): Town {
  const [width, height] = SIZES[size];
  let sea: Sea | undefined;
  const town: Town = {
    iso3: size === 'small' ? 'THA' : 'THL',
    name: size === 'small' ? 'เมืองมะลิ' : 'มหานครมะลิ',
    seed,
    born,
    plan: makePlan(width, height, seed, new Dice(seed)),
    map: new TileMap(width, height),
    officials: [],
    plots: [],
    fields: [],
    stalls: [],
    nodes: [],
    districts: [],
    regions: [],
    gates: [],
    teleports: [],
    boats: [],
    shipyard: null,
    navy: null,
    camp: null,
    campSlots: [],
    jobs: [],
    mines: [],
    get sea() {
      sea ??= laySea();
      return sea;
    },
  };
  // Each part draws from its own dice, so that a change in one leaves the others as they are.
  layTerrain(town);
  layStreetsAndWall(town);
  layQuarters(town, new Dice(seed + 100));
  layHomes(town, new Dice(seed + 200));
  layBarracks(town, new Dice(seed + 300));
  layLegions(town);
  layHarbour(town, new Dice(seed + 400));
  layMines(town);
  layFarms(town, new Dice(seed + 500));
  layWoods(town, new Dice(seed + 600));
  layWildPoints(town, new Dice(seed + 700));
  return town;
}
