/** Legions' flags on gates and towers, and the ring and flag of the capture point. */

import { Group } from 'three';
import { disposeTree } from '../../../core/dispose.ts';
import type { BattleState } from '../state.ts';

export interface Deco {
  readonly group: Group;
}

export function createDeco(root: Group): Deco {
  const group = new Group();
  group.name = 'deco';
  root.add(group);
  return { group };
}

/** Builds them, once buildings, teams and capture point stand. */
export function buildDeco(_s: BattleState): void {}

/** Shows whose the capture point is. */
export function setFlag(_s: BattleState): void {}

export function clearDeco({ deco }: BattleState): void {
  for (const piece of [...deco.group.children]) disposeTree(piece);
}
