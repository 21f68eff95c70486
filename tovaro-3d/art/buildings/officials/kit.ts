/** The official buildings of a town, each kind by its own builder. */

import { finite, lookup } from '../../../core/outside.ts';
import type { Quality } from '../../../core/quality.ts';
import type { OfficialKit } from '../api.ts';
import { apartment } from './apartment.ts';
import { clinic, postOffice, school } from './civic.ts';
import { farmOffice, fisherHut, granary, lumberHut, mineCave, stable } from './country.ts';
import { depot } from './depot.ts';
import type { Builder } from './official.ts';
import { board, festivalSquare, marketGate } from './open-air.ts';
import { paradeGround } from './parade.ts';
import { lighthouse, watchtower } from './towers.ts';
import { temple, townHall } from './town-hall.ts';
import { fishMarket, shop, teahouse } from './trade.ts';
import { workshop } from './workshop.ts';

const BUILDERS: Readonly<Record<string, Builder>> = {
  hall: townHall,
  temple,
  shop,
  teahouse,
  post_office: postOffice,
  school,
  clinic,
  workshop,
  fish_market: fishMarket,
  apartment,
  lighthouse,
  market: marketGate,
  board,
  market_board: board,
  festival_square: festivalSquare,
  granary,
  stable,
  watchtower,
  mine_cave: mineCave,
  lumber_hut: lumberHut,
  fisher_hut: fisherHut,
  farm_office: farmOffice,
  depot,
  parade_ground: paradeGround,
};

export const OFFICIAL_KINDS: readonly string[] = Object.keys(BUILDERS);

/** Buildings whose size is missing or too small for their parts are drawn as if they had this many tiles. */
const LEAST = 2;
const tiles = (side: unknown) => Math.max(LEAST, finite(side, LEAST));

export function createOfficialKit(quality: Quality): OfficialKit {
  const low = quality === 'low';
  return {
    build({ pieces, anim }, record) {
      const builder = lookup(BUILDERS, record.kind, null);
      return builder && { door: builder({ pieces, anim, record, w: tiles(record.w), d: tiles(record.h), low }) };
    },
  };
}
