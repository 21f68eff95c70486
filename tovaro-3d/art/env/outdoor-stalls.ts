/** Who keeps the open stalls of the city, and what lies on them. */

import { text } from '../../core/outside.ts';
import { textHash } from '../../core/random.ts';
import { box } from '../../core/shapes.ts';
import type { ChunkSite } from '../../model/chunk-site.ts';
import type { Stall } from '../../model/types.ts';
import { officialYaw } from '../kit/facing.ts';
import { Place } from '../kit/place.ts';
import { PET_FUR } from './life/blob-pet.ts';
import { keeper } from './plaza.ts';
import { stallGoods, vacantBoard } from './stall-goods.ts';

export function isKept({ status, owner, npc }: Stall): boolean {
  const state = text(status) || (owner ? 'rented' : npc ? 'npc' : 'free');
  return state !== 'free' && (Boolean(owner || npc) || state === 'rented' || state === 'npc');
}

export function outdoorStalls({ pieces, city, x0, y0, x1, y1, quality }: ChunkSite): void {
  for (const stall of city.stalls) {
    if (stall.x < x0 || stall.x >= x1 || stall.y < y0 || stall.y >= y1) continue;
    const stand = pieces.frame([stall.x + 0.5, 0, stall.y + 0.5], officialYaw(stall.facing));
    // Goods are made for the wide stalls of the market street.
    const counter = new Place(stand.frame([0, 0, 0.05], 0, [0.45, 0.74, 0.45]));
    if (!isKept(stall)) {
      vacantBoard(counter, stall.id);
      continue;
    }
    const lane = text(stall.lane) || text(stall.street) || 'general';
    stallGoods(counter, lane, stall.id, { counter: true, low: quality === 'low', shelf: false });
    const fur = PET_FUR[textHash(stall.id, 3) % PET_FUR.length]!;
    // Between its counter and the next stall, whose keeper may stand back to back with this one.
    const step = stand.frame([0, 0, -0.24]);
    step.place(box(), 0x7a5434, [0, 0.1, 0], [0.6, 0.2, 0.42]);
    keeper(step.frame([0, 0.2, 0]), 0.88, fur, stall.owner ? 0xd83a2a : 0xc9a46a);
  }
}
