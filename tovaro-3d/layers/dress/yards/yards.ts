/** Yards around the official buildings, the camp, its avenue and the dock: goods, tools, people and animals. */

import type { DressKit, DressPart } from '../api.ts';

export interface YardStats {
  built: number;
}

export function createYards(_kit: DressKit): DressPart<YardStats> {
  return { update() {}, stats: () => ({ built: 0 }), dispose() {} };
}
