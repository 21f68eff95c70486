/** Short texts that pop up over squads and cells, and rise. */

import type { Vector2 } from 'three';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';

/** A squad, or the cell of something else. */
export type FloatAnchor = SquadState | { cur: Vector2 };

export interface FloatItem {
  el: HTMLElement;
  at: FloatAnchor;
  t0: number;
  life: number;
  /** How far it swells at first. */
  pop: number;
  dx: number;
  dy: number;
}

export interface Floats {
  items: FloatItem[];
}

export const createFloats = (): Floats => ({ items: [] });

/** Small ones are numbers and short words; large ones stand on a plate. */
export function floatText(
  _s: BattleState,
  _at: FloatAnchor,
  _text: string,
  _colour: string,
  _small = false,
  _pop = _small ? 1.35 : 1.15,
  _life?: number,
): void {}

/** In every frame: moves them and takes away those whose time is over. */
export function tickFloats(_s: BattleState, _t: number): void {}

export function clearFloats(s: BattleState): void {
  for (const { el } of s.floats.items) el.remove();
  s.floats.items = [];
}
