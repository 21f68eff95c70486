/** The boats of pets that lie at the port's berths. */

import type { SeaContext } from '../context.ts';
import type { BoatWish } from './boat.ts';

export function dockedBoats(_ctx: SeaContext): BoatWish[] {
  return [];
}
