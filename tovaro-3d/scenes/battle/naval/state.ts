/** The naval layer's one shared record. Every concern is a function over it, and owns the part that it makes. */

import { Group } from 'three';
import type { BattleContext } from '../context.ts';
import type { Side } from '../records.ts';
import type { Arcs } from './arcs.ts';
import type { Crews } from './crews.ts';
import type { Fleet } from './fleet.ts';
import type { LandingState } from './landing.ts';
import type { Overlays } from './overlays.ts';
import type { ShipState } from './ship.ts';
import type { Wakes } from './wakes.ts';
import type { Stand } from './whereabouts.ts';
import type { Wrecks } from './wrecks.ts';

export interface NavalState {
  readonly ctx: BattleContext;
  /** All that the layer draws hangs here. */
  readonly group: Group;
  /** In the order in which they were first seen. */
  readonly ships: Map<string, ShipState>;
  /** The ship of each squad; some may not have come yet. */
  readonly aboard: Map<string, string>;
  /** Where squads stand on their decks. */
  readonly stands: Map<string, Stand>;
  /** Squads whose commander stands at the bow. */
  readonly bows: Set<string>;
  /** Squads of archers that were counted. */
  readonly archers: Set<string>;
  /** The yaw towards which it blows; its force is 0 to 3. */
  readonly wind: { yaw: number; force: number };
  /** The ship that is selected, and the one tapped last: both show their plates, whatever their side. */
  selected: string | null;
  tapped: string | null;
  /** After the battle. */
  winner: Side | null;
  readonly fleet: Fleet;
  readonly wakes: Wakes;
  readonly arcs: Arcs;
  readonly crews: Crews;
  readonly wrecks: Wrecks;
  readonly landing: LandingState;
  readonly overlays: Overlays;
}

export interface NavalPart {
  /** Before each battle. */
  clear(): void;
  /** Frees what was made for a tier. It is made anew when it is drawn next, and looks as it did. */
  renew(): void;
  dispose(): void;
}

export function navalGroup(root: Group): Group {
  const group = new Group();
  group.name = 'naval';
  root.add(group);
  return group;
}
