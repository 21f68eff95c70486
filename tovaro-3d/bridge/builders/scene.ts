/** Builds the scene of the current mode, when its data is there and it does not stand yet. */

import { reportNight } from '../flow/night.ts';
import { guarded, later } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { buildCity } from './city.ts';
import { buildRoom } from './room.ts';
import { buildSea } from './sea.ts';
import { buildTemple } from './temple.ts';
import { buildShipyard, buildWar } from './war.ts';

const BUILDERS = {
  world: buildCity,
  sea: buildSea,
  temple: buildTemple,
  room: buildRoom,
  war: buildWar,
  shipyard: buildShipyard,
};

export function ensureScene(s: BridgeState): void {
  later(s, () => reportNight(s, true));
  const { buildWaits, isClosed } = s.switching;
  if (s.live[s.mode] || buildWaits || isClosed) return;
  s.switching.tier = s.settings.quality;
  BUILDERS[s.mode](s);
  for (const work of s.switching.waiting.splice(0)) guarded(s, work);
}
