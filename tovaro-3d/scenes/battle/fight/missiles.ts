/** Arrows, bolts, stones and balls: from whoever shoots to whom or what they hit. */

import type { Muzzle } from '../naval/api.ts';
import type { WarShot } from '../records.ts';
import type { BattleState } from '../state.ts';

/** Lets a shot leave now. */
export function fire(_s: BattleState, _shot: WarShot): void {}

/** One ball from a ship to another, from the given gun port or the one that faces the target best. */
export function shipGun(
  _s: BattleState,
  _from: string,
  _to: string,
  _hit: boolean,
  _port?: Muzzle,
  _part?: string,
): void {}
