/** The buildings that hold a line: from wood at level 1 to stone, gold and Thai roofs at level 3. */

import { Group, type Object3D } from 'three';
import { applyState } from '../damage.ts';
import { clampLevel, type LookState, type WarKit } from '../model-kit.ts';
import { arrowTower } from './arrow-tower.ts';
import { battery } from './battery.ts';
import { tent } from './tent.ts';
import { battlement, palisade } from './walls.ts';

const BUILDERS = { arrow_tower: arrowTower, cannon: battery, palisade, battlement, tent } satisfies Record<
  string,
  (kit: WarKit, model: Object3D, level: number) => void
>;

export type DefenceKind = keyof typeof BUILDERS;

/** A defence that faces +z. */
export function defense(kit: WarKit, kind: DefenceKind, level = 1, state: LookState = 'ok'): Group {
  const built = clampLevel(level);
  const model = new Group();
  BUILDERS[kind](kit, model, built);
  model.userData = { kind, level: built, state };
  return applyState(kit, model, state, 17 + kind.length + built);
}
