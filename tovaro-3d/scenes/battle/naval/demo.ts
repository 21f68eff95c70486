import type { Outside } from '../../../core/outside.ts';
import type { Side } from '../records.ts';

export interface NavalDemoOptions {
  terrain: 'sea' | 'island';
  side: Side;
  stepMs?: number;
}

/** Plays a battle at sea through the battle's own commands; gives the function that stops it. Plays nothing yet. */
export function runNavalDemo(_cmd: (command: Outside) => void, _options: NavalDemoOptions): () => void {
  return () => {};
}
