/** Which builder fills which kind of room; every other kind is the player's home. */

import { lookup } from '../../../core/outside.ts';
import type { Workshop } from '../../../model/workshops.ts';
import type { RoomSpec } from '../api.ts';
import type { RoomBuilder } from '../kit/kit.ts';
import { type RoomKind, workshopOf } from '../rooms.ts';
import { apartment } from './apartment.ts';
import { barracks } from './army/barracks.ts';
import { elephantShed } from './army/elephant-shed.ts';
import { horseStable } from './army/horse-stable.ts';
import { legionBarracks } from './army/legion-barracks.ts';
import { legionHall } from './army/legion-hall.ts';
import { legionTraining } from './army/legion-training.ts';
import { legionWarehouse } from './army/legion-warehouse.ts';
import { legionWorkshop } from './army/legion-workshop.ts';
import { carpentry } from './carpentry.ts';
import { depot } from './civic/depot.ts';
import { festivalHall } from './civic/festival-hall.ts';
import { guardhouse } from './civic/guardhouse.ts';
import { marketKiosk } from './civic/market-kiosk.ts';
import { noticeKiosk } from './civic/notice-kiosk.ts';
import { pagoda } from './civic/pagoda.ts';
import { watchtower } from './civic/watchtower.ts';
import { clinic } from './clinic.ts';
import { farmOffice } from './country/farm-office.ts';
import { granary } from './country/granary.ts';
import { lumberHut } from './country/lumber-hut.ts';
import { mineHut } from './country/mine-hut.ts';
import { stable } from './country/stable.ts';
import { hall } from './hall.ts';
import { pottery } from './kiln.ts';
import { kitchen } from './kitchen.ts';
import { postOffice } from './post-office.ts';
import { school } from './school.ts';
import { shop } from './shop.ts';
import { smelter } from './smelter.ts';
import { teahouse } from './teahouse.ts';
import { visitHouse } from './visit.ts';
import { fishMarket } from './waterfront/fish-market.ts';
import { fisherHut } from './waterfront/fisher-hut.ts';
import { harbourOffice } from './waterfront/harbour-office.ts';
import { shipyard } from './waterfront/shipyard.ts';
import { weaving } from './weaving.ts';

/** The home, the workshops and the market street are built elsewhere. */
type Built = Exclude<RoomKind, 'house' | 'workshop' | 'market'> | 'shipyard';

/**
 * Keying the record by Built makes the compiler ask for exactly one builder per kind, so a kind
 * newly added to RoomKind is an error here until it has an entry or is excluded above. The keys
 * are the kinds that specs carry, and they need not match the builder's name: mine_cave is filled
 * by mineHut, dock by harbourOffice, gate by guardhouse. The shipyard stands in this table and in
 * WORKSHOPS, so it is found both as a kind of its own and as a workshop.
 */
const ROOMS: Readonly<Record<Built, RoomBuilder>> = {
  hall,
  shop,
  teahouse,
  school,
  clinic,
  post_office: postOffice,
  visit: visitHouse,
  granary,
  stable,
  lumber_hut: lumberHut,
  mine_cave: mineHut,
  farm_office: farmOffice,
  fish_market: fishMarket,
  dock: harbourOffice,
  fisher_hut: fisherHut,
  shipyard,
  apartment,
  board: noticeKiosk,
  market_board: marketKiosk,
  gate: guardhouse,
  watchtower,
  pagoda,
  festival_square: festivalHall,
  depot,
  barracks,
  horse_stable: horseStable,
  elephant_shed: elephantShed,
  legion_hall: legionHall,
  legion_barracks: legionBarracks,
  legion_workshop: legionWorkshop,
  legion_warehouse: legionWarehouse,
  legion_training: legionTraining,
};

/** By the id of the workshop; every other one is a kitchen. */
const WORKSHOPS: Readonly<Record<Workshop, RoomBuilder>> = {
  smelter,
  kitchen,
  carpentry,
  weaving,
  kiln: pottery,
  shipyard,
};

/**
 * Finds the builder by kind, or for a workshop by the id that workshopOf reads from the spec. A
 * kind of 'dock' gives harbourOffice, and a workshop with the id 'shipyard' gives shipyard. The
 * kinds 'house' and 'market' have no entry and come out undefined, so a caller must handle that
 * before calling the result.
 */
export function builderFor(spec: RoomSpec): RoomBuilder | undefined {
  // This has to come first: 'workshop' is not a key of ROOMS, so the lookup below would find
  // nothing for it.
  if (spec.kind === 'workshop') return lookup(WORKSHOPS, workshopOf(spec), kitchen);
  return lookup(ROOMS, spec.kind, undefined);
}
