/** The land layer's one shared record. Every concern is a function over it, and owns the part that it makes. */

import type { Group } from 'three';
import type { BattleContext } from '../context.ts';
import type { After } from './aftermath.ts';
import type { Closeups } from './closeups.ts';
import type { Clouds } from './clouds.ts';
import type { Dressing } from './dressing.ts';
import type { Fires } from './fires.ts';
import type { Formations } from './formations.ts';
import type { Gates } from './gates.ts';
import type { Guards } from './guards.ts';
import type { Losses } from './losses.ts';
import type { Masonry } from './masonry.ts';
import type { Siege } from './siege.ts';
import type { Toasts } from './toasts.ts';

export interface LandState {
  readonly ctx: BattleContext;
  /** All that the layer draws hangs here. */
  readonly group: Group;
  readonly toasts: Toasts;
  readonly clouds: Clouds;
  readonly closeups: Closeups;
  readonly formations: Formations;
  /** When each pair of squads may show a counter again, by their ids. */
  readonly counters: Map<string, number>;
  readonly siege: Siege;
  readonly gates: Gates;
  readonly guards: Guards;
  readonly masonry: Masonry;
  readonly fires: Fires;
  readonly losses: Losses;
  readonly dressing: Dressing;
  readonly after: After;
}

/** From −by/2 to by/2. */
export const scatter = ({ ctx }: LandState, by: number): number => by * (ctx.rnd() - 0.5);
