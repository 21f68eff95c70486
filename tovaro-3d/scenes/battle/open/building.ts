/**
 * A battle is built in portions, so that nothing on the page stalls: until it stands, the last picture stays. What the
 * host says of it meanwhile waits.
 */

import { report } from '../answers.ts';
import type { WarOpen } from '../records.ts';
import { pickCommanders } from '../squads/leaders.ts';
import type { BattleState } from '../state.ts';
import { closeBattle, open, openField, present } from './open.ts';
import { beginShaders, makeModels } from './prewarm.ts';

export interface Building {
  readonly record: WarOpen;
  work: Generator<void>;
  /** A portion is at work; the host may answer it at once. */
  busy: boolean;
  readonly waiting: (() => void)[];
}

const PORTION_MS = 30;

/** Nobody sees a stall then, and frames may not come for a long time. */
const unseen = ({ paused }: BattleState) => paused || document.hidden;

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
  s.building = { record, work: work(s, record), busy: false, waiting: [] };
  if (unseen(s)) goOn(s);
  else goOnSoon(s, s.building);
}

/** Not with the frames, which slow phones have few of. */
function goOnSoon(s: BattleState, building: Building): void {
  setTimeout(() => {
    if (s.building === building) goOn(s);
  });
}

/** Another tier has other models. */
export function buildAnew(s: BattleState): void {
  if (s.building) s.building.work = work(s, s.building.record);
}

/** Works on it for some milliseconds, or to its end. */
export function goOn(s: BattleState, budget = unseen(s) ? Number.POSITIVE_INFINITY : PORTION_MS): void {
  const { building } = s;
  if (!building || building.busy) return;
  const until = performance.now() + budget;
  building.busy = true;
  try {
    while (!building.work.next().done)
      if (performance.now() >= until) {
        goOnSoon(s, building);
        return;
      }
  } catch (error) {
    // Steps would play on half a battle.
    closeBattle(s);
    report(s, 'WAR_ERROR', error);
  } finally {
    building.busy = false;
  }
  // The host may have closed it when it heard that it was ready.
  if (s.building !== building) return;
  s.building = null;
  for (const act of building.waiting) whenBuilt(s, act);
}

/** Does it now, or when the battle stands that is being built. */
export function whenBuilt(s: BattleState, act: () => void): void {
  if (!s.building) {
    act();
    return;
  }
  s.building.waiting.push(act);
  if (unseen(s)) goOn(s);
}
