/** A battle is built in portions: until it stands, the last picture stays. What the host says of it meanwhile waits. */

import { Portions } from '../../../core/portions.ts';
import { report } from '../answers.ts';
import type { WarOpen } from '../records.ts';
import { pickCommanders } from '../squads/leaders.ts';
import type { BattleState } from '../state.ts';
import { closeBattle, open, openField, present } from './open.ts';
import { beginShaders, makeModels } from './prewarm.ts';

export function createBuilding(state: () => BattleState): Portions {
  return new Portions({
    unseen: () => state().paused || document.hidden,
    failed(error) {
      // Steps would play on half a battle.
      closeBattle(state());
      report(state(), 'WAR_ERROR', error);
    },
  });
}

function* work(s: BattleState, w: WarOpen): Generator<void> {
  yield* openField(s, w);
  yield;
  pickCommanders(s, w.units);
  yield* makeModels(s, w);
  yield* beginShaders(s);
  open(s, w);
  yield;
  yield* beginShaders(s);
  present(s, w);
}

/** Needs a scene without a battle. */
export function build(s: BattleState, record: WarOpen): void {
  s.building.build(() => work(s, record));
}
