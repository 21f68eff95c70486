/** The official buildings of a town, each kind by its own builder. */

import { finite, lookup } from '../../../core/outside.ts';
import type { Quality } from '../../../core/quality.ts';
import type { OfficialKind } from '../../../model/officials.ts';
import type { OfficialKit } from '../api.ts';
import { apartment } from './apartment.ts';
import { clinic, postOffice, school } from './civic.ts';
import { farmOffice, fisherHut, granary, lumberHut, mineCave, stable } from './country.ts';
import { depot } from './depot.ts';
import { type Builder, GREEN, RED } from './official.ts';
import { board, festivalSquare, marketGate } from './open-air.ts';
import { paradeGround } from './parade.ts';
import { lighthouse, watchtower } from './towers.ts';
import { temple, townHall } from './town-hall.ts';
import { fishMarket, harbourHall, shop, teahouse } from './trade.ts';
import { workshop } from './workshop.ts';

interface Row {
  build: Builder;
  /** In tiles, as towns have it: along the front, and from the front to the back. */
  size: readonly [w: number, d: number];
  /** Eaves and ridge as they are seen from high above. */
  far: Roof;
}

type Roof = readonly [eaves: number, ridge: number];
const PLAIN: Roof = [RED, RED];

const ROWS: Readonly<Record<OfficialKind, Row>> = {
  hall: { build: townHall, size: [12, 10], far: [GREEN, RED] },
  temple: { build: temple, size: [12, 10], far: [GREEN, RED] },
  shop: { build: shop, size: [7, 7], far: [RED, 0xc88a30] },
  teahouse: { build: teahouse, size: [7, 7], far: [0x6a3a22, 0x8a4a2a] },
  post_office: { build: postOffice, size: [7, 7], far: [0x8e3422, RED] },
  school: { build: school, size: [10, 8], far: [GREEN, 0x9a3a2a] },
  clinic: { build: clinic, size: [7, 7], far: [GREEN, 0x3a7a5a] },
  workshop: { build: workshop, size: [7, 7], far: [0x5a3020, 0x6a3a28] },
  fish_market: { build: fishMarket, size: [9, 6], far: [0x3a5a7a, 0x4a6a8a] },
  apartment: { build: apartment, size: [10, 8], far: PLAIN },
  lighthouse: { build: lighthouse, size: [3, 3], far: PLAIN },
  market: { build: marketGate, size: [20, 8], far: PLAIN },
  board: { build: board, size: [3, 1], far: PLAIN },
  market_board: { build: board, size: [3, 1], far: PLAIN },
  festival_square: { build: festivalSquare, size: [12, 12], far: PLAIN },
  granary: { build: granary, size: [8, 7], far: [0xb8a060, 0xb8a060] },
  stable: { build: stable, size: [10, 8], far: [0x8a4a2a, 0x8a4a2a] },
  watchtower: { build: watchtower, size: [3, 3], far: PLAIN },
  mine_cave: { build: mineCave, size: [4, 3], far: PLAIN },
  lumber_hut: { build: lumberHut, size: [4, 4], far: PLAIN },
  fisher_hut: { build: fisherHut, size: [4, 4], far: PLAIN },
  farm_office: { build: farmOffice, size: [5, 5], far: PLAIN },
  depot: { build: depot, size: [12, 14], far: PLAIN },
  dock: { build: harbourHall, size: [6, 5], far: [0x3a5a7a, 0x4a6a8a] },
  warehouse: { build: harbourHall, size: [8, 7], far: [0x3a5a7a, 0x4a6a8a] },
  parade_ground: { build: paradeGround, size: [24, 24], far: PLAIN },
};

export const sizeOf = (kind: string): Row['size'] => lookup(ROWS, kind, ROWS.workshop).size;

/** The town keeps its colours on the way up. */
export const farRoof = (kind: string): Roof => lookup(ROWS, kind, null)?.far ?? PLAIN;

/** Buildings whose size is missing or too small for their parts are drawn as if they had this many tiles. */
const LEAST = 2;
const tiles = (side: unknown) => Math.max(LEAST, finite(side, LEAST));

export function createOfficialKit(quality: Quality): OfficialKit {
  const low = quality === 'low';
  return {
    build({ pieces, anim }, record) {
      const row = lookup(ROWS, record.kind, null);
      return row && { door: row.build({ pieces, anim, record, w: tiles(record.w), d: tiles(record.h), low }) };
    },
  };
}
