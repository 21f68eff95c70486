/** The camera looks closely at great moments, if nobody holds it and the last look lies long enough back. */

import type { Vector3 } from 'three';
import type { BuildingState } from '../squad.ts';
import { hasFace } from './faces.ts';
import type { LandState } from './state.ts';

export interface Closeups {
  last: number;
}

export const createCloseups = (): Closeups => ({ last: Number.NEGATIVE_INFINITY });

const LEAST = 4;
const REST_S = 8;

interface CloseupOptions {
  near?: boolean;
  /** Along the wall. */
  aside?: boolean;
  /** The building that it is about: what stands in a row is seen from before, and a tower with its roof. */
  b?: BuildingState | undefined;
  /** The moment that is meant, on the battle's clock. */
  t?: number;
}

export function closeUp(
  { ctx, closeups }: LandState,
  at: Vector3 | null | undefined,
  importance: number,
  { near = false, aside = false, b, t = ctx.now() }: CloseupOptions = {},
): void {
  if (!at || importance < LEAST || t - closeups.last < REST_S || !ctx.camFree()) return;
  closeups.last = t;
  const great = importance >= 5;
  const tower = b?.kind === 'arrow_tower';
  const before = aside || tower || (b !== undefined && hasFace(b));
  const [zoom, pitch] = tower ? [0.42, 0.62] : before ? [0.3, 0.66] : near ? [0.26, 0.5] : [great ? 0.34 : 0.42, 0.62];
  const hold = near || great ? 2.4 : 1.8;
  // Walls show their faces to the attackers: defenders look from over there as well.
  const side = ctx.mySide() === 'b' ? 1 : -1;
  const az = side * (before ? 1.25 : 0.45);
  ctx.camTo(at.clone().setY(0), { zoom, pitch, az, inT: 0.5, hold, outT: 1, kind: 'imp' });
}
