/** Exteriors of players' military annexes and of legions' ground. */

import { lookup } from '../../../core/outside.ts';
import type { Quality } from '../../../core/quality.ts';
import type { CampKit } from '../api.ts';
import type { Annex } from './annex.ts';
import { barracks } from './barracks.ts';
import { campsite } from './campsite.ts';
import { emptySlot } from './empty-slot.ts';
import { elephantShed, horseStable } from './stables.ts';

const ANNEXES: Readonly<Record<string, (annex: Annex) => void>> = {
  barracks,
  horse_stable: horseStable,
  elephant_shed: elephantShed,
};
/** For those without a colour of their own. */
export const GREEN = 0x2a8a3a;

export function createCampKit(quality: Quality): CampKit {
  const low = quality === 'low';
  return {
    annex(site, { id, level, building, team }) {
      const build = lookup(ANNEXES, id, null);
      build?.({ ...site, low, level, building, team: team ?? GREEN });
      return build !== null;
    },
    *slot(site, { size, legion }) {
      if (legion) yield* campsite({ ...site, low }, size, legion);
      else emptySlot(site.pieces, low);
    },
  };
}
