/** Official buildings for models and tests, which have no town to take them from. */

import { lookup } from '../../../core/outside.ts';
import { OFFICIALS } from '../../../model/officials.ts';
import type { OfficialBuilding } from '../../../model/types.ts';
import { isWorkshop, WORKSHOPS } from '../../../model/workshops.ts';
import { sizeOf } from './kit.ts';

/** Names that are no kinds of their own, or are larger than theirs. */
const OTHERS: Readonly<Record<string, readonly [w: number, h: number]>> = {
  pagoda: [8, 8],
  crystal_cave: [4, 3],
  shipyard: [11, 6],
};

/** By their kind, workshops by their trade. */
export const SAMPLES: readonly string[] = [
  ...OFFICIALS.filter((kind) => kind !== 'workshop'),
  ...WORKSHOPS,
  'pagoda',
  'crystal_cave',
];

/** The building of a kind or trade, with these fields of its own. */
export function sampleOfficial(name: string, own: Partial<OfficialBuilding> = {}): OfficialBuilding {
  const trade = isWorkshop(name);
  const [w, h] = lookup(OTHERS, name, null) ?? sizeOf(trade ? 'workshop' : name);
  return { id: name, kind: trade ? 'workshop' : name, ...(trade && { workshop: name }), x: 0, y: 0, w, h, ...own };
}
