/** What happens to ships in a step. */

import type { WarEvent } from '../records.ts';
import type { NavalAction } from './api.ts';
import type { NavalState } from './state.ts';

/** Plays one event; what it needs of the battle comes back. */
export function playEvent(_n: NavalState, _event: WarEvent, _t: number): NavalAction | null {
  return null;
}
