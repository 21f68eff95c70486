/** Guards at the gates, archers on the towers, patrols on the wall, and braziers that burn at night. */

import type { DressKit, DressPart } from '../api.ts';

export interface GuardStats {
  posts: number;
}

export function createGuards(_kit: DressKit): DressPart<GuardStats> {
  return { update() {}, stats: () => ({ posts: 0 }), dispose() {} };
}
