/** A picture of the whole city for the host's small map. It grows with the chunks that arrive for it. */

import { finite } from '../../core/outside.ts';
import { send } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { due } from '../time.ts';
import { missingBlocks, request } from './chunks.ts';

const ANSWER_MS = 3000;
const ASK_MS = 15_000;
const LARGEST = 2048;

export function mapSnapshot(s: BridgeState, size: unknown): void {
  const pixels = finite(size, 0);
  s.sent.map = { size: pixels > 0 ? Math.min(pixels, LARGEST) : 1024, askedAt: 0, answeredAt: 0 };
  mapSend(s);
}

export function mapSend(s: BridgeState): void {
  const { map } = s.sent;
  const { city } = s.town;
  if (!map || !city || !s.live.world) return;
  const missing = missingBlocks(city);
  const complete = missing.length === 0;
  const now = Date.now();
  if (complete || map.askedAt === 0 || due(map.answeredAt, now, ANSWER_MS)) {
    map.answeredAt = now;
    const { width, height, scale, url } = s.live.world.mapImage(map.size);
    send(s, { type: 'mapSnapshot', iso3: city.iso3, width, height, scale, image: url, complete });
  }
  if (complete) s.sent.map = null;
  else if (due(map.askedAt, now, ASK_MS)) {
    map.askedAt = now;
    request(s, city, missing, true);
  }
}
