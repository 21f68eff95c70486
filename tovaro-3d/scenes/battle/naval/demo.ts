/** Plays a battle at sea, or an assault on an island, through the battle's own commands, as a host would. */

import type { Outside } from '../../../core/outside.ts';
import type { Side } from '../records.ts';
import type { SeaTerrain } from './demo/forces.ts';
import { makeSeaBattle } from './demo/sea-battle.ts';

interface NavalDemoOptions {
  terrain: SeaTerrain;
  side: Side;
  stepMs?: number;
}

const FIRST_STEP = 1500;

/** Starts at once; gives the function that stops it. */
export function runNavalDemo(cmd: (command: Outside) => void, options: NavalDemoOptions): () => void {
  const { terrain, side, stepMs = 1800 } = options;
  const battle = makeSeaBattle(terrain, side);
  let timer = window.setTimeout(next, FIRST_STEP);
  cmd(battle.open(stepMs));

  /** The timer first: whoever hears the record may end the demo. */
  function next(): void {
    const step = battle.step();
    timer = window.setTimeout(battle.sim.over ? end : next, stepMs);
    cmd(step);
  }
  function end(): void {
    cmd({ op: 'end', winner: battle.sim.winner, reason: battle.sim.reason });
  }
  return () => clearTimeout(timer);
}
