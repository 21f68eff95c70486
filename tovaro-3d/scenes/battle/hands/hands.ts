/** What the player's hands are doing: a selected squad, a deployment that is being dragged. */

import type { Object3D } from 'three';
import type { Cell } from '../records.ts';

export interface MoveMark {
  /** The squad that was ordered. */
  uid: string;
  cell: Cell;
  t: number;
  /** What it attacks, and whether it has to walk there first. */
  attack: string | null;
  chase: boolean;
}

export interface Hands {
  selected: string | null;
  /** Cells that it can walk to in one step, as `key` writes them, and whom it can hit. */
  reach: Set<string>;
  targets: Set<string>;
  mark: MoveMark | null;
  /** The own ship that was tapped or named by the host. */
  ship: string | null;
  /** The ship of either side that was tapped last, until another place is tapped: it tells its name. */
  tapped: string | null;
  /** The squad on its way to a cell; `native` when the host's cards send it. */
  drag: { unitId: string; cell: Cell | null; native: boolean } | null;
  /** What is shown of it. */
  ghost: Object3D | null;
}

export const createHands = (): Hands => ({
  selected: null,
  reach: new Set(),
  targets: new Set(),
  mark: null,
  ship: null,
  tapped: null,
  drag: null,
  ghost: null,
});
