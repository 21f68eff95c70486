/** Fishing boats, traders and warships of the old style. They stand with the keel at about height 0. */

import type { Group } from 'three';
import type { LookState, WarKit } from '../model-kit.ts';
import { bigShip, boat } from './fishing.ts';
import { galleon } from './galleon.ts';
import { type Builders, launch } from './launch.ts';
import { warFast, warMain } from './old-warships.ts';
import { freighter, trawler } from './trading.ts';

const BUILDERS = {
  boat,
  big_ship: bigShip,
  galleon,
  war_fast: warFast,
  war_main: warMain,
  npc_boat: trawler,
  cargo: freighter,
} satisfies Builders;

export type OlderKind = keyof typeof BUILDERS;

export const OLDER_KINDS = Object.keys(BUILDERS) as OlderKind[];

/** `ship` fails for kinds it does not know. The model's `userData` has its `hull`. */
export const createShips = (kit: WarKit) => ({
  ship(kind: OlderKind, state: LookState = 'ok'): Group {
    const [model, { hull }] = launch(kit, BUILDERS, kind, state, 23);
    model.userData.hull = hull;
    return model;
  },
});
