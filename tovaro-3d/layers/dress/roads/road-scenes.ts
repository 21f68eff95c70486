/** Small scenes on wide pavements: trees with benches, pavilions, wells, shrines. */

import type { DressKit, DressPart } from '../api.ts';

export interface RoadSceneStats {
  spots: number;
}

export function createRoadScenes(_kit: DressKit): DressPart<RoadSceneStats> {
  return { update() {}, stats: () => ({ spots: 0 }), dispose() {} };
}
