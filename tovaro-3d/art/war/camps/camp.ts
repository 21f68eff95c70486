/** The buildings of a legion's camp, in the style of the town around it. */

import { Group } from 'three';
import type { Pieces } from '../../../core/pieces.ts';
import { applyState } from '../damage.ts';
import type { TeamLook } from '../flags/team-flag.ts';
import { LoosePieces } from '../loose-pieces.ts';
import type { LookState, WarKit } from '../model-kit.ts';
import { barracks } from './barracks.ts';
import { hall } from './hall.ts';
import { warehouse } from './warehouse.ts';
import { workshop } from './workshop.ts';
import { flagpole, trainingGround } from './yard.ts';

/** What a camp building is built with: its origin on the ground in the middle, its front towards +z. */
export interface CampSite {
  p: Pieces;
  /** Takes earth and floors, which no fire changes. */
  ground: Pieces;
  look: TeamLook;
}

const BUILDERS = { hall, barracks, workshop, warehouse, training_ground: trainingGround, flagpole } satisfies Record<
  string,
  (site: CampSite) => void
>;

export type CampKind = keyof typeof BUILDERS;

/** Writes a whole building into the pieces of a place. */
export function buildCamp(pieces: Pieces, kind: CampKind, look: TeamLook): void {
  BUILDERS[kind]({ p: pieces, ground: pieces, look });
}

/** The building as a model of its own, which war may have reached. */
export function camp(kit: WarKit, kind: CampKind, look: TeamLook, state: LookState = 'ok'): Group {
  const model = new Group();
  BUILDERS[kind]({ p: new LoosePieces(model), ground: new LoosePieces(model, true), look });
  model.userData = { kind, state };
  return applyState(kit, model, state, 31 + kind.length);
}
