/** The four ships of a player's fleet, afloat with their waterline at height 0. */

import type { Group } from 'three';
import type { Word } from '../../../services/text/text.ts';
import type { LookState, WarKit } from '../model-kit.ts';
import { flagship } from './flagship.ts';
import { gunboat } from './gunboat.ts';
import { type Builders, launch } from './launch.ts';
import type { Ship } from './ship.ts';
import { skiff } from './skiff.ts';
import { warship } from './warship.ts';

const BUILDERS = { skiff, ballista_ship: gunboat, warship, flagship } satisfies Builders;

export type NavyKind = keyof typeof BUILDERS;

export const NAVY_KINDS = Object.keys(BUILDERS) as NavyKind[];

export const NAVY_NAMES: Readonly<Record<NavyKind, Word>> = {
  skiff: '快艇',
  ballista_ship: '炮船',
  warship: '主力战舰',
  flagship: '旗舰',
};

/** What a navy ship says in its `userData`, in its own frame. */
export interface NavyMarks {
  kind: NavyKind;
  state: LookState;
  bow: Ship['bow'];
  guns: Ship['guns'];
  masts: Ship['masts'];
  hull: Ship['hull'];
}

/**
 * `ship` fails for kinds it does not know. Pieces of a mast say `mastPart`: its index, and whether they are "rig",
 * which turns with the wind, or "pole"; the skiff's oars say `oar`, their side; those of the hull say `hull`,
 * their number: first the planks from the keel upwards, then rail and deck.
 */
export const createNavyShips = (kit: WarKit) => ({
  ship(kind: NavyKind, state: LookState = 'ok'): Group & { userData: NavyMarks } {
    const [model, { bow, guns, masts, hull }] = launch(kit, BUILDERS, kind, state, 31);
    return Object.assign(model, { userData: { kind, state, bow, guns, masts, hull } });
  },
});
