/** Rounded hills where the map has mountains. */

import type { DressKit, DressPart } from '../api.ts';

export interface RidgeStats {
  blocks: number;
}

export function createRidges(_kit: DressKit): DressPart<RidgeStats> {
  return { update() {}, stats: () => ({ blocks: 0 }), dispose() {} };
}
