/** The showcase's shared record: every concern of the scene is a function over it. */

import type { PetKit } from '../../art/pets/types.ts';
import type { Stage } from '../stage/stage.ts';
import type { ShipyardOptions } from './api.ts';
import type { CrewedShip } from './crewed.ts';
import type { grainedMaterial } from './grain.ts';
import type { ShownShip } from './ships.ts';
import type { Turntable } from './turntable.ts';
import type { Rings } from './water.ts';

export interface ShowcaseContext {
  stage: Stage;
  opts: ShipyardOptions;
  table: Turntable;
  timber: ReturnType<typeof grainedMaterial>;
  kit: PetKit;
  rings: Rings;
  /** What can be paged through, and the place of the ship on show in it. */
  ships: ShownShip[];
  index: number;
  shown: CrewedShip | undefined;
  /** The ship before, until it is out of the picture. */
  leaving: CrewedShip | undefined;
  /** How far the one has taken the other's place, 0 to 1, and from which side it comes. */
  slide: number;
  from: 1 | -1;
  /** Seconds at which the water stands still, for pictures. */
  frozen: number | undefined;
}
