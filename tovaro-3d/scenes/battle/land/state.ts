/** The land layer's one shared record. Every concern is a function over it, and owns the part that it makes. */

import type { Group, Vector3 } from 'three';
import type { After } from './aftermath.ts';
import type { LandContext } from './api.ts';
import type { Closeups } from './closeups.ts';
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
  readonly ctx: LandContext;
  /** All that the layer draws hangs here. */
  readonly group: Group;
  readonly toasts: Toasts;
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

export const isLow = ({ ctx }: LandState): boolean => ctx.tier() === 'low';

/** A count that shrinks on the low tier. */
export const fewer = (l: LandState, low: number, other: number): number => (isLow(l) ? low : other);

/** From −by/2 to by/2. */
export const scatter = ({ ctx }: LandState, by: number): number => by * (ctx.rnd() - 0.5);

/** Dust, after a delay in seconds. */
export function dust(l: LandState, p: Vector3, count: number, spread = 1, colour = 0xc8b088, delay = 0): void {
  l.ctx.fx().dust(p, count, l.ctx.now() + delay, spread, colour);
}

/** Splinters of wood and stone. */
export function chips(l: LandState, p: Vector3, count: number, colour: number, force = 1): void {
  l.ctx.fx().debris(p, count, l.ctx.now(), force, colour);
}
